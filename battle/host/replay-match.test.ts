/*
 * Checks that a recorded match can be simulated again with the same result, that an interrupted
 * match regains its scores and kill markers, and that logs with unreadable or too many orders are
 * rejected. The matches are first played on a simulated device, whose record is then fed to the
 * replay.
 */
import { expect, test } from 'vitest';
import { OrderLog } from '#battle/host/order-log';
import { replayMatch, replayPast } from '#battle/host/replay-match';
import { playOnDevice } from '#battle/testing/device-player';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { encodeBase64 } from '#core/kernel/base64';
import type { DeviceMatchSetup } from '#shared/account-api/device-matches';
import { encodeCommandBatch } from '#shared/wire/command-codec';
import { WireCommandType } from '#shared/wire/wire-enums';

/**
 * The local player fills the fifth place: four allies are listed, and their lanes leave out
 * 'support'.
 */
const DRAFTED: Partial<DeviceMatchSetup> = {
  localRole: 'support',
  localSpells: ['s_heal', 's_flash'],
  localRunePage: RUNE_PAGE_PRESETS[2]!.runePage,
  allyHeroes: ['agis', 'orik', 'kazar', 'libai'],
  allyLanes: ['top', 'mid', 'jungle', 'bot'],
  enemyHeroes: ['libai', 'vagner', 'kazim', 'agis', 'orik'],
  enemyLanes: ['bot', 'mid', 'jungle', 'support', 'top'],
};

test.each([
  ['classic_1v1', 10, {}],
  ['classic_5v5', 2.5, DRAFTED],
])('hundreds of orders lead to the same %s again', (modeId, minutes, draft) => {
  const setup = { modeId, seed: 11, aiTier: 'novice', localHeroId: 'lyra', ...draft };
  const over = playOnDevice(setup, { minutes });
  const replay = replayMatch(structuredClone(over.played!));
  let last = replay.next();
  while (!last.done) last = replay.next();
  expect(last.value.describeEnd()).toMatchObject({ scores: over.scores, played: over.played });
});

test('a match to which its player returns is recorded with the kills before', () => {
  const setup = { modeId: 'classic_1v1', seed: 11, aiTier: 'novice', localHeroId: 'lyra' };
  const { played, scores } = playOnDevice(setup, { minutes: 4 });
  const { ticks, orders } = played!;
  // The whole log is passed as a single report, as if the player had left at its last tick.
  const unfinished = [{ seed: setup.seed, ticks, orders: encodeBase64(orders) }];
  const { host, welcome } = replayPast({ ...setup, unfinished }, undefined);
  expect(host.describeEnd().scores).toEqual(scores);
  const kills = scores!.reduce((sum, score) => sum + score.kills, 0);
  // Without a kill, the comparison below would hold for an empty recording as well.
  expect(kills).toBeGreaterThan(0);
  expect(welcome.recorded?.markers.filter(({ kind }) => kind === 'kill')).toHaveLength(kills);
});

const stop = encodeCommandBatch({
  sessionEpoch: 1,
  clientTick: 0,
  commands: [{ type: WireCommandType.Stop, seq: 0 }],
});

// The allowance starts at 2000 and regains 3 per tick. Of 3000 orders in tick 0, the 2001st
// exceeds it. With 10 per tick it shrinks by 7 each tick, from 1990 after tick 0 to below zero in
// tick 285, before the 300 ticks of orders end.
test.each([
  ['an unreadable order', 1, [new Uint8Array(1)]],
  ['thousands of orders in one tick', 3000, Array.from({ length: 3000 }, () => stop)],
  ['many orders in every tick', 10, Array.from({ length: 3000 }, () => stop)],
])('%s ends the replay', (_, perTick, batches) => {
  const log = new OrderLog();
  for (const [index, batch] of batches.entries()) log.addBatch(Math.floor(index / perTick), batch);
  const setup = { modeId: 'classic_1v1', seed: 11, aiTier: 'novice', localHeroId: 'lyra' };
  // Has to lie beyond the last order, because the replay stops at this tick and would not reach
  // the orders after it.
  const replay = replayMatch({ setup, orders: log.bytes(), ticks: 900, stateHash: '' });
  expect(() => [...replay]).toThrow(RangeError);
});
