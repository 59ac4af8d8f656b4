import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { isSmallMotionUnit } from '#core/model/unit-kinds';
import { findPathIntoReach } from '#core/navigation/path-follower';
import type { MatchWorld } from '#core/world/match-world';

/** Plans the paths of units; the walking step follows them. */

/** If the current path ends this close to the point of a repeated order, it is kept. */
const SAME_GOAL_DIST = 32;
/** If a pursued target moves this far, the path is recalculated. */
const CHASE_REPLAN_DIST = 28;
/** Ticks between path searches to a target that is not visible or cannot be reached. */
const CHASE_SEARCH_TICKS = 6;

/** The position to which the path to an attack target was planned. */
interface ChasePath {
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
  const small = isSmallMotionUnit(unit);
  const { navGrid } = world;
  const route = unit.moveWaypoints;
  const end = route[route.length - 1];
  if (route.length >= 2 && !unit.pathDirty && end) {
    const goal = navGrid.findNearestWalkable(x, y, unit.team, small);
    const isSameGoal = distSq(end.x, end.y, goal.x, goal.y) <= SAME_GOAL_DIST * SAME_GOAL_DIST;
    if (isSameGoal && !navGrid.gridLineOfSight(unit.x, unit.y, goal.x, goal.y, unit.team, small)) return;
  }
  unit.moveWaypoints = navGrid.findPath(unit.x, unit.y, x, y, unit.team, small);
  unit.pathDirty = false;
  // Path searches end slightly before the goal; the last steps lead straight to it.
  if (unit.moveWaypoints.length > 0 || !navGrid.isWalkable(x, y, unit.team, small)) return;
  if (distSq(unit.x, unit.y, x, y) > 1) unit.moveWaypoints.push({ x, y });
}

/** Keeps the unit on a path that ends within range of its attack target. */
export function planChase(world: MatchWorld, unit: Unit, target: Unit, reach: number): void {
  const chase = unit.customState._chasePath as ChasePath | undefined;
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
