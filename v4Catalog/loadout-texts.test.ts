/*
 * Guards the texts of items, runes and spells against drifting from the game data.
 */
import { expect, it } from 'vitest';
import { formatItemStatLines } from '#catalog/item-texts';
import { KEYSTONE_DESCRIPTIONS } from '#catalog/rune-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { RUNE_KEYSTONES, RUNE_MINORS } from '#core/catalogs/rune-catalog';
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';

it('writes the stats that an item has, in a fixed order', () => {
  // The keys are shuffled on purpose, so the expected order can only come from the formatter.
  const item = { stats: { msPct: 0.125, hp: 0, as: 0.25, ad: 40 } };
  expect(formatItemStatLines(item, true)).toEqual(['+40 攻击', '+25% 攻速', '+13% 移速']);
  expect(formatItemStatLines(item, false)).toEqual(['+40 AD', '+25% AS', '+13% MS']);
});

it('has a line on every rune', () => {
  expect([...RUNE_KEYSTONES, ...RUNE_MINORS].filter(({ id }) => !KEYSTONE_DESCRIPTIONS.has(id))).toEqual([]);
});

it.each(Object.entries(SPELL_PARAMS))('tells of %s with the numbers that matches use', (id, params) => {
  // A parameter of 0.15 may be told as 0.15 or as 15.
  const known = Object.values(params).flatMap((value) => [value, Math.round(100 * value)]);
  const { descZh, descEn } = SPELL_INFO.get(id)!;
  const told = [...`${descZh} ${descEn}`.matchAll(/\d+(\.\d+)?/g)].map(([number]) => Number(number));
  // Every number told must be known, but a parameter may go unmentioned.
  expect(known).toEqual(expect.arrayContaining(told));
});
