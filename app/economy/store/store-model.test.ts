/*
 * Runs the store model against a test server and checks the entry and banner builders with
 * hand-made states. Tests that buy first open a page on that server, with or without a player, and
 * then call openStore. Its subscription plays the part of the purchase dialog by answering each
 * question as soon as it appears, so purchases run through without a window. The server is shared
 * by the tests and closed after the last one.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { DEFAULT_LOCAL_GUEST_PROFILE } from '#app/account/account-model';
import { loadDeviceWallet } from '#app/economy/device-wallet';
import { startTestServer } from '#server/testing/test-server';
import { SHOP_PACKS } from '#shared/economy/shop-packs';
import { buildSkinStoreEntries, lendsNothingNew } from './store-entries';
import { StoreModel } from './store-model';
import { buildStoreBanner } from './store-rails';
import { openingStoreState } from './store-state';

const server = await startTestServer();
afterAll(() => server.close());

const OPENING = openingStoreState(DEFAULT_LOCAL_GUEST_PROFILE, { tab: 'home' });
const KAZAR = { kind: 'hero', id: 'kazar', name: '卡扎' } as const;
const pack = (id: string) => SHOP_PACKS.find((pack) => pack.id === id)!;

function openStore({ isAgreed = true } = {}) {
  const host = { onToast: vi.fn(), onAssetsUpdated: vi.fn() };
  const model = new StoreModel(host, OPENING);
  const left: number[] = [];
  // Each question must be answered, or the purchase that waits on it would never end. Answering
  // clears the question and so calls this listener again, which then stops at the check for a
  // missing one.
  model.store.subscribe(({ question }) => {
    if (!question) return;
    left.push(question.left);
    question.answer(isAgreed);
  });
  return { model, host, left, state: model.store.getState, toasts: () => host.onToast.mock.calls.flat() };
}

test('a double press buys once, and a refusal for want of funds names the currency', async () => {
  await server.pagePlayer();
  const { model, host, state } = openStore();
  const buyScroll = () => model.purchaseShopProduct(pack('rename_card'));
  // The first call marks the store busy before it first waits, so the second finds it busy and
  // returns without a request: one order, and 120 coupons taken once from 1680.
  await Promise.all([buyScroll(), buyScroll()]);
  expect([state().wallet.coupon, state().orders?.length]).toEqual([1680 - 120, 1]);
  // The jade does not suffice, so no question is asked; the request goes out, and its refusal sets
  // the shortage.
  await model.purchaseStoreOffer(KAZAR, { currency: 'jade', amount: 688 });
  expect(state().shortage).toBe('jade');
  await model.purchaseStoreOffer(KAZAR, { currency: 'spirit_stone', amount: 4800 });
  expect(state()).toMatchObject({ shortage: undefined, wallet: { spirit_stone: 8000 } });
  expect(host.onAssetsUpdated).toHaveBeenLastCalledWith(expect.objectContaining({ ownedHeroId: 'kazar' }));
});

test('nothing is spent before the player agrees', async () => {
  const { client } = await server.pagePlayer();
  const { balances } = await client.assets();
  const { model, state, toasts } = openStore({ isAgreed: false });
  await model.purchaseStoreOffer(KAZAR, { currency: 'spirit_stone', amount: 4800 });
  await model.purchaseShopProduct(pack('rename_card'));
  await model.refreshStore();
  // Had either purchase gone through, the wallet would differ from the balances read at the start
  // and a toast would have been recorded.
  expect([state().wallet, state().orders, toasts()]).toEqual([balances, [], []]);
});

test('after a purchase without a line, the next question knows what is left', async () => {
  const { client } = await server.pagePlayer();
  const { model, left } = openStore();
  await model.refreshStore();
  // Only the reading after the first purchase fails. The second purchase must then load the
  // balances before it asks, or it would announce 1560 left again instead of 1440.
  vi.spyOn(client, 'assets').mockRejectedValueOnce(new Error('no line'));
  await model.purchaseShopProduct(pack('rename_card'));
  await model.purchaseShopProduct(pack('rename_card'));
  expect(left).toEqual([1680 - 120, 1680 - 2 * 120]);
});

test('a purchase is told before the account is loaded again', async () => {
  const { client } = await server.pagePlayer();
  const { model, host } = openStore();
  await model.refreshStore();
  // This promise never settles, so the purchase never ends either and is not awaited. The toast
  // can only appear if it is sent before the reading.
  vi.spyOn(client, 'assets').mockReturnValueOnce(new Promise(() => {}));
  void model.purchaseShopProduct(pack('rename_card'));
  await vi.waitFor(() => expect(host.onToast).toHaveBeenCalledWith(expect.stringContaining('购买成功')));
});

test('trial cards are offered unless the player owns everything that they lend', async () => {
  await server.pagePlayer();
  const { model, state } = openStore();
  await model.refreshStore();
  const ids = ['trial_mystery_box', 'rename_card'];
  expect(ids.filter((id) => lendsNothingNew(pack(id), state()))).toEqual(['trial_mystery_box']);
  // Owning vagner alone does not cover every card in the box, so the box has something new for
  // this player.
  const stranger = { ...state(), ownedHeroIds: new Set(['vagner']) };
  expect(lendsNothingNew(pack('trial_mystery_box'), stranger)).toBe(false);
});

test('the device sells only currencies, without limits', async () => {
  server.openPage();
  const { model, toasts } = openStore();
  for (const id of ['rename_card', 'daily_stone_pack', 'daily_stone_pack'])
    await model.purchaseShopProduct(pack(id));
  expect(toasts().map((text) => text.slice(0, 4))).toEqual(['请先登录', '离线演示', '离线演示']);
  expect(loadDeviceWallet()).toEqual({ spirit_stone: 18800, jade: 480, coupon: 1560 });
});

test('a skin is listed if it has any price, and gives the banner its title unless its name is grim', () => {
  const serverSkins = [
    { id: 'lyra_classic', heroId: 'lyra', offers: [] },
    { id: 'vagner_幽冥', heroId: 'vagner', offers: [{ currency: 'jade', amount: 5 }] },
    { id: 'lyra_dawn', heroId: 'lyra', offers: [], fragmentCost: 9 },
  ] as const;
  const skins = buildSkinStoreEntries({ ...OPENING, serverSkins });
  // The skin with neither offers nor a fragment cost is dropped. The second has no fragment cost
  // of its own and gets 28 by rarity, while the third keeps its 9.
  expect(skins.map(({ fragmentCost }) => fragmentCost)).toEqual([28, 9]);
  const titles = (['hot', 'sale', 'return'] as const).map(
    (rail) => buildStoreBanner(rail, { ...OPENING, serverSkins }, false).title,
  );
  expect(titles).toEqual(['瓦格纳 · 奥术重铸者', '瓦格纳 · 奥术重铸者', 'lyra_dawn']);
});

test('no banner leads to an empty shelf or to what the player has', () => {
  const callsOf = (state: object) =>
    (['hot', 'new', 'return'] as const).map(
      (rail) => buildStoreBanner(rail, { ...OPENING, ...state }, true).call,
    );
  const ownedHeroIds = new Set(['pk_jianxian']);
  expect(callsOf({ ownedHeroIds })).toEqual(['选购英雄', '选购英雄', '碎片免费兑换']);
  expect(callsOf({ ownedHeroIds: new Set(), hasVideos: true })).toEqual([
    '视频福利',
    '立即前往查看',
    '碎片免费兑换',
  ]);
});
