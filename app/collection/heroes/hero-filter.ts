/*
 * Narrows the hero catalog by role and search text, keeping the catalog's order. A hero has to
 * pass both tests. Callers decide which texts are searched by passing a function such as
 * `chronicleTexts`; without one, `draftTexts` is used.
 */
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import {
  FACTION_NAMES_EN,
  type HeroRole,
  ROLE_NAMES_ZH,
  type UiHeroRecord,
} from '#catalog/heroes/hero-record';
import { isFoundBy } from '#shared/text/text-search';
import { say } from '#ui/language/i18n';

/**
 * The order here is the order of the options in the select.
 */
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

export function filterHeroes(
  { role, search }: HeroFilter,
  textsOf: (hero: UiHeroRecord) => (string | undefined)[] = draftTexts,
): UiHeroRecord[] {
  return UI_HEROES.filter(
    (hero) => (role === 'ALL' || role === hero.role) && isFoundBy(search, textsOf(hero)),
  );
}

/**
 * Holds the role in both languages, so "marksman" and "射手" find the same heroes.
 */
function draftTexts({ id, nameZh, nameEn, titleZh, titleEn, role }: UiHeroRecord) {
  return [id, nameZh, nameEn, titleZh, titleEn, role, ROLE_NAMES_ZH[role]];
}

/** Where heroes are prepared, a search also looks into what their chronicles say about them. */
export function chronicleTexts(hero: UiHeroRecord) {
  // A faction without an English name yields undefined here, which `textsOf` permits.
  const { nameZh, nameEn, titleZh, titleEn, lanesZh, lanesEn, race, speciesZh, factionZh } = hero;
  const names = [nameZh, nameEn, titleZh, titleEn, lanesZh, lanesEn];
  return [...names, race, speciesZh, factionZh, FACTION_NAMES_EN.get(factionZh)];
}
