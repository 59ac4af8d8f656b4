/*
 * Pins which letters and digits of a combo become words and which stay as they are.
 */
import { expect, test } from 'vitest';
import { comboNotationToZh } from '#app/battle/loading/combo-words';

test.each([
  ['EQ闪接R', '三一闪接大招'],
  ['AA接Q2', '连续普攻接一技能二段'],
  ['QE AAA', 'QE AAA'],
  ['W1A', '二技能1普攻'],
  ['Q12', '一技能一段2'],
])('%s reads %s', (notation, words) => expect(comboNotationToZh(notation)).toBe(words));
