/*
 * Holds the texts on the mode cards against the rules of the game, so that no card promises a
 * figure its mode doesn't give. Numbers are picked out of the texts by pattern and compared with
 * `getModeRules`, and the English names with `modeNames`.
 */
import { expect, it } from 'vitest';
import { MODE_CARDS, modeNames } from '#catalog/mode-cards';
import { getModeRules } from '#core/map/mode-rules';
import { ENTERTAINMENT_MODE_CARDS } from './mode-cards';

it('promises the gold, levels and growth that a mode gives', () => {
  const figures = [
    ['startingGold', /([\d,]+) ?(?:金|g\b|starting gold)/g],
    ['startingLevel', /([\d]+) 级|Lv(\d+)/g],
    ['goldMult', /([\d.]+)(?: 倍|x) ?(?:金币|经济|成长|gold|economy|growth)/g],
  ] as const;
  // '1400g' fills the first group. 'Lv3' leaves it undefined and fills the second, hence the
  // fallback to `other`. A comma as in '1,400' is dropped before the conversion.
  const told = [...MODE_CARDS, ...ENTERTAINMENT_MODE_CARDS].flatMap((card) =>
    figures.flatMap(([rule, figure]) =>
      [...Object.values(card).join(' | ').matchAll(figure)].map(([words, one, other]) => ({
        mode: card.id,
        words,
        promised: Number((one ?? other)!.replace(',', '')),
        given: getModeRules(card.id)[rule],
      })),
    ),
  );
  // Without this, patterns that no longer match anything would leave an empty list, and the next
  // check would pass.
  expect(told.length).toBeGreaterThan(15);
  expect(told.filter(({ promised, given }) => promised !== given)).toEqual([]);
});

it.each(MODE_CARDS)('calls $id by the name on its card', ({ id, nameEn }) => {
  expect(modeNames(id)[1]).toBe(nameEn);
});
