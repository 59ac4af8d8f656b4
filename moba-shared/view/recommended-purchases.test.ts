import { expect, test } from 'vitest';
import { getItemDef, getItemNumericId } from '#core/content/catalogs/item-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { buildRecommendedPurchases } from '#shared/view/recommended-purchases';

const idsFor = (heroId: string, ...owned: string[]): string[] =>
  buildRecommendedPurchases(heroId, 0, owned.map(getItemNumericId)).map(({ itemId }) => itemId);

test('leaves out what is owned or went into something owned', () => {
  expect(idsFor('pk_jianxian', 'i_boot_tabi')).toEqual([
    'i_doran_blade',
    'i_trinity',
    'i_bc',
    'i_lifeline',
    'i_rand',
  ]);
  expect(idsFor('nobody', 'i_boot_tabi')).not.toContain('i_boots');
  expect(idsFor('nobody', 'i_bc')).not.toContain('i_phage');
});

test("a chosen build follows the hero's first purchase, which is not offered again after a finished item", () => {
  const offers = (...owned: string[]) =>
    buildRecommendedPurchases('pk_jianxian', 0, owned.map(getItemNumericId), {
      chosen: ['i_ie', 'i_ga'],
    }).map(({ itemId }) => itemId);
  expect([offers(), offers('i_ie')]).toEqual([['i_doran_blade', 'i_ie', 'i_ga'], ['i_ga']]);
});

test.each(['libai', 'pk_jianxian'])('%s starts with the jungle blade only if he brings Smite', (heroId) => {
  expect(idsFor(heroId)[0]).toBe('i_doran_blade');
  const buyer = { hasSmite: true, hasMana: true };
  const first = (...owned: string[]) =>
    buildRecommendedPurchases(heroId, 500, owned.map(getItemNumericId), { buyer })[0]!.itemId;
  // Once sold to make room, it is not offered again.
  expect([first(), first('i_bc')]).toEqual(['i_jg', 'i_boot_tabi']);
});

test.each([
  ['lyra', 'mid', 'i_doran_ring'],
  ['lyra', 'support', 'i_sup1'],
  ['valeria_hex_sheriff', 'support', 'i_sup1'],
] as const)('%s on the lane "%s" starts with %s', (heroId, lane, itemId) => {
  expect(buildRecommendedPurchases(heroId, 500, [], { lane })[0]?.itemId).toBe(itemId);
});

test.each([...HERO_DATA_TABLE.values()])(
  '$id is offered what the shop advises',
  ({ id, recommendedBuild }) => {
    const { starter, boots, core } = recommendedBuild!;
    const buyer = { hasSmite: starter![0] === 'i_jg', hasMana: true };
    const offers = buildRecommendedPurchases(id, 0, [], { buyer }).map(({ itemId }) => itemId);
    expect(offers).toEqual(expect.arrayContaining([starter![0], boots![0], ...core!]));
  },
);

test('offers nothing that the shop would refuse', () => {
  expect(idsFor('lyra', 'i_sup2')).not.toContain('i_sup1');
  expect(idsFor('lyra', 'i_boot_merc')).not.toContain('i_boot_ion');
});

test('takes owned parts off the price', () => {
  const trinity = getItemDef('i_trinity')!;
  const part = trinity.from![0]!;
  const priceWith = (...owned: string[]) =>
    buildRecommendedPurchases('pk_jianxian', 9999, owned.map(getItemNumericId)).find(
      ({ itemId }) => itemId === 'i_trinity',
    );
  expect(priceWith(part)).toMatchObject({ cost: trinity.cost - getItemDef(part)!.cost, affordable: true });
});
