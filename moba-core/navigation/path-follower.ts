import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist, distSq } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import { NAV_HERO_STRUCTURE_PAD, NAV_SMALL_STRUCTURE_PAD } from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { StructureObstacle } from '#core/navigation/obstacles';

/**
 * A moving unit. The match world copies units into this record and back; the client's movement prediction
 * has one of its own.
 */
export interface PathWalker {
  x: number;
  y: number;
  facing: number;
  /** The remaining path, nearest point first; points are removed when reached. */
  waypoints: Vec2[];
  /** Direction of joystick movement, which takes precedence over the waypoints. */
  analogDir: Vec2 | null;
}

export interface WalkingGround {
  /** Without a grid, nothing blocks the walker. */
  navGrid: NavGrid | null;
  team: Team;
  small: boolean;
  /** Steers around other units. Only used by the match world, because the client cannot see all units. */
  steer?: SteerAround | null;
}

/** Called with the direction and distance to the next point, and whether the walker wants to stop there. */
export type SteerAround = (
  dirX: number,
  dirY: number,
  goalDistance: number,
  isFinalLeg: boolean,
) => Readonly<SteerResult>;

export interface SteerResult {
  /** The direction to walk, a unit vector. */
  dirX: number;
  dirY: number;
  /** Whether the direction was changed. */
  steered: boolean;
  /** Whether another unit stands on the destination. */
  stopAtGoal: boolean;
}

const NO_DISTANCE = 0.0001;
/** Shorter moves do not change the direction in which the walker faces. */
const TURN_DISTANCE = 0.001;
/**
 * A walker may only circle a structure farther than this from its goal; otherwise it would circle the goal
 * itself.
 */
const ORBIT_DISTANCE = 110;
/** A walker whose way misses a structure's centre by this share of its radius slides past it. */
const SLIDING_SHARE = 0.2;
/** A structure no longer holds a walker who has passed its centre by this share of its radius. */
const BEHIND_SHARE = 0.8;
/**
 * A walker that slides this share of its step against its turn would come back with the next one, and so shake.
 * Shorter slides can lead it out of a corner between structures.
 */
const SLIDING_ASTRAY = 0.2;
/** The cosine between two steps beyond which the second one undoes the first. */
const SLIDING_BACK = -0.9;
/** A walker that slides this close to its goal without getting nearer has arrived as far as possible. */
const STUCK_DISTANCE = 140;
const STUCK_PROGRESS = 0.2;
/**
 * Paths may pass structures up to 6 units closer than walkers can. A point that cannot be reached for that
 * reason counts as passed within this distance plus a step.
 */
const BLOCKED_POINT_REACH = 10;
/** Within this distance, a turning point counts as reached if another unit stands on it. */
const TAKEN_TURN_DISTANCE = 80;
/**
 * Within this distance, it counts as passed if other units block the way to it and the next part of the
 * path is open.
 */
const CROWDED_TURN_DISTANCE = 120;

/**
 * Moves at most `budget` (speed times seconds) along the joystick direction or the waypoints, sliding along
 * walls. When the path ends, because the walker arrived or cannot get farther, `waypoints` is empty. Only
 * allocates for walkers that run into something.
 */
export function walkStep(walker: PathWalker, budget: number, ground: WalkingGround): void {
  if (!(budget > NO_DISTANCE)) return;
  if (walker.analogDir) {
    const { x, y } = walker.analogDir;
    const steering = ground.steer?.(x, y, Number.POSITIVE_INFINITY, false);
    moveByStick(walker, steering?.dirX ?? x, steering?.dirY ?? y, budget, ground);
    return;
  }
  let left = budget;
  while (left > NO_DISTANCE && walker.waypoints.length > 0) left = walkLeg(walker, left, ground);
}

function moveByStick(
  walker: PathWalker,
  dirX: number,
  dirY: number,
  budget: number,
  ground: WalkingGround,
): void {
  const turn = turnPastStructures(walker, dirX * budget, dirY * budget, ground);
  if (turn === 0) {
    moveAlong(walker, dirX, dirY, budget, true, ground);
    return;
  }
  const turnedX = -dirY * turn;
  const turnedY = dirX * turn;
  // It turns on purpose, which must not count as jitter.
  walker.facing = atan2(turnedY, turnedX);
  const { x, y, facing } = walker;
  moveAlong(walker, turnedX, turnedY, budget, true, ground);
  const progress = (walker.x - x) * turnedX + (walker.y - y) * turnedY;
  if (progress < -SLIDING_ASTRAY * budget) Object.assign(walker, { x, y, facing });
}

/**
 * Structures without a gap between them are passed as one, on the side where they end sooner. Otherwise the
 * joystick would hold a walker in the corner between them. Returns 1 if the walker has to turn left, -1 if it
 * has to turn right, and 0 if the step itself leads past them.
 */
