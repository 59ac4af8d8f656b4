import { expect, test, vi } from 'vitest';
import { Recall } from '#adventure/open-world/actions/recall';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test.each([
  ['right after it does not prevent it', 0.3, true],
  ['much later breaks it off', 0.8, false],
])('whoever recalls on the way: a stick that is let go %s', (_when, walksForSec, isRecalling) => {
  const world = new WorldPlayerState({ now: () => 0 });
  const controls = { letGo: vi.fn() };
  const recall = new Recall({
    world,
    controls,
    scene: {},
    publish() {},
    notice() {},
  } as unknown as OpenWorld);
  recall.begin();
  for (let passedSec = 0; passedSec < 1; passedSec += 0.05) {
    if (passedSec < walksForSec) world.player.x += 0.2;
    recall.step(0.05);
  }
  expect(recall.isRunning).toBe(isRecalling);
});
