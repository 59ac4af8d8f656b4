import { afterAll, expect, onTestFinished, test } from 'vitest';
import { startTestServer } from '#server/testing/test-server';
import { setBalances, useAccount } from './account-model';
import { refreshAccountData } from './account-refresh';
import { apiClient } from './api-client';

const server = await startTestServer();
afterAll(() => server.close());

const shownGold = () => useAccount.getState().profile.blueEssence;

test.each([
  ['the reply of the payment', (balances: Parameters<typeof setBalances>[0]) => setBalances(balances)],
  ['a newer load', () => refreshAccountData()],
])('an old answer that a slow line has held back does not undo %s', async (_, learn) => {
  await server.pagePlayer();
  const { fetch: real } = apiClient.device;
  onTestFinished(() => void Object.assign(apiClient.device, { fetch: real }));
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  const isAnswered = new Promise<void>((resolve) => {
    apiClient.device.fetch = async (...request) => {
      const response = await real(...request);
      if (String(request[0]).endsWith('/assets')) {
        apiClient.device.fetch = real;
        resolve();
        await arrival;
      }
      return response;
    };
  });
  const slowLoad = refreshAccountData();
  await isAnswered;
  await learn((await apiClient.redeemGiftCode('QIONGSHA')).balances);
  expect(shownGold()).toBe(12800 + 888);
  arrive();
  await slowLoad;
  expect(shownGold()).toBe(12800 + 888);
});
