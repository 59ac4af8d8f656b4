import { dist, distSq } from '#core/kernel/geometry';
import { ringRadiusIn } from '#core/map/royale-ring';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The shrinking ring as its players see it coming. Where a mode has none, every place is as good as ever. */

/** So long before the ring reaches a place nobody goes there any more. */
export const RING_AHEAD_SEC = 8;
/** At the very end no place is safe, and nobody runs for a step less in the fire. */
const LAST_ROOM = 400;

export function staysInRing({ royaleZone }: World, x: number, y: number, seconds = RING_AHEAD_SEC): boolean {
  if (!royaleZone) return true;
  const radius = Math.max(LAST_ROOM, ringRadiusIn(royaleZone, seconds));
  return distSq(royaleZone.centerX, royaleZone.centerY, x, y) <= radius * radius;
}

/** Draws a place into the ring, as far as it has to be. */
export function pullIntoRing({ royaleZone }: World, place: Vec2): void {
  if (!royaleZone) return;
  const { centerX, centerY } = royaleZone;
  const radius = Math.max(LAST_ROOM, ringRadiusIn(royaleZone, RING_AHEAD_SEC));
  const distance = dist(centerX, centerY, place.x, place.y);
  if (distance <= radius) return;
  place.x = centerX + ((place.x - centerX) * radius) / distance;
  place.y = centerY + ((place.y - centerY) * radius) / distance;
}

const HEAL_SEC = 12;

/** Whether a hurt hero can heal at home: after a recall, or on foot while the ring leaves it the time. */
export function canHealAtHome(world: World, { team, x, y, stats }: Unit): boolean {
  const { mode, map, royaleZone } = world;
  if (mode.allowRecall) return true;
  if (!royaleZone || !mode.fountainHeals || team === 'neutral') return false;
  const home = map.fountain[team];
  const waySec = dist(x, y, home.x, home.y) / Math.max(1, stats.ms);
  return staysInRing(world, home.x, home.y, waySec + HEAL_SEC);
}
