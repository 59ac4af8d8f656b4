import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { isSmallMotionUnit } from '#core/model/unit-kinds';
import { CHASE_REPLAN_DIST, findPathIntoReach, findPathTo } from '#core/navigation/path-follower';
import type { MatchWorld } from '#core/world/match-world';

/** Plans the paths of units; the walking step follows them. */

/** Ticks between path searches to a target that is not visible or cannot be reached. */
const CHASE_SEARCH_TICKS = 6;

/** The position to which the path to an attack target was planned. */
export interface ChasePath {
  targetId: number;
  x: number;
  y: number;
  tick: number;
  /**
   * Another unit stood at the end of the first path, so the unit now walks to the target itself, around
   * that unit.
   */
  isPressing: boolean;
}

/**
 * Plans the unit's path to a point. Keeps the current path if it already leads there around an obstacle.
 */
export function planRoute(world: MatchWorld, unit: Unit, x: number, y: number): void {
  const { team, pathDirty, moveWaypoints } = unit;
  const walker = { x: unit.x, y: unit.y, waypoints: pathDirty ? [] : moveWaypoints };
  const ground = { navGrid: world.navGrid, team, small: isSmallMotionUnit(unit) };
  unit.moveWaypoints = findPathTo(walker, { x, y }, ground);
  unit.pathDirty = false;
}

/** Keeps the unit on a path that ends within range of its attack target. */
export function planChase(world: MatchWorld, unit: Unit, target: Unit, reach: number): void {
  const chase = unit.customState._chasePath;
  const isOnTheWay = chase?.targetId === target.id && !unit.pathDirty;
  if (isOnTheWay) {
    const hasMoved = distSq(chase.x, chase.y, target.x, target.y) > CHASE_REPLAN_DIST * CHASE_REPLAN_DIST;
    const isDirect = unit.moveWaypoints.length === 1;
    const isSearchDue = world.tick - chase.tick >= CHASE_SEARCH_TICKS;
    const needsRoute = hasMoved || unit.moveWaypoints.length === 0;
    if (!needsRoute || (!isDirect && !isSearchDue)) return;
  }
  const small = isSmallMotionUnit(unit);
  const isPressing = isOnTheWay && (chase.isPressing || unit.moveWaypoints.length === 0);
  unit.moveWaypoints = findPathIntoReach(
    world.navGrid,
    unit,
    target,
    isPressing ? 0 : reach,
    unit.team,
    small,
  );
  unit.pathDirty = false;
  unit.customState._chasePath = {
    targetId: target.id,
    x: target.x,
    y: target.y,
    tick: world.tick,
    isPressing,
  };
}
