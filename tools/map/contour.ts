import type { Vec2 } from '#core/model/basics';
import { type Box, signedArea } from './outlines';

/** Heights on a regular grid; negative values are ground. */
export interface HeightField {
  origin: Vec2;
  step: number;
  columns: number;
  rows: number;
  heights: Float64Array;
}

export function sampleField(box: Box, step: number, heightAt: (x: number, y: number) => number): HeightField {
  const columns = Math.ceil((box.maxX - box.minX) / step) + 1;
  const rows = Math.ceil((box.maxY - box.minY) / step) + 1;
  const heights = new Float64Array(columns * rows);
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      heights[row * columns + column] = heightAt(box.minX + column * step, box.minY + row * step);
    }
  }
  return { origin: { x: box.minX, y: box.minY }, step, columns, rows, heights };
}

/**
 * The longest closed line at the given level, counter-clockwise around the ground below it. In each grid
 * cell, the points where the line crosses the sides are connected; these connections are then followed in
 * order.
 */
export function traceContour(field: HeightField, level: number): Vec2[] {
  const nextCrossing = new Map<number, number>();
  const crossings = new Map<number, Vec2>();
  const { columns, rows } = field;

  for (let row = 0; row + 1 < rows; row++) {
    for (let column = 0; column + 1 < columns; column++) {
      const corners = [
        [column, row],
        [column + 1, row],
        [column + 1, row + 1],
        [column, row + 1],
      ] as const;
      const below = corners.map(([c, r]) => heightAt(field, c, r) < level);
      const leaving: number[] = [];
      const entering: number[] = [];
      corners.forEach((from, side) => {
        const to = corners[(side + 1) % 4]!;
        if (below[side] === below[(side + 1) % 4]) return;
        const key = crossingKey(field, from, to);
        crossings.set(key, crossingPoint(field, level, from, to));
        (below[side] ? leaving : entering).push(key);
      });
      // Ground is on the left, so the line runs from the side where it leaves the ground to the side where it
      // enters.
      leaving.forEach((key, i) => {
        nextCrossing.set(key, entering[(i + leaving.length - 1) % leaving.length]!);
      });
    }
  }
  return largestLoop(nextCrossing, crossings);
}

function largestLoop(next: Map<number, number>, crossings: ReadonlyMap<number, Vec2>): Vec2[] {
  let largest: Vec2[] = [];
  for (const start of [...next.keys()]) {
    const loop: Vec2[] = [];
    for (let key: number | undefined = start; key !== undefined && next.has(key); ) {
      loop.push(crossings.get(key)!);
      const following: number | undefined = next.get(key);
      next.delete(key);
      key = following;
    }
    if (signedArea(loop) > signedArea(largest)) largest = loop;
  }
  return largest;
}

type Corner = readonly [column: number, row: number];

/** Both cells that share a side get the same number. */
function crossingKey({ columns }: HeightField, a: Corner, b: Corner): number {
  const isVertical = a[0] === b[0] ? 1 : 0;
  return 2 * (Math.min(a[1], b[1]) * columns + Math.min(a[0], b[0])) + isVertical;
}

function crossingPoint(field: HeightField, level: number, a: Corner, b: Corner): Vec2 {
  const [heightA, heightB] = [heightAt(field, ...a), heightAt(field, ...b)];
  const share = (level - heightA) / (heightB - heightA);
  const { origin, step } = field;
  return {
    x: origin.x + step * (a[0] + (b[0] - a[0]) * share),
    y: origin.y + step * (a[1] + (b[1] - a[1]) * share),
  };
}

function heightAt(field: HeightField, column: number, row: number): number {
  return field.heights[row * field.columns + column]!;
}
