/*
 * Checks how guide texts and combo steps name skills for touch players and for players with
 * changed keys.
 */
import { expect, test } from 'vitest';
import {
  formatSkillSlotLabel,
  humanizeSkillKeysZh,
  tellGuide,
} from '#app/battle/panels/skill-details/key-words';
import { rebindKey } from '#shared/input/keybinds';

test('for touch controls, guides refer to skills by number', () => {
  // AOE has to survive: its E is part of a word, not a skill key.
  expect(humanizeSkillKeysZh('主 Q 副满 E，有 R 点 R；破军（R）接 W，AOE', true)).toBe(
    '主1技能 副3技能，有大点大；破军（终极绝技）接 2技能，AOE',
  );
  const labels = (zh: boolean) => ['Q', 'A', 'R2', 'E+Q'].map((key) => formatSkillSlotLabel(key, true, zh));
  expect(labels(true)).toEqual(['一技能', '普攻', '大招②', '3技能+1技能']);
  expect(labels(false)).toEqual(['S1', 'AA', 'Ult-2', 'S3+S1']);
});

test('players who swapped skill keys read their own in guides', () => {
  // E was taken already, so rebinding Q to it swaps the two keys.
  const keybinds = rebindKey({}, 'skill_q', 'KeyE');
  expect(tellGuide('主 Q 副 E，AOE', { isMobile: false, keybinds }, true)).toBe('主 E 副 Q，AOE');
});
