/*
 * Checks the tower leaderboard by writing finished runs straight into the database of a test
 * server and reading the board through a client.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../testing/test-server';

const local = await startTestServer();
afterAll(() => local.close());

test('the board of the tower shows the highest, then the fastest win of each player, and the hero who won it', async () => {
  const [ann, bob] = [await local.player('Ann'), await local.player('Bob')];
  // Each row holds player, hero, floor, seconds and stars. Ann's run on floor 5 has no stars, so
  // it is not a win. On floor 4 her 90 seconds beat 95 despite fewer stars, and Bob's 80 beat
  // both.
  const runs = [
    [ann, 'lyra', 3, 40, 3],
    [ann, 'orik', 4, 90, 1],
    [ann, 'lyra', 4, 95, 3],
    [ann, 'lyra', 5, 60, 0],
    [bob, 'lyra', 4, 80, 2],
  ] as const;
  for (const [{ accountId }, heroId, floor, elapsedSec, stars] of runs)
    local.server.db.run(
      `INSERT INTO stage_runs (id, account_id, request_key, kind, mode, day, floor, ticket, stars, elapsed_sec)
       VALUES (?1, ?2, ?1, 'tower', 'standard', '2026-01-01', ?3, ?4, ?5, ?6)`,
      ...[randomUUID(), accountId, floor, JSON.stringify({ heroId }), stars, elapsedSec],
    );
  expect((await local.client().stageLeaderboard('tower')).entries).toEqual([
    { rank: 1, playerName: 'Bob', heroId: 'lyra', floor: 4, stars: 2, elapsedSec: 80 },
    { rank: 2, playerName: 'Ann', heroId: 'orik', floor: 4, stars: 1, elapsedSec: 90 },
  ]);
});
