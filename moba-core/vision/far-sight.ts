import { isOpaque } from '#core/vision/blocker-rows';
import type { SightCast } from '#core/vision/shadowcast';

/** xx, xy, yx, yy of each octant: they convert offsets of the scan into map offsets. */
const OCTANTS = [
  [1, 0, 0, 1],
  [0, 1, 1, 0],
  [0, -1, 1, 0],
  [-1, 0, 0, 1],
  [-1, 0, 0, -1],
  [0, -1, -1, 0],
  [0, 1, -1, 0],
  [1, 0, 0, -1],
] as const;

/**
 * Marks the cells that a viewer sees, except its own, for any radius. It works cell by cell, while
 * `lookAround` handles whole rows; the result is the same.
 */
export function castFarSight(cast: SightCast): void {
  for (const octant of OCTANTS) castOctant(cast, octant, 1, 1, 0);
}

function castOctant(
  cast: SightCast,
  octant: readonly [number, number, number, number],
  firstRow: number,
  startSlope: number,
  end: number,
): void {
  if (startSlope < end) return;
  const { grids, bitmap, col, row, radius } = cast;
  const [xx, xy, yx, yy] = octant;
  const reach = Math.ceil(radius);
  let start = startSlope;
  let newStart = start;
  for (let j = firstRow; j <= reach; j++) {
    let blocked = false;
    for (let dx = -j; dx <= 0; dx++) {
      const leftSlope = (dx - 0.5) / (-j + 0.5);
      const rightSlope = (dx + 0.5) / (-j - 0.5);
      if (start < rightSlope) continue;
      if (end > leftSlope) break;
      const x = col + dx * xx - j * xy;
      const y = row + dx * yx - j * yy;
      if (x < 0 || y < 0 || x >= grids.cols || y >= grids.rows) continue;
      const cell = y * grids.cols + x;
      const opaque = isOpaque(cast, grids.cellMetaGrid[cell]!);
      if (!opaque && dx * dx + j * j <= radius * radius) bitmap[cell >>> 5]! |= 1 << (cell & 31);
      if (blocked) {
        if (opaque) newStart = rightSlope;
        else {
          blocked = false;
          start = newStart;
        }
      } else if (opaque && j < reach) {
        blocked = true;
        castOctant(cast, octant, j + 1, start, leftSlope);
        newStart = rightSlope;
      }
    }
    if (blocked) return;
  }
}
