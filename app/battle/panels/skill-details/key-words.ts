/*
 * Rewrites skill keys in guide texts and combo steps into what the player has in front of him.
 * Guides pass through tellGuide, which first puts Chinese touch wording in place and then hands
 * the rest to tellSkillKeys; combo steps are converted one by one in formatSkillSlotLabel.
 */
import { LONE_SKILL_KEY, tellSkillKeys } from '#catalog/combo-notation';
import { SKILL_KEY_NAMES_ZH } from '#catalog/skill-labels';
import type { SkillKey } from '#core/model/basics';
import { type KeybindMap, skillKeyLabels } from '#shared/input/keybinds';

/* Guides mention the default keys. Players read their own keys, or skill numbers on touch screens. */

const SHORT_NAMES = {
  zh: { Q: '1技能', W: '2技能', E: '3技能', R: '大招' },
  en: { Q: 'S1', W: 'S2', E: 'S3', R: 'Ult' },
};

export function tellGuide(
  text: string,
  { isMobile, keybinds }: { isMobile: boolean; keybinds: KeybindMap },
  zh: boolean,
): string {
  const guide = humanizeSkillKeysZh(text, isMobile && zh);
  // Touch players have no keys to read, so no labels are passed for them.
  return tellSkillKeys(guide, isMobile ? undefined : skillKeyLabels(keybinds), zh);
}

export function humanizeSkillKeysZh(text: string, apply: boolean): string {
  if (!apply) return text;
  // Whole phrases go before lone keys. If LONE_SKILL_KEY ran first, the R in 有 R 点 R would already
  // be 大招 and the phrase would no longer match. 副满 E loses its 满 and becomes 副3技能.
  return text
    .replace(
      /（([QWER])）/g,
      (_, key: SkillKey) => `（${key === 'R' ? '终极绝技' : SKILL_KEY_NAMES_ZH[key]}）`,
    )
    .replace(/主\s*([QWE])/g, (_, key: SkillKey) => `主${SHORT_NAMES.zh[key]}`)
    .replace(/副\s*满?\s*([QWE])/g, (_, key: SkillKey) => `副${SHORT_NAMES.zh[key]}`)
    .replace(/有\s*R\s*点\s*R/g, '有大点大')
    .replace(LONE_SKILL_KEY, (key) => SHORT_NAMES.zh[key as SkillKey]);
}

/** Returns the text for one step of a combo. */
export function formatSkillSlotLabel(notation: string, isTouch: boolean, zh: boolean): string {
  if (!isTouch) return notation;
  if (notation === 'A') return zh ? '普攻' : 'AA';
  // Only a step that is a single key gets the full name, such as 一技能. Within a combination the
  // short names are used: E+Q becomes 3技能+1技能.
  if (zh && /^[QWER]$/.test(notation)) return SKILL_KEY_NAMES_ZH[notation as SkillKey];
  const names = SHORT_NAMES[zh ? 'zh' : 'en'];
  // A digit after a key is the number of the cast: R2 becomes 大招② or Ult-2. The lookarounds leave
  // keys inside longer words or numbers alone.
  return notation
    .replace(
      /(?<![A-Za-z])([QWER])([123])(?![A-Za-z0-9])/g,
      (_, key: SkillKey, cast: string) => names[key] + (zh ? '①②③'[Number(cast) - 1] : `-${cast}`),
    )
    .replace(LONE_SKILL_KEY, (key) => names[key as SkillKey]);
}
