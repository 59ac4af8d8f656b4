import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { playOnDevice } from '#battle/testing/device-player';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { clearToast, toastStore } from '#ui/layers/toast-store';
import { confirmMatch, sendKeptMatches, useConfirmations } from './match-confirmation';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const SEED = 11;
const confirmation = () => useConfirmations.getState().get(SEED);

test('a match that cannot be sent waits on the device, and is paid when the server answers again', async () => {
  const { played } = playOnDevice({ modeId: 'classic_1v1', seed: SEED, aiTier: 'novice' }, { minutes: 10 });
  await server.pagePlayer();
  const { jade = 0 } = (await apiClient.assets()).balances;
  server.server.clock.advance(600_000);
  const { origin } = apiClient.device;
  apiClient.device.origin = 'http://127.0.0.1:1';
  confirmMatch(played!);
  expect(confirmation()).toBe('pending');
  await vi.waitFor(() => expect(confirmation()).toBe('kept'));

  apiClient.device.origin = origin;
  clearToast();
  await sendKeptMatches();
  expect(confirmation()).toMatchObject({ modeId: 'bot_1v1' });
  expect(toastStore.getState()?.text).toMatch(/金币 \+\d+/);
  expect(useAccount.getState().profile.jade).toBeGreaterThan(jade);
  expect(localStorage.getItem('vantor_rift_unconfirmed_matches_v1')).toBe('[]');
});
