import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { normalize } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import {
  NAV_DETOUR_ANGLES,
  NAV_DETOUR_STEP_FACTORS,
  NAV_HERO_CLEARANCE,
  NAV_SLIDE_NORMAL_OFFSETS,
  NAV_SLIDE_STEP_FACTORS,
  NAV_SMALL_CLEARANCE,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { ObstacleSdfSample } from '#core/navigation/obstacle-distance';
import { sampleStaticObstacleSdfInto } from '#core/navigation/obstacle-distance';
import { isInBounds, isWalkable } from '#core/navigation/walkability';

export interface WallSlideResult {
  x: number;
  y: number;
  /** Whether the position changed. */
  moved: boolean;
  /** Whether the unit had to deviate from the intended step. */
  slid: boolean;
}

const NO_STEP = 1e-6;
/** A step whose share along the wall is below this runs almost straight into it. */
const HEAD_ON = 0.16;
const OBSTACLE_IN_SIGHT = 175;

const DETOUR_COS = NAV_DETOUR_ANGLES.map(cos);
const DETOUR_SIN = NAV_DETOUR_ANGLES.map(sin);

/** Reused by every call, so the caller must read it immediately. */
const result: WallSlideResult = { x: 0, y: 0, moved: false, slid: false };

/**
 * Moves by a small step and, if blocked, tries to slide: along the wall, around a structure (if requested),
 * at an angle, or along one axis. A unit inside an obstacle is pushed out.
 */
export function tryMoveWithWallSlide(
  grid: NavGrid,
  x: number,
  y: number,
  dx: number,
  dy: number,
  team: Team,
  small: boolean,
  orbitStructures: boolean,
): WallSlideResult {
  const length = Math.sqrt(dx * dx + dy * dy);
  if (!(length > NO_STEP && length < Number.POSITIVE_INFINITY)) return stay(x, y);
  if (isWalkable(grid, x + dx, y + dy, team, small)) {
    result.x = x + dx;
    result.y = y + dy;
    result.moved = true;
    result.slid = false;
    return result;
  }

  const obstacle = grid.sdfScratch;
  sampleStaticObstacleSdfInto(grid, x + dx, y + dy, obstacle, true, small, team);
  let { nx, ny } = obstacle;
  if (nx === 0 && ny === 0) {
    const normal = getWallSlideNormal(grid, x + dx, y + dy, true, small);
    nx = normal.x;
    ny = normal.y;
  }
  const into = dx * nx + dy * ny;
  if (into < 0) {
    if (
      orbitStructures &&
      obstacle.isCircularStructure &&
      obstacle.structEffR > 0 &&
      orbit(grid, x, y, dx, dy, length, obstacle, team, small)
    ) {
      return result;
    }
    const alongX = dx - into * nx;
    const alongY = dy - into * ny;
    const along = Math.sqrt(alongX * alongX + alongY * alongY);
    if (along > HEAD_ON * length) {
      // A step nearly parallel to the wall keeps almost its full length, a steeper one at least three
      // quarters.
      const share = Math.min(0.98, Math.max(along / length, 0.72 + (0.26 * along) / length));
      const scale = (share * length) / along;
      if (slide(grid, x, y, alongX * scale, alongY * scale, nx, ny, team, small)) return result;
    } else if (isWalkable(grid, x, y, team, small)) {
      return stay(x, y);
    }
  }
  if (detour(grid, x, y, dx, dy, team, small)) return result;
  if (Math.abs(dx) > 0.25 * length && slideTo(grid, x + 0.75 * dx, y, team, small)) return result;
  if (Math.abs(dy) > 0.25 * length && slideTo(grid, x, y + 0.75 * dy, team, small)) return result;
  if (!isWalkable(grid, x, y, team, small) && pushOut(grid, x, y, length, team, small)) return result;
  return stay(x, y);
}

/**
 * Unit vector away from the nearest obstacle; far from obstacles, the direction in which there is more
 * space.
 */
export function getWallSlideNormal(
  grid: NavGrid,
  x: number,
  y: number,
  includeStructures: boolean,
  small: boolean,
): Vec2 {
  const { sdf, nx, ny } = grid.sampleStaticObstacleSdf(x, y, includeStructures, small, 'neutral');
  if (sdf < OBSTACLE_IN_SIGHT && (nx !== 0 || ny !== 0)) return { x: nx, y: ny };
  const { cols, rows, wallSdf } = grid;
  const column = Math.max(1, Math.min(cols - 2, grid.worldToGridX(x)));
  const row = Math.max(1, Math.min(rows - 2, grid.worldToGridY(y)));
  const cell = row * cols + column;
  const gx = wallSdf[cell + 1]! - wallSdf[cell - 1]!;
  const gy = wallSdf[cell + cols]! - wallSdf[cell - cols]!;
  return gx === 0 && gy === 0 ? { x: 0, y: 0 } : normalize(gx, gy);
}

function stay(x: number, y: number): WallSlideResult {
  result.x = x;
  result.y = y;
  result.moved = false;
  result.slid = false;
  return result;
}

function slideTo(grid: NavGrid, x: number, y: number, team: Team, small: boolean): boolean {
  if (!isWalkable(grid, x, y, team, small)) return false;
  result.x = x;
  result.y = y;
  result.moved = true;
  result.slid = true;
  return true;
}

/** Moves along a circle around the structure, trying first the direction closer to the intended step. */
function orbit(
  grid: NavGrid,
  x: number,
  y: number,
  dx: number,
  dy: number,
  length: number,
  obstacle: ObstacleSdfSample,
  team: Team,
  small: boolean,
): boolean {
  const { structCx, structCy, structEffR } = obstacle;
  const ox = x - structCx;
  const oy = y - structCy;
  const distance = Math.sqrt(ox * ox + oy * oy);
  const turn = (ox * dy - oy * dx) / (distance || 1);
  const firstWay = turn >= 0 || Math.abs(2 * turn) <= 0.001 * length ? 1 : -1;
  const radius = Math.max(distance, structEffR + 1.5);
  const angle = atan2(oy, ox);
  for (let way = firstWay, tries = 0; tries < 2; way = -way, tries++) {
    for (let i = 0; i < NAV_SLIDE_STEP_FACTORS.length; i++) {
      const next = angle + (way * length * NAV_SLIDE_STEP_FACTORS[i]! * 0.96) / radius;
      if (slideTo(grid, structCx + radius * cos(next), structCy + radius * sin(next), team, small))
        return true;
    }
  }
  return false;
}

function slide(
  grid: NavGrid,
  x: number,
  y: number,
  alongX: number,
  alongY: number,
  nx: number,
  ny: number,
  team: Team,
  small: boolean,
): boolean {
  for (let i = 0; i < NAV_SLIDE_STEP_FACTORS.length; i++) {
    const factor = NAV_SLIDE_STEP_FACTORS[i]!;
    for (let j = 0; j < NAV_SLIDE_NORMAL_OFFSETS.length; j++) {
      const push = NAV_SLIDE_NORMAL_OFFSETS[j]!;
      const nextX = x + alongX * factor + nx * push;
      const nextY = y + alongY * factor + ny * push;
      if (slideTo(grid, nextX, nextY, team, small)) return true;
    }
  }
  return false;
}

/** Tries the step at increasing angles, because small ones make the most progress. */
function detour(
  grid: NavGrid,
  x: number,
  y: number,
  dx: number,
  dy: number,
  team: Team,
  small: boolean,
): boolean {
  for (let i = 0; i < NAV_DETOUR_STEP_FACTORS.length; i++) {
    const factor = NAV_DETOUR_STEP_FACTORS[i]!;
    for (let j = 0; j < DETOUR_COS.length; j++) {
      const stepX = factor * (dx * DETOUR_COS[j]! - dy * DETOUR_SIN[j]!);
      const stepY = factor * (dx * DETOUR_SIN[j]! + dy * DETOUR_COS[j]!);
      if (slideTo(grid, x + stepX, y + stepY, team, small)) return true;
    }
  }
  return false;
}

/** Moves a unit inside an obstacle towards its edge, even if it takes several steps. */
function pushOut(grid: NavGrid, x: number, y: number, length: number, team: Team, small: boolean): boolean {
  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const obstacle = grid.sdfScratch;
  sampleStaticObstacleSdfInto(grid, x, y, obstacle, true, small, team);
  const { sdf, nx, ny } = obstacle;
  if (!(sdf < clearance) || (nx === 0 && ny === 0)) return false;
  const push = Math.min(length, clearance - sdf + 1.5);
  if (!isInBounds(grid, x + nx * push, y + ny * push, clearance)) return false;
  result.x = x + nx * push;
  result.y = y + ny * push;
  result.moved = true;
  result.slid = true;
  return true;
}
