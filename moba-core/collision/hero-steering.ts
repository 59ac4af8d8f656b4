import { getCollisionRadius, isCollidable, isMovingUnit } from '#core/collision/unit-bodies';
import { clamp } from '#core/kernel/geometry';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { isImmobilized } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { SteerResult } from '#core/navigation/path-follower';

const QUERY_MARGIN = 150;
const STEER_RADIUS_PAD = 2;
const STEER_LOOKAHEAD_PAD = 85;
const STEER_MAX_OBSTACLES = 32;
/** Cosine above which an ally that walks in a similar direction does not count as an obstacle. */
const SAME_WAY = 0.35;
/** Distance by which the side chosen last is preferred, so that heroes do not flip between sides. */
const KEEP_SIDE_BONUS = 28;
const CLEAR_ADVANTAGE = 4;

// The bodies ahead, relative to the hero: distance to its left (negative to its right), distance at which
// both touch, distance ahead. Shared by all heroes: only one is steered at a time.
const obstacleOffset = new Float64Array(STEER_MAX_OBSTACLES);
const obstacleRadius = new Float64Array(STEER_MAX_OBSTACLES);
const obstacleAhead = new Float64Array(STEER_MAX_OBSTACLES);
const isInCluster = new Uint8Array(STEER_MAX_OBSTACLES);

/** Reused by every call; the caller reads it before the next. */
const result: SteerResult = { dirX: 0, dirY: 0, steered: false, stopAtGoal: false };

/**
 * Bends a walking hero's direction around the bodies just ahead of it. It passes them all on one side
 * and keeps to that side while they are near. `ignoredId` is a unit that is never in the way, such as
 * the one the hero walks to. Allocates nothing.
 */
export function steerHeroAroundUnits(
  unit: Unit,
  dirX: number,
  dirY: number,
  goalDistance: number,
  isFinalLeg: boolean,
  ignoredId: number | null,
  spatialHash: SpatialHashGrid,
  navGrid: NavGrid,
  scratch: Unit[],
): SteerResult {
  result.dirX = dirX;
  result.dirY = dirY;
  result.steered = false;
  result.stopAtGoal = false;
  if (unit.kind !== 'hero' || !isCollidable(unit)) return result;
  const heroRadius = getCollisionRadius(unit);
  const found = spatialHash.queryRadius(unit.x, unit.y, heroRadius + QUERY_MARGIN, scratch);
  const perpX = -dirY;
  const perpY = dirX;
  let count = 0;
  for (let i = 0; i < found; i++) {
    const other = scratch[i]!;
    if (other === unit || other.id === ignoredId || isStructure(other) || !isCollidable(other)) continue;
    if (!isFinalLeg && other.kind === 'hero' && other.team === unit.team && walksAlong(other, dirX, dirY)) {
      continue;
    }
    const offsetX = other.x - unit.x;
    const offsetY = other.y - unit.y;
    const otherRadius = getCollisionRadius(other);
    const reach = heroRadius + otherRadius + STEER_RADIUS_PAD;
    const distanceSq = offsetX * offsetX + offsetY * offsetY;
    if (isFinalLeg && goalDistance <= reach + 14) {
      const goalX = offsetX - dirX * goalDistance;
      const goalY = offsetY - dirY * goalDistance;
      const taken = heroRadius + otherRadius - 2;
      if (goalX * goalX + goalY * goalY < taken * taken && distanceSq <= (reach + 10) * (reach + 10)) {
        result.stopAtGoal = true;
        return result;
      }
    }
    const ahead = offsetX * dirX + offsetY * dirY;
    const lookahead = Math.min(reach + STEER_LOOKAHEAD_PAD, goalDistance + 0.35 * reach);
    if (ahead < -0.25 * reach || ahead > lookahead) continue;
    const isWallBetween =
      distanceSq > reach * reach &&
      !navGrid.isWalkable(unit.x + offsetX / 2, unit.y + offsetY / 2, unit.team, true);
    if (isWallBetween || count === STEER_MAX_OBSTACLES) continue;
    obstacleOffset[count] = offsetX * perpX + offsetY * perpY;
    obstacleRadius[count] = reach;
    obstacleAhead[count] = ahead;
    count++;
  }

  const blocker = findBlocker(count);
  if (blocker < 0) {
    rememberSide(unit, 0, 0);
    return result;
  }
  growCluster(blocker, count);
  let lowest = Number.POSITIVE_INFINITY;
  let highest = Number.NEGATIVE_INFINITY;
  let nearest = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    if (isInCluster[i] === 0) continue;
    lowest = Math.min(lowest, obstacleOffset[i]! - obstacleRadius[i]!);
    highest = Math.max(highest, obstacleOffset[i]! + obstacleRadius[i]!);
    nearest = Math.min(nearest, obstacleAhead[i]!);
  }
  const leftGap = highest;
  const rightGap = -lowest;
  const side = chooseSide(unit, dirX, dirY, leftGap, rightGap, nearest, navGrid);
  rememberSide(unit, perpX * side, perpY * side);
  const forward = Math.max(24, nearest - 18);
  const aside = side * (side > 0 ? leftGap : rightGap);
  const steerX = dirX * forward + perpX * aside;
  const steerY = dirY * forward + perpY * aside;
  const length = Math.sqrt(steerX * steerX + steerY * steerY);
  if (length > 1e-6) {
    result.dirX = steerX / length;
    result.dirY = steerY / length;
    result.steered = true;
  }
  return result;
}

