/*
 * Runs the results model against a real test server to check that it learns what a match has paid.
 * The first test cuts the connection and restores it, the second looks at the wallet of the
 * account. Both take the match id from the history after a match was played.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { useLobby } from '#app/shell/lobby-model';
import { playMatch } from '#server/testing/acquaintances';
import { startTestServer } from '#server/testing/test-server';
import { createResultModel } from './result-model';

const running = await startTestServer();
afterAll(() => running.close());

test('what a match has paid is shown as soon as the server can be reached again, unless the screen was left', async () => {
  const player = await running.pagePlayer();
  playMatch(running.server, player, 'blue');
  const [{ matchId } = { matchId: '' }] = (await apiClient.history()).items;
  const { device } = apiClient;
  const { fetch: real } = device;
  // Only setTimeout is faked, as the model pauses with it between attempts.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const ask = vi.fn<typeof fetch>(() => Promise.reject(new Error('no line')));
  device.fetch = ask;
  // Both models load the same match, but only the second one's signal is aborted later.
  const [shown, left] = [createResultModel(matchId, 'splash'), createResultModel(matchId, 'splash')];
  const screen = new AbortController();
  void shown.loadDetail(new AbortController().signal);
  void left.loadDetail(screen.signal);
  await vi.advanceTimersByTimeAsync(60_000);
  // Pauses of 900 ms and then 5000 ms put the attempts at 0, 0.9, 5.9 and so on up to 55.9
  // seconds. That makes 13 for each model and 26 for both.
  expect(ask.mock.calls.length).toBeGreaterThan(20);

  screen.abort();
  device.fetch = real;
  // This is longer than the pause of 5000 ms, so both loops wake up: one asks again, the other
  // sees its aborted signal and ends.
  await vi.advanceTimersByTimeAsync(6000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(shown.getState().detail?.players[0]).toMatchObject({ isMe: true }));
  expect(left.getState().detail).toBeUndefined();
});

test('the wallet holds what a match has paid, also if the lobby is open on another device', async () => {
  const player = await running.pagePlayer();
  playMatch(running.server, player, 'blue');
  const [{ matchId } = { matchId: '' }] = (await apiClient.history()).items;
  // The model refreshes the account itself only while the lobby line is closed.
  useLobby.setState({ line: 'closed' });
  await createResultModel(matchId, 'splash').loadDetail(new AbortController().signal);
  const { balances } = await apiClient.assets();
  // loadDetail starts the refresh without awaiting it, so the balance may arrive after it has
  // returned.
  await vi.waitFor(() => expect(useAccount.getState().profile.blueEssence).toBe(balances.spirit_stone));
});
