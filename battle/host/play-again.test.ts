/*
 * Plays whole matches with a fixed seed and checks that playAgain() rebuilds the same scores and
 * record from the orders alone, given a copy so that nothing is shared with the first run.
 */
import { expect, test } from 'vitest';
import { playAgain } from '#battle/host/play-again';
import { playOnDevice } from '#battle/testing/device-player';

test.each([
  ['classic_1v1', 10, 'duel_first_blood'],
  ['classic_5v5', 2.5, 'surrender'],
])('hundreds of orders make the same %s again', (modeId, minutes, reason) => {
  const over = playOnDevice({ modeId, seed: 11, aiTier: 'novice', localHeroId: 'lyra' }, { minutes });
  expect(over.reason).toBe(reason);
  const replay = playAgain(structuredClone(over.played!));
  let last = replay.next();
  while (!last.done) last = replay.next();
  expect(last.value.describeEnd()).toMatchObject({ scores: over.scores, played: over.played });
});
