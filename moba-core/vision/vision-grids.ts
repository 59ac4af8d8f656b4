/*
 * Turns a map's walls, bushes and layer zones into flat grids of 100-unit cells, stored row by
 * row, so that sight checks can look cells up instead of testing polygons. The grids are baked on
 * the first request for a map object and then reused. Layers, walls and bushes are filled in
 * first, then combined into one number per cell, and last packed into rows of bits. Both world
 * positions and shape bounds are clamped to the grid, so anything outside the map falls on a
 * border cell.
 */
import { clamp, pointInPolygon } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapBush, MapLayout } from '#core/model/map-layout';
import type { VisionWallBounds } from '#core/model/vision-records';
import { type BlockerRows, META_BUSH_SHIFT, META_WALL, packBlockerRows } from '#core/vision/blocker-rows';
import { createKeptLooks } from '#core/vision/cell-sight';
import { SightWalls } from '#core/vision/sight-walls';
import { VISION_CONFIG } from '#core/vision/vision-config';

const CELL = VISION_CONFIG.grid.cell;

/** Vision data that depends only on the map and is shared by all worlds on it. */
export interface VisionGrids {
  cols: number;
  rows: number;
  cellCount: number;
  /**
   * Number of 32-bit words for one bit per cell, rounded up: 100 cells need 4 words.
   */
  wordCount: number;
  /** 1 if the cell's centre is inside a wall that blocks vision. */
  wallGrid: Uint8Array;
  /** The cell's bush id, or 0. */
  bushGrid: Uint8Array;
  /** 1 in and around the bounding box of a bush. */
  bushNearGrid: Uint8Array;
  layerGrid: Uint8Array;
  cellMetaGrid: Uint16Array;
  /** The same cells as rows of bits. */
  blockerRows: BlockerRows;
  /**
   * Cells by bush id. Where bushes overlap, a cell is listed under each of them, while `bushGrid`
   * keeps only the bush baked last.
   */
  bushCells: Map<number, number[]>;
  bushById: Map<number, MapBush>;
  bushList: readonly MapBush[];
  /** Centre x, centre y and radius of every bush of `bushList`. */
  bushDiscs: Float64Array;
  visionWalls: VisionWallBounds[];
  sightWalls: SightWalls;
  /** Cached results used by `lightFromCell`. */
  keptLooks: Int32Array;
}

/**
 * Keyed by the map object itself: an equal copy gets its own bake, and later edits to a map do not
 * reach grids already baked. The weak key lets the grids go once the map is no longer used.
 */
const gridsOfMap = new WeakMap<MapLayout, VisionGrids>();

export function visionGridsOf(map: MapLayout): VisionGrids {
  let grids = gridsOfMap.get(map);
  if (!grids) {
    grids = bakeVisionGrids(map);
    gridsOfMap.set(map, grids);
  }
  return grids;
}

function bakeVisionGrids(map: MapLayout): VisionGrids {
  const cols = Math.ceil(map.width / CELL);
  const rows = Math.ceil(map.height / CELL);
  const cellCount = cols * rows;
  // A polygon with fewer than three points encloses no area, so it is dropped here for both the
  // wall cells and `sightWalls`.
  const visionWalls = map.walls.filter((wall) => wall.blocksVision && wall.polygon.length >= 3).map(boundsOf);
  const grids: Omit<VisionGrids, 'blockerRows'> = {
    cols,
    rows,
    cellCount,
    wordCount: Math.ceil(cellCount / 32),
    wallGrid: new Uint8Array(cellCount),
    bushGrid: new Uint8Array(cellCount),
    bushNearGrid: new Uint8Array(cellCount),
    layerGrid: new Uint8Array(cellCount).fill(1),
    cellMetaGrid: new Uint16Array(cellCount),
    bushCells: new Map(),
    bushById: new Map(),
    bushList: map.bushes,
    bushDiscs: Float64Array.from(map.bushes.flatMap(({ center, radius }) => [center.x, center.y, radius])),
    visionWalls,
    sightWalls: new SightWalls(visionWalls, map.width, map.height),
    keptLooks: createKeptLooks(),
  };
  // Cells outside every zone keep layer 1. Where zones overlap, the later one wins.
  for (const { polygon, layer } of map.visionLayerZones) {
    forCellsInside(grids, polygon, (cell) => {
      grids.layerGrid[cell] = layer;
    });
  }
  for (const { polygon } of visionWalls) {
    forCellsInside(grids, polygon, (cell) => {
      grids.wallGrid[cell] = 1;
    });
  }
  for (const bush of map.bushes) bakeBush(grids, bush);
  // Must run after the three loops above, because it copies their finished results. The layer
  // takes the two lowest bits, so only 0 to 3 fit.
  for (let cell = 0; cell < cellCount; cell++) {
    grids.cellMetaGrid[cell] =
      (grids.bushGrid[cell]! << META_BUSH_SHIFT) |
      (grids.wallGrid[cell] ? META_WALL : 0) |
      (grids.layerGrid[cell]! & 3);
  }
  return { ...grids, blockerRows: packBlockerRows(grids.cellMetaGrid, cols, rows) };
}

