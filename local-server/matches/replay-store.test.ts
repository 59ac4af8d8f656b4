/*
 * Checks on a running test server how replays are stored, cleared away and downloaded. The tests
 * share one data folder, so replays of the first test are still there for the later ones. File
 * names are read straight from that folder to see what was really left on disk.
 */
import { mkdirSync, readdirSync, rmdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { API_BASE_PATH } from '#shared/account-api/operation';
import { playMatch, recordMatch } from '../testing/acquaintances';
import { startTestServer } from '../testing/test-server';
import { keepReplay } from './replay-store';

const running = await startTestServer();
const { server, url, dataDir } = running;
afterAll(() => running.close());

test('only the latest replays are kept, however many matches have none', async () => {
  const player = await running.player();
  for (let count = 0; count < 110; count++) {
    keepReplay(server, recordMatch(server, [player.role.roleId]), new Uint8Array(9));
    // This match gets no replay. If the limit counted matches instead of files, fewer than 100
    // replays would remain.
    playMatch(server, player, 'blue');
  }
  const names = readdirSync(join(dataDir, 'replays'));
  expect(names).toHaveLength(100);
});

test('a replay that cannot be written leaves nothing behind', () => {
  // A folder in the place of the final file lets the partial file be written but makes the
  // renaming fail, so the cleanup has to run.
  const obstacle = join(dataDir, 'replays', 'unlucky.vrreplay');
  mkdirSync(obstacle, { recursive: true });
  expect(() => keepReplay(server, 'unlucky', new Uint8Array(9))).toThrow();
  rmdirSync(obstacle);
  expect(readdirSync(join(dataDir, 'replays')).filter((name) => name.startsWith('unlucky'))).toEqual([]);
});

test('downloads that nobody reads make room for the next', async () => {
  const { client, role } = await running.player();
  const matchId = recordMatch(server, [role.roleId]);
  const replay = new Uint8Array(30_000_000);
  keepReplay(server, matchId, replay);
  const headers = { authorization: `Bearer ${client.accessToken}` };
  const started = [];
  // The downloads start one after the other, so the first is the oldest. The fourth exceeds the
  // limit of three and ends it.
  for (let count = 0; count < 4; count++)
    started.push(await fetch(`${url}${API_BASE_PATH}/replays/${matchId}`, { headers }));
  await expect(started[0]!.arrayBuffer()).rejects.toThrow();
  expect((await started[3]!.arrayBuffer()).byteLength).toBe(replay.length);
});
