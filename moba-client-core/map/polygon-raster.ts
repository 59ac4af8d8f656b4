import type { Polygon } from '#core/kernel/geometry';

/** A grid of cells over the map, row by row from the map's origin. Cell sizes are in map units. */
export interface CellGrid {
  cols: number;
  rows: number;
  cellWidth: number;
  cellHeight: number;
}

/** 1 for every cell whose centre lies inside one of the polygons. */
export function rasterizePolygons(polygons: readonly Polygon[], grid: CellGrid): Uint8Array {
  const mask = new Uint8Array(grid.cols * grid.rows);
  for (const polygon of polygons) if (polygon.length >= 3) fillPolygon(mask, polygon, grid);
  return mask;
}

/** 1 for every cell outside the playable area. Maps without a boundary have no such cells. */
export function rasterizeOutside(boundary: Polygon | undefined, grid: CellGrid): Uint8Array {
  if (!boundary || boundary.length < 3) return rasterizePolygons([], grid);
  return invertMask(rasterizePolygons([boundary], grid));
}

export function invertMask(mask: Uint8Array): Uint8Array {
  const inverse = new Uint8Array(mask.length);
  for (let cell = 0; cell < mask.length; cell += 1) inverse[cell] = 1 - mask[cell]!;
  return inverse;
}

/**
 * Records where each edge crosses the centre lines of the rows. Between two crossings, a row is inside the
 * polygon.
 */
function fillPolygon(
  mask: Uint8Array,
  polygon: Polygon,
  { cols, rows, cellWidth, cellHeight }: CellGrid,
): void {
  const crossingsByRow = new Map<number, number[]>();
  let a = polygon[polygon.length - 1]!;
  for (const b of polygon) {
    const end = firstCellFrom(Math.max(a.y, b.y), cellHeight, rows);
    for (let row = firstCellFrom(Math.min(a.y, b.y), cellHeight, rows); row < end; row += 1) {
      const crossings = crossingsByRow.get(row) ?? [];
      crossings.push(a.x + (((row + 0.5) * cellHeight - a.y) / (b.y - a.y)) * (b.x - a.x));
      crossingsByRow.set(row, crossings);
    }
    a = b;
  }
  for (const [row, crossings] of crossingsByRow) {
    crossings.sort((left, right) => left - right);
    for (let k = 0; k + 1 < crossings.length; k += 2) {
      const first = firstCellFrom(crossings[k]!, cellWidth, cols);
      mask.fill(1, row * cols + first, row * cols + firstCellFrom(crossings[k + 1]!, cellWidth, cols));
    }
  }
}

/** The first cell whose centre is not before the position. */
function firstCellFrom(place: number, side: number, count: number): number {
  return Math.min(count, Math.max(0, Math.ceil(place / side - 0.5)));
}