/**
 * Marks the cells whose centre lies in the bush, by outline if it has at least three points and
 * otherwise by radius. The id must fit in a byte and not be 0, which stands for no bush.
 */
function bakeBush(grids: Omit<VisionGrids, 'blockerRows'>, bush: MapBush): void {
  const { cols, rows, bushGrid, bushNearGrid } = grids;
  const { center, radius, bushId } = bush;
  const outline = bush.polygon.length >= 3 ? bush.polygon : null;
  const box = outline
    ? boundsOf({ polygon: outline })
    : {
        minX: center.x - radius,
        maxX: center.x + radius,
        minY: center.y - radius,
        maxY: center.y + radius,
      };
  const col0 = clampCell(box.minX, cols);
  const col1 = clampCell(box.maxX, cols);
  const row0 = clampCell(box.minY, rows);
  const row1 = clampCell(box.maxY, rows);
  // Extends the box by one cell on each side, cut off at the map's edge.
  for (let row = Math.max(0, row0 - 1); row <= Math.min(rows - 1, row1 + 1); row++) {
    for (let col = Math.max(0, col0 - 1); col <= Math.min(cols - 1, col1 + 1); col++) {
      bushNearGrid[row * cols + col] = 1;
    }
  }
  const cells: number[] = [];
  for (let row = row0; row <= row1; row++) {
    for (let col = col0; col <= col1; col++) {
      const x = (col + 0.5) * CELL;
      const y = (row + 0.5) * CELL;
      const dx = x - center.x;
      const dy = y - center.y;
      const inside = outline ? pointInPolygon(x, y, outline) : dx * dx + dy * dy <= radius * radius;
      if (!inside) continue;
      bushGrid[row * cols + col] = bushId;
      cells.push(row * cols + col);
    }
  }
  // Ensures that even a small bush has at least one cell.
  const centreCell = clampCell(center.y, rows) * cols + clampCell(center.x, cols);
  // For example, a bush of radius 40 at (4400, 4000) covers no cell centre, as the nearest are
  // about 71 away. It then gets the cell that spans 4400 to 4500 by 4000 to 4100.
  if (bushGrid[centreCell] !== bushId) {
    bushGrid[centreCell] = bushId;
    cells.push(centreCell);
  }
  grids.bushById.set(bushId, bush);
  grids.bushCells.set(bushId, cells);
}

function forCellsInside(
  grids: Pick<VisionGrids, 'cols' | 'rows'>,
  polygon: VisionWallBounds['polygon'],
  visit: (cell: number) => void,
): void {
  const { cols, rows } = grids;
  const { minX, maxX, minY, maxY } = boundsOf({ polygon });
  for (let row = clampCell(minY, rows); row <= clampCell(maxY, rows); row++) {
    for (let col = clampCell(minX, cols); col <= clampCell(maxX, cols); col++) {
      if (pointInPolygon((col + 0.5) * CELL, (row + 0.5) * CELL, polygon)) visit(row * cols + col);
    }
  }
}

export function cellOf({ cols, rows }: VisionGrids, { x, y }: Readonly<Vec2>): number {
  return clamp(Math.floor(y / CELL), 0, rows - 1) * cols + clamp(Math.floor(x / CELL), 0, cols - 1);
}

/**
 * Column or row of a coordinate, held within the grid: with 10 cells, 1250 gives 9 and -30 gives
 * 0.
 */
export function clampCell(value: number, count: number): number {
  return Math.max(0, Math.min(count - 1, Math.floor(value / CELL)));
}

function boundsOf({ polygon }: { polygon: VisionWallBounds['polygon'] }): VisionWallBounds {
  const bounds: VisionWallBounds = {
    polygon,
    minX: Number.POSITIVE_INFINITY,
    maxX: Number.NEGATIVE_INFINITY,
    minY: Number.POSITIVE_INFINITY,
    maxY: Number.NEGATIVE_INFINITY,
  };
  for (const { x, y } of polygon) {
    bounds.minX = Math.min(bounds.minX, x);
    bounds.maxX = Math.max(bounds.maxX, x);
    bounds.minY = Math.min(bounds.minY, y);
    bounds.maxY = Math.max(bounds.maxY, y);
  }
  return bounds;
}
