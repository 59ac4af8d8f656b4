import {
  type BodyCluster,
  findClusterAhead,
  forgetBodies,
  type Heading,
  isPointInCluster,
  isStepBlocked,
  noteBody,
  turnPastBodies,
} from '#core/collision/bodies-ahead';
import { getCollisionRadius, isCollidable, isMovingUnit } from '#core/collision/unit-bodies';
import { clamp } from '#core/kernel/geometry';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { TICK_DT } from '#core/model/basics';
import { isImmobilized } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { SteerResult } from '#core/navigation/path-follower';

const QUERY_MARGIN = 150;
const STEER_RADIUS_PAD = 2;
const STEER_LOOKAHEAD_PAD = 85;
/** Cosine above which an ally that walks in a similar direction does not count as an obstacle. */
const SAME_WAY = 0.35;
/** Distance by which the side chosen last is preferred, so that heroes do not flip between sides. */
const KEEP_SIDE_BONUS = 28;
const CLEAR_ADVANTAGE = 4;
/** Ticks for which a hero keeps to its side after passing a crowd, because more bodies often follow. */
const KEEP_SIDE_TICKS = 12;
/** Ticks before a hero that changed sides may change again; prevents it from running back and forth. */
const TURN_BACK_TICKS = 30;
/** Walking steps that a hero may spend on one detour. A column that marches alongside never ends. */
const LONGEST_DETOUR = 25;
/** A side is closed where a wall stands this near. */
const WALL_PROBE = 24;

/** Reused by every call; the caller reads it before the next. */
const result: SteerResult = { dirX: 0, dirY: 0, steered: false, stopAtGoal: false };
const heading: Heading = { ahead: 1, aside: 0 };

/**
 * Bends a walking hero's direction around the bodies just ahead of it. It passes them all on one side
 * and keeps to that side while they are near. `ignoredId` is a unit that is never in the way, such as
 * the one the hero walks to. A hero that is closed in gets no direction at all. Allocates nothing.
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
  if (unit.kind !== 'hero') return result;
  const memory = unit.customState;
  if (!isCollidable(unit)) {
    memory._steerDetour = 0;
    return result;
  }
  if (memory._steerKeepTicks > 0) memory._steerKeepTicks--;
  else memory._steerDetour = 0;
  if (memory._steerTurnedTicks > 0) memory._steerTurnedTicks--;

  forgetBodies();
  const heroRadius = getCollisionRadius(unit);
  const found = spatialHash.queryRadius(unit.x, unit.y, heroRadius + QUERY_MARGIN, scratch);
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
    if (!isWallBetween) noteBody(ahead, offsetY * dirX - offsetX * dirY, reach);
  }

  const cluster = findClusterAhead();
  if (!cluster) {
    rememberSide(unit, 0, 0);
    return result;
  }
  if (isFinalLeg && isPointInCluster(goalDistance)) {
    // No way leads around the crowd: the hero walks up to it and waits to be let through.
    if (isStepBlocked(unit.stats.ms * TICK_DT)) holdUp();
    return result;
  }
  const side = chooseSide(unit, dirX, dirY, cluster, navGrid);
  if (memory._steerDetour > LONGEST_DETOUR) {
    holdUp();
  } else if (headPast(unit, dirX, dirY, side, cluster, navGrid)) {
    takeSide(unit, dirX, dirY, side);
  } else if (
    !(memory._steerTurnedTicks > 0) &&
    headPast(unit, dirX, dirY, -side as 1 | -1, cluster, navGrid)
  ) {
    memory._steerTurnedTicks = TURN_BACK_TICKS;
    takeSide(unit, dirX, dirY, -side as 1 | -1);
  } else {
    holdUp();
  }
  return result;
}

/** A hero that has been stuck for a while may pass through bodies, so that it does not push and jitter. */
function holdUp(): void {
  result.dirX = 0;
  result.dirY = 0;
}

function takeSide(unit: Unit, dirX: number, dirY: number, side: 1 | -1): void {
  const memory = unit.customState;
  memory._steerSide = side;
  memory._steerKeepTicks = KEEP_SIDE_TICKS;
  memory._steerDetour += 1 - heading.ahead;
  rememberSide(unit, -dirY * side, dirX * side);
  result.dirX = dirX * heading.ahead - dirY * heading.aside;
  result.dirY = dirY * heading.ahead + dirX * heading.aside;
  result.steered = true;
}

/** Finds the heading past the cluster on a side; false when bodies or a wall close it. */
function headPast(
  unit: Unit,
  dirX: number,
  dirY: number,
  side: 1 | -1,
  { leftGap, rightGap, nearest }: Readonly<BodyCluster>,
  navGrid: NavGrid,
): boolean {
  const ahead = Math.max(24, nearest - 18);
  const aside = side * (side > 0 ? leftGap : rightGap);
  const length = Math.sqrt(ahead * ahead + aside * aside);
  heading.ahead = ahead / length;
  heading.aside = aside / length;
  if (!turnPastBodies(heading, side)) return false;
  const x = unit.x + (dirX * heading.ahead - dirY * heading.aside) * WALL_PROBE;
  const y = unit.y + (dirY * heading.ahead + dirX * heading.aside) * WALL_PROBE;
  return navGrid.isWalkable(x, y, unit.team, false);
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

/** 1 for the left, -1 for the right. */
function chooseSide(
  unit: Unit,
  dirX: number,
  dirY: number,
  { leftGap, rightGap, nearest }: Readonly<BodyCluster>,
  navGrid: NavGrid,
): 1 | -1 {
  const memory = unit.customState;
  const isLeftOpen = isSideOpen(unit, dirX, dirY, 1, leftGap, nearest, navGrid);
  const isRightOpen = isSideOpen(unit, dirX, dirY, -1, rightGap, nearest, navGrid);
  const kept: 1 | -1 | 0 = memory._steerKeepTicks > 0 ? memory._steerSide : 0;
  if (isLeftOpen !== isRightOpen) {
    const open = isLeftOpen ? 1 : -1;
    if (kept === 0 || kept === open) return open;
    if (memory._steerTurnedTicks > 0) return kept;
    memory._steerTurnedTicks = TURN_BACK_TICKS;
    return open;
  }
  if (kept !== 0) return kept;
  const { _minionSteerLatX: lastX = 0, _minionSteerLatY: lastY = 0 } = memory;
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
  if (!navGrid.isWalkable(unit.x + perpX * beside, unit.y + perpY * beside, unit.team, false)) return false;
  const ahead = clamp(0.5 * nearest, 0, 65);
  const wide = Math.min(gap, 130);
  const probeX = unit.x + dirX * ahead + perpX * wide;
  const probeY = unit.y + dirY * ahead + perpY * wide;
  return navGrid.isWalkable(probeX, probeY, unit.team, false);
}

function rememberSide(unit: Unit, x: number, y: number): void {
  unit.customState._minionSteerLatX = x;
  unit.customState._minionSteerLatY = y;
}
