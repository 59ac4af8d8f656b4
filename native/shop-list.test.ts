/*
 * Builds the shop list for one hero with different bags, gold and quest states, and compares the
 * item offered for the next buy with the one at the top of the list.
 */
import { expect, test } from 'vitest';
import { blankHeroDetail } from '#battle/client/hero-hud-detail';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { buildHostShopList } from '#native/shop-list';

// After the label, a row holds the items in the bag, changes to the hero's detail, the item on
// offer and the first one listed. The last two differ when nothing can be bought, as with a full
// bag.
test.each([
  ['the first step', [], { gold: 500 }, 'i_sup1', 'i_sup1'],
  ['nothing outside the shop', [], { gold: 500, inShopZone: false }, undefined, 'i_sup1'],
  [
    'no second boots, and no beginner stone beside the grown one',
    ['i_sup2', 'i_boot_merc'],
    {},
    'i_redemption',
    'i_redemption',
  ],
  ['nothing of a quest that was given up', [], { hasSoldQuestItem: true }, 'i_doran_ring', 'i_doran_ring'],
  ['the part that the gold pays', ['i_sup2'], { gold: 400 }, 'i_boots', 'i_boots'],
  ['nothing for a full bag', Array(6).fill('i_long'), {}, undefined, 'i_boot_ion'],
  [
    'what the parts in a full bag make',
    ['i_boots', ...Array(5).fill('i_long')],
    {},
    'i_boot_ion',
    'i_boot_ion',
  ],
])('the button for the next buy offers %s', (_, items, changes, expected, first) => {
  const detail = { ...blankHeroDetail(), heroId: 'lyra', gold: 9000, inShopZone: true, ...changes };
  // Gives seven slots whatever the row holds, with 0 for an empty one.
  const bag = Array.from({ length: 7 }, (_, slot) => (items[slot] ? getItemNumericId(items[slot]) : 0));
  const { shop, shopItems } = buildHostShopList({ ...detail, items: bag }, ['s_flash', 's_exhaust']);
  expect(shop?.itemId).toBe(expected);
  expect(shopItems.find(({ canBuy }) => canBuy)?.itemId).toBe(expected);
  // What the hero may not own would stand at the top of the list for the whole match.
  expect(shopItems[0]?.itemId).toBe(first);
});
