/*
 * Checks that skill keys turn into skill numbers in both languages, including joined keys and
 * stages.
 */
import { expect, test } from 'vitest';
import { formatComboNotation } from '#catalog/combo-notation';

test('keys are replaced by the words of a touch screen, and other words remain', () => {
  expect(formatComboNotation('EQ闪 → R2', true)).toBe('3技能+1技能闪 → 大招二段');
  // The R of "Rend" stays because a letter follows it, while Q1 becomes S1 plus the stage -1.
  expect(formatComboNotation('Q1 Rend, then W', false)).toBe('S1-1 Rend, then S2');
});
