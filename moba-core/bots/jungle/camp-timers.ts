import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import { dist } from '#core/kernel/geometry';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const CLEAR_SEC = 30;

/** Distance to an own camp; undefined if it is dead, as far as the team knows, or about to burn. */
export function wayToCamp(world: World, hero: Unit, { id, team, pos }: MapCampSite): number | undefined {
  const { x, y } = pos;
  if (!isCampKnownAlive(world, team, id) || !staysInRing(world, x, y, CLEAR_SEC)) return undefined;
  return dist(hero.x, hero.y, x, y);
}

/** Distance to the nearest own camp worth walking to; infinite if there is none. */
export function wayToNextCamp(world: World, hero: Unit): number {
  let least = Number.POSITIVE_INFINITY;
  for (const camp of world.map.camps) {
    if (camp.team === hero.team) least = Math.min(least, wayToCamp(world, hero, camp) ?? least);
  }
  return least;
}