/** Whether the unit moves, or is about to move, in much the same direction. */
function walksAlong(unit: Unit, dirX: number, dirY: number): boolean {
  if (isMovingUnit(unit)) {
    const speed = Math.sqrt(unit.vx * unit.vx + unit.vy * unit.vy);
    return (unit.vx * dirX + unit.vy * dirY) / speed > SAME_WAY;
  }
  if (unit.analogDir) return unit.analogDir.x * dirX + unit.analogDir.y * dirY > SAME_WAY;
  const next = unit.moveWaypoints[0];
  if (!next || isImmobilized(unit)) return false;
  const toX = next.x - unit.x;
  const toY = next.y - unit.y;
  const distance = Math.sqrt(toX * toX + toY * toY);
  return distance > 0.001 && (toX * dirX + toY * dirY) / distance > SAME_WAY;
}

/** Index of the nearest body that a straight walk would touch, or -1. */
function findBlocker(count: number): number {
  let blocker = -1;
  for (let i = 0; i < count; i++) {
    if (Math.abs(obstacleOffset[i]!) >= obstacleRadius[i]!) continue;
    if (blocker < 0 || obstacleAhead[i]! < obstacleAhead[blocker]!) blocker = i;
  }
  return blocker;
}

/** Marks the blocker and all bodies without a gap to it, directly or through others. */
function growCluster(blocker: number, count: number): void {
  isInCluster.fill(0);
  isInCluster[blocker] = 1;
  for (let grew = true; grew; ) {
    grew = false;
    for (let i = 0; i < count; i++) {
      if (isInCluster[i] === 1 || !touchesCluster(i, count)) continue;
      isInCluster[i] = 1;
      grew = true;
    }
  }
}

function touchesCluster(index: number, count: number): boolean {
  for (let i = 0; i < count; i++) {
    if (isInCluster[i] === 0) continue;
    const aside = obstacleOffset[i]! - obstacleOffset[index]!;
    const ahead = obstacleAhead[i]! - obstacleAhead[index]!;
    const reach = obstacleRadius[i]! + obstacleRadius[index]!;
    if (aside * aside + ahead * ahead < reach * reach) return true;
  }
  return false;
}

/** 1 for the left, -1 for the right. */
function chooseSide(
  unit: Unit,
  dirX: number,
  dirY: number,
  leftGap: number,
  rightGap: number,
  nearest: number,
  navGrid: NavGrid,
): 1 | -1 {
  const isLeftOpen = isSideOpen(unit, dirX, dirY, 1, leftGap, nearest, navGrid);
  const isRightOpen = isSideOpen(unit, dirX, dirY, -1, rightGap, nearest, navGrid);
  if (isLeftOpen !== isRightOpen) return isLeftOpen ? 1 : -1;
  const { _minionSteerLatX: lastX = 0, _minionSteerLatY: lastY = 0 } = unit.customState;
  const memo = lastX * -dirY + lastY * dirX;
  const left = leftGap - (memo > 0.4 ? KEEP_SIDE_BONUS : 0);
  const right = rightGap - (memo < -0.4 ? KEEP_SIDE_BONUS : 0);
  if (Math.abs(left - right) > CLEAR_ADVANTAGE) return left < right ? 1 : -1;
  if (Math.abs(memo) > 0.4) return memo > 0 ? 1 : -1;
  return unit.id % 2 === 0 ? 1 : -1;
}

/** Whether there is walkable ground beside the hero and beside the bodies on that side. */
function isSideOpen(
  unit: Unit,
  dirX: number,
  dirY: number,
  side: 1 | -1,
  gap: number,
  nearest: number,
  navGrid: NavGrid,
): boolean {
  const perpX = -dirY * side;
  const perpY = dirX * side;
  const beside = clamp(gap, 12, 32);
  if (!navGrid.isWalkable(unit.x + perpX * beside, unit.y + perpY * beside, unit.team)) return false;
  const ahead = clamp(0.5 * nearest, 0, 65);
  const wide = Math.min(gap, 130);
  const probeX = unit.x + dirX * ahead + perpX * wide;
  const probeY = unit.y + dirY * ahead + perpY * wide;
  return navGrid.isWalkable(probeX, probeY, unit.team);
}

function rememberSide(unit: Unit, x: number, y: number): void {
  unit.customState._minionSteerLatX = x;
  unit.customState._minionSteerLatY = y;
}