function turnPastStructures(
  { x, y }: PathWalker,
  dx: number,
  dy: number,
  { navGrid, team, small }: WalkingGround,
): -1 | 0 | 1 {
  if (!navGrid || navGrid.isWalkable(x + dx, y + dy, team, small)) return 0;
  const step = Math.sqrt(dx * dx + dy * dy);
  const pad = small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD;
  const isBehind = ({ cx, cy, radius }: StructureObstacle): boolean =>
    (cx - x) * dx + (cy - y) * dy < -BEHIND_SHARE * (radius + pad) * step;
  const structures = navGrid.getStructureObstacles().filter((one) => !isBehind(one));
  const touched = structures.filter(({ cx, cy, radius }) => dist(cx, cy, x + dx, y + dy) < radius + pad);
  const group = [...touched];
  /** How far the centre is to the left of the walker's way. */
  const asideOf = ({ cx, cy }: StructureObstacle): number => ((cy - y) * dx - (cx - x) * dy) / step;
  let left = 0;
  let right = 0;
  // The group grows while it is read.
  for (const member of group) {
    const reach = member.radius + pad;
    left = Math.max(left, reach + asideOf(member));
    right = Math.max(right, reach - asideOf(member));
    for (const other of structures) {
      const isJoined = dist(member.cx, member.cy, other.cx, other.cy) < reach + other.radius + pad;
      if (isJoined && !group.includes(other)) group.push(other);
    }
  }
  const side = left < right ? 1 : -1;
  const isHeld = touched.some((one) => asideOf(one) * side > -SLIDING_SHARE * (one.radius + pad));
  return isHeld ? side : 0;
}

/** Moves towards the next waypoint and returns the remaining budget. */
function walkLeg(walker: PathWalker, budget: number, ground: WalkingGround): number {
  const { waypoints } = walker;
  const goal = waypoints[0]!;
  const dx = goal.x - walker.x;
  const dy = goal.y - walker.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  const isFinalLeg = waypoints.length === 1;
  if (!(distance < Number.POSITIVE_INFINITY)) {
    waypoints.shift();
    return budget;
  }
  if (distance <= budget || distance <= 1.5 * budget + BLOCKED_POINT_REACH) {
    const canStand = canStandAt(ground, goal);
    if (!canStand) {
      // A turning point can be just inside a structure's edge, where walkers can only pass by.
      waypoints.shift();
      return budget;
    }
    if (distance <= budget) {
      waypoints.shift();
      if (distance > TURN_DISTANCE) walker.facing = atan2(dy, dx);
      walker.x = goal.x;
      walker.y = goal.y;
      return budget - distance;
    }
  }

  let dirX = dx / distance;
  let dirY = dy / distance;
  const steering = ground.steer?.(dirX, dirY, distance, isFinalLeg || distance < TAKEN_TURN_DISTANCE);
  if (steering?.stopAtGoal) {
    waypoints.shift();
    return isFinalLeg ? 0 : budget;
  }
  if (steering?.steered) {
    if (!isFinalLeg && distance < CROWDED_TURN_DISTANCE && isTurnPassed(walker, ground)) {
      waypoints.shift();
      return budget;
    }
    dirX = steering.dirX;
    dirY = steering.dirY;
  }
  const fromX = walker.x;
  const fromY = walker.y;
  const mayOrbit = !isFinalLeg || distance > ORBIT_DISTANCE;
  const outcome = moveAlong(walker, dirX, dirY, budget, mayOrbit, ground);
  if (outcome === 'walked') return 0;
  const progress = (walker.x - fromX) * dirX + (walker.y - fromY) * dirY;
  if (progress >= STUCK_PROGRESS * budget || findWayBack(walker, ground)) return 0;
  // Other units that bend the way into a wall hold the walker up, but do not end its path.
  const isBlocked = outcome === 'blocked' && !steering?.steered;
  if (isBlocked || (isFinalLeg && distance < STUCK_DISTANCE)) waypoints.length = 0;
  return 0;
}

/**
 * A walker that was pushed off its path and is blocked by a wall gets a new path to the same destination.
 */
function findWayBack(walker: PathWalker, ground: WalkingGround): boolean {
  const { navGrid, team, small } = ground;
  const { waypoints, x, y } = walker;
  if (!navGrid || canSee(walker, waypoints[0]!, ground)) return false;
  const end = waypoints[waypoints.length - 1]!;
  const path = navGrid.findPath(x, y, end.x, end.y, team, small);
  if (path.length === 0 || !canSee(walker, path[0]!, ground)) return false;
  waypoints.length = 0;
  for (const point of path) waypoints.push(point);
  return true;
}

function isTurnPassed(walker: PathWalker, ground: WalkingGround): boolean {
  const turn = walker.waypoints[0]!;
  const next = walker.waypoints[1]!;
  const beyond = (walker.x - turn.x) * (next.x - turn.x) + (walker.y - turn.y) * (next.y - turn.y);
  return beyond > 0 || canSee(walker, next, ground);
}

