import { dist, distSq } from '#core/kernel/geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { TurretData } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Classifies positions on the map for the bots' rules. */

const EDGE_WIDTH = 1050;
const RIVER_WIDTH = 3000;
const HOME_RADIUS = 3800;
/** An outer turret protects points that are at least this much closer to the own base. */
const EDGE_GUARD = 350;
/** Distance from the map's diagonal at which the own half of a side lane ends. */
const OWN_HALF_MARGIN = 2800;

/** Centre of a pit; undefined on maps without it. */
export function getObjectivePitCenter({ map }: World, pit: 'dragon' | 'baron'): Vec2 | undefined {
  const id = pit === 'dragon' ? 'pit_dragon' : 'pit_baron';
  return map.pits.find((one) => one.id === id)?.center;
}

export function isNearMapEdge({ map }: World, x: number, y: number): boolean {
  return x < EDGE_WIDTH || x > map.width - EDGE_WIDTH || y < EDGE_WIDTH || y > map.height - EDGE_WIDTH;
}

/** Whether a point is in the wide band along the river. */
export function isInRiverBand(world: World, x: number, y: number): boolean {
  return !isNearMapEdge(world, x, y) && Math.abs(x + y - world.map.width) <= RIVER_WIDTH;
}

/**
 * The side of the map on which a point lies; with a margin of 0, only the diagonal itself counts as "mid".
 */
export function laneSideOfPoint(x: number, y: number, margin = 1200): LaneId {
  if (y - x > margin) return 'top';
  return y - x < -margin ? 'bot' : 'mid';
}

/**
 * Whether the point is in the team's territory: near its base, or in its own half behind intact outer
 * turrets.
 */
export function isOwnTerritory(world: World, team: PlayTeam, x: number, y: number): boolean {
  const home = world.map.fountain[team];
  if (distSq(x, y, home.x, home.y) <= HOME_RADIUS * HOME_RADIUS) return true;
  if (isNearMapEdge(world, x, y)) {
    const reach = dist(x, y, home.x, home.y) + EDGE_GUARD;
    if (hasOuterTurret(world, team, y > x ? 'top' : 'bot', reach)) return true;
  }
  const side = laneSideOfPoint(x, y);
  if (side === 'mid' || isInRiverBand(world, x, y)) return false;
  const depth = team === 'blue' ? x + y : 2 * world.map.width - (x + y);
  return (
    depth < world.map.width - OWN_HALF_MARGIN &&
    hasOuterTurret(world, team, side) &&
    hasOuterTurret(world, team, 'mid')
  );
}

/** Whether the team's outer turret of the lane is intact and at least this far from its fountain. */
function hasOuterTurret(world: World, team: PlayTeam, lane: TurretData['lane'], fartherThan = -1): boolean {
  const home = world.map.fountain[team];
  return world.allStructures.some(
    ({ alive, team: owner, turretData, x, y }) =>
      alive &&
      owner === team &&
      turretData?.tier === 'T1' &&
      turretData.lane === lane &&
      dist(x, y, home.x, home.y) > fartherThan,
  );
}
