import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import {
  FACTION_NAMES_EN,
  type HeroRole,
  ROLE_NAMES_ZH,
  type UiHeroRecord,
} from '#catalog/heroes/hero-record';
import { isFoundBy } from '#shared/text/text-search';
import { say } from '#ui/language/i18n';

const ROLE_FILTERS = ['ALL', 'Fighter', 'Assassin', 'Mage', 'Marksman', 'Tank', 'Support'] as const;
export type HeroRoleFilter = HeroRole | 'ALL';

export interface HeroFilter {
  role: HeroRoleFilter;
  search: string;
}

export const NO_FILTER: HeroFilter = { role: 'ALL', search: '' };

export function roleFilterOptions() {
  return ROLE_FILTERS.map((value) => ({
    value,
    label: value === 'ALL' ? say('全部', 'All') : say<string>(ROLE_NAMES_ZH[value], value),
  }));
}

export function filterHeroes({ role, search }: HeroFilter): UiHeroRecord[] {
  return UI_HEROES.filter((hero) => (role === 'ALL' || role === hero.role) && isHeroFoundBy(search, hero));
}

/** Whatever a card says about its hero, in either language, also finds the hero. */
export function isHeroFoundBy(search: string, hero: UiHeroRecord): boolean {
  const { id, role, race, speciesZh, factionZh } = hero;
  return isFoundBy(search, [
    ...[id, hero.nameZh, hero.nameEn, hero.titleZh, hero.titleEn, hero.lanesZh, hero.lanesEn],
    ...[role, ROLE_NAMES_ZH[role], race, speciesZh, factionZh, FACTION_NAMES_EN.get(factionZh)],
  ]);
}
