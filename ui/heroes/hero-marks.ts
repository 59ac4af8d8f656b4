/*
 * Holds the badge texts and role colours of the hero tiles, and derives a hero's rarity from its
 * difficulty and skins.
 */
import type { HeroRole, SkinTier, UiHeroRecord } from '#catalog/heroes/hero-record';

export type HeroCardRarity = SkinTier;

export const HERO_RARITY_BADGES: Readonly<
  Record<Exclude<HeroCardRarity, 'classic'>, { zh: string; en: string }>
> = {
  epic: { zh: '史诗', en: 'EPIC' },
  legendary: { zh: '传说', en: 'LEGEND' },
  collector: { zh: '典藏', en: 'MYTHIC' },
};

export const ROLE_ACCENT_COLORS: Readonly<Record<HeroRole, string>> = {
  Fighter: '#f59e0b',
  Assassin: '#ec4899',
  Mage: '#a855f7',
  Marksman: '#38bdf8',
  Tank: '#34d399',
  Support: '#2dd4bf',
};

/** Heroes that are hard to play get the highest rarity, whatever skins they have. */
export function rarityOfHero({ difficulty, skins }: UiHeroRecord): HeroCardRarity {
  if (difficulty >= 3) return 'collector';
  // A hero without skins ends up as 'epic', since `some` is false for an empty list; 'classic' is
  // never returned.
  return skins.some(({ tier }) => tier === 'legendary') ? 'legendary' : 'epic';
}
