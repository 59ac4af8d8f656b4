/*
 * Checks what breaks off a recall and what does not. The tests drive `Recall` by hand in frames of
 * 0.05 s, with an act of the player or the world before each step. They look at `isRunning` after
 * about one second, well before the recall would finish by itself.
 */
import { expect, test } from 'vitest';
import { Recall } from '#adventure/open-world/actions/recall';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { stageVisit } from '#adventure/open-world/testing/staged-visit';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';

/**
 * Moves 0.2 m per frame, so two frames already exceed the 0.3 m that count as standing still. Only
 * the early grace period, in which the hero is put back, can forgive this.
 */
const walkFor = (seconds: number) => (world: WorldPlayerState, passedSec: number) => {
  if (passedSec < seconds) world.player.x += 0.2;
};

const landBlow = (world: WorldPlayerState, passedSec: number) => {
  // The long stun keeps the beast from striking back, which would break off the recall for another
  // reason.
  Object.assign(world.mobs[0]!, { x: world.player.x + 2, z: world.player.z, stunTimer: 9 });
  world.step({ moveX: 0, moveZ: 0, attack: passedSec === 0 }, 0.05);
};

test.each<[string, (world: WorldPlayerState, passedSec: number, open: OpenWorld) => void, boolean]>([
  ['a stick that is let go right after it does not prevent it', walkFor(0.3), true],
  ['a stick that is let go much later breaks it off', walkFor(0.8), false],
  ['a blow breaks it off', (world) => world.damagePlayer(1), false],
  ['his own last blow does not prevent it', landBlow, true],
  ['another order breaks it off', (_world, _passedSec, { controls }) => controls.attack(), false],
])('whoever recalls on the way: %s', (_what, act, isRecalling) => {
  const open = stageVisit();
  const recall = new Recall(open);
  recall.begin();
  for (let passedSec = 0; passedSec < 1; passedSec += 0.05) {
    act(open.world, passedSec, open);
    recall.step(0.05);
  }
  expect(recall.isRunning).toBe(isRecalling);
});

test('a second tap on recall takes back a walk that was ordered since the first', () => {
  const open = stageVisit();
  const recall = new Recall(open);
  recall.begin();
  open.controls.walkTo({ x: 0, z: 0 });
  recall.begin();
  // The second tap does not restart the recall, but it still lets go of all orders before it
  // returns.
  expect(open.controls.moveTarget).toBeNull();
});
