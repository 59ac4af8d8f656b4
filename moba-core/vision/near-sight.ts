import { blockerKind, isOpaque, NEAR_REACH } from '#core/vision/blocker-rows';
import type { SightCast } from '#core/vision/shadowcast';

/*
 * Vision up to 15 cells away, calculated with whole rows of bits: each row of the square around the viewer
 * fits into one word, with the viewer at row 15 and bit 15. The result is the same as that of a scan cell
 * by cell.
 */

export const NEAR_SIDE = 2 * NEAR_REACH + 1;
const ROW_BITS = 0x7fffffff;

const blockers = new Int32Array(32);
const seenByRows = new Int32Array(32);
const seenByColumns = new Int32Array(32);

/**
 * Writes the visible rows of the square around a viewer, without its own cell, to `out` starting at
 * `offset`. Allocates nothing.
 */
export function lookAround(cast: SightCast, out: Int32Array, offset: number): void {
  const reach = Math.ceil(cast.radius);
  gatherBlockers(cast, reach);
  scanFourOctants(seenByRows, reach);
  // The other four octants are calculated in the same way after swapping rows and columns.
  transpose(blockers);
  scanFourOctants(seenByColumns, reach);
  transpose(seenByColumns);

  const { cols, rows } = cast.grids;
  const left = Math.max(0, NEAR_REACH - cast.col);
  const right = Math.min(NEAR_SIDE, NEAR_REACH + cols - cast.col);
  const onMap = (ROW_BITS >>> (NEAR_SIDE - right)) & (-1 << left);
  const radiusSq = cast.radius * cast.radius;
  let halfWidth = reach;
  for (let away = 0; away <= NEAR_REACH; away++) {
    while (halfWidth >= 0 && halfWidth * halfWidth + away * away > radiusSq) halfWidth--;
    const disc = halfWidth < 0 ? 0 : ((1 << (2 * halfWidth + 1)) - 1) << (NEAR_REACH - halfWidth);
    const above = NEAR_REACH - away;
    const below = NEAR_REACH + away;
    out[offset + above] = cast.row < away ? 0 : (seenByRows[above]! | seenByColumns[above]!) & disc & onMap;
    out[offset + below] =
      cast.row + away >= rows ? 0 : (seenByRows[below]! | seenByColumns[below]!) & disc & onMap;
  }
}

function gatherBlockers(cast: SightCast, reach: number): void {
  const { grids, col, row } = cast;
  const { wordsPerRow, solid, bushes } = grids.blockerRows;
  const solids = solid[blockerKind(cast)]!;
  const shift = col & 31;
  let word = (row + NEAR_REACH - reach) * wordsPerRow + (col >>> 5);
  for (let y = NEAR_REACH - reach; y <= NEAR_REACH + reach; y++, word += wordsPerRow) {
    let bits = (solids[word]! >>> shift) | ((solids[word + 1]! << (31 - shift)) << 1);
    let unsure = ((bushes[word]! >>> shift) | ((bushes[word + 1]! << (31 - shift)) << 1)) & ROW_BITS;
    while (unsure !== 0) {
      const x = 31 - Math.clz32(unsure);
      unsure ^= 1 << x;
      const cell = (row + y - NEAR_REACH) * grids.cols + col + x - NEAR_REACH;
      if (isOpaque(cast, grids.cellMetaGrid[cell]!)) bits |= 1 << x;
    }
    blockers[y] = bits;
  }
}

/*
 * In each octant, light spreads in beams between an outer and an inner edge. Numbers 0 and 1 are the
 * octant's own edges. Every other edge touches a cell, and its number is the cell's distance ahead times
 * 32, plus its bit. An outer edge passes the cell on its inner side, an inner edge on its outer side.
 * Octants on the left use separate numbers, because the cells straight ahead belong to both sides.
 */
const LEFT = 512;
const EDGES = 2 * LEFT;
const DIAGONAL = 0;
const STRAIGHT_AHEAD = 1;
const ROWS = 16;

