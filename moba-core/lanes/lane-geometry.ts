import type { Team, Vec2 } from '#core/model/basics';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { StructureObstacle } from '#core/navigation/obstacles';

/*
 * Positions along a lane. A lane is a list of waypoints from the blue base to the red one; units count
 * waypoints from their own base. All functions run for every minion on every tick and write into records
 * provided by the caller.
 */

export interface LaneProjection {
  /** The nearest point on the lane. */
  projX: number;
  projY: number;
  lateralDist: number;
  /** Index of the next waypoint after that point, counted from the unit's base. */
  nextWaypointIndex: number;
  /** Unit vector of the marching direction there; (0, 0) on a lane of length zero. */
  dirX: number;
  dirY: number;
}

export interface ShiftedLaneWaypoint {
  x: number;
  y: number;
  /** Unit vector of the marching direction at the waypoint. */
  fwdX: number;
  fwdY: number;
  /** Whether the point was moved aside because a structure stands on the waypoint. */
  shifted: boolean;
}

export function createLaneProjection(): LaneProjection {
  return { projX: 0, projY: 0, lateralDist: 0, nextWaypointIndex: 0, dirX: 0, dirY: 0 };
}

/** Segments shorter than this have no direction. */
const NO_LENGTH = 0.001;

export function projectOntoLane(
  x: number,
  y: number,
  lane: readonly Vec2[],
  team: Team,
  out: LaneProjection,
): LaneProjection {
  const count = lane.length;
  const isRed = team === 'red';
  const first = lane[isRed ? count - 1 : 0];
  out.nextWaypointIndex = 0;
  out.dirX = 0;
  out.dirY = 0;
  if (!first) {
    out.projX = x;
    out.projY = y;
    out.lateralDist = 0;
    return out;
  }
  let nearestSq = Number.POSITIVE_INFINITY;
  let nearestEnd = 0;
  out.projX = first.x;
  out.projY = first.y;
  let from = first;
  for (let i = 1; i < count; i++) {
    const to = lane[isRed ? count - 1 - i : i]!;
    const sx = to.x - from.x;
    const sy = to.y - from.y;
    const px = x - from.x;
    const py = y - from.y;
    const lengthSq = sx * sx + sy * sy;
    const along = px * sx + py * sy;
    // Position along the segment, from 0 to 1.
    const t = along <= 0 || lengthSq < NO_LENGTH * NO_LENGTH ? 0 : along >= lengthSq ? 1 : along / lengthSq;
    const dx = px - t * sx;
    const dy = py - t * sy;
    const distanceSq = dx * dx + dy * dy;
    if (distanceSq < nearestSq) {
      nearestSq = distanceSq;
      nearestEnd = i;
      out.projX = from.x + t * sx;
      out.projY = from.y + t * sy;
    }
    from = to;
  }
  if (nearestEnd === 0) {
    out.lateralDist = Math.sqrt((x - first.x) * (x - first.x) + (y - first.y) * (y - first.y));
    return out;
  }
  out.lateralDist = Math.sqrt(nearestSq);
  out.nextWaypointIndex = nearestEnd;
  const start = lane[isRed ? count - nearestEnd : nearestEnd - 1]!;
  const end = lane[isRed ? count - 1 - nearestEnd : nearestEnd]!;
  const sx = end.x - start.x;
  const sy = end.y - start.y;
  const length = Math.sqrt(sx * sx + sy * sy);
  if (length >= NO_LENGTH) {
    out.dirX = sx / length;
    out.dirY = sy / length;
  }
  return out;
}

/**
 * Whether a unit is within a distance of the lane segment that ends at its next waypoint. This is true for
 * most units and avoids searching the whole lane.
 */
export function isNearLaneSegment(
  unit: Vec2,
  lane: readonly Vec2[],
  team: Team,
  waypointIndex: number,
  distance: number,
): boolean {
  const last = lane.length - 1;
  const to = lane[team === 'red' ? last - waypointIndex : waypointIndex];
  const from = lane[team === 'red' ? last - waypointIndex + 1 : waypointIndex - 1];
  if (!to || !from) return false;
  const sx = to.x - from.x;
  const sy = to.y - from.y;
  const px = unit.x - from.x;
  const py = unit.y - from.y;
  const lengthSq = sx * sx + sy * sy;
  const along = px * sx + py * sy;
  if (along < 0 || along > lengthSq) return false;
  const across = px * sy - py * sx;
  return across * across <= distance * distance * lengthSq;
}

/** Minimum gap between a minion and a structure. */
export const LEAST_CLEARANCE = 50;
/** Waypoints closer than this to the edge of a structure are moved away from it, to the second distance. */
const SHIFT_WITHIN = 46;
const SHIFT_TO = 44;

