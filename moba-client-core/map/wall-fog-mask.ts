/*
 * Turns the wall polygons and the outer boundary into a grid of flags, then derives the lists of
 * wall and rim cells from it. A cell is judged by its centre alone and has the index row *
 * gridSize + column. Both marking passes only ever set flags, so their order doesn't matter, but
 * the lists must be made after both.
 */
import { type Polygon, pointInPolygon } from '#core/kernel/geometry';
import type { MapLayout } from '#core/model/map-layout';

export interface WallFogMask {
  /** 1 for every cell inside a wall that blocks sight, or outside the playable area. */
  isWall: Uint8Array;
  /** Indices of the wall cells, ascending. */
  wallCells: Int32Array;
  /** Indices of the open cells that touch a wall cell, ascending. */
  rimCells: Int32Array;
}

/** Lays a square grid over the map and marks what stands between the viewers and the ground. */
export function bakeWallFogMask(layout: MapLayout, gridSize: number): WallFogMask {
  const isWall = new Uint8Array(gridSize * gridSize);
  const cellWidth = layout.width / gridSize;
  const cellHeight = layout.height / gridSize;
  // A corner exactly on the far edge of the map gives the index gridSize, one too many.
  const clampToGrid = (index: number) => Math.min(gridSize - 1, Math.max(0, index));

  const markWithin = (polygon: Polygon) => {
    const xs = polygon.map(({ x }) => x);
    const ys = polygon.map(({ y }) => y);
    const lastColumn = clampToGrid(Math.floor(Math.max(...xs) / cellWidth));
    const lastRow = clampToGrid(Math.floor(Math.max(...ys) / cellHeight));
    // Only the polygon's bounding box is scanned. With cells 100 wide, a wall from x = 120 to 260
    // needs columns 1 and 2, whose centres are 150 and 250.
    for (let row = clampToGrid(Math.floor(Math.min(...ys) / cellHeight)); row <= lastRow; row += 1) {
      for (let c = clampToGrid(Math.floor(Math.min(...xs) / cellWidth)); c <= lastColumn; c += 1) {
        const cell = row * gridSize + c;
        // Where walls overlap, this saves a second polygon test.
        if (isWall[cell] === 1) continue;
        if (pointInPolygon((c + 0.5) * cellWidth, (row + 0.5) * cellHeight, polygon)) isWall[cell] = 1;
      }
    }
  };
  for (const wall of layout.walls) {
    if (wall.blocksVision && wall.polygon.length >= 3) markWithin(wall.polygon);
  }
  const boundary = layout.outerBoundary ?? [];
  // Without a usable boundary, no cell counts as outside.
  if (boundary.length >= 3) {
    for (let cell = 0; cell < isWall.length; cell += 1) {
      const column = cell % gridSize;
      const x = (column + 0.5) * cellWidth;
      const y = ((cell - column) / gridSize + 0.5) * cellHeight;
      if (!pointInPolygon(x, y, boundary)) isWall[cell] = 1;
    }
  }
  return { isWall, ...sortCells(isWall, gridSize) };
}

function sortCells(isWall: Uint8Array, gridSize: number): Pick<WallFogMask, 'wallCells' | 'rimCells'> {
  const wallCells: number[] = [];
  const rimCells: number[] = [];
  for (let cell = 0; cell < isWall.length; cell += 1) {
    if (isWall[cell] === 1) wallCells.push(cell);
    else if (touchesWall(isWall, gridSize, cell)) rimCells.push(cell);
  }
  return { wallCells: Int32Array.from(wallCells), rimCells: Int32Array.from(rimCells) };
}

/**
 * Diagonal neighbours count too. The limits on rows and columns keep a cell at the edge from
 * reaching into the neighbouring row of the flat array.
 */
function touchesWall(isWall: Uint8Array, gridSize: number, cell: number): boolean {
  const column = cell % gridSize;
  const row = (cell - column) / gridSize;
  for (let r = Math.max(0, row - 1); r <= Math.min(gridSize - 1, row + 1); r += 1) {
    for (let c = Math.max(0, column - 1); c <= Math.min(gridSize - 1, column + 1); c += 1) {
      if (isWall[r * gridSize + c] === 1) return true;
    }
  }
  return false;
}
