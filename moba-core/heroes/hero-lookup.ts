import type { HeroData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

/** Heroes that use the data of another one. */
export const HERO_ID_ALIASES: ReadonlyMap<string, string> = new Map();

const FIRST_HERO: HeroData = [...HERO_DATA_TABLE.values()][0]!;

/** Converts an id from a save or server into an existing one. */
export function resolveHeroId(heroId: string | null | undefined): string {
  return getHeroDef(heroId).id;
}

/** Unknown ids return the first hero of the table. */
export function getHeroDef(heroId: string | null | undefined): HeroData {
  return (heroId && HERO_DATA_TABLE.get(HERO_ID_ALIASES.get(heroId) ?? heroId)) || FIRST_HERO;
}
