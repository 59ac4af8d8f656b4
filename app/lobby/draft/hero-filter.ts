/*
 * Narrows the hero catalog by role and search text, which must both match. The role 'ALL' lets any
 * role pass, and the search covers both names, the Chinese title, the id and the Chinese role
 * name.
 */
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { type HeroRole, ROLE_NAMES_ZH, type UiHeroRecord } from '#catalog/heroes/hero-record';
import { isFoundBy } from '#shared/text/text-search';

export const HERO_ROLE_TABS = ['ALL', 'Fighter', 'Assassin', 'Mage', 'Marksman', 'Tank', 'Support'] as const;

export interface HeroFilter {
  role: HeroRole | 'ALL';
  search: string;
}

export const NO_FILTER: HeroFilter = { role: 'ALL', search: '' };

export function filterHeroes({ role, search }: HeroFilter): UiHeroRecord[] {
  return UI_HEROES.filter(
    (hero) =>
      (role === 'ALL' || role === hero.role) &&
      isFoundBy(search, [hero.nameZh, hero.nameEn, hero.titleZh, hero.id, ROLE_NAMES_ZH[hero.role]]),
  );
}
