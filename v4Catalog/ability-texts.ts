/*
 * Finds a hero's skill or passive by id and key and returns its words in the chosen language.
 * Chinese comes straight from the hero data, while an English template is filled with the numbers
 * of that same data, so both languages follow a balance change.
 */
import { ENGLISH_HEROES } from '#catalog/english/heroes';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { fillText, type SkillWords } from '#core/heroes/data/hero-texts';
import type { SkillKey } from '#core/model/basics';

export type Language = 'zh' | 'en';

/** Name and description of a skill or passive, including the numbers used in matches. */
export interface AbilityText {
  name: string;
  description: string;
}

const ENGLISH_WORDS: SkillWords = {
  ratios: { adRatio: ' AD', bonusAdRatio: ' bonus AD', apRatio: ' AP', armorRatio: ' bonus armor' },
  // The leading space belongs to the bracket, so the terms a and b become " (a, b)" and can follow
  // a number directly.
  bracket: (terms) => ` (${terms.join(', ')})`,
  stopsAtWalls: ' The dash stops at walls.',
};

/** Heroes without English texts are described in Chinese. */
export function describeHeroAbility(
  heroId: string,
  key: SkillKey | 'passive',
  language: Language,
): AbilityText | undefined {
  const hero = HERO_DATA_TABLE.get(heroId);
  const skill = key === 'passive' ? undefined : hero?.skills[key];
  // For the passive, skill is undefined, which leads here to the hero's passive and later tells
  // fillText that there is no skill. An unknown hero gives undefined.
  const ability = skill ?? hero?.passive;
  if (!ability) return undefined;
  const english = language === 'en' ? ENGLISH_HEROES.get(heroId)?.[key] : undefined;
  if (!english) return { name: ability.name, description: ability.description ?? '' };
  return { name: english[0], description: fillText(english[1], ability.numbers, skill, ENGLISH_WORDS) };
}
