/*
 * Checks the ledger through its effects on real accounts of one test server. Each test takes a new
 * player, so wallets don't mix, but the clock is shared and stays advanced after the trial test.
 */
import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '#server/testing/test-server';
import { applyLedger, type LedgerEntry } from '#server/wallet/ledger';
import { gold, item, jade } from '#shared/economy/reward-grants';

const local = await startTestServer();
afterAll(() => local.close());

async function wallet() {
  const player = await local.player();
  const apply = (entry: Partial<LedgerEntry>) =>
    applyLedger(local.server, { accountId: player.accountId, reason: 'test', ...entry });
  return { ...player, apply };
}

it('makes all changes or none, and gives unique things only once', async () => {
  const { client, apply } = await wallet();
  const once = { key: 'chest', refusal: 'TASK_CLAIMED' } as const;
  // The gold could be paid, but 481 jade is one more than the 480 of the welcome gift. The gold
  // must come back, and the key must stay free for the claim below.
  expect(() => apply({ once, spend: [gold(100), jade(481)] })).toThrow('INSUFFICIENT_BALANCE');
  expect(() => apply({ spend: [gold(-5)] })).toThrow();
  // 12800 - 800 = 12000, which also proves that the failed attempt took no gold.
  expect(apply({ once, spend: [gold(800)], grant: [item('exp_double', 2)] })).toMatchObject({
    spirit_stone: 12000,
    jade: 480,
  });
  expect(() => apply({ once, grant: [gold(1)] })).toThrow('TASK_CLAIMED');
  // A second role shares the wallet and must not bring another welcome gift.
  await client.createRole('kunlun_1', '第二化身', 'lyra');
  expect(await client.assets()).toMatchObject({
    balances: { spirit_stone: 12000 },
    items: [{ itemId: 'exp_double', quantity: 2 }],
  });
});

it('adds up trial periods and lets them expire, but never what is owned permanently', async () => {
  const { client, apply } = await wallet();
  const trial = (id: string) => ({ type: 'skin', id, forMs: 60_000 }) as const;
  const skinsAfter = async (milliseconds: number) => {
    local.server.clock.advance(milliseconds);
    return (await client.assets()).skins.map((skin) => skin.skinId).sort();
  };
  // Ends after 60 s for a and 60 + 60 = 120 s for b. The permanent grant clears the end of c, and
  // the trial after it must not set a new one.
  apply({ grant: [trial('a'), trial('b'), trial('b'), trial('c'), { type: 'skin', id: 'c' }, trial('c')] });
  // At 90 s a is over and b has 30 s left; at 180 s just c remains.
  expect(await skinsAfter(90_000)).toEqual(['b', 'c']);
  expect(await skinsAfter(90_000)).toEqual(['c']);
});

it('renames for free, then for a card, then for gold, and lets only the owner wear titles and frames', async () => {
  const { client, role, apply } = await wallet();
  const rename = (name: string, regionId = role.regionId) => client.renameRole({ regionId, name });
  // Leaves 2800 gold: enough for one rename at 2000, with 800 left when the fourth is refused.
  apply({ spend: [gold(10_000)], grant: [item('rename_card', 1)] });
  const kinds = [];
  for (const name of ['青衫', '白衣', '紫袍']) kinds.push((await rename(name)).cost.kind);
  expect(kinds).toEqual(['free', 'rename_card', 'spirit_stone']);
  await expect(rename('赤甲')).rejects.toThrow('金币不足（需要 2000，当前 800）');
  // This player has no role in that region.
  await expect(rename('赤甲', 'kunlun_1')).rejects.toMatchObject({ errorName: 'ROLE_REQUIRED' });
  await expect(client.updateProfile({ ...role, equippedTitle: '天命玄尊' })).rejects.toMatchObject({
    errorName: 'ITEM_NOT_OWNED',
  });
  const frame = { regionId: role.regionId, avatarFrame: 'frame_season_star' };
  await expect(client.updateProfile(frame)).rejects.toMatchObject({ errorName: 'ITEM_NOT_OWNED' });
  apply({ grant: [item('frame_season_star', 1)] });
  await client.updateProfile({ ...frame, equippedTitle: '初入仙途' });
  expect((await client.roleMe()).role).toEqual({
    ...role,
    ...frame,
    name: '紫袍',
    equippedTitle: '初入仙途',
  });
});
