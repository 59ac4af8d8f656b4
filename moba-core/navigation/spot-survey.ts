import { edgeDistanceSq } from '#core/navigation/edge-distances';
import {
  NAV_CELL_SIZE,
  NAV_CELL_WALL,
  NAV_HERO_CLEARANCE,
  NAV_HERO_STRUCTURE_PAD,
  NAV_SMALL_CLEARANCE,
  NAV_SMALL_STRUCTURE_PAD,
} from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';

/*
 * Each cell is divided into 4 by 4 spots. One word stores two bits for each spot, row by row: whether a
 * unit of one size can stand on all points of the spot, on none, or only on some. Spots near ring walls,
 * which may block only one team, are never marked as completely free.
 */

/** Side length of a spot. */
const SPOT_SIZE = NAV_CELL_SIZE / 4;
/**
 * Multiplying is faster than dividing. On a border, rounding may select either spot; both give a correct
 * answer.
 */
export const SPOTS_PER_UNIT = 1 / SPOT_SIZE;
/** Distance from a spot's centre to its corners, plus a margin for rounding. */
const SPOT_REACH = 8.85;

/** Marks a cell that has not been surveyed yet. */
export const NOT_SURVEYED = 0;
export const SPOT_BLOCKED = 1;
export const SPOT_FREE = 2;
const SPOT_UNSURE = SPOT_BLOCKED | SPOT_FREE;
const ALL_BLOCKED = 0x55555555;
const ALL_FREE = 0xaaaaaaaa | 0;

/**
 * If the stored distance (an integer) differs from the clearance by at least this much, the whole cell is
 * either free or blocked.
 */
export const CELL_REACH = 37;

/**
 * Surveys all cells for which the stored distances are sufficient: everything except cells along walls.
 * Structures are not considered.
 */
export function surveyFromAfar(wallSdf: Int16Array, small: boolean): Int32Array {
  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const spots = new Int32Array(wallSdf.length);
  for (let cell = 0; cell < spots.length; cell++) {
    const spare = wallSdf[cell]! - clearance;
    if (Math.abs(spare) >= CELL_REACH) spots[cell] = spare > 0 ? ALL_FREE : ALL_BLOCKED;
  }
  return spots;
}

/**
 * Surveys a cell for units of one size. Runs when the cell is first needed, and again when an obstacle near
 * it appears or disappears.
 */
export function surveySpots(grid: NavGrid, cell: number, small: boolean): number {
  const spots = surveyGround(grid, cell, small);
  return isAroundRing(grid, cell) ? spots | ALL_BLOCKED : spots;
}

function isAroundRing({ cols, ringList }: NavGrid, cell: number): boolean {
  const row = Math.floor(cell / cols);
  const col = cell - row * cols;
  return ringList.some(
    (ring) => col >= ring.minGx && col <= ring.maxGx && row >= ring.minGy && row <= ring.maxGy,
  );
}

function surveyGround(grid: NavGrid, cell: number, small: boolean): number {
  const spare = grid.wallSdf[cell]! - (small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE);
  if (spare <= -CELL_REACH) return ALL_BLOCKED;
  const isFarFromWalls = spare >= CELL_REACH;
  const isNearStructure = grid.structNearCount[cell]! > 0;
  if (isFarFromWalls && !isNearStructure) return ALL_FREE;

  const row = Math.floor(cell / grid.cols);
  const left = (cell - row * grid.cols) * NAV_CELL_SIZE;
  const top = row * NAV_CELL_SIZE;
  let spots = 0;
  for (let spot = 0; spot < 16; spot++) {
    const x = left + ((spot & 3) + 0.5) * SPOT_SIZE;
    const y = top + ((spot >> 2) + 0.5) * SPOT_SIZE;
    let verdict = isFarFromWalls ? SPOT_FREE : judgeTerrain(grid, cell, x, y, small);
    if (isNearStructure && verdict !== SPOT_BLOCKED) verdict = judgeStructures(grid, x, y, small, verdict);
    spots |= verdict << (2 * spot);
  }
  return spots;
}

function judgeTerrain(grid: NavGrid, cell: number, x: number, y: number, small: boolean): number {
  const clearance = small ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
  const { outerWallInset: inset, width, height, wallEdges, cellEdges, cellEdgeStart } = grid;
  let distance = Math.min(x - inset, width - inset - x, y - inset, height - inset - y);
  const end = cellEdgeStart[cell + 1]!;
  for (let i = cellEdgeStart[cell]!; i < end; i++) {
    distance = Math.min(distance, Math.sqrt(edgeDistanceSq(wallEdges, cellEdges[i]!, x, y)));
  }
  if (distance + SPOT_REACH < clearance) return SPOT_BLOCKED;
  if (distance - SPOT_REACH <= clearance) return SPOT_UNSURE;
  // No edge lies between this spot and the cell's centre, so both are either inside or outside of all
  // walls.
  return (grid.staticGrid[cell]! & NAV_CELL_WALL) !== 0 ? SPOT_BLOCKED : SPOT_FREE;
}

function judgeStructures(grid: NavGrid, x: number, y: number, small: boolean, onTerrain: number): number {
  const pad = small ? NAV_SMALL_STRUCTURE_PAD : NAV_HERO_STRUCTURE_PAD;
  let verdict = onTerrain;
  for (const { cx, cy, radius } of grid.structureList) {
    const distance = Math.sqrt((x - cx) * (x - cx) + (y - cy) * (y - cy)) - radius - pad;
    if (distance < -SPOT_REACH) return SPOT_BLOCKED;
    if (distance < SPOT_REACH) verdict = SPOT_UNSURE;
  }
  return verdict;
}
