/*
 * Runs whole device matches against a test server and checks what confirmDeviceMatch stores, pays
 * and refuses. A match is played by the device player, packed and sent by a client, and the server
 * clock is moved by hand, because a match is only accepted once the account has had time to play
 * it. All tests share one server, so each takes its own player.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { packMatch } from '#app/battle/results/match-confirmation';
import { playOnDevice } from '#battle/testing/device-player';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import type { DeviceMatch, DeviceMatchSetup } from '#shared/account-api/device-matches';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

function play(minutes: number, seed = 11, modeId = 'classic_1v1'): DeviceMatch {
  const setup: DeviceMatchSetup = { modeId, seed, aiTier: 'novice', localHeroId: 'lyra' };
  return packMatch(playOnDevice(setup, { minutes, awaySec: [60, 100] }).played!);
}
const wait = (seconds: number) => server.server.clock.advance(seconds * 1000);

test('a match is paid once after it was replayed and verified, even if the disk was full before, counts for tasks and does not change the rank', async () => {
  const duel = play(10);
  const { client, role } = await server.player();
  const { balances: before } = await client.assets();
  const standing = await client.rankMe(role.regionId);
  // Ticks become seconds at 30 per second. Without this wait, the first request would already be
  // refused with RATE_LIMITED.
  wait(duel.ticks / 30);
  const { db } = server.server;
  // The insert aborts inside the transaction that also takes up the time in device_play. Both are
  // rolled back, which is why the second request succeeds without another wait.
  db.script("CREATE TRIGGER disk BEFORE INSERT ON matches BEGIN SELECT RAISE(ABORT, 'is full'); END");
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  await expect(client.confirmDeviceMatch(duel)).rejects.toMatchObject({ errorName: 'INTERNAL' });
  db.script('DROP TRIGGER disk');
  const { match, balances } = await client.confirmDeviceMatch(duel);
  // The match was lost, and the player was the best of the losing team.
  expect(match.players.find(({ isMe }) => isMe)?.payout).toMatchObject({ gold: 80, jade: 8 });
  // The payout calls it gold, but the balance that grows by it is spirit_stone.
  expect(balances).toMatchObject({ spirit_stone: before.spirit_stone! + 80, jade: before.jade! + 8 });
  // The match is found by its id now, so the stored record and unchanged balances come back and
  // nothing is paid again.
  expect(await client.confirmDeviceMatch(duel)).toMatchObject({ match, balances });
  expect(await client.rankMe(role.regionId)).toEqual(standing);
  expect((await client.history()).items).toMatchObject([{ matchId: match.matchId, heroId: 'lyra' }]);
  await client.claimTask('d_play_1');
});

test("a match that did not happen, or not with the lobby's settings, is refused", async () => {
  const honest = play(0.5);
  const { setup, ticks } = honest;
  // The first three have permitted settings but disagree with the replay. The last two name a mode
  // or tier that the lobby does not offer for device matches.
  const forgeries: [Partial<DeviceMatch>, string][] = [
    [{ setup: { ...setup, seed: 12 } }, 'DATA_TAMPERING_DETECTED'],
    [{ orders: 'AAAA' }, 'DATA_TAMPERING_DETECTED'],
    [{ ticks: ticks + 900 }, 'DATA_TAMPERING_DETECTED'],
    [{ setup: { ...setup, modeId: 'training' } }, 'VALIDATION_FAILED'],
    [{ setup: { ...setup, aiTier: 'asleep' } }, 'VALIDATION_FAILED'],
  ];
  for (const [forgery, errorName] of forgeries) {
    const { client } = await server.player();
    // Long enough even for the forged length: 30 seconds played plus 900 ticks, another 30, make
    // 60. Otherwise RATE_LIMITED would hide the expected error. A refused replay uses up time too,
    // hence a new player for each forgery.
    wait(61);
    await expect(client.confirmDeviceMatch({ ...honest, ...forgery })).rejects.toMatchObject({ errorName });
  }
});

test("matches take the time that they lasted, and one that was given up at once pays nothing and counts for the player's own hero", async () => {
  const matches = [play(0.5, 11), play(0.5, 12, 'classic_5v5')];
  const { client } = await server.player();
  const { balances } = await client.assets();
  for (const match of matches) {
    await expect(client.confirmDeviceMatch(match)).rejects.toMatchObject({ errorName: 'RATE_LIMITED' });
    // The first match used up 30 of its 31 seconds, so the second is early again until the clock
    // moves on.
    wait(31);
    // The machine's clock is corrected during the match.
    server.server.clock.set(server.server.clock.now() - 8000);
    const confirmed = await client.confirmDeviceMatch(match);
    expect(confirmed).toMatchObject({ balances });
    expect(confirmed.match.players.find(({ isMe }) => isMe)).toMatchObject({ heroId: 'lyra' });
  }
});
