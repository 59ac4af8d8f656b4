import { pointSegmentDistSq } from '#core/kernel/geometry';
import type { Team } from '#core/model/basics';
import {
  NAV_CELL_SIZE,
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { StructureObstacle } from '#core/navigation/obstacles';
import { isWalkable } from '#core/navigation/walkability';

const SAMPLE_STEP = 16;
const LONGEST_STRIDE = 120;

/** Whether a unit could walk straight from A to B. Takes long strides where the ground is open. */
export function gridLineOfSight(
  grid: NavGrid,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  team: Team,
  small: boolean,
): boolean {
  const dx = bx - ax;
  const dy = by - ay;
  const length = Math.sqrt(dx * dx + dy * dy);
  if (length <= 0.0001) return isWalkable(grid, ax, ay, team, small);
  if (!(length < Number.POSITIVE_INFINITY)) return false;
  const structures = grid.structureList;
  for (let i = 0; i < structures.length; i++) {
    if (isStructureOnSegment(structures[i]!, ax, ay, bx, by, small)) return false;
  }

  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const lo = grid.outerWallInset + clearance;
  const hiX = grid.width - lo;
  const hiY = grid.height - lo;
  const meetsRings = grid.ringList.length > 0 && team !== 'neutral';
  const { wallSdf, structNearCount, cols } = grid;
  const dirX = dx / length;
  const dirY = dy / length;
  let t = 0;
  while (t < length) {
    const x = ax + dirX * t;
    const y = ay + dirY * t;
    if (meetsRings) {
      if (!isWalkable(grid, x, y, team, small)) return false;
      t += SAMPLE_STEP;
      continue;
    }
    if (!(x >= lo && y >= lo && x <= hiX && y <= hiY)) return false;
    const cell = Math.trunc(y / NAV_CELL_SIZE) * cols + Math.trunc(x / NAV_CELL_SIZE);
    const spare = wallSdf[cell]! - clearance;
    if (spare < 37 && (spare <= -37 || !isWalkable(grid, x, y, team, small))) return false;
    if (spare > 65 && structNearCount[cell] === 0) t += Math.min(spare - 30, LONGEST_STRIDE);
    else t += SAMPLE_STEP;
  }
  return isWalkable(grid, bx, by, team, small);
}

/** Whether a unit that walks the segment would touch the structure. */
export function isStructureOnSegment(
  { cx, cy, radius }: StructureObstacle,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  small: boolean,
): boolean {
  const reach = radius + (small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD);
  if (cx < Math.min(ax, bx) - reach || cx > Math.max(ax, bx) + reach) return false;
  if (cy < Math.min(ay, by) - reach || cy > Math.max(ay, by) + reach) return false;
  return pointSegmentDistSq(cx, cy, ax, ay, bx, by) < reach * reach;
}
