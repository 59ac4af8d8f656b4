import { NAV_CELL_SIZE } from '#core/navigation/nav-constants';

/**
 * Distances to outlines that are kept as flat tables of edges: start x, start y, delta x, delta y and
 * squared length of each. An edge is named by the offset of its first number.
 */
export const EDGE_STRIDE = 5;

/** Squared distance from a point to the edge at `offset` of an edge table. */
export function edgeDistanceSq(edges: Float64Array, offset: number, x: number, y: number): number {
  const dx = edges[offset + 2]!;
  const dy = edges[offset + 3]!;
  const fromX = x - edges[offset]!;
  const fromY = y - edges[offset + 1]!;
  const lengthSq = edges[offset + 4]!;
  let t = 0;
  if (lengthSq > 1e-12) {
    t = (fromX * dx + fromY * dy) / lengthSq;
    t = t < 0 ? 0 : t > 1 ? 1 : t;
  }
  const awayX = fromX - t * dx;
  const awayY = fromY - t * dy;
  return awayX * awayX + awayY * awayY;
}

export interface CellArea {
  firstCol: number;
  firstRow: number;
  /** Included, as is `lastRow`. */
  lastCol: number;
  lastRow: number;
}

/**
 * Writes the distance from the centre of every cell of the area to the nearest of the edges. An
 * outline has hundreds of edges and a cell only a few that can be the nearest: the area is quartered
 * again and again, and each quarter keeps only the edges that can still matter within it.
 */
export function measureEdgeDistances(
  edges: Float64Array,
  candidates: ArrayLike<number>,
  area: CellArea,
  cols: number,
  distances: Float64Array,
): void {
  let size = 1;
  while (size <= area.lastCol - area.firstCol || size <= area.lastRow - area.firstRow) size *= 2;
  // Each level keeps at most as many edges as the one above it, from the largest block to one cell.
  const levels = 32 - Math.clz32(size);
  const kept = new Int32Array(candidates.length * (levels + 1));
  const reach = new Float64Array(candidates.length);
  kept.set(candidates);
  measureBlock(
    { edges, area, cols, distances, kept, reach },
    area.firstCol,
    area.firstRow,
    size,
    0,
    candidates.length,
  );
}

interface Measurement {
  edges: Float64Array;
  area: CellArea;
  cols: number;
  distances: Float64Array;
  /** The edges that still matter, one list after the other from the largest block down. */
  kept: Int32Array;
  reach: Float64Array;
}

function measureBlock(
  work: Measurement,
  col: number,
  row: number,
  size: number,
  from: number,
  count: number,
): void {
  const { edges, area, kept, reach } = work;
  if (col > area.lastCol || row > area.lastRow) return;
  const x = (col + size / 2) * NAV_CELL_SIZE;
  const y = (row + size / 2) * NAV_CELL_SIZE;
  let nearestSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    const distanceSq = edgeDistanceSq(edges, kept[from + i]!, x, y);
    reach[i] = distanceSq;
    if (distanceSq < nearestSq) nearestSq = distanceSq;
  }
  if (size === 1) {
    work.distances[row * work.cols + col] = Math.sqrt(nearestSq);
    return;
  }
  // From the block's middle to its outermost cell centre and back; the last bit is for rounding.
  const limit = Math.sqrt(nearestSq) + (size - 1) * NAV_CELL_SIZE * Math.SQRT2 + 0.001;
  const next = from + count;
  let keptCount = 0;
  for (let i = 0; i < count; i++) {
    if (reach[i]! <= limit * limit) kept[next + keptCount++] = kept[from + i]!;
  }
  const half = size / 2;
  measureBlock(work, col, row, half, next, keptCount);
  measureBlock(work, col + half, row, half, next, keptCount);
  measureBlock(work, col, row + half, half, next, keptCount);
  measureBlock(work, col + half, row + half, half, next, keptCount);
}
