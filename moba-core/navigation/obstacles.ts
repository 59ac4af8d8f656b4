/*
 * Adds and removes round structures and ring walls on a grid and keeps its per-cell data in step
 * with them. Adding collects the affected cells once and stores them in the obstacle's record, so
 * removal can subtract exactly what was added. Each change passes through `countStructure` or
 * `countRing`, which first gives the grid its own arrays, then adjusts the counts, rebuilds the
 * combined flags and marks the surveyed spots as outdated. Cell data is judged by cell centres,
 * whereas `isBlockedByDynamicRing` measures the exact point against the rings.
 */
import type { Team } from '#core/model/basics';
import {
  NAV_CELL_HERO_BLOCKED,
  NAV_CELL_RING_BLUE,
  NAV_CELL_RING_RED,
  NAV_CELL_SIZE,
  NAV_CELL_SMALL_BLOCKED,
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_SMALL_STRUCTURE_PAD,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { NOT_SURVEYED } from '#core/navigation/spot-survey';

/** A round structure that blocks movement. */
export interface StructureObstacle {
  id: number | string;
  cx: number;
  cy: number;
  radius: number;
  /** Cells that path searches avoid, for hero-sized and small units. */
  heroCells: number[];
  minionCells: number[];
  /** Cells in which a point may touch the structure. */
  nearCells: number[];
}

/** A ring-shaped wall that blocks one team or both. */
export interface DynamicRingObstacle {
  id: number;
  kind: 'circle_wall';
  cx: number;
  cy: number;
  innerR: number;
  outerR: number;
  blocksBlue: boolean;
  blocksRed: boolean;
  blocksDash: boolean;
  /** Only information for callers; the grid does not use it. */
  blocksVision: boolean;
  minGx: number;
  maxGx: number;
  minGy: number;
  maxGy: number;
  /**
   * Cells whose centre lies in the ring band widened by hero clearance. They are counted up on
   * adding and down on removal, so the list must stay unchanged in between.
   */
  cells: number[];
}

/**
 * The thickness grows outwards from `innerR`: 300 with a thickness of 40 gives an outer radius of
 * 340.
 */
export interface RingWallSpec {
  cx: number;
  cy: number;
  innerR: number;
  thickness: number;
  blockedTeam: 'blue' | 'red' | 'all';
  blocksDash: boolean;
  blocksVision: boolean;
}

/**
 * Searches may pass this much closer to a structure than units can walk; otherwise cells at its edge would
 * be lost to paths.
 */
const SEARCH_SLACK = 6;
/**
 * Extends `nearCells` this far past the padded hero radius, so they reach beyond the cells that
 * searches avoid.
 */
const NEAR_MARGIN = 95;

export function addStructureObstacle(
  grid: NavGrid,
  id: number | string,
  cx: number,
  cy: number,
  radius: number,
): void {
  // An earlier structure with this id must give back its counts first; overwriting only its map
  // entry would leave its cells blocked.
  removeStructureObstacle(grid, id);
  const heroR = radius + NAV_HERO_STRUCTURE_PAD - SEARCH_SLACK;
  const smallR = radius + NAV_SMALL_STRUCTURE_PAD - SEARCH_SLACK;
  const nearR = radius + NAV_HERO_STRUCTURE_PAD + NEAR_MARGIN;
  const structure: StructureObstacle = { id, cx, cy, radius, heroCells: [], minionCells: [], nearCells: [] };
  forCellsAround(grid, cx, cy, nearR, (cell, distanceSq) => {
    // Returning here also makes the hero and small lists subsets of `nearCells`, which
    // `countStructure` relies on when it refreshes flags for `nearCells` alone.
    if (distanceSq > nearR * nearR) return;
    structure.nearCells.push(cell);
    if (distanceSq <= heroR * heroR) structure.heroCells.push(cell);
    if (distanceSq <= smallR * smallR) structure.minionCells.push(cell);
  });
  countStructure(grid, structure, 1);
  grid.structureObstacles.set(id, structure);
  grid.structureList.push(structure);
  // The cached lists per square may lack the new structure; `structuresAround` refills them on
  // demand.
  grid.structureBuckets.fill(undefined);
}

export function removeStructureObstacle(grid: NavGrid, id: number | string): boolean {
  const structure = grid.structureObstacles.get(id);
  if (!structure) return false;
  countStructure(grid, structure, -1);
  grid.structureObstacles.delete(id);
  grid.structureBuckets.fill(undefined);
  // Fills the gap with the last entry instead of shifting the rest, so the order can change:
  // removing A from [A, B, C] leaves [C, B].
  const last = grid.structureList.pop()!;
  if (last !== structure) grid.structureList[grid.structureList.indexOf(structure)] = last;
  return true;
}

export function addDynamicCircleWall(grid: NavGrid, spec: RingWallSpec): number {
  const { cx, cy, innerR, thickness, blockedTeam, blocksDash, blocksVision } = spec;
  const outerR = innerR + thickness;
  const from = Math.max(0, innerR - NAV_HERO_CLEARANCE);
  const to = outerR + NAV_HERO_CLEARANCE;
  const cells: number[] = [];
  const block = forCellsAround(grid, cx, cy, to, (cell, distanceSq) => {
    if (distanceSq >= from * from && distanceSq <= to * to) cells.push(cell);
  });
  // Each flag excludes only the opposite team, so `all` sets both. The id comes from a counter
  // that only rises, so a removed ring's id is not handed out again.
  const ring: DynamicRingObstacle = {
    id: grid.nextDynamicId++,
    kind: 'circle_wall',
    cx,
    cy,
    innerR,
    outerR,
    blocksBlue: blockedTeam !== 'red',
    blocksRed: blockedTeam !== 'blue',
    blocksDash,
    blocksVision,
    ...block,
    cells,
  };
  countRing(grid, ring, 1);
  grid.dynamicObstacles.set(ring.id, ring);
  grid.ringList.push(ring);
  return ring.id;
}

export function removeDynamicObstacle(grid: NavGrid, id: number): boolean {
  const ring = grid.dynamicObstacles.get(id);
  if (!ring) return false;
  countRing(grid, ring, -1);
  grid.dynamicObstacles.delete(id);
  // `splice` keeps the remaining rings oldest first, as `ringList` promises.
  grid.ringList.splice(grid.ringList.indexOf(ring), 1);
  return true;
}

/** Neutral units can pass all rings, even those that block everyone else. */
export function ringBlocksTeam(ring: DynamicRingObstacle, team: Team): boolean {
  return team === 'blue' ? ring.blocksBlue : team === 'red' && ring.blocksRed;
}

/** Whether the point is inside a ring that blocks the team, enlarged by the clearance. */
export function isBlockedByDynamicRing(
  grid: NavGrid,
  x: number,
  y: number,
  team: Team,
  clearance: number,
): boolean {
  const rings = grid.ringList;
  for (let i = 0; i < rings.length; i++) {
    const ring = rings[i]!;
    if (!ringBlocksTeam(ring, team)) continue;
    const dx = x - ring.cx;
    const dy = y - ring.cy;
    const distanceSq = dx * dx + dy * dy;
    // Without the lower limit of 0, an inner radius of 20 and a clearance of 35 would give -15,
    // whose square would leave a free spot of radius 15 in the centre.
    const from = Math.max(0, ring.innerR - clearance);
    const to = ring.outerR + clearance;
    if (distanceSq >= from * from && distanceSq <= to * to) return true;
  }
  return false;
}

interface CellBlock {
  minGx: number;
  maxGx: number;
  minGy: number;
  maxGy: number;
}

/** Calls the function for every cell of the square around the point, row by row, and returns the square. */
function forCellsAround(
  grid: NavGrid,
  cx: number,
  cy: number,
  reach: number,
  visit: (cell: number, distanceSq: number) => void,
): CellBlock {
  // The conversions clamp to the grid, so the indices stay valid near the map edge; both ends are
  // inclusive.
  const block = {
    minGx: grid.worldToGridX(cx - reach),
    maxGx: grid.worldToGridX(cx + reach),
    minGy: grid.worldToGridY(cy - reach),
    maxGy: grid.worldToGridY(cy + reach),
  };
  for (let row = block.minGy; row <= block.maxGy; row++) {
    const dy = (row + 0.5) * NAV_CELL_SIZE - cy;
    for (let col = block.minGx; col <= block.maxGx; col++) {
      const dx = (col + 0.5) * NAV_CELL_SIZE - cx;
      visit(row * grid.cols + col, dx * dx + dy * dy);
    }
  }
  return block;
}

function countStructure(grid: NavGrid, structure: StructureObstacle, change: 1 | -1): void {
  // Must come before the arrays are read below, because until then they may be shared with other
  // grids on the same terrain.
  grid.takeOwnSurvey();
  countCells(grid.structNearCount, structure.nearCells, change);
  countCells(grid.structHeroCount, structure.heroCells, change);
  countCells(grid.structMinionCount, structure.minionCells, change);
  summarise(grid, structure.nearCells);
  for (const cell of structure.nearCells) forgetSurvey(grid, cell);
}

function countRing(grid: NavGrid, ring: DynamicRingObstacle, change: 1 | -1): void {
  grid.takeOwnSurvey();
  if (ring.blocksBlue) countCells(grid.dynCountBlue, ring.cells, change);
  if (ring.blocksRed) countCells(grid.dynCountRed, ring.cells, change);
  summarise(grid, ring.cells);
  // Resets the whole square, not just `ring.cells`: a cell whose centre misses the band can still
  // contain points inside it.
  forCellsAround(grid, ring.cx, ring.cy, ring.outerR + NAV_HERO_CLEARANCE, (cell) =>
    forgetSurvey(grid, cell),
  );
}

function forgetSurvey(grid: NavGrid, cell: number): void {
  grid.heroSpots[cell] = NOT_SURVEYED;
  grid.smallSpots[cell] = NOT_SURVEYED;
}

function countCells(counts: Uint8Array, cells: readonly number[], change: 1 | -1): void {
  // A `Uint8Array` wraps around, so without the limit 255 + 1 would be stored as 0 and the cell
  // would look free.
  for (const cell of cells) counts[cell] = Math.max(0, Math.min(255, counts[cell]! + change));
}

/**
 * Updates the combined flags of the cells, so that path searches need not check terrain and obstacle counts
 * separately.
 */
function summarise(grid: NavGrid, cells: readonly number[]): void {
  for (const cell of cells) {
    // Starts again from the terrain instead of clearing bits, so a cell under two overlapping
    // structures stays blocked when one goes and its count drops from 2 to 1.
    let flags = grid.staticGrid[cell]!;
    if (grid.structHeroCount[cell]! > 0) flags |= NAV_CELL_HERO_BLOCKED;
    if (grid.structMinionCount[cell]! > 0) flags |= NAV_CELL_SMALL_BLOCKED;
    if (grid.dynCountBlue[cell]! > 0) flags |= NAV_CELL_RING_BLUE;
    if (grid.dynCountRed[cell]! > 0) flags |= NAV_CELL_RING_RED;
    grid.cellFlags[cell] = flags;
  }
}
