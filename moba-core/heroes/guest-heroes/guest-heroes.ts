import type { CatalogHero } from '#core/heroes/guest-heroes/catalog-hero';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';

/*
 * Heroes that a server may field beyond our own roster. None ship at present: whatever stands in this folder, and in
 * those of the same name on other floors, is seen by no player until one of these lists has a row.
 */

/** Available in every match, like the heroes of the roster. */
export const HERO_TEMPLATES: readonly HeroTemplate[] = [];

/** Available only in matches that enable them. */
export const CATALOG_HEROES: readonly CatalogHero[] = [];

export const GUEST_HEROES: readonly (HeroTemplate | CatalogHero)[] = [...HERO_TEMPLATES, ...CATALOG_HEROES];

export const HERO_TEMPLATE_IDS: readonly string[] = HERO_TEMPLATES.map((hero) => hero.id);

export const CATALOG_HERO_IDS: readonly string[] = CATALOG_HEROES.map((hero) => hero.id);

/** Looks of template heroes by hero id. */
export const HERO_TEMPLATE_VISUALS: ReadonlyMap<string, Pick<HeroTemplate, 'vfxTheme'>> = new Map(
  HERO_TEMPLATES.map(({ id, vfxTheme }) => [id, { vfxTheme }]),
);

/** If two records have the same id, the later one counts. */
const CATALOG_HERO_BY_ID: ReadonlyMap<unknown, CatalogHero> = new Map(
  CATALOG_HEROES.map((hero) => [hero.id, hero]),
);

export function isTemplateHeroId(value: unknown): value is string {
  return typeof value === 'string' && HERO_TEMPLATE_IDS.includes(value);
}

export function isCatalogHeroId(value: unknown): value is string {
  return typeof value === 'string' && CATALOG_HERO_BY_ID.has(value);
}

export function getCatalogHero(heroId: string | null | undefined): CatalogHero | undefined {
  return heroId ? CATALOG_HERO_BY_ID.get(heroId) : undefined;
}
