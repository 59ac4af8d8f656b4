import { botMemory } from '#core/bots/awareness/bot-memory';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import { canTakeCamp } from '#core/bots/jungle/monster-odds';
import { dist } from '#core/kernel/geometry';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Junglers remember when their camps respawn, and arrive at that time. */

/** How long a jungler waits at an empty camp; for longer times it does something else. */
const PATIENCE_SEC = 5;

/**
 * Distance to an own camp, where waiting for its respawn counts as walking. Undefined if it is too early to
 * go there or not worth it.
 */
export function wayToCamp(world: World, hero: Unit, camp: MapCampSite): number | undefined {
  if (!isWorthTheRisk(world, hero, camp)) return undefined;
  const way = dist(hero.x, hero.y, camp.pos.x, camp.pos.y);
  const wait = secondsUntilBack(world, hero, camp);
  const { ms } = hero.stats;
  return (wait - PATIENCE_SEC) * ms <= way ? Math.max(way, wait * ms) : undefined;
}

const CLEAR_SEC = 30;

/** Heroes who can recall to heal may use all their health for a camp; others must keep enough. */
function isWorthTheRisk(world: World, hero: Unit, { id, pos }: MapCampSite): boolean {
  if (world.mode.allowRecall) return true;
  return staysInRing(world, pos.x, pos.y, CLEAR_SEC) && canTakeCamp(world, hero, id);
}

/** Distance to the nearest own camp worth walking to; infinite if there is none. */
export function wayToNextCamp(world: World, hero: Unit): number {
  let least = Number.POSITIVE_INFINITY;
  for (const camp of world.map.camps) {
    if (camp.team === hero.team) least = Math.min(least, wayToCamp(world, hero, camp) ?? least);
  }
  return least;
}

/**
 * If the enemy took a camp unseen, its respawn time is unknown, so the jungler checks again after this
 * time.
 */
const LOOK_AGAIN_SEC = 100;

function secondsUntilBack(world: World, hero: Unit, { id, team, pos }: MapCampSite): number {
  const { vision, timeSec: now } = world;
  const memory = botMemory(hero);
  memory._campLookAgainAt ??= new Map();
  const lookAgainAt = memory._campLookAgainAt;
  const respawnAt = isCampKnownAlive(world, team, id) ? now : vision.teams[team].knownCampRespawnAt.get(id);
  if (respawnAt !== undefined) {
    lookAgainAt.delete(id);
    return Math.max(0, respawnAt - now);
  }
  const dueAt = lookAgainAt.get(id);
  if (dueAt !== undefined && (now < dueAt || !vision.isPointVisibleToTeam(team, pos.x, pos.y))) {
    return Math.max(0, dueAt - now);
  }
  lookAgainAt.set(id, now + LOOK_AGAIN_SEC);
  return LOOK_AGAIN_SEC;
}
