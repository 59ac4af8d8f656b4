import type { TextPair } from '#shared/text/text-pair';

const SKILL_WORDS: Record<string, TextPair> = {
  Q: ['1技能', 'S1'],
  W: ['2技能', 'S2'],
  E: ['3技能', 'S3'],
  R: ['大招', 'Ult'],
};
const STAGE_WORDS: Record<string, TextPair> = {
  '': ['', ''],
  1: ['一段', '-1'],
  2: ['二段', '-2'],
};

/** A skill's default key, but not a letter within a word. */
export const LONE_SKILL_KEY = /(?<![A-Za-z0-9])[QWER](?![A-Za-z0-9])/g;

/**
 * Texts refer to skills by their default keys. Returns the text with the player's own keys, listed in the order
 * of the skills, or with skill numbers if there are none, as on touch screens.
 */
export function tellSkillKeys(text: string, ownKeys: readonly string[] | undefined, zh: boolean): string {
  return ownKeys ? nameOwnSkillKeys(text, ownKeys) : formatComboNotation(text, zh);
}

/** Replaces the default keys of the four skills by the player's own, which are listed in the same order. */
export function nameOwnSkillKeys(text: string, keys: readonly string[]): string {
  return text.replace(LONE_SKILL_KEY, (key) => keys['QWER'.indexOf(key)] || key);
}

/** Replaces key letters by skill numbers, for players with a touch screen. */
export function formatComboNotation(text: string, zh: boolean): string {
  const language = zh ? 0 : 1;
  return text
    .replace(/(?<![A-Za-z])EQ(?![A-Za-z])/g, 'E+Q')
    .replace(
      /(?<![A-Za-z])([QWER])([12]?)(?![A-Za-z])/g,
      (_, key: string, stage: string) => SKILL_WORDS[key]![language] + STAGE_WORDS[stage]![language],
    );
}
