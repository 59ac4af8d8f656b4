import type { FogBitmap } from '#core/model/vision-records';
import { FOG_GRID_BYTES, FOG_GRID_SIDE, type FogGrid } from '#shared/wire/fog-codec';

/**
 * Fills the receiver's grid from a team's vision bitmap, which covers the same map with cells of another
 * size.
 */
export function fillFogGrid(grid: FogGrid, bitmap: FogBitmap, columns: number, rows: number): void {
  if (columns === FOG_GRID_SIDE && rows === FOG_GRID_SIDE) {
    // Both grids have the same cells in the same order.
    for (let i = 0; i < FOG_GRID_BYTES; i++) grid[i] = bitmap[i >> 2]! >>> ((i & 3) * 8);
    return;
  }
  grid.fill(0);
  let lastRow = -1;
  let seen = 0;
  for (let row = 0; row < FOG_GRID_SIDE; row++) {
    const sourceRow = Math.floor((row * rows) / FOG_GRID_SIDE);
    if (sourceRow !== lastRow) seen = findSeenColumns(bitmap, sourceRow * columns, columns);
    lastRow = sourceRow;
    for (let i = 0; i < seen; i++) {
      const bit = row * FOG_GRID_SIDE + seenColumns[i]!;
      grid[bit >> 3]! |= 1 << (bit & 7);
    }
  }
}

const seenColumns = new Uint8Array(FOG_GRID_SIDE);

/** Lists the grid's columns that are visible in a row of the bitmap, and returns their number. */
function findSeenColumns(bitmap: FogBitmap, rowStart: number, columns: number): number {
  let seen = 0;
  for (let column = 0; column < FOG_GRID_SIDE; column++) {
    const cell = rowStart + Math.floor((column * columns) / FOG_GRID_SIDE);
    if ((bitmap[cell >> 5]! >>> (cell & 31)) & 1) seenColumns[seen++] = column;
  }
  return seen;
}
