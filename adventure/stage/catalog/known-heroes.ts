import type { HeroData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

/** The heroes of a player's companions, in the order in which they join. */
export const stageAllyHeroes: readonly string[] = ['pk_jianxian', 'vagner', 'lyra'];

/** Former ids of renamed heroes; none has been renamed yet. */
const HERO_ALIASES: ReadonlyMap<string, string> = new Map();

/** An id that names no hero gives the first one. */
export function getKnownHeroDef(heroId: string): HeroData {
  return (
    HERO_DATA_TABLE.get(heroId) ??
    HERO_DATA_TABLE.get(HERO_ALIASES.get(heroId) ?? '') ??
    HERO_DATA_TABLE.values().next().value!
  );
}

export function resolveKnownHeroId(heroId: string): string {
  return getKnownHeroDef(heroId).id;
}
