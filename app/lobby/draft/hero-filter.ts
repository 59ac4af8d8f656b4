import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { type HeroRole, ROLE_NAMES_ZH, type UiHeroRecord } from '#catalog/heroes/hero-record';

export const HERO_ROLE_TABS = ['ALL', 'Fighter', 'Assassin', 'Mage', 'Marksman', 'Tank', 'Support'] as const;

export interface HeroFilter {
  role: HeroRole | 'ALL';
  search: string;
}

export const NO_FILTER: HeroFilter = { role: 'ALL', search: '' };

export function filterHeroes({ role, search }: HeroFilter): UiHeroRecord[] {
  const sought = search.trim().toLowerCase();
  return UI_HEROES.filter((hero) => {
    const words = [hero.nameZh, hero.nameEn, hero.titleZh, hero.id, ROLE_NAMES_ZH[hero.role]];
    return (
      (role === 'ALL' || role === hero.role) && words.some((word) => word.toLowerCase().includes(sought))
    );
  });
}
