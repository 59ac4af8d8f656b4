import type { Team, Vec2 } from '#core/model/basics';
import { EDGE_STRIDE, edgeDistanceSq } from '#core/navigation/edge-distances';
import {
  NAV_BOUNDARY_EDGE_PAD,
  NAV_CELL_HERO_BLOCKED,
  NAV_CELL_OUTSIDE,
  NAV_CELL_RING_BLUE,
  NAV_CELL_RING_RED,
  NAV_CELL_SMALL_BLOCKED,
  NAV_CELL_WALL,
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
  NAV_WALL_BUCKET_SIZE,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { bucketOf, sampleStaticObstacleSdfInto, structuresAround } from '#core/navigation/obstacle-distance';
import { isBlockedByDynamicRing } from '#core/navigation/obstacles';
import {
  CELL_REACH,
  NOT_SURVEYED,
  SPOT_BLOCKED,
  SPOT_FREE,
  SPOTS_PER_UNIT,
  surveySpots,
} from '#core/navigation/spot-survey';

/**
 * The stored distance belongs to the cell's centre; any point of the cell is at most this far from it (half
 * a diagonal).
 */
const HALF_DIAGONAL = 35.36;

/** Point searches always cover at least this many rings of cells. */
const MIN_SEARCH_RINGS = 64;

const asked: Vec2 = { x: 0, y: 0 };

export function isWalkable(grid: NavGrid, x: number, y: number, team: Team, small: boolean): boolean {
  asked.x = x;
  asked.y = y;
  return isWalkableAt(grid, asked, team, small);
}

/**
 * Whether a unit's centre may be at the point. The survey of its spot nearly always gives the answer. This
 * function is short so that engines can inline it; the rest is in a separate function. Both take a point,
 * because some engines allocate for every fraction passed as an argument.
 */
export function isWalkableAt(grid: NavGrid, point: Readonly<Vec2>, team: Team, small: boolean): boolean {
  const { x, y } = point;
  // One comparison covers both sides and also rejects invalid coordinates.
  const { centreX, centreY } = grid;
  if (!(Math.abs(x - centreX) < centreX && Math.abs(y - centreY) < centreY)) return false;
  const spotX = (x * SPOTS_PER_UNIT) | 0;
  const spotY = (y * SPOTS_PER_UNIT) | 0;
  const cell = (Math.imul(spotY >> 2, grid.cols) + (spotX >> 2)) | 0;
  const spots = (small ? grid.smallSpots : grid.heroSpots)[cell]!;
  const verdict = (spots >> (((spotY & 3) << 3) | ((spotX & 3) << 1))) & 3;
  // A single branch handles both definite answers, because processors can predict it; they could not
  // predict which of the two applies.
  if (((verdict ^ (verdict >> 1)) & 1) === 1) return verdict === SPOT_FREE;
  return isWalkableInDoubt(grid, cell, point, team, small);
}

function isWalkableInDoubt(
  grid: NavGrid,
  cell: number,
  point: Readonly<Vec2>,
  team: Team,
  small: boolean,
): boolean {
  const { x, y } = point;
  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const spots = small ? grid.smallSpots : grid.heroSpots;
  if (spots[cell] === NOT_SURVEYED) spots[cell] = surveySpots(grid, cell, small);
  const spot = 4 * (((y * SPOTS_PER_UNIT) | 0) & 3) + (((x * SPOTS_PER_UNIT) | 0) & 3);
  const verdict = (spots[cell]! >> (2 * spot)) & 3;
  if (verdict === SPOT_FREE || verdict === SPOT_BLOCKED) return verdict === SPOT_FREE;
  if (grid.ringList.length > 0 && isBlockedByDynamicRing(grid, x, y, team, clearance)) return false;
  if (grid.structNearCount[cell]! > 0 && touchesStructure(grid, point, small)) return false;
  return grid.wallSdf[cell]! >= clearance + CELL_REACH || isClearOfTerrain(grid, cell, point, clearance);
}

function touchesStructure(grid: NavGrid, point: Vec2, small: boolean): boolean {
  const pad = small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD;
  const structures = structuresAround(grid, point);
  for (let i = 0; i < structures.length; i++) {
    const { cx, cy, radius } = structures[i]!;
    const dx = point.x - cx;
    const dy = point.y - cy;
    const reach = radius + pad;
    if (dx * dx + dy * dy < reach * reach) return true;
  }
  return false;
}

/** Whether the point is far enough from the playable edge, the walls and the boundary. */
function isClearOfTerrain(grid: NavGrid, cell: number, { x, y }: Vec2, clearance: number): boolean {
  const rim = grid.outerWallInset + clearance;
  if (x < rim || y < rim || x > grid.width - rim || y > grid.height - rim) return false;
  const { wallEdges, cellEdges, cellEdgeStart } = grid;
  const end = cellEdgeStart[cell + 1]!;
  let isEdgeClose = false;
  for (let i = cellEdgeStart[cell]!; i < end; i++) {
    const distanceSq = edgeDistanceSq(wallEdges, cellEdges[i]!, x, y);
    if (distanceSq < clearance * clearance) return false;
    if (distanceSq < HALF_DIAGONAL * HALF_DIAGONAL) isEdgeClose = true;
  }
  // Without an edge between them, the point and its cell's centre are on the same side of every wall.
  if (!isEdgeClose) return (grid.staticGrid[cell]! & NAV_CELL_WALL) === 0;
  sampleStaticObstacleSdfInto(grid, x, y, grid.sdfScratch, false, false, 'neutral');
  return grid.sdfScratch.sdf >= clearance;
}

export function isCellBlocked(
  grid: NavGrid,
  column: number,
  row: number,
  team: Team,
  small: boolean,
): boolean {
  if (!(column >= 0 && row >= 0 && column < grid.cols && row < grid.rows)) return true;
  return (grid.cellFlags[row * grid.cols + column]! & blockingFlags(team, small)) !== 0;
}

/** The flags that block a cell for units of this team and size. */
export function blockingFlags(team: Team, small: boolean): number {
  const size = small ? NAV_CELL_SMALL_BLOCKED : NAV_CELL_HERO_BLOCKED;
  if (team === 'neutral') return size;
  return size | (team === 'blue' ? NAV_CELL_RING_BLUE : NAV_CELL_RING_RED);
}

export function clampToWalkable(grid: NavGrid, x: number, y: number, team: Team, small: boolean): Vec2 {
  return findNearestWalkable(grid, x, y, team, small, MIN_SEARCH_RINGS);
}

/** The point, moved into the playable area, if walkable; otherwise a walkable point near it. */
export function findNearestWalkable(
  grid: NavGrid,
  x: number,
  y: number,
  team: Team,
  small: boolean,
  maxRing: number,
): Vec2 {
  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const point = clampIntoSquare(grid, x, y, clearance);
  if (isWalkable(grid, point.x, point.y, team, small)) return point;

  const sample = grid.sampleStaticObstacleSdf(point.x, point.y, true, small, team);
  let searchFrom = point;
  if (sample.sdf < clearance && (sample.nx !== 0 || sample.ny !== 0)) {
    const push = clearance - sample.sdf + 5;
    const pushed = clampIntoSquare(grid, point.x + sample.nx * push, point.y + sample.ny * push, clearance);
    const cell = grid.worldToGridY(pushed.y) * grid.cols + grid.worldToGridX(pushed.x);
    if (isInMainRegion(grid, cell, small) && isWalkable(grid, pushed.x, pushed.y, team, small)) return pushed;
    // For a point deep inside a wall, start the search closer to the wall's edge.
    if (sample.sdf < -150) {
      const { sdf } = grid.sampleStaticObstacleSdf(pushed.x, pushed.y, true, small, team);
      if (sdf > sample.sdf) searchFrom = pushed;
    }
  }
  return nearestFreeCell(grid, searchFrom, point, team, small, Math.max(maxRing, MIN_SEARCH_RINGS)) ?? point;
}

/**
 * Limits a point to the area where units can be, with a margin of 3. Invalid coordinates become the centre.
 */
export function clampIntoSquare(grid: NavGrid, x: number, y: number, clearance: number): Vec2 {
  const rim = grid.outerWallInset + clearance + 3;
  return { x: clampOrCentre(x, rim, grid.width - rim), y: clampOrCentre(y, rim, grid.height - rim) };
}

function clampOrCentre(value: number, lo: number, hi: number): number {
  if (value < lo) return lo;
  if (value > hi) return hi;
  return Number.isNaN(value) ? (lo + hi) / 2 : value;
}

function isInMainRegion(grid: NavGrid, cell: number, small: boolean): boolean {
  const main = small ? grid.mainMinionComp : grid.mainHeroComp;
  return main === 0 || (small ? grid.minionCompId : grid.heroCompId)[cell] === main;
}

/**
 * Searches square rings of cells outwards. On the first ring with a free cell, returns the one nearest to
 * `target`.
 */
function nearestFreeCell(
  grid: NavGrid,
  from: Vec2,
  target: Vec2,
  team: Team,
  small: boolean,
  rings: number,
): Vec2 | null {
  const column = grid.worldToGridX(from.x);
  const row = grid.worldToGridY(from.y);
  for (let ring = 1; ring <= rings; ring++) {
    let best: Vec2 | null = null;
    let bestSq = Number.POSITIVE_INFINITY;
    for (let dRow = -ring; dRow <= ring; dRow++) {
      // Between the first and last row, only the two outer cells belong to the ring.
      const step = Math.abs(dRow) === ring ? 1 : 2 * ring;
      for (let dColumn = -ring; dColumn <= ring; dColumn += step) {
        if (isCellBlocked(grid, column + dColumn, row + dRow, team, small)) continue;
        if (!isInMainRegion(grid, (row + dRow) * grid.cols + column + dColumn, small)) continue;
        const x = grid.gridToWorldX(column + dColumn);
        const y = grid.gridToWorldY(row + dRow);
        const distanceSq = (x - target.x) * (x - target.x) + (y - target.y) * (y - target.y);
        if (distanceSq >= bestSq || !isWalkable(grid, x, y, team, small)) continue;
        bestSq = distanceSq;
        best = { x, y };
      }
    }
    if (best) return best;
  }
  return null;
}

export function pointInOuterBoundary(grid: NavGrid, x: number, y: number): boolean {
  if (!grid.outerYBands) return true;
  if (!(x >= 0 && y >= 0 && x <= grid.width && y <= grid.height)) return false;
  const band = grid.outerYBands[Math.min(Math.floor(y / NAV_WALL_BUCKET_SIZE), grid.wallBucketRows - 1)]!;
  const edges = grid.wallEdges;
  let inside = false;
  for (let i = 0; i < band.length; i++) {
    const edge = grid.outerEdgeOffset + band[i]! * EDGE_STRIDE;
    const ax = edges[edge]!;
    const ay = edges[edge + 1]!;
    const dy = edges[edge + 3]!;
    if (ay > y !== ay + dy > y && x < (edges[edge + 2]! * (y - ay)) / dy + ax) inside = !inside;
  }
  return inside;
}

export function isInBounds(grid: NavGrid, x: number, y: number, radius: number): boolean {
  const rim = grid.outerWallInset + radius;
  if (!(x >= rim && y >= rim && x <= grid.width - rim && y <= grid.height - rim)) return false;
  if (!grid.outerEdgeBuckets) return true;
  const listed = grid.outerEdgeBuckets[bucketOf(grid, x, y)]!;
  const edges = grid.wallEdges;
  if (listed.length === 0) {
    const cell = grid.worldToGridY(y) * grid.cols + grid.worldToGridX(x);
    if ((grid.staticGrid[cell]! & NAV_CELL_OUTSIDE) !== 0) return false;
  } else if (!pointInOuterBoundary(grid, x, y)) {
    return false;
  }
  if (radius <= 0) return true;
  if (radius > NAV_BOUNDARY_EDGE_PAD) {
    for (let edge = grid.outerEdgeOffset; edge < edges.length; edge += EDGE_STRIDE) {
      if (edgeDistanceSq(edges, edge, x, y) < radius * radius) return false;
    }
    return true;
  }
  for (let i = 0; i < listed.length; i++) {
    const edge = grid.outerEdgeOffset + listed[i]! * EDGE_STRIDE;
    if (edgeDistanceSq(edges, edge, x, y) < radius * radius) return false;
  }
  return true;
}
