import type { HeroData } from '#core/heroes/data/hero-data';

/** Every hero that is described as data; the order is that in which lists show unregistered ones. */
const HEROES: readonly HeroData[] = [];

export const HERO_DATA_TABLE: ReadonlyMap<string, HeroData> = new Map(HEROES.map((hero) => [hero.id, hero]));
