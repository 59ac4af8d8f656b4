import { atan2 } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';
import type { NavGrid } from '#core/navigation/nav-grid';

// Movement of monsters and the siege pioneer; every step goes through `moveUnitStep`.

const NO_STEP = 0.00001;
/** Squared length below which a unit does not turn. */
const NO_TURN_SQ = 0.000001;
const WALL_SAMPLE_DISTANCE = 32;

/** A step towards home that gains less than this share of its length hit an obstacle. */
const WASTED_STEP_SHARE = 0.3;
const PATH_HOME_EVERY_SEC = 0.4;
const WAYPOINT_REACHED = 28;
/** Distance by which a monster must get closer to home for it to count as progress. */
const HOME_PROGRESS = 24;

/**
 * Moves a unit along a direction and slides along walls. With `allowDirect`, a unit that is blocked passes
 * straight through. Returns whether the unit moved.
 */
export function moveUnitStep(
  unit: Unit,
  dirX: number,
  dirY: number,
  distance: number,
  dt: number,
  team: Team,
  navGrid: NavGrid | undefined,
  allowDirect: boolean,
): boolean {
  if (distance < NO_STEP) return false;
  let dx = dirX * distance;
  let dy = dirY * distance;
  if (navGrid) {
    const step = navGrid.tryMoveWithWallSlide(unit.x, unit.y, dx, dy, team, true);
    if (step.moved) {
      dx = step.x - unit.x;
      dy = step.y - unit.y;
    } else if (!allowDirect) {
      return false;
    }
  }
  unit.x += dx;
  unit.y += dy;
  if (dt > 0) {
    unit.vx = dx / dt;
    unit.vy = dy / dt;
  }
  if (dx * dx + dy * dy > NO_TURN_SQ) unit.facing = atan2(dy, dx);
  return true;
}

/** Moves towards a point without going past it. */
export function stepToward(
  monster: Unit,
  x: number,
  y: number,
  length: number,
  dt: number,
  navGrid: NavGrid | undefined,
  throughWalls = false,
): boolean {
  const dx = x - monster.x;
  const dy = y - monster.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance < NO_STEP) return false;
  const step = Math.min(length, distance);
  return moveUnitStep(monster, dx / distance, dy / distance, step, dt, 'neutral', navGrid, throughWalls);
}

/** Faces east when the point is the unit's own position. */
export function turnTo(unit: Unit, point: Readonly<Vec2>): void {
  unit.facing = atan2(point.y - unit.y, point.x - unit.x);
}

/** Whether a wall lies between two points. The points themselves may be inside one. */
export function hasWallBetweenPoints(
  navGrid: NavGrid,
  ax: number,
  ay: number,
  bx: number,
  by: number,
): boolean {
  const parts = Math.max(2, Math.ceil(dist(ax, ay, bx, by) / WALL_SAMPLE_DISTANCE));
  for (let k = 1; k < parts; k++) {
    const share = k / parts;
    if (navGrid.isRawWall(ax + (bx - ax) * share, ay + (by - ay) * share)) return true;
  }
  return false;
}

/** Progress of the walk home, stored in the monster's `customState`. */
export interface WalkHomeState {
  _resetPath?: Vec2[] | undefined;
  _resetPathAt?: number | undefined;
  _homeBestDist?: number | undefined;
  _homeProgressAt?: number | undefined;
}

/** Clears the progress of an earlier walk home, which must not affect the next one. */
export function forgetWalkHome(monster: Unit): void {
  const walk: WalkHomeState = monster.customState;
  if (walk._homeProgressAt === undefined && walk._resetPathAt === undefined) return;
  walk._resetPath = undefined;
  walk._resetPathAt = undefined;
  walk._homeBestDist = undefined;
  walk._homeProgressAt = undefined;
}

/** Moves towards the spawn point. Returns true when the monster has made no progress for `stallSec`. */
export function walkMonsterHome(
  monster: Unit,
  data: MonsterData,
  speed: number,
  now: number,
  dt: number,
  navGrid: NavGrid | undefined,
  stallSec: number,
  mayCrossWalls: boolean,
): boolean {
  const { spawnX, spawnY } = data;
  const before = dist(monster.x, monster.y, spawnX, spawnY);
  const step = Math.min(before, speed * dt);
  if (step <= 0.0001) return false;
  const moved = stepToward(monster, spawnX, spawnY, step, dt, navGrid);
  const gained = before - dist(monster.x, monster.y, spawnX, spawnY);
  if (navGrid && (!moved || gained < WASTED_STEP_SHARE * step)) {
    const walksOn = followPathHome(monster, data, step, now, dt, navGrid);
    if (!walksOn && mayCrossWalls) stepToward(monster, spawnX, spawnY, step, dt, navGrid, true);
  }
  return hasStalled(monster, dist(monster.x, monster.y, spawnX, spawnY), now, stallSec);
}

/** Returns false if there is no path. */
export function followPathHome(
  monster: Unit,
  data: MonsterData,
  step: number,
  now: number,
  dt: number,
  navGrid: NavGrid,
): boolean {
  const walk: WalkHomeState = monster.customState;
  const { x, y } = monster;
  if (walk._resetPathAt === undefined || now - walk._resetPathAt >= PATH_HOME_EVERY_SEC) {
    walk._resetPath = navGrid.findPath(x, y, data.spawnX, data.spawnY, 'neutral', true);
    walk._resetPathAt = now;
  }
  const path = walk._resetPath;
  if (!path) return false;
  while (path.length > 0 && dist(x, y, path[0]!.x, path[0]!.y) <= WAYPOINT_REACHED) path.shift();
  const next = path[0];
  return next !== undefined && stepToward(monster, next.x, next.y, step, dt, navGrid);
}

function hasStalled(monster: Unit, distance: number, now: number, stallSec: number): boolean {
  const walk: WalkHomeState = monster.customState;
  if (distance < (walk._homeBestDist ?? Number.POSITIVE_INFINITY) - HOME_PROGRESS) {
    walk._homeBestDist = distance;
    walk._homeProgressAt = now;
    return false;
  }
  return now - (walk._homeProgressAt ?? now) >= stallSec;
}
