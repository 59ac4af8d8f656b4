import { afterAll, expect, onTestFinished, test } from 'vitest';
import { startTestServer } from '#server/testing/test-server';
import { resetAccount, setBalances, useAccount } from './account-model';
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

test('what was won is shown although the answer about the mails does not come', async () => {
  resetAccount();
  await server.pagePlayer();
  const { fetch: real } = apiClient.device;
  onTestFinished(() => void Object.assign(apiClient.device, { fetch: real }));
  await apiClient.redeemGiftCode('QIONGSHA');
  let lose = () => {};
  apiClient.device.fetch = (...request) =>
    String(request[0]).includes('/mails') ? new Promise((_, fail) => (lose = fail)) : real(...request);
  const load = refreshAccountData();
  await expect.poll(shownGold).toBe(12800 + 888);
  apiClient.device.fetch = real;
  lose();
  await load;
});
