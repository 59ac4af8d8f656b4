import { ENGLISH_HEROES } from '#catalog/english/heroes';
import { ENGLISH_SPELLS } from '#catalog/english/spells';
import { SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { fillText, type ScalingWords } from '#core/heroes/data/hero-texts';
import type { SkillKey } from '#core/model/basics';

export type Language = 'zh' | 'en';

/** What a player reads of a skill, a passive or a summoner spell, with the numbers that matches use. */
export interface AbilityText {
  name: string;
  description: string;
}

const ENGLISH_SCALING: ScalingWords = {
  ratios: { adRatio: ' AD', bonusAdRatio: ' bonus AD', apRatio: ' AP', armorRatio: ' bonus armor' },
  bracket: (terms) => ` (${terms.join(', ')})`,
};

/** A hero without English words is described in Chinese. */
export function describeHeroAbility(
  heroId: string,
  key: SkillKey | 'passive',
  language: Language,
): AbilityText | undefined {
  const hero = HERO_DATA_TABLE.get(heroId);
  const skill = key === 'passive' ? undefined : hero?.skills[key];
  const ability = skill ?? hero?.passive;
  if (!ability) return undefined;
  const english = language === 'en' ? ENGLISH_HEROES.get(heroId)?.[key] : undefined;
  if (!english) return { name: ability.name, description: ability.description ?? '' };
  return { name: english[0], description: fillText(english[1], ability.numbers, skill, ENGLISH_SCALING) };
}

export function describeSpell(spellId: string, language: Language): AbilityText | undefined {
  const spell = SUMMONER_SPELLS.get(spellId);
  const english = language === 'en' ? ENGLISH_SPELLS.get(spellId) : undefined;
  return spell && english ? { name: english[0], description: fillText(english[1], spell.params) } : spell;
}
