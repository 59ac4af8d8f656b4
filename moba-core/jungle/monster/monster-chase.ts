import { hasWallBetweenPoints, stepToward, turnTo } from '#core/jungle/monster/monster-motion';
import { distanceToCamp, edgeDistance, type MonsterTick } from '#core/jungle/monster/monster-tick';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { canMove } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';
import type { NavGrid } from '#core/navigation/nav-grid';

/** How far beyond the leash a monster chases. */
const CHASE_SLACK = 200;
/** Patience lost per second while the monster finds no path to its target. */
const STUCK_DRAIN = 26;
/** A step that gains less than this share of its length is only sliding along a wall. */
const WASTED_STEP_SHARE = 0.3;
const PATH_EVERY_SEC = 0.45;
const WAYPOINT_REACHED = 20;
/** Within this distance, small monsters start to spread out around the target. */
const FLANK_WITHIN = 260;

export interface ChaseScratch {
  _wallPathAt?: number | undefined;
  _wallNextWp?: Vec2 | undefined;
}

/** Moves into attack range without leaving the leash. */
export function closeIn(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  flankDistance: number,
  tick: MonsterTick,
): void {
  if (!canWalk(monster) || monster.autoAttack.phase === 'windup') return;
  const { range, ms } = monster.stats;
  const distance = edgeDistance(monster, target);
  if (distance <= range) return;
  // Even the baron has some movement speed because of its lower limit; a base value of 0 means that the
  // monster never moves.
  if (monster.baseStats.ms <= 0) {
    turnTo(monster, target);
    return;
  }
  const length = Math.min(distance - range + 2, ms * tick.dt);
  let { x: aimX, y: aimY } = target;
  const dx = aimX - monster.x;
  const dy = aimY - monster.y;
  const away = Math.sqrt(dx * dx + dy * dy);
  if (flankDistance > 0 && distance < FLANK_WITHIN && away > 0) {
    const side = monster.id % 2 === 0 ? flankDistance : -flankDistance;
    aimX -= (dy / away) * side;
    aimY += (dx / away) * side;
  }
  if (leavesLeash(monster, data, aimX, aimY, length)) return;
  const toAim = dist(monster.x, monster.y, aimX, aimY);
  const hasMoved = stepToward(monster, aimX, aimY, length, tick.dt, tick.navGrid);
  const gained = toAim - dist(monster.x, monster.y, aimX, aimY);
  if (!tick.navGrid || (hasMoved && gained >= WASTED_STEP_SHARE * length)) return;
  if (stepRoundWall(monster, target, length, tick, tick.navGrid) || hasMoved) return;
  const isKeptOff =
    distanceToCamp(data, monster) > data.leashRadius ||
    (isOutOfReachBehindWall(monster, target, tick.navGrid) && isCampWalledOff(data, target, tick.navGrid));
  if (isKeptOff) data.patience = Math.max(0, data.patience - STUCK_DRAIN * tick.dt);
}

export function canWalk(monster: Unit): boolean {
  return canMove(monster) && !monster.activeDash && !monster.activeDisplace;
}

export function isOutOfReachBehindWall(monster: Unit, target: Unit, navGrid: NavGrid | undefined): boolean {
  if (!navGrid || edgeDistance(monster, target) <= monster.stats.range) return false;
  return hasWallBetweenPoints(navGrid, monster.x, monster.y, target.x, target.y);
}

export function isCampWalledOff(data: MonsterData, target: Unit, navGrid: NavGrid | undefined): boolean {
  const { campX = data.spawnX, campY = data.spawnY } = data;
  return navGrid !== undefined && hasWallBetweenPoints(navGrid, campX, campY, target.x, target.y);
}

function leavesLeash(monster: Unit, data: MonsterData, x: number, y: number, length: number): boolean {
  const { campX = data.spawnX, campY = data.spawnY } = data;
  const away = dist(monster.x, monster.y, x, y);
  if (away <= 0) return false;
  const nextX = monster.x + ((x - monster.x) / away) * length;
  const nextY = monster.y + ((y - monster.y) / away) * length;
  const after = dist(campX, campY, nextX, nextY);
  return after > data.leashRadius + CHASE_SLACK && after > distanceToCamp(data, monster);
}

/** Moves along the path to the target. Only its first waypoint is stored. */
function stepRoundWall(
  monster: Unit,
  target: Unit,
  length: number,
  { now, dt }: MonsterTick,
  navGrid: NavGrid,
): boolean {
  const scratch: ChaseScratch = monster.customState;
  const { x, y } = monster;
  if (scratch._wallPathAt === undefined || now - scratch._wallPathAt >= PATH_EVERY_SEC) {
    scratch._wallNextWp = navGrid.findPath(x, y, target.x, target.y, 'neutral', true)[0];
    scratch._wallPathAt = now;
  }
  const next = scratch._wallNextWp;
  if (!next || dist(x, y, next.x, next.y) <= WAYPOINT_REACHED) return false;
  return stepToward(monster, next.x, next.y, length, dt, navGrid);
}
