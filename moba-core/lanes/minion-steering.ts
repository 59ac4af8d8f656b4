import { atan2 } from '#core/kernel/deterministic-math';
import { LEAST_CLEARANCE, OWN_SIDE, pickStructureDetourSide } from '#core/lanes/lane-geometry';
import type { Team } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { StructureObstacle } from '#core/navigation/obstacles';

/** Single steps of lane minions, and how they avoid structures. Runs for every minion on every tick. */

export interface SteeringGoal {
  x: number;
  y: number;
  /** Whether the goal was replaced by a point beside a structure. */
  avoided: boolean;
}

const NEAR_GOAL = 30;
const LOOK_AHEAD = 440;
const KEPT_DISTANCE = 34;
const DETOUR_MARGIN = 18;

/**
 * The point to step towards so that no structure is in the way. `ignoredId` is the structure being
 * attacked, or -1.
 */
export function steerAroundStructures(
  unit: Unit,
  goalX: number,
  goalY: number,
  team: Team,
  ignoredId: number,
  navGrid: NavGrid | undefined,
  mapSize: number,
  out: SteeringGoal,
): void {
  out.x = goalX;
  out.y = goalY;
  out.avoided = false;
  const obstacles = navGrid?.getStructuresAround(unit);
  if (!navGrid || !obstacles?.length) return;
  const { x, y } = unit;
  const dx = goalX - x;
  const dy = goalY - y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance < NEAR_GOAL) return;
  const ux = dx / distance;
  const uy = dy / distance;
  const clearance = Math.max(LEAST_CLEARANCE, unit.radius);
  const obstacle = nextInTheWay(
    obstacles,
    x,
    y,
    ux,
    uy,
    Math.min(distance, LOOK_AHEAD),
    clearance,
    ignoredId,
  );
  if (!obstacle) return;

  const { cx, cy, radius } = obstacle;
  const offset = radius + clearance + KEPT_DISTANCE + DETOUR_MARGIN;
  const side =
    sideBeside(obstacle, x, y, ux, uy, offset) ||
    pickStructureDetourSide(obstacle, x, y, ux, uy, offset, team, navGrid, mapSize);
  const besideX = cx - side * uy * offset;
  const besideY = cy + side * ux * offset;
  const nudge = Math.min(80, 0.42 * radius);
  if (navGrid.isWalkable(besideX + ux * nudge, besideY + uy * nudge, team, true)) {
    out.x = besideX + ux * nudge;
    out.y = besideY + uy * nudge;
    out.avoided = true;
  } else if (navGrid.isWalkable(besideX, besideY, team, true)) {
    out.x = besideX;
    out.y = besideY;
    out.avoided = true;
  }
}

/**
 * The side on which the unit is already passing the structure, or 0. It must stay on that side: in a narrow
 * gap between two turrets the other side may look better from each of them, and the unit would turn back
 * and forth.
 */
function sideBeside(
  { cx, cy }: StructureObstacle,
  x: number,
  y: number,
  ux: number,
  uy: number,
  offset: number,
): 1 | 0 | -1 {
  const dx = x - cx;
  const dy = y - cy;
  if (dx * dx + dy * dy > offset * offset) return 0;
  const own = dx * -uy + dy * ux;
  if (Math.abs(own) <= OWN_SIDE) return 0;
  return own > 0 ? 1 : -1;
}

function nextInTheWay(
  obstacles: readonly StructureObstacle[],
  x: number,
  y: number,
  ux: number,
  uy: number,
  lookAhead: number,
  clearance: number,
  ignoredId: number,
): StructureObstacle | null {
  let next: StructureObstacle | null = null;
  let nextAlong = Number.POSITIVE_INFINITY;
  for (let i = 0; i < obstacles.length; i++) {
    const obstacle = obstacles[i]!;
    const ox = obstacle.cx - x;
    const oy = obstacle.cy - y;
    const kept = obstacle.radius + clearance + KEPT_DISTANCE;
    const reach = lookAhead + kept;
    if (ox * ox + oy * oy > reach * reach || obstacle.id === ignoredId) continue;
    const along = ox * ux + oy * uy;
    if (along < -0.35 * obstacle.radius || along > lookAhead || along >= nextAlong) continue;
    if (Math.abs(ox * -uy + oy * ux) >= kept) continue;
    next = obstacle;
    nextAlong = along;
  }
  return next;
}

const SIDEWAYS_SHARE = 0.85;
const NO_STEP = 0.0001;
const TURNED_BY = 0.001;

/** Moves a unit by at most (dx, dy) and slides along obstacles. */
export function applyMinionStep(
  unit: Unit,
  dx: number,
  dy: number,
  dt: number,
  navGrid: NavGrid | undefined,
): void {
  const { x, y, team } = unit;
  if (!navGrid || navGrid.isWalkable(x + dx, y + dy, team, true)) {
    unit.x = x + dx;
    unit.y = y + dy;
  } else if (!slide(unit, dx, dy, navGrid) && dx * dx + dy * dy > NO_STEP * NO_STEP) {
    const side = unit.id % 2 === 0 ? SIDEWAYS_SHARE : -SIDEWAYS_SHARE;
    slide(unit, -dy * side, dx * side, navGrid);
  }
  if (dt <= 0) return;
  const movedX = unit.x - x;
  const movedY = unit.y - y;
  unit.vx = movedX / dt;
  unit.vy = movedY / dt;
  if (movedX * movedX + movedY * movedY > TURNED_BY * TURNED_BY) unit.facing = atan2(movedY, movedX);
}

function slide(unit: Unit, dx: number, dy: number, navGrid: NavGrid): boolean {
  const result = navGrid.tryMoveWithWallSlide(unit.x, unit.y, dx, dy, unit.team, true);
  if (!result.moved) return false;
  unit.x = result.x;
  unit.y = result.y;
  return true;
}
