/*
 * Tests the shop from its rules up to the order that is sent. Most tests call functions with a
 * made-up shopper and compare the resulting reasons, shelves or item ids. The shopper is a plain
 * object, so a case only overrides the fields it is about. The last test differs: it connects a
 * staged battle, puts it into the shared battle store and counts the commands that reach the host.
 */
import { expect, test, vi } from 'vitest';
import { useBattle } from '#app/battle/battle-model';
import {
  buildShopItemGroups,
  chooseCounterItems,
  findNextPurchase,
  markOwnedBuildTree,
  type ShopQuery,
} from '#app/battle/panels/shop/item-groups';
import { checkItemPurchase, isOfferFor, type Shopper } from '#app/battle/panels/shop/purchase-check';
import { attemptPurchase } from '#app/battle/panels/shop/shop-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { chooseBuild } from '#app/collection/heroes/chosen-builds';
import { StagedBattle } from '#client/testing/staged-battle';
import { getItemDef, getItemNumericId, ITEM_CATALOG } from '#core/catalogs/item-catalog';

/**
 * Builds a bag of six slots from left to right, in the numeric ids that a Shopper holds. Slots
 * beyond the given ids are looked up without an item id, so the array has six entries however few
 * are named.
 */
const bag = (...ids: string[]) => ({
  items: [0, 1, 2, 3, 4, 5].map((slot) => getItemNumericId(ids[slot] ?? '')),
});
/**
 * Fills all slots but one, so that the sixth item decides whether a full bag can still take a
 * purchase.
 */
const FIVE = ['i_cloth', 'i_cloth', 'i_cloth', 'i_cloth', 'i_cloth'];
/**
 * A hero who may buy: alive, in the shop zone, with an empty bag. The stacks run parallel to the
 * six bag slots.
 */
const SHOPPER: Shopper = {
  heroId: 'lyra',
  level: 1,
  isAlive: true,
  inShopZone: true,
  isShopLeftForGood: false,
  hasMana: true,
  hasSmite: false,
  hasSoldQuestItem: false,
  ...bag(),
  stacks: [1, 1, 1, 1, 1, 1],
  enchants: [],
  trinketId: 't_yellow',
};
/**
 * Found by prefix, so the tests need no particular elixir. If the catalog had none, loading this
 * file would fail here.
 */
const ELIXIR = ITEM_CATALOG.find(({ id }) => id.startsWith('c_el_'))!.id;

// The full-bag rows come in pairs that differ in one respect. With five cloths and an i_long,
// another i_long has no slot, but i_vamp is an upgrade that takes over the slot of its component.
// A potion joins an existing stack until maxStack is reached. An elixir is consumed at once and
// needs no slot, unless the hero is dead.
test.each<[string, Partial<Shopper>, boolean, RegExp]>([
  ['i_long', {}, true, /^Buy/],
  ['i_long', { inShopZone: false }, false, /^Out of Fountain/],
  ['i_long', { inShopZone: false, isShopLeftForGood: true }, false, /^After Death/],
  ['t_yellow', {}, false, /^Already Equipped/],
  ['i_jg', {}, false, /^Requires Smite/],
  ['i_sup1', { hasSoldQuestItem: true }, false, /^Quest Given Up/],
  ['i_ench_home', bag('i_boots'), false, /^Requires T2 Boots/],
  ['i_boots', bag('i_boots'), false, /^Limit: 1 Boots/],
  ['i_long', bag(...FIVE, 'i_long'), false, /^Bag Full/],
  ['i_vamp', bag(...FIVE, 'i_long'), true, /^Upgrade/],
  ['c_hp', bag(...FIVE, 'c_hp'), true, /^Buy/],
  ['c_hp', { ...bag('c_hp'), stacks: [getItemDef('c_hp')!.maxStack] }, false, /^Stack Full/],
  [ELIXIR, bag(...FIVE, 'i_long'), true, /^Consume/],
  [ELIXIR, { ...bag(...FIVE, 'i_long'), isAlive: false }, false, /^Full Bag \(Dead\)/],
])('buying %s with %j', (id, change, ok, reason) => {
  // With 9999 gold, the price is not what decides these cases. Only the start of the reason is
  // compared, because the rest of the text may vary.
  expect(checkItemPurchase(getItemDef(id)!, { ...SHOPPER, ...change }, 9999)).toMatchObject({
    ok,
    reasonEn: expect.stringMatching(reason),
  });
});

test('gold is insufficient even if only a fraction is missing, and the missing amount is rounded up', () => {
  // 0.4 gold is missing. Rounding down would tell the player that 0 gold is missing while still
  // refusing the purchase.
  const sword = getItemDef('i_long')!;
  expect(checkItemPurchase(sword, SHOPPER, sword.cost - 0.4).reasonZh).toBe('还差 1 金');
});

test('the chosen build is the recommended one', () => {
  // The build has to be chosen before the shelves are made: buildShopItemGroups receives the
  // hero's id but not his build.
  chooseBuild('vagner', { id: 'slot_1', name: '', items: ['i_ga'] });
  const query: ShopQuery = { search: '', tab: 'recommended', tags: [], pinnedId: undefined };
  const core = buildShopItemGroups(query, { ...SHOPPER, heroId: 'vagner' }, []).find(
    ({ id }) => id === 'core',
  );
  expect(core?.items[0]?.id).toBe('i_ga');
});

