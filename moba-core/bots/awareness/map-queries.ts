import { dist, distSq } from '#core/kernel/geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { TurretData } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Where on the map a point lies, in the words that the bots' rules use. */

const EDGE_WIDTH = 1050;
const RIVER_WIDTH = 3000;
const HOME_RADIUS = 3800;
/** An own outer turret guards the points that are nearer to home than it by this much. */
const EDGE_GUARD = 350;
/** How far short of the map's diagonal the own half of a side lane ends. */
const OWN_HALF_MARGIN = 2800;

/** Centre of a pit; nothing on maps without it. */
export function getObjectivePitCenter({ map }: World, pit: 'dragon' | 'baron'): Vec2 | undefined {
  const id = pit === 'dragon' ? 'pit_dragon' : 'pit_baron';
  return map.pits.find((one) => one.id === id)?.center;
}

export function isNearMapEdge({ map }: World, x: number, y: number): boolean {
  return x < EDGE_WIDTH || x > map.width - EDGE_WIDTH || y < EDGE_WIDTH || y > map.height - EDGE_WIDTH;
}

/** The wide band round the river, from corner to corner. */
export function isInRiverBand(world: World, x: number, y: number): boolean {
  return !isNearMapEdge(world, x, y) && Math.abs(x + y - world.map.width) <= RIVER_WIDTH;
}

/** The side of the map that a point lies on; a margin of 0 leaves only the diagonal itself to "mid". */
export function laneSideOfPoint(x: number, y: number, margin = 1200): LaneId {
  if (y - x > margin) return 'top';
  return y - x < -margin ? 'bot' : 'mid';
}

/** Whether the team may feel at home: near its base, or on its own half behind standing outer turrets. */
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

/** Whether the team's outer turret of the lane stands, farther from its fountain than asked. */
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