function moveAlong(
  walker: PathWalker,
  dirX: number,
  dirY: number,
  distance: number,
  mayOrbit: boolean,
  { navGrid, team, small }: WalkingGround,
): 'walked' | 'slid' | 'blocked' {
  const dx = dirX * distance;
  const dy = dirY * distance;
  if (!navGrid) {
    walker.x += dx;
    walker.y += dy;
    walker.facing = atan2(dirY, dirX);
    return 'walked';
  }
  const step = navGrid.tryMoveWithWallSlide(walker.x, walker.y, dx, dy, team, small, mayOrbit);
  if (!step.moved) return 'blocked';
  const movedX = step.x - walker.x;
  const movedY = step.y - walker.y;
  const isTurned = step.slid && movedX * movedX + movedY * movedY > TURN_DISTANCE * TURN_DISTANCE;
  if (isTurned && slidesBack(walker.facing, dirX, dirY, movedX, movedY)) return 'blocked';
  walker.facing = isTurned ? atan2(movedY, movedX) : atan2(dirY, dirX);
  walker.x = step.x;
  walker.y = step.y;
  return step.slid ? 'slid' : 'walked';
}

/**
 * In a concave corner, each step slides back to where the last one started. Unless the walker is turning on
 * purpose, it stops there instead of jittering. Whoever ran straight into a wall faces it, and may slide along
 * it to either side.
 */
function slidesBack(facing: number, dirX: number, dirY: number, movedX: number, movedY: number): boolean {
  const lastX = cos(facing);
  const lastY = sin(facing);
  const moved = Math.sqrt(movedX * movedX + movedY * movedY);
  return dirX * lastX + dirY * lastY > 0 && movedX * lastX + movedY * lastY < SLIDING_BACK * moved;
}

function canStandAt({ navGrid, team, small }: WalkingGround, { x, y }: Vec2): boolean {
  return navGrid === null || navGrid.isWalkable(x, y, team, small);
}

function canSee({ x, y }: PathWalker, to: Vec2, { navGrid, team, small }: WalkingGround): boolean {
  return navGrid === null || navGrid.gridLineOfSight(x, y, to.x, to.y, team, small);
}

/** If the current path ends this close to the point of a repeated order, it is kept. */
const SAME_GOAL_DIST = 32;

/** The path to a point: the current one if it already leads there around an obstacle, otherwise a new one. */
export function findPathTo(
  { x, y, waypoints }: Readonly<Pick<PathWalker, 'x' | 'y' | 'waypoints'>>,
  goal: Readonly<Vec2>,
  { navGrid, team, small }: WalkingGround,
): Vec2[] {
  if (!navGrid) return [{ x: goal.x, y: goal.y }];
  const end = waypoints.length >= 2 ? waypoints[waypoints.length - 1] : undefined;
  if (end) {
    const place = navGrid.findNearestWalkable(goal.x, goal.y, team, small);
    const isSameGoal = distSq(end.x, end.y, place.x, place.y) <= SAME_GOAL_DIST * SAME_GOAL_DIST;
    if (isSameGoal && !navGrid.gridLineOfSight(x, y, place.x, place.y, team, small)) return waypoints;
  }
  const path = navGrid.findPath(x, y, goal.x, goal.y, team, small);
  // Path searches end slightly before the goal; the last steps lead straight to it.
  const isClose = path.length === 0 && navGrid.isWalkable(goal.x, goal.y, team, small);
  if (isClose && distSq(x, y, goal.x, goal.y) > 1) path.push({ x: goal.x, y: goal.y });
  return path;
}

/** If a pursued target moves this far, the path is planned again. */
export const CHASE_REPLAN_DIST = 28;
/**
 * The path to an attack target ends this far inside the attack range: as far as the target can walk before the path is
 * planned again. Otherwise the hunter would stand still meanwhile, and not catch one who is hardly slower.
 */
export const REACH_MARGIN = 42;
/** Whoever walks up to a target comes no nearer than this, however short its reach. */
export const NEAREST_APPROACH = 20;

/**
 * A path that ends as soon as the target is within `stopDistance`; used to walk into attack or cast range.
 */
export function findPathIntoReach(
  navGrid: NavGrid,
  from: Readonly<Vec2>,
  target: Readonly<Vec2>,
  stopDistance: number,
  team: Team,
  small = false,
): Vec2[] {
  const path = navGrid.findPath(from.x, from.y, target.x, target.y, team, small);
  const isInReach = (x: number, y: number): boolean =>
    (x - target.x) * (x - target.x) + (y - target.y) * (y - target.y) <= stopDistance * stopDistance;
  const end = path.findIndex(({ x, y }) => isInReach(x, y));
  if (end < 0) return path;
  const last = path[end]!;
  const previous = end > 0 ? path[end - 1]! : from;
  let outside = 0;
  let inside = 1;
  for (let i = 0; i < 10; i++) {
    const middle = (outside + inside) / 2;
    const x = previous.x + (last.x - previous.x) * middle;
    const y = previous.y + (last.y - previous.y) * middle;
    if (isInReach(x, y)) inside = middle;
    else outside = middle;
  }
  const stop = {
    x: previous.x + (last.x - previous.x) * inside,
    y: previous.y + (last.y - previous.y) * inside,
  };
  path.length = end + 1;
  if (navGrid.isWalkable(stop.x, stop.y, team, small)) path[end] = stop;
  return path;
}
