import type { OpenWorld } from '#adventure/open-world/open-world';

/** Shows and saves what the player has changed. */
export function keepChange(open: OpenWorld): void {
  open.publish();
  open.save();
}

/** The same with a sound, for what he has bought, learnt or put on. */
export function confirmChange(open: OpenWorld): void {
  open.audio?.playBuy();
  keepChange(open);
}
