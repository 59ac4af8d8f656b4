/*
 * Checks how a finished match is reported to the server, kept on the device when that fails, and
 * settled later. The tests run against one real test server and share the API client, the stores,
 * local storage and a single recorded match. Failures are staged by changing the client's origin,
 * by interfering with its requests or by stubbing globals, and are undone before the next step
 * relies on a working line.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { useBattle } from '#app/battle/battle-model';
import { endMatch } from '#app/battle/session/match-ending';
import { loadEvents, useEvents } from '#app/economy/events/events-model';
import { playOnDevice } from '#battle/testing/device-player';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { clearToast, toastStore } from '#ui/layers/toast-store';
import { confirmMatch, sendKeptMatches, useConfirmations } from './match-confirmation';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const SEED = 11;
/**
 * Confirmations are looked up by the match's seed, so tests that reuse SEED watch the same entry.
 */
const confirmation = () => useConfirmations.getState().get(SEED);

/**
 * Played once while the module loads, since the tests need the record and not the playing. Other
 * matches are made by copying it with a changed setup.
 */
const { played } = playOnDevice({ modeId: 'classic_1v1', seed: SEED, aiTier: 'novice' }, { minutes: 10 });

test('a match counts for the account with which it began, even if that has signed out since', async () => {
  const { accountId } = await server.pagePlayer();
  // A stub with just the fields this test supplies, hence the casts below.
  const session = { accountId, launch: { kind: 'local', modeId: 'classic_1v1' }, disposed: true };
  // Signing out before the match ends means that the owner must come from the session and not from
  // the client.
  apiClient.setSession(undefined);
  endMatch(session as never, { winner: null, played } as never);
  expect(confirmation()).toBe('kept');
  expect(localStorage.getItem('vantor_rift_unconfirmed_matches_v1')).toContain(accountId);
});

test('a match waits on the device while the server is down or requests fail before or during the response, and is paid once, with a message in the next battle', async () => {
  await server.pagePlayer();
  const { jade = 0 } = (await apiClient.assets()).balances;
  await loadEvents();
  // Ten minutes in milliseconds, as long as the recorded match.
  server.server.clock.advance(600_000);
  const { origin } = apiClient.device;
  // Nothing is expected to listen at this origin, so the request fails before it reaches a server.
  // The state is pending right after the call and turns to kept once the failure is known.
  apiClient.device.origin = 'http://127.0.0.1:1';
  confirmMatch(played!, apiClient.accountId!);
  expect(confirmation()).toBe('pending');
  await vi.waitFor(() => expect(confirmation()).toBe('kept'));

  apiClient.device.origin = origin;
  // Answers without calling send, so the server does not see the match. A maintenance error must
  // leave it waiting, despite the status 400.
  let restore = interfere(apiClient, async () =>
    Response.json({ ok: false, code: API_ERROR_CODES.MAINTENANCE }, { status: 400 }),
  );
  await sendKeptMatches();
  expect(confirmation()).toBe('kept');
  restore();
  // Here the server does get the request, but its answer is cut to 99 characters. The page cannot
  // read the result and has to keep a match that may already be paid.
  restore = interfere(apiClient, async (send) => {
    const response = await send();
    return new Response((await response.text()).slice(0, 99), response);
  });
  await sendKeptMatches();
  expect(confirmation()).toBe('kept');
  restore();
  // Read after the cut answer and before the next attempt. The comparison near the end then proves
  // that sending the match again adds nothing.
  const paid = (await apiClient.assets()).balances;
  clearToast();
  // Another launch takes the place of the match's own, so the result has to reach the player as a
  // toast.
  useBattle.setState({ launch: { id: 2 } as never });
  await sendKeptMatches();
  // The confirmed entry carries the mode bot_1v1, although the match was launched as classic_1v1.
  expect(confirmation()).toMatchObject({ modeId: 'bot_1v1' });
  expect(toastStore.getState()?.text).toMatch(/^对局已确认：\+\d+ 金币/);
  expect(useAccount.getState().profile.jade).toBeGreaterThan(jade);
  await vi.waitFor(() => expect(useEvents.getState().board?.tasks[0]?.progress).toBe(1));
  expect((await apiClient.assets()).balances).toEqual(paid);
  expect(localStorage.getItem('vantor_rift_unconfirmed_matches_v1')).toBe('[]');
});

test('whoever has left the results before a match is confirmed reads why it has paid nothing', async () => {
  const { accountId } = await server.pagePlayer();
  server.server.clock.advance(60_000);
  // With no launch there is no results screen to show the note, so the toast has to explain the
  // missing reward.
  useBattle.setState({ launch: null });
  const short = playOnDevice({ modeId: 'classic_1v1', seed: SEED, aiTier: 'novice' }, { minutes: 1 });
  confirmMatch(short.played!, accountId);
  await vi.waitFor(() => expect(toastStore.getState()?.text).toBe('对局已确认：对局过短，没有奖励'));
});

test('twenty matches of each account wait on a device that can store them, and the player is told if one must go', async () => {
  const { accountId } = await server.pagePlayer();
  apiClient.setSession(undefined);
  clearToast();
  // A seed of its own makes each copy a separate match, and random orders of the given length set
  // its size. The client is signed out, so the matches stay on the device.
  const play = (seed: number, owner = accountId, length = 9) => {
    const orders = crypto.getRandomValues(new Uint8Array(length));
    confirmMatch({ ...played!, setup: { ...played!.setup, seed }, orders }, owner);
  };
  // Lists the seeds in stored order, oldest first.
  const waiting = () =>
    JSON.parse(localStorage.getItem('vantor_rift_unconfirmed_matches_v1')!).map(
      (kept: { match: typeof played }) => kept.match!.setup.seed,
    );
  play(0, 'other');
  for (let seed = 1; seed <= 20; seed++) play(seed);
  // One match of the other account and twenty of this one fit without a message.
  expect([waiting().length, toastStore.getState()]).toEqual([21, null]);
  play(21);
  // The 21st match pushes out seed 1, the oldest of the same account. Seed 0 is older but belongs
  // to the other account and stays.
  expect(waiting().slice(0, 2)).toEqual([0, 2]);
  expect(toastStore.getState()?.text).toMatch('最早的一局已删除');
  // Owners 0 and 1 get twenty large matches each, which keeps both within the limit per account.
  // That 37 remain instead of 61 is therefore down to storage space.
  for (let part = 0; part < 40; part++) play(30 + part, `${part % 2}`, 60_000);
  expect(waiting()).toHaveLength(37);
});

// The page runs index.js. A manifest without that file means that the page is outdated, while one
// that lists it leaves a plain refusal.
test.each([
  ['assets/new-index.js', 'outdated'],
  ['assets/index.js', 'refused'],
])('if a match is refused while the server has %s, the page calls it %s', async (path, verdict) => {
  await server.pagePlayer();
  const files = { [path]: { path, bytes: 1, sha256: '0'.repeat(64) } };
  const manifest = { version: '1', minSupportedVersion: '1', totalBytes: 1, files };
  // Taken before the stub replaces it, so that requests other than the manifest still reach the
  // test server.
  const { fetch: real } = globalThis;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) =>
    request[0] === '/asset-manifest.json' ? Response.json(manifest) : real(...request),
  );
  vi.stubGlobal('document', { querySelector: () => ({ src: 'https://game/assets/index.js' }) });
  // The changed mode is what makes the server refuse the match in both cases.
  confirmMatch({ ...played!, setup: { ...played!.setup, modeId: 'training' } }, apiClient.accountId!);
  await vi.waitFor(() => expect(confirmation()).toBe(verdict));
  vi.unstubAllGlobals();
});
