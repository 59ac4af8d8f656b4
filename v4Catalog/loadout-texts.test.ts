import { expect, it } from 'vitest';
import { formatItemStatLines } from '#catalog/item-texts';
import { KEYSTONE_DESCRIPTIONS } from '#catalog/rune-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { RUNE_KEYSTONES, RUNE_MINORS } from '#core/catalogs/rune-catalog';

it('writes the stats that an item has, in a fixed order', () => {
  const item = { stats: { msPct: 0.125, hp: 0, as: 0.25, ad: 40 } };
  expect(formatItemStatLines(item, true)).toEqual(['+40 攻击', '+25% 攻速', '+13% 移速']);
  expect(formatItemStatLines(item, false)).toEqual(['+40 AD', '+25% AS', '+13% MS']);
});

it('has a line on every rune', () => {
  expect([...RUNE_KEYSTONES, ...RUNE_MINORS].filter(({ id }) => !KEYSTONE_DESCRIPTIONS.has(id))).toEqual([]);
});

it('tells of spells with the numbers that matches use', () => {
  expect(SPELL_INFO.get('s_exhaust')!.descEn).toBe('Slows 40% and reduces enemy damage by 35% for 3s');
  expect(SPELL_INFO.get('s_smite')!.descZh).toContain('600–1200');
});
