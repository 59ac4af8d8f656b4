/*
 * Tests the store through real clients against one running server: unlocks, order limits,
 * exchanges and the level cap. The tests share that server and its clock, so a day passed in one
 * has also passed for those after it, but each makes a new player and so starts from fresh
 * balances.
 */
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import { item } from '#shared/economy/reward-grants';

const running = await startTestServer();
const { server } = running;
// Starts at the beginning of an economy day, so that the day doesn't turn in the middle of a test
// that counts daily orders.
server.clock.set(economyDayStart(Date.now()) + DAY_MS);
afterAll(() => running.close());

const refusal = (errorName: string) => expect.objectContaining({ errorName });
/**
 * Waits for all calls, whether they succeed or fail, and counts the successes. `Promise.all` would
 * give up at the first refusal.
 */
const countGranted = async (calls: Promise<unknown>[]) =>
  (await Promise.allSettled(calls)).filter(({ status }) => status === 'fulfilled').length;

test('simultaneous purchases pay once for a hero, and stop when the balance is used up', async () => {
  const { client } = await running.player();
  const forSale = (await client.storeCatalog()).heroes!.filter(({ offers }) => offers.length > 0);
  // Every hero is ordered twice in the same burst, so both a double payment and an overdrawn
  // balance could show up.
  const calls = [...forSale, ...forSale].map(({ id }) => client.buy('hero', id, 'spirit_stone'));
  expect(await countGranted(calls)).toBe(2);
  const { balances, heroes } = await client.assets();
  // After two heroes at 4800, 3200 of the 12800 are left, too few for a third. Ten heroes also
  // prove that the two were different ones, as a hero paid for twice would add only one.
  expect([balances.spirit_stone, heroes.length]).toEqual([12800 - 2 * 4800, 10]);
});

test('a limit holds against twenty orders at once, and is reset the next day', async () => {
  const { client } = await running.player();
  expect(
    await countGranted(Array.from({ length: 20 }, () => client.createOrder('daily_gold_jade_pack'))),
  ).toBe(2);
  // Two of the twenty orders count: each pack takes 35 jade and brings 1200 spirit stones.
  expect((await client.assets()).balances).toMatchObject({ spirit_stone: 12800 + 2400, jade: 480 - 70 });
  expect((await client.shopOrders()).orders).toHaveLength(2);
  await client.createOrder('daily_stone_pack');
  server.clock.set(economyDayStart(server.clock.now()) + DAY_MS);
  expect((await client.shopLimits()).limits.daily_gold_jade_pack).toEqual({ bought: 0 });
});

test('fragments and crystals are taken only for what is not owned for good', async () => {
  const { client, accountId } = await running.player();
  // The hero is granted for one day only, so the exchange below must still accept it.
  const grant = [
    item('hero_fragment', 120),
    item('king_crystal', 1),
    { type: 'hero', id: 'kazar', forMs: DAY_MS },
  ] as const;
  await expect(client.exchangeStore('hero', 'kazar')).rejects.toThrow('英雄碎片不足（需要 58，当前 0）');
  applyLedger(server, { accountId, reason: 'test', grant });
  // 120 fragments less the price of 58 leave 62.
  expect(await client.exchangeStore('hero', 'kazar')).toMatchObject({ remainingFragments: 62 });
  await expect(client.exchangeStore('hero', 'kazar')).rejects.toEqual(refusal('ALREADY_OWNED'));
  await expect(client.exchangeStore('skin', 'kazar_classic')).rejects.toEqual(refusal('PRODUCT_NOT_FOUND'));
  // The ownership check comes before the payment, so the single crystal is still there for the
  // next exchange.
  await expect(client.exchangeCrystal('kv_lyra')).rejects.toEqual(refusal('ALREADY_OWNED'));
  expect(await client.exchangeCrystal('kv_hero_choice_pack')).toMatchObject({ remainingCrystals: 0 });
  await expect(client.createOrder('trial_mystery_box')).rejects.toEqual(refusal('ALREADY_OWNED'));
  await client.createOrder('rune_attack_speed');
  const { heroes, runes } = await client.assets();
  // The entry has no end time any more: the exchange has turned the one-day hero into a permanent
  // one.
  expect([heroes.at(-1), runes]).toEqual([{ heroId: 'kazar' }, ['attack_speed']]);
});

test('nobody pays for more experience at the highest level', async () => {
  const { client, accountId } = await running.player();
  const buyAt = (level: number) => {
    // Writes the level straight into the table, which saves earning the experience. The same
    // product is then ordered just below the cap and at it.
    server.db.run('UPDATE accounts SET level = ? WHERE id = ?', level, accountId);
    return client.createOrder('exp_double_1d');
  };
  await buyAt(29);
  await expect(buyAt(30)).rejects.toThrow('已达到购买上限（账号已满级）');
});
