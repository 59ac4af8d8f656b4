import type { CatalogHero } from '#core/heroes/data/hero-data';

/** Further heroes that a match can be opened to; none ship at present. */
export const CATALOG_HEROES: readonly CatalogHero[] = [];

export const CATALOG_HERO_IDS: readonly string[] = CATALOG_HEROES.map((hero) => hero.id);

/** Of two records with one id the later counts. */
const HERO_BY_ID: ReadonlyMap<unknown, CatalogHero> = new Map(CATALOG_HEROES.map((hero) => [hero.id, hero]));

export function isCatalogHeroId(value: unknown): value is string {
  return typeof value === 'string' && HERO_BY_ID.has(value);
}

export function getCatalogHero(heroId: string | null | undefined): CatalogHero | undefined {
  return heroId ? HERO_BY_ID.get(heroId) : undefined;
}
