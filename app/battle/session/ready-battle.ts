import { hostConfigOf } from '#app/battle/session/battle-source';
import { comingBattle } from '#app/battle/session/coming-battle';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { readyLocalCoreWorker, replayInAdvance } from '#battle/worker/worker-battle-transport';
import { prepareFigures } from '#client/assets/fallback/figure-library';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import { preloadTerrain } from '#client/map/loading/preload-terrain';

/** Loads everything that does not depend on the chosen heroes, while players are still choosing. */
export async function readyBattle(isLocal: boolean): Promise<void> {
  if (isLocal) readyLocalCoreWorker();
  await readyView();
}

export async function readyView(returnsTo?: BattleLaunchConfig): Promise<void> {
  const { modeId, quality } = comingBattle(returnsTo);
  preloadTerrain(modeId, quality);
  await Promise.all([prepareFigures(), paintEffects()]);
}

/** Replays the match to which the player may return, unless that has begun already. */
export function beginReplay(launch: BattleLaunchConfig): void {
  replayInAdvance(hostConfigOf(launch));
}

export { dismissLocalCoreWorker } from '#battle/worker/worker-battle-transport';
