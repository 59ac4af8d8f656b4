/*
 * Decides whether a straight walk is possible, without searching for a route. Structures come
 * first, each compared with the whole segment; after that, points are sampled from A towards B.
 * The wall distance stored for a sample's cell can reject the sample, call for the full
 * walkability test or allow a longer step.
 */
import type { Team, Vec2 } from '#core/model/basics';
import {
  NAV_CELL_SIZE,
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { StructureObstacle } from '#core/navigation/obstacles';
import { isWalkableAt } from '#core/navigation/walkability';

const SAMPLE_STEP = 16;
const LONGEST_STRIDE = 120;

const probe: Vec2 = { x: 0, y: 0 };

/** Whether a unit could walk straight from A to B. Takes longer steps in open areas. */
export function gridLineOfSight(
  grid: NavGrid,
  a: Readonly<Vec2>,
  b: Readonly<Vec2>,
  team: Team,
  small: boolean,
): boolean {
  const { x: ax, y: ay } = a;
  const { x: bx, y: by } = b;
  const dx = bx - ax;
  const dy = by - ay;
  const length = Math.sqrt(dx * dx + dy * dy);
  if (length <= 0.0001) return isWalkableAt(grid, a, team, small);
  // NaN also ends up here, because it fails both comparisons; invalid coordinates therefore give
  // false.
  if (!(length < Number.POSITIVE_INFINITY)) return false;
  const structures = grid.structureList;
  for (let i = 0; i < structures.length; i++) {
    if (isStructureOnSegment(structures[i]!, a, b, small)) return false;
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
    probe.x = x;
    probe.y = y;
    if (meetsRings) {
      if (!isWalkableAt(grid, probe, team, small)) return false;
      t += SAMPLE_STEP;
      continue;
    }
    if (!(x >= lo && y >= lo && x <= hiX && y <= hiY)) return false;
    const cell = Math.trunc(y / NAV_CELL_SIZE) * cols + Math.trunc(x / NAV_CELL_SIZE);
    const spare = wallSdf[cell]! - clearance;
    // A point is at most about 35.4 from the centre of its 50-unit cell. Outside a margin of 37
    // the cell's distance therefore decides alone; within it, the exact point is tested.
    if (spare < 37 && (spare <= -37 || !isWalkableAt(grid, probe, team, small))) return false;
    // A wall distance of 148 with a clearance of 48 leaves 100 spare, so the step is 70. Nearby
    // structures keep the short step.
    if (spare > 65 && structNearCount[cell] === 0) t += Math.min(spare - 30, LONGEST_STRIDE);
    else t += SAMPLE_STEP;
  }
  return isWalkableAt(grid, b, team, small);
}

/** Whether a unit walking along the segment would touch the structure. */
export function isStructureOnSegment(
  { cx, cy, radius }: StructureObstacle,
  { x: ax, y: ay }: Readonly<Vec2>,
  { x: bx, y: by }: Readonly<Vec2>,
  small: boolean,
): boolean {
  const reach = radius + (small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD);
  if (cx < Math.min(ax, bx) - reach || cx > Math.max(ax, bx) + reach) return false;
  if (cy < Math.min(ay, by) - reach || cy > Math.max(ay, by) + reach) return false;
  const dx = bx - ax;
  const dy = by - ay;
  const along = (cx - ax) * dx + (cy - ay) * dy;
  // From (0, 0) to (100, 0) with a centre at (130, 40), the share 1.3 is cut to 1, so the distance
  // is measured from B: 50.
  const share = along > 0 ? Math.min(1, along / (dx * dx + dy * dy)) : 0;
  const awayX = ax + share * dx - cx;
  const awayY = ay + share * dy - cy;
  return awayX * awayX + awayY * awayY < reach * reach;
}
