/*
 * Checks which items are recommended to a hero, in what order and at what price, using the real
 * catalogs of items and heroes. Items are named by id here and turned into network numbers on the
 * way in, because the inventory is passed in that form.
 */
import { expect, test } from 'vitest';
import { getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { buildRecommendedPurchases } from '#shared/view/recommended-purchases';

/**
 * With no gold to spend, the list is the plain build, without a cheaper part put in front.
 */
const idsFor = (heroId: string, ...owned: string[]): string[] =>
  buildRecommendedPurchases(heroId, 0, owned.map(getItemNumericId)).map(({ itemId }) => itemId);

test('leaves out what is owned or went into something owned, and a first item later on', () => {
  expect(idsFor('pk_jianxian', 'i_boot_tabi')).toEqual(['i_trinity', 'i_bc', 'i_lifeline', 'i_rand']);
  // A hero without a record gets the fighter build, which contains `i_phage`; the owned `i_bc` has
  // used it up.
  expect(idsFor('nobody', 'i_bc')).not.toContain('i_phage');
});

test('a chosen build takes the place of the usual one, after the first item', () => {
  const offers = (...owned: string[]) =>
    buildRecommendedPurchases('pk_jianxian', 0, owned.map(getItemNumericId), {
      chosen: ['i_ie', 'i_ga'],
    }).map(({ itemId }) => itemId);
  // A potion is a consumable and leaves room for the starter, whereas boots count as equipment and
  // rule it out.
  expect([offers('c_hp'), offers('i_boots')]).toEqual([
    ['i_doran_blade', 'i_ie', 'i_ga'],
    ['i_ie', 'i_ga'],
  ]);
});

test.each([
  ['in the jungle the knife', { hasSmite: true, isSupport: false }, 'i_jg'],
  ['as a support the jade', { hasSmite: false, isSupport: true }, 'i_sup1'],
  ['on a lane anything', { hasSmite: false, isSupport: false }, undefined],
])('500 gold buy every hero a first item: %s', (_, place, questItem) => {
  const buyer = { ...place, hasSoldQuestItem: false, hasMana: true };
  for (const heroId of HERO_DATA_TABLE.keys())
    for (const chosen of [[], ['i_ie']]) {
      const [first] = buildRecommendedPurchases(heroId, 500, [], { buyer, chosen });
      // The hero's id is compared too, so that a failure names him. Without a quest item the last
      // value is compared with itself, and only the price matters.
      expect([heroId, first?.affordable, first?.itemId]).toEqual([heroId, true, questItem ?? first?.itemId]);
    }
});

test('offers nothing that the shop would refuse', () => {
  expect(idsFor('lyra', 'i_sup2')).not.toContain('i_sup1');
  expect(idsFor('lyra', 'i_boot_merc')).not.toContain('i_boot_ion');
  const buyer = { hasSmite: false, hasMana: true, hasSoldQuestItem: true };
  // Once the quest item is sold, the first offer must be a starter that the shop still sells to
  // this buyer.
  expect(buildRecommendedPurchases('lyra', 0, [], { buyer })[0]?.itemId).toBe('i_doran_ring');
});

// 1100 gold pay for the better boots at once, 700 only for a part of them, and 100 for neither.
// Five `i_amp` and the blade fill all six slots, so no part is put in front.
test.each([
  [1100, [], ['i_boot_tabi', 'i_trinity']],
  [700, [], ['i_boots', 'i_boot_tabi']],
  [700, ['i_boots'], ['i_cloth', 'i_boot_tabi']],
  [700, Array(5).fill('i_amp'), ['i_boot_tabi', 'i_trinity']],
  [100, [], ['i_boot_tabi', 'i_trinity']],
])('with %i gold and %j, begins with %j on the way to better boots', (gold, owned, first) => {
  const items = ['i_doran_blade', ...owned].map(getItemNumericId);
  const offers = buildRecommendedPurchases('pk_jianxian', gold, items);
  expect(offers.slice(0, 2).map(({ itemId }) => itemId)).toEqual(first);
});

test('takes owned parts off the price', () => {
  const trinity = getItemDef('i_trinity')!;
  // Needs a recipe with at least one part; otherwise the test itself throws.
  const part = trinity.from![0]!;
  const priceWith = (...owned: string[]) =>
    buildRecommendedPurchases('pk_jianxian', 9999, owned.map(getItemNumericId)).find(
      ({ itemId }) => itemId === 'i_trinity',
    );
  expect(priceWith(part)).toMatchObject({ cost: trinity.cost - getItemDef(part)!.cost, affordable: true });
});
