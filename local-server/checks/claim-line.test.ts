/*
 * Sends six claims through one line and notes when each begins and ends.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { ClaimLine } from './claim-line';

test('claims are checked one after the other, of each address in turn, and those of a forger last', async () => {
  const line = new ClaimLine();
  const order: string[] = [];
  const claim = (accountId: string, address: string) =>
    line.inTurn({ accountId, address }, async () => {
      order.push(accountId);
      // Gives another claim the chance to begin in between, if the line let it.
      await nextTurn();
      order.push('checked');
      return accountId === 'forger' ? undefined : 'won';
    });
  // Fails alone first, so that the forger is already doubted when he queues with the others.
  await claim('forger', 'elsewhere');
  await Promise.all([
    claim('ann', 'crowd'),
    claim('forger', 'elsewhere'),
    ...['bob', 'cid'].map((accountId) => claim(accountId, 'crowd')),
    claim('dan', 'home'),
  ]);
  // Beginnings have even places as long as no two checks overlap.
  expect(order.filter((_, index) => index % 2 === 0)).toEqual([
    'forger',
    'ann',
    'bob',
    'dan',
    'cid',
    'forger',
  ]);
  expect(order.filter((_, index) => index % 2 === 1)).toEqual(Array(6).fill('checked'));
});
