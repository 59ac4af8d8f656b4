import type { HeroClass } from '#core/heroes/data/hero-data';

export type HeroRole = 'Fighter' | 'Assassin' | 'Mage' | 'Marksman' | 'Tank' | 'Support';

/** The English name of a role is its key. */
export const ROLE_NAMES_ZH: Readonly<Record<HeroRole, HeroClass>> = {
  Fighter: '战士',
  Assassin: '刺客',
  Mage: '法师',
  Marksman: '射手',
  Tank: '坦克',
  Support: '辅助',
};

export function roleOfClass(heroClass: HeroClass): HeroRole {
  return (Object.keys(ROLE_NAMES_ZH) as HeroRole[]).find((role) => ROLE_NAMES_ZH[role] === heroClass)!;
}

/** The roles of a hero definition, which are written in either language, as English words in lower case. */
export function roleWordsOf({ roles }: { roles: readonly string[] }): string[] {
  return roles.map((role) => (roleOfClass(role as HeroClass) ?? role).toLowerCase());
}
