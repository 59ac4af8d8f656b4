import { dist, distSq } from '#core/kernel/geometry';
import { pullTowardsCentre, ringRadiusIn } from '#core/map/royale-ring';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** How bots take the shrinking ring into account. In modes without one, all checks succeed. */

/** Places that the ring will reach within this time are avoided. */
const RING_AHEAD_SEC = 8;
/** When the ring is this small, no place is safe, so bots ignore it. */
const LAST_ROOM = 400;
/** How far inside the ring a hero waits. On its very edge he would turn round at every step it takes. */
const FROM_EDGE = 200;

export function staysInRing({ royaleZone }: World, x: number, y: number, seconds = RING_AHEAD_SEC): boolean {
  if (!royaleZone) return true;
  const radius = Math.max(LAST_ROOM, ringRadiusIn(royaleZone, seconds));
  return distSq(royaleZone.centerX, royaleZone.centerY, x, y) <= radius * radius;
}

/** Moves a position into the ring if necessary. */
export function pullIntoRing({ royaleZone }: World, place: Vec2): void {
  if (!royaleZone) return;
  pullTowardsCentre(
    royaleZone,
    place,
    Math.max(LAST_ROOM, ringRadiusIn(royaleZone, RING_AHEAD_SEC)) - FROM_EDGE,
  );
}

const HEAL_SEC = 12;

/** Whether an injured hero can heal at its base, by recall or on foot, before the ring closes. */
export function canHealAtHome(world: World, { team, x, y, stats }: Unit): boolean {
  const { mode, map, royaleZone } = world;
  if (mode.allowRecall) return true;
  if (!royaleZone || !mode.fountainHeals || team === 'neutral') return false;
  const home = map.fountain[team];
  const waySec = dist(x, y, home.x, home.y) / Math.max(1, stats.ms);
  return staysInRing(world, home.x, home.y, waySec + HEAL_SEC);
}
