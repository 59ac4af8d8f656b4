import { botMemory } from '#core/bots/awareness/bot-memory';
import { staysInRing } from '#core/bots/awareness/ring-sense';
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import { canTakeCamp } from '#core/bots/jungle/monster-odds';
import { dist } from '#core/kernel/geometry';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A jungler keeps the times of its camps in its head, and is there when they come back. */

/** So long a jungler stands before an empty camp; for more time it finds another use. */
const PATIENCE_SEC = 5;

/**
 * How far an own camp is, as a way: one that is not back yet lies as far as the hero would walk until then. Nothing
 * while it is too early to set out, or no use.
 */
export function wayToCamp(world: World, hero: Unit, camp: MapCampSite): number | undefined {
  if (!isWorthTheRisk(world, hero, camp)) return undefined;
  const way = dist(hero.x, hero.y, camp.pos.x, camp.pos.y);
  const wait = secondsUntilBack(world, hero, camp);
  const { ms } = hero.stats;
  return (wait - PATIENCE_SEC) * ms <= way ? Math.max(way, wait * ms) : undefined;
}

const CLEAR_SEC = 30;

/** Who can go home to heal fights a camp to the last of its health; anybody else has to live with what is left. */
function isWorthTheRisk(world: World, hero: Unit, { id, pos }: MapCampSite): boolean {
  if (world.mode.allowRecall) return true;
  return staysInRing(world, pos.x, pos.y, CLEAR_SEC) && canTakeCamp(world, hero, id);
}

/** The way to the nearest own camp that is worth setting out for; infinite without one. */
export function wayToNextCamp(world: World, hero: Unit): number {
  let least = Number.POSITIVE_INFINITY;
  for (const camp of world.map.camps) {
    if (camp.team === hero.team) least = Math.min(least, wayToCamp(world, hero, camp) ?? least);
  }
  return least;
}

/** A camp that the enemy has taken unseen has no timer: the jungler looks again after this time. */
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
