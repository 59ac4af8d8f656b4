import { getHeroDef } from '#core/heroes/hero-lookup';

export {
  getHeroDef as getKnownHeroDef,
  resolveHeroId as resolveKnownHeroId,
} from '#core/heroes/hero-lookup';

/** Items also give mana to heroes who have no use for it. Their bar would always be empty, as if it were spent. */
export function shownMaxMp({ heroId, maxMp }: { heroId: string; maxMp: number }): number {
  return getHeroDef(heroId).resourceType === 'none' ? 0 : maxMp;
}
