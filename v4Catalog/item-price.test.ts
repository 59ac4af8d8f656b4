/*
 * Checks the shop price of an item against small inventories, including recipes with owned parts
 * and enchantments for boots.
 */
import { expect, it } from 'vitest';
import { computeEffectiveItemCost } from '#catalog/item-price';
import { getItemNumericId } from '#core/catalogs/item-catalog';

const NEVER = Number.POSITIVE_INFINITY;

// Each row gives a bag, the wanted item, the enchantment of the second slot and the expected
// result. For i_dirk at 1100, one i_long worth 350 leaves 750.
it.each([
  ['an unknown item', ['i_long'], 'nothing', undefined, [NEVER, 0, []]],
  ['an item without parts', ['i_long'], 'i_long', undefined, [350, 0, []]],
  ['one of two equal parts', ['', 'i_long'], 'i_dirk', undefined, [750, 350, [1]]],
  ['the parts of a missing part', ['i_ruby', 'i_long'], 'i_bc', undefined, [2200, 800, [1, 0]]],
  ['a part beyond the sixth slot', ['', '', '', '', '', '', 'i_long'], 'i_dirk', undefined, [1100, 0, []]],
  ['an enchant on plain boots', ['i_boots'], 'i_ench_alac', undefined, [NEVER, 0, []]],
  ['a first enchant', ['', 'i_boot_tabi'], 'i_ench_alac', undefined, [450, 0, [1]]],
  ['the same enchant again', ['', 'i_boot_tabi'], 'i_ench_alac', 'i_ench_alac', [NEVER, 0, [1]]],
  ['a cheaper enchant', ['', 'i_boot_tabi'], 'i_ench_alac', 'i_ench_capt', [0, 600, [1]]],
] as const)('prices %s', (_, bag, itemId, enchant, [effectiveCost, discount, matchedSlots]) => {
  const price = computeEffectiveItemCost(bag.map(getItemNumericId), itemId, [null, enchant]);
  // The order of matchedSlots counts too: [1, 0] would fail as [0, 1].
  expect(price).toEqual({ effectiveCost, discount, matchedSlots });
});
