/*
 * Compares the effect texts of the shop's wares with their beast notes and lists the ids of those
 * that lack a needed note.
 */
import { expect, test } from 'vitest';
import { beastNotesOf } from '#adventure/common/beast-notes';
import { SHOP_SHELVES } from '#adventure/common/shop-shelves';
import { formatItemEffectLines } from '#catalog/item-texts';

test('the shop says which promises of its wares beasts do not let come true', () => {
  const wares = new Set(SHOP_SHELVES.flatMap(({ wares }) => wares('pk_jianxian')));
  const silent = [...wares].filter((ware) => {
    // Without `active`, only the remaining effects count as promises; the notes below still cover
    // the active.
    const promise = formatItemEffectLines({ ...ware, active: undefined }, true).join();
    const notes = beastNotesOf(ware).join();
    return (
      (/受到的?(普攻|暴击)/.test(promise) && !notes.includes('普攻')) ||
      (/(敌方|击杀)英雄|击杀一个小兵/.test(promise) && !notes.includes('妖兽'))
    );
  });
  expect(silent.map(({ id }) => id)).toEqual([]);
});