// A search of blanks counts as no search, and a pinned item gets a shelf in front of the others. A
// search without results still yields its one shelf. A tab or tag switches to the tiers and drops
// the empty ones: the consumable tab holds consumables and trinkets, which both belong to
// tier_starter.
test.each<[Partial<ShopQuery>, string[]]>([
  [{ search: '  ' }, ['starter', 'core', 'late']],
  [{ pinnedId: 'i_long' }, ['pinned', 'starter', 'core', 'late']],
  [{ search: 'no such thing' }, ['search']],
  [{ tab: 'consumable' }, ['tier_starter']],
  [{ tags: ['grievous'] }, ['tier_epic', 'tier_legendary']],
])('the shelves for %j', (query, ids) => {
  const groups = buildShopItemGroups(
    { search: '', tab: 'recommended', tags: [], pinnedId: undefined, ...query },
    SHOPPER,
    [],
  );
  expect(groups.map(({ id }) => id)).toEqual(ids);
});

// Smite or support duty puts the matching quest item first. Once a quest item has been sold, a
// support is sent back to the usual first item of his role.
test.each([
  [{}, 'i_doran_ring'],
  [{ hasSmite: true }, 'i_jg'],
  [{ isSupport: true }, 'i_sup1'],
  [{ isSupport: true, hasSoldQuestItem: true }, 'i_doran_ring'],
])('for a mage with %j, the shop opens at %s', (place, first) => {
  const shopper = { ...SHOPPER, heroId: 'vagner', ...place };
  const query: ShopQuery = { search: '', tab: 'recommended', tags: [], pinnedId: undefined };
  const groups = buildShopItemGroups(query, shopper, []);
  expect(findNextPurchase(groups, [], isOfferFor(shopper))?.id).toBe(first);
});

test('the shop opens at a first item, then at what the build lacks', () => {
  const groups = buildShopItemGroups(
    { search: '', tab: 'recommended', tags: [], pinnedId: undefined },
    SHOPPER,
    [],
  );
  const shelf = (name: string) => groups.find(({ id }) => id === name)!.items.map(({ id }) => id);
  const starter = shelf('starter')[0]!;
  // The starter is filtered out because it might be part of the core build too, and would then be
  // expected twice.
  const [first, second] = shelf('core').filter((id) => id !== starter);
  // The trinket t_yellow is owned in each case, as in SHOPPER, yet it does not count as a first
  // item: next() still returns the starter.
  const next = (...owned: string[]) =>
    findNextPurchase(groups, ['t_yellow', ...owned], isOfferFor({ ...SHOPPER, ...bag(...owned) }))?.id;
  // The last case owns i_sup2 instead of the starter. It counts as a first item as well, so the
  // shop moves on to the build.
  expect([next(), next(starter), next(starter, first!), next('i_sup2')]).toEqual([
    starter,
    first,
    second,
    first,
  ]);
});

// An owned component is used up by the first part that needs it. Marking by mere presence in the
// bag would show both parts as owned.
test('a component that a recipe needs twice counts only once if the hero has one', () => {
  const twice = ITEM_CATALOG.find(({ from }) => from.length === 2 && from[0] === from[1])!;
  expect(markOwnedBuildTree([twice.from[0]!], twice).parts.map(({ isOwned }) => isOwned)).toEqual([
    true,
    false,
  ]);
  // Owning the finished item ends the search: it is marked itself and its parts are not listed.
  expect(markOwnedBuildTree([twice.id], twice)).toMatchObject({ isOwned: true, parts: [] });
});

test('counters a healing team without selling damage to tanks and supports', () => {
  const team = [{ heroId: 'lyra', ...bag() }];
  // Only the first advice for each hero is compared. The enemy team is the same for all four, so
  // the differences come from the hero who asks.
  const answers = ['kazim', 'agis', 'vagner', 'libai'].map((heroId) => chooseCounterItems(heroId, team)[0]);
  expect(answers).toEqual(['i_thorn', 'i_thorn', 'i_grimoire', 'i_mortal']);
});

test('no counter is advised that the hero may not own beside what he holds', () => {
  const query: ShopQuery = { search: '', tab: 'recommended', tags: [], pinnedId: undefined };
  // He holds i_lw, which rules out i_mortal beside it. He also holds i_ga, and that one stays in
  // the advice: owning a counter does not remove it from the shelf.
  const shopper = { ...SHOPPER, heroId: 'libai', ...bag('i_lw', 'i_ga') };
  const shelves = buildShopItemGroups(query, shopper, ['i_mortal', 'i_ga', 'i_maw']);
  // The counters form the last shelf.
  expect(shelves.at(-1)!.items.map(({ id }) => id)).toEqual(['i_ga', 'i_maw']);
});

test('while the line stalls, a forged item is ordered only once, but potions and components as often as wanted', async () => {
  const { client, host } = await new StagedBattle({ hero: { gold: 9000 } }).connect();
  // The batch is swallowed before it reaches the host, so no purchase is answered and the second
  // press meets the same bag and gold as the first.
  const send = vi.spyOn(host, 'sendCmdBatch').mockReturnValue();
  // attemptPurchase takes only the item and finds the session and the hero's state in the store,
  // so both must be set first. The cast is enough because a session with just a client serves this
  // test.
  useBattle.setState({ session: { client } as BattleSession, hud: client.getHudSnapshot() });
  const ordersFor = (id: string) => {
    // Clears the calls of the previous item, so that each count starts at zero.
    send.mockClear();
    for (let press = 0; press < 2; press++) attemptPurchase(getItemDef(id)!);
    return send.mock.calls.length;
  };
  expect(['i_frostwand', 'i_long', 'c_hp'].map(ordersFor)).toEqual([1, 2, 2]);
  // The store is shared by the whole module, so the staged session must not stay in it.
  useBattle.setState(useBattle.getInitialState());
});
