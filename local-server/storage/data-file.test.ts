import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Sqlite from 'libsql';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import type { WorldPush } from '#adventure/visit/world-messages';
import { createAccount } from '#server/accounts/accounts';
import { startLocalServer } from '#server/local-server';
import { describeFailure } from '#server/operator-words';
import { enterLobby } from '#server/testing/lobby-player';
import { startTestServer } from '#server/testing/test-server';
import { enterOpenWorld } from '#server/testing/world-traveller';
import { areasOf } from '#server/world/areas';

/**
 * Shared by the whole run and removed at the end. `newFolder` throws if a name is used twice, so
 * each test needs names of its own.
 */
const home = mkdtempSync(join(tmpdir(), 'vantor-rift-'));
afterAll(() => rmSync(home, { recursive: true }));
// Runs after a failed test too, so fake timers or a silenced `console.error` can't leak into the
// next one.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Port 0 lets the system pick a free port. Two servers in one test therefore compete for the data
 * file and not for a port.
 */
const serve = (dataDir: string) => startLocalServer({ port: 0, dataDir });

function newFolder(name: string) {
  const dataDir = join(home, name);
  mkdirSync(dataDir);
  // The name must be the one the server itself uses, since tests copy or write files there for it
  // to find.
  return { dataDir, file: join(dataDir, 'vantor-rift.sqlite') };
}

/** Returns the error message for the operator when a server cannot start in this folder. */
async function whyNot(dataDir: string): Promise<string> {
  // `openDatabase` tries 20 times with 100 ms in between, about 1.9 seconds of waiting that fake
  // timers skip. Only `setTimeout` is replaced, so other kinds of timer keep running.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  // The failure handler is attached before the timers run, so the rejection is never unhandled. An
  // unexpected start yields a text that makes the assertion fail.
  const answer = serve(dataDir).then(() => 'It started', describeFailure);
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  return answer;
}

test('the data belong to one server, and lie in one file once it has stopped', async () => {
  const { dataDir, file } = newFolder('first');
  const first = await serve(dataDir);
  createAccount(first.server);
  expect(await whyNot(dataDir)).toContain(dataDir);
  const viewer = new Sqlite(file);
  // Shows that the lock also holds against a program that isn't this server.
  expect(() => viewer.exec('BEGIN IMMEDIATE')).toThrow('locked');
  viewer.close();
  // A second account after both attempts proves that the first server can still write.
  createAccount(first.server);
  await first.close();

  const copy = newFolder('copy');
  // Only the main file is copied. Had the closed server left data in the write-ahead log, the copy
  // would lack accounts and the count of 2 would fail.
  copyFileSync(file, copy.file);
  const restored = await serve(copy.dataDir);
  expect(restored.server.db.all('SELECT id FROM accounts')).toHaveLength(2);
  await restored.close();
});

test('the start waits while another program reads the file, and names a damaged one', async () => {
  const { dataDir, file } = newFolder('second');
  const viewer = new Sqlite(file);
  viewer.exec('CREATE TABLE notes (note); BEGIN EXCLUSIVE');
  // Not awaited yet, because the lock is released only by the next statement. Awaiting here would
  // use up all tries.
  const starting = serve(dataDir);
  viewer.exec('COMMIT');
  viewer.close();
  await (await starting).close();

  for (const name of ['noise', 'half a file']) {
    const bad = newFolder(name);
    // The noise has no database header at all. The other file keeps the first 8192 bytes of a real
    // database, header included, and is overwritten from there on, so the damage lies further in.
    const bytes = name === 'noise' ? Buffer.alloc(9000, 'noise') : readFileSync(file).fill(7, 8192);
    writeFileSync(bad.file, bytes);
    expect(await whyNot(bad.dataDir)).toContain(bad.file);
  }
});

test("a failed write does not affect others, and logs one line without the player's text", async () => {
  const lines = vi.spyOn(console, 'error').mockImplementation(() => {});
  const local = await startTestServer();
  const { client } = await local.player();
  const { db } = local.server;
  const save = (secret: string, version: number) => client.saveSettings({ secret }, version);
  const fault = { errorName: 'INTERNAL' };

  // SQLite doesn't set this limit below the current size, so the file just can't grow. The 100,000
  // characters need new pages and fail as on a full disk.
  db.script('PRAGMA max_page_count = 1');
  await expect(save('a'.repeat(100_000), 0)).rejects.toMatchObject(fault);
  db.script('PRAGMA max_page_count = 1000000');
  // Version 0 is still accepted, which shows that the failed save left nothing behind.
  await save('moonlight', 0);
  // Without quotes the word makes the stored JSON invalid. The parser's message may quote its
  // input, so this checks that the player's text stays out of the log.
  db.run(`UPDATE settings SET data = '{"secret": moonlight}'`);
  await expect(client.getSettings()).rejects.toMatchObject(fault);

  // Two failures must give exactly two lines; the successful save between them adds none.
  const [full, broken, ...others] = lines.mock.calls.map(String);
  expect(full).toMatch(/^\d{4}-\S+Z \w{8} POST \S+settings: SQLITE_FULL .*database\.ts:\d+.*$/);
  expect(broken).toMatch(/GET \S+settings: SyntaxError /);
  expect(broken).not.toContain('moonlight');
  expect(others).toEqual([]);
  await local.close();
});

test('while nothing can be stored, players come and go, and learn how their duels end', async () => {
  const lines = vi.spyOn(console, 'error').mockImplementation(() => {});
  const local = await startTestServer();
  const player = await enterLobby(local);
  const duelist = await enterOpenWorld(local);
  // Reads still work from here on, while any write fails.
  local.server.db.script('PRAGMA query_only = 1');
  player.lobby.disconnect();
  // Leaving causes a write that fails. Waiting for its log line ensures that this has happened
  // before the player enters again.
  await vi.waitFor(() => expect(lines).toHaveBeenCalledOnce());
  const back = await enterLobby(local, player);
  const duel = { status: 'ended', winnerId: duelist.role.roleId };
  // The cast allows a duel with just the fields this test needs.
  areasOf(local.server).report(duelist.accountId, { t: 'world_duel_ended', duel } as WorldPush);
  await vi.waitFor(() => expect(duelist.heard('onDuelUpdate')).toMatchObject([[duel]]));
  local.server.db.script('PRAGMA query_only = 0');
  back.lobby.disconnect();
  duelist.socket.dispose();
  await local.close();
});
