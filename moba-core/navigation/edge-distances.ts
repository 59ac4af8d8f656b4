import { NAV_CELL_SIZE } from '#core/navigation/nav-constants';

/**
 * Distances to outlines stored as flat tables of edges: start x, start y, delta x, delta y and squared
 * length. An edge is identified by the offset of its first number.
 */
export const EDGE_STRIDE = 5;

const DEGENERATE_SQ = 1e-12;
/** Size, in cells, of the smallest blocks; within them every cell is measured. */
const BLOCK = 4;

/** Squared distance from a point to the edge at `offset` of an edge table. */
export function edgeDistanceSq(edges: Float64Array, offset: number, x: number, y: number): number {
  const dx = edges[offset + 2]!;
  const dy = edges[offset + 3]!;
  const fromX = x - edges[offset]!;
  const fromY = y - edges[offset + 1]!;
  const lengthSq = edges[offset + 4]!;
  const t = lengthSq > DEGENERATE_SQ ? clampShare((fromX * dx + fromY * dy) / lengthSq) : 0;
  const awayX = fromX - t * dx;
  const awayY = fromY - t * dy;
  return awayX * awayX + awayY * awayY;
}

/**
 * Clamps to [0, 1] without branches, which would be unpredictable here and cost more than the calculation.
 */
function clampShare(t: number): number {
  const atLeast0 = 0.5 * (t + Math.abs(t));
  return 0.5 * (1 + atLeast0 - Math.abs(atLeast0 - 1));
}

export interface CellArea {
  firstCol: number;
  firstRow: number;
  /** Inclusive, like `lastRow`. */
  lastCol: number;
  lastRow: number;
}

/** State of the measurement, reused for all outlines of a map. */
export interface EdgeMeasurement {
  edges: Float64Array;
  cols: number;
  /** Distance from each cell's centre to the latest outline. */
  distances: Float64Array;
  /**
   * Pairs of a cell and an edge closer to its centre than `nearReach`, for all outlines so far. An edge may
   * be left out if another edge of the same outline is closer to every point of the cell.
   */
  nearPairs: number[];
  nearReach: number;
}

/**
 * Measures the distance from every cell of the area to the nearest of the given edges. An outline has
 * hundreds of edges, but only a few can be nearest to a cell. The area is therefore divided into quarters
 * repeatedly, and each one keeps only the edges that can still matter. Cells farther away than `enough`
 * only get "far away".
 */
export function measureEdgeDistances(
  measurement: EdgeMeasurement,
  candidates: ArrayLike<number>,
  area: CellArea,
  enough = Number.POSITIVE_INFINITY,
): void {
  let size = BLOCK;
  let levels = 1;
  while (size <= Math.max(area.lastCol - area.firstCol, area.lastRow - area.firstRow)) {
    size *= 2;
    levels++;
  }
  // One list of edges for each level, none longer than the first.
  const kept = new Int32Array(candidates.length * (levels + 1));
  kept.set(candidates);
  const reach = new Float64Array(candidates.length);
  const { edges, cols, distances, nearPairs, nearReach } = measurement;
  const work = {
    edges,
    cols,
    distances,
    nearPairs,
    nearReach,
    area,
    enough: Math.max(enough, nearReach),
    kept,
    reach,
  };
  measureQuarter(work, area.firstCol, area.firstRow, size, 0, candidates.length);
}

interface Work extends EdgeMeasurement {
  area: CellArea;
  enough: number;
  /** The edges that still matter, one list after the other from the largest block to the smallest. */
  kept: Int32Array;
  reach: Float64Array;
}

function measureQuarter(
  work: Work,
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
  // From the middle of the block to its corners, plus a margin for rounding.
  const spread = (size * NAV_CELL_SIZE * Math.SQRT2) / 2 + 0.001;
  const nearest = Math.sqrt(nearestSq);
  if (nearest - spread > work.enough) {
    const end = Math.min(col + size, area.lastCol + 1);
    for (let r = row; r < Math.min(row + size, area.lastRow + 1); r++) {
      work.distances.fill(nearest - spread, r * work.cols + col, r * work.cols + end);
    }
    return;
  }
  // Distances are measured at the centres of cells; their other points only matter for edges nearby.
  const centreSpread = spread - (NAV_CELL_SIZE * Math.SQRT2) / 2;
  const nearLimit = Math.min(nearest + 2 * spread, work.nearReach + centreSpread);
  const limit = Math.max(nearest + 2 * centreSpread, nearLimit);
  const next = from + count;
  let keptCount = 0;
  for (let i = 0; i < count; i++) {
    if (reach[i]! <= limit * limit) kept[next + keptCount++] = kept[from + i]!;
  }
  if (size === BLOCK) {
    measureBlock(work, col, row, next, keptCount);
    return;
  }
  const half = size / 2;
  measureQuarter(work, col, row, half, next, keptCount);
  measureQuarter(work, col + half, row, half, next, keptCount);
  measureQuarter(work, col, row + half, half, next, keptCount);
  measureQuarter(work, col + half, row + half, half, next, keptCount);
}

const blockSq = new Float64Array(BLOCK * BLOCK);

/** Loops over edges on the outside, so that each edge's numbers are read only once for all cells. */
function measureBlock(work: Work, col: number, row: number, from: number, count: number): void {
  const { edges, area, cols, distances, kept, nearPairs } = work;
  const nearSq = work.nearReach * work.nearReach;
  const width = Math.min(BLOCK, area.lastCol - col + 1);
  const height = Math.min(BLOCK, area.lastRow - row + 1);
  const x = (col + 0.5) * NAV_CELL_SIZE;
  const y = (row + 0.5) * NAV_CELL_SIZE;
  for (let i = 0; i < BLOCK * BLOCK; i++) blockSq[i] = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    const edge = kept[from + i]!;
    const ax = edges[edge]!;
    const ay = edges[edge + 1]!;
    const dx = edges[edge + 2]!;
    const dy = edges[edge + 3]!;
    const lengthSq = edges[edge + 4]!;
    const perLength = lengthSq > DEGENERATE_SQ ? 1 / lengthSq : 0;
    for (let r = 0; r < height; r++) {
      const fromY = y + r * NAV_CELL_SIZE - ay;
      for (let c = 0; c < width; c++) {
        const fromX = x + c * NAV_CELL_SIZE - ax;
        const t = clampShare((fromX * dx + fromY * dy) * perLength);
        const awayX = fromX - t * dx;
        const awayY = fromY - t * dy;
        const distanceSq = awayX * awayX + awayY * awayY;
        blockSq[r * BLOCK + c] = Math.min(blockSq[r * BLOCK + c]!, distanceSq);
        if (distanceSq < nearSq) nearPairs.push((row + r) * cols + col + c, edge);
      }
    }
  }
  for (let r = 0; r < height; r++) {
    for (let c = 0; c < width; c++) {
      distances[(row + r) * cols + col + c] = Math.sqrt(blockSq[r * BLOCK + c]!);
    }
  }
}