/**
 * The point to walk to for a waypoint of the lane. If a turret or inhibitor stands on the waypoint, the
 * point lies beside it. `laneIndex` is the index in the lane's list.
 */
export function resolveLaneWaypointAroundStructure(
  lane: readonly Vec2[],
  laneIndex: number,
  team: Team,
  unitRadius: number,
  navGrid: NavGrid | undefined,
  mapSize: number,
  out: ShiftedLaneWaypoint,
): void {
  const waypoint = lane[laneIndex]!;
  const march = team === 'red' ? -1 : 1;
  const before = lane[laneIndex - march] ?? waypoint;
  const after = lane[laneIndex + march] ?? waypoint;
  const dx = after.x - before.x;
  const dy = after.y - before.y;
  const length = Math.sqrt(dx * dx + dy * dy);
  const fwdX = length > NO_LENGTH ? dx / length : 0;
  const fwdY = length > NO_LENGTH ? dy / length : 0;
  out.x = waypoint.x;
  out.y = waypoint.y;
  out.fwdX = fwdX;
  out.fwdY = fwdY;
  out.shifted = false;
  if (!navGrid) return;

  const clearance = Math.max(LEAST_CLEARANCE, unitRadius);
  const obstacle = obstacleOnPoint(navGrid, waypoint, clearance + SHIFT_WITHIN);
  if (!obstacle) return;
  const offset = obstacle.radius + clearance + SHIFT_TO;
  const side = pickStructureDetourSide(
    obstacle,
    waypoint.x,
    waypoint.y,
    fwdX,
    fwdY,
    offset,
    team,
    navGrid,
    mapSize,
  );
  const x = obstacle.cx - side * fwdY * offset;
  const y = obstacle.cy + side * fwdX * offset;
  if (!navGrid.isWalkable(x, y, team, true)) return;
  out.x = x;
  out.y = y;
  out.shifted = true;
}

function obstacleOnPoint(navGrid: NavGrid, point: Vec2, margin: number): StructureObstacle | null {
  const obstacles = navGrid.getStructuresAround(point);
  let nearest: StructureObstacle | null = null;
  let nearestSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < obstacles.length; i++) {
    const obstacle = obstacles[i]!;
    const dx = obstacle.cx - point.x;
    const dy = obstacle.cy - point.y;
    const distanceSq = dx * dx + dy * dy;
    const reach = obstacle.radius + margin;
    if (distanceSq > reach * reach || distanceSq >= nearestSq) continue;
    nearest = obstacle;
    nearestSq = distanceSq;
  }
  return nearest;
}

/** A side counts as free only if it is also free this much farther out. */
const FARTHER_OUT = 95;
/** Near an edge of the map, minions pass structures on the side facing its centre. */
const EDGE_BAND = 2200;
const CENTRE_BIAS = 100;
/** A unit farther than this from the centre line passes a structure on the side where it already is. */
export const OWN_SIDE = 40;

/** The side on which to pass a structure: +1 is left of the marching direction, -1 right. */
export function pickStructureDetourSide(
  obstacle: StructureObstacle,
  x: number,
  y: number,
  fwdX: number,
  fwdY: number,
  offset: number,
  team: Team,
  navGrid: NavGrid,
  mapSize = 14870,
): 1 | -1 {
  const { cx, cy } = obstacle;
  const left = sideFreedom(navGrid, cx, cy, -fwdY, fwdX, offset, team);
  const right = sideFreedom(navGrid, cx, cy, fwdY, -fwdX, offset, team);
  if (left !== right) return left > right ? 1 : -1;
  if (Math.min(cx, cy, mapSize - cx, mapSize - cy) <= EDGE_BAND) {
    const toCentre = (mapSize / 2 - cx) * -fwdY + (mapSize / 2 - cy) * fwdX;
    if (Math.abs(toCentre) > CENTRE_BIAS) return toCentre > 0 ? 1 : -1;
  }
  const own = (x - cx) * -fwdY + (y - cy) * fwdX;
  if (Math.abs(own) > OWN_SIDE) return own > 0 ? 1 : -1;
  return 1;
}

function sideFreedom(
  navGrid: NavGrid,
  cx: number,
  cy: number,
  sideX: number,
  sideY: number,
  offset: number,
  team: Team,
): number {
  const isFree = navGrid.isWalkable(cx + sideX * offset, cy + sideY * offset, team, true);
  const far = offset + FARTHER_OUT;
  const isFreeBeyond = navGrid.isWalkable(cx + sideX * far, cy + sideY * far, team, true);
  return (isFree ? 2 : 0) + (isFreeBeyond ? 1 : 0);
}
