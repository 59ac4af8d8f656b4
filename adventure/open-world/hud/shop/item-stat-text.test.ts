/*
 * Guards against a stat that STAT_PHRASES does not know, by comparing the number of phrases with
 * the number of stats.
 */
import { expect, test } from 'vitest';
import { itemStatText } from '#adventure/open-world/hud/shop/item-stat-text';
import { SHOP_SHELVES } from '#adventure/stage/arena/shop-shelves';

test('the shop tells every stat that an item gives', () => {
  const wares = SHOP_SHELVES.flatMap(({ wares }) => wares('pk_jianxian'));
  const silent = wares.filter((item) => {
    // Collecting ids instead of counting makes a failure name the items.
    const told = itemStatText(item).split(' · ').filter(Boolean);
    return told.length !== Object.keys(item.stats).length;
  });
  expect(silent.map(({ id }) => id)).toEqual([]);
});
