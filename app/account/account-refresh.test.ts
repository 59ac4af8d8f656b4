/*
 * Runs account loads against a test server while single replies are held back, to show that the
 * gold on display follows what the account has last been told, whatever order the replies arrive
 * in.
 */
import { afterAll, expect, test } from 'vitest';
import { interfere } from '#server/testing/bad-line';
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
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  const isAnswered = new Promise<void>((resolve) => {
    // The request goes out at once and only its reply waits, so it carries the balance from before
    // the gift code.
    const hold = async (send: () => Promise<Response>) => {
      const response = await send();
      resolve();
      await arrival;
      return response;
    };
    interfere(apiClient, hold, { to: '/assets', times: 1 });
  });
  const slowLoad = refreshAccountData();
  // Redeeming any earlier could let the held reply include the gift, and the test would prove
  // nothing.
  await isAnswered;
  await learn((await apiClient.redeemGiftCode('QIONGSHA')).balances);
  expect(shownGold()).toBe(12800 + 888);
  arrive();
  await slowLoad;
  expect(shownGold()).toBe(12800 + 888);
});

test('what was won is shown although the answer about the mails does not come', async () => {
  // The store still shows 13688 from the test before, which would satisfy the poll below at once.
  resetAccount();
  await server.pagePlayer();
  await apiClient.redeemGiftCode('QIONGSHA');
  let lose = () => {};
  const restore = interfere(apiClient, () => new Promise((_, fail) => (lose = fail)), { to: '/mails' });
  const load = refreshAccountData();
  await expect.poll(shownGold).toBe(12800 + 888);
  restore();
  // The load waits for the mails to succeed or fail, so it could not end without this.
  lose();
  await load;
});
