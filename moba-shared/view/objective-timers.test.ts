/*
 * Checks the countdowns of both pits and the pioneer phase at four match times of one mode.
 */
import { expect, test } from 'vitest';
import { objectiveTimers } from '#shared/view/objective-timers';

test.each([
  [100, undefined, { dragon: 200, baron: 380, isPioneerPhase: true }],
  [500, undefined, { dragon: 0, baron: 0, isPioneerPhase: true }],
  [900, 300, { dragon: 0, baron: 300, isPioneerPhase: false }],
  [1190, 4, { dragon: 0, baron: 4, isPioneerPhase: false }],
])('the pits at %i s', (matchTimeSec, baronRespawnSec, timers) => {
  // Without `dragonRespawnSec` the dragon's timer counts down to its first spawn, then stays at 0.
  const hud = { modeId: 'classic_5v5', matchTimeSec, baronRespawnSec };
  expect(objectiveTimers(hud)).toEqual(timers);
});
