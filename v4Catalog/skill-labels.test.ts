/*
 * Checks the English range labels and the stripping of name prefixes by calling both functions
 * directly.
 */
import { expect, test } from 'vitest';
import { formatSkillRange, stripSkillNamePrefix } from '#catalog/skill-labels';

// Rounding comes before duplicates are dropped, so 599.6 and 600.2 merge into one 600.
test.each([
  [[599.6, 600.2], '600'],
  [[600, 650, 600], '600 / 650'],
  [[0], 'Self'],
  [-1, 'Self'],
  [25_000, 'Global'],
])('the range %j reads %s', (range, text) => {
  expect(formatSkillRange(range, false)).toBe(text);
});

test('a description loses only its own name with a colon or dot', () => {
  expect(stripSkillNamePrefix(' 剑气： 斩出一道剑气', '剑气')).toBe('斩出一道剑气');
  expect(stripSkillNamePrefix('剑气 · 斩出一道剑气', '剑气')).toBe('斩出一道剑气');
  expect(stripSkillNamePrefix('剑气纵横', '剑气')).toBe('剑气纵横');
  expect(stripSkillNamePrefix(': a', '')).toBe(': a');
});
