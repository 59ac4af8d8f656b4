import { SKILL_KEY_NAMES_ZH } from '#catalog/skill-labels';
import type { SkillKey } from '#core/model/basics';

const CAST_WORDS: Record<string, string> = { 1: '一段', 2: '二段' };

/** Touch screens have no keys. A letter counts as a key if no other Latin letter is next to it. */
export function comboNotationToZh(text: string): string {
  const alone = (pattern: string) => new RegExp(`(?<![A-Za-z])${pattern}(?![A-Za-z])`, 'g');
  return text
    .replaceAll('EQ闪', '三一闪')
    .replace(alone('EQ'), '三技能接一技能')
    .replace(alone('AA'), '连续普攻')
    .replace(
      alone('([QWER])([12]?)'),
      (_, key: SkillKey, cast: string) => SKILL_KEY_NAMES_ZH[key] + (CAST_WORDS[cast] ?? ''),
    )
    .replace(alone('A'), '普攻');
}