const outerSlopes = new Float64Array(EDGES);
const innerSlopes = new Float64Array(EDGES);
/** For each outer edge and row, the cells inside it; for each inner edge, those beyond it. */
const cellsWithin = new Int32Array(EDGES * ROWS);
const cellsBeyond = new Int32Array(EDGES * ROWS);

function scanFourOctants(seen: Int32Array, reach: number): void {
  for (let i = 0; i < 32; i++) seen[i] = 0;
  for (let step = -1; step <= 1; step += 2) {
    followBeam(seen, step, reach, 1, DIAGONAL, STRAIGHT_AHEAD, 0);
    followBeam(seen, step, reach, 1, LEFT + DIAGONAL, LEFT + STRAIGHT_AHEAD, LEFT);
  }
}

/** Follows a beam from row to row, up or down by `step`. Blocking cells split it. */
function followBeam(
  seen: Int32Array,
  step: number,
  reach: number,
  firstRow: number,
  outerEdge: number,
  innerEdge: number,
  hand: number,
): void {
  const isLeft = hand === LEFT;
  let outer = outerEdge;
  for (let j = firstRow; j <= reach; j++) {
    const row = NEAR_REACH + step * j;
    const lit = cellsWithin[outer * ROWS + j]! & cellsBeyond[innerEdge * ROWS + j]!;
    let blocked = blockers[row]! & lit;
    const clear = lit & ~blocked;
    seen[row]! |= clear;
    while (blocked !== 0) {
      const outermost = isLeft ? lowestBit(blocked) : highestBit(blocked);
      const inner = hand + j * 32 + outermost;
      if (outerSlopes[outer]! >= innerSlopes[inner]!)
        followBeam(seen, step, reach, j + 1, outer, inner, hand);
      const rest = clear & (isLeft ? -2 << outermost : (1 << outermost) - 1);
      if (rest === 0) return;
      const innermost = isLeft ? lowestBit(rest) - 1 : highestBit(rest) + 1;
      outer = hand + j * 32 + innermost;
      blocked &= isLeft ? -2 << innermost : (1 << innermost) - 1;
    }
  }
}

function highestBit(bits: number): number {
  return 31 - Math.clz32(bits);
}

function lowestBit(bits: number): number {
  return 31 - Math.clz32(bits & -bits);
}

for (const hand of [0, LEFT]) {
  const edges = [hand + DIAGONAL, hand + STRAIGHT_AHEAD];
  outerSlopes[hand + DIAGONAL] = 1;
  for (let j = 1; j <= NEAR_REACH; j++) {
    for (let aside = 0; aside <= j; aside++) {
      const cell = hand + j * 32 + NEAR_REACH + (hand === LEFT ? -aside : aside);
      outerSlopes[cell] = (aside - 0.5) / (j + 0.5);
      innerSlopes[cell] = (aside + 0.5) / (j - 0.5);
      edges.push(cell);
    }
  }
  for (const edge of edges) {
    for (const cell of edges.slice(2)) {
      const row = edge * ROWS + ((cell - hand) >> 5);
      if (outerSlopes[cell]! <= outerSlopes[edge]!) cellsWithin[row]! |= 1 << (cell & 31);
      if (innerSlopes[cell]! >= innerSlopes[edge]!) cellsBeyond[row]! |= 1 << (cell & 31);
    }
  }
}

/** Swaps rows and columns of 32 by 32 bits: halves first, then quarters, down to single bits. */
function transpose(square: Int32Array): void {
  swapBlocks(square, 16, 0x0000ffff);
  swapBlocks(square, 8, 0x00ff00ff);
  swapBlocks(square, 4, 0x0f0f0f0f);
  swapBlocks(square, 2, 0x33333333);
  swapBlocks(square, 1, 0x55555555);
}

function swapBlocks(square: Int32Array, size: number, mask: number): void {
  for (let i = 0; i < 16; i++) {
    const row = ((i & -size) << 1) | (i & (size - 1));
    const one = square[row]!;
    const other = square[row + size]!;
    const swap = ((one >>> size) ^ other) & mask;
    square[row] = one ^ (swap << size);
    square[row + size] = other ^ swap;
  }
}
