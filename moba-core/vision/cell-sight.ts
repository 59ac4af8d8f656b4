import { distSq } from '#core/kernel/geometry';
import type { FogBitmap } from '#core/model/vision-records';
import { castSight, type SightCast } from '#core/vision/shadowcast';
import type { VisionGrids } from '#core/vision/vision-grids';

/**
 * What is seen from one cell. It depends only on the map and on which bushes near the cell are lit, so units
 * that walk where others walked before need no cast of their own, in this match or another on the same map.
 */
interface CellSight {
  radius: number;
  layer: number;
  bushId: number;
  litLo: number;
  litHi: number;
  nearLo: number;
  nearHi: number;
  /** Bits of each row of the square around the cell, from its left edge on. */
  rows: Int32Array;
}

/** The widest square whose rows fit a word: 31 cells. */
const WIDEST_REACH = 15;
const MASKED_BUSHES = 64;
const sightOfCells = new WeakMap<VisionGrids, Map<number, CellSight>>();

/** Lights what a viewer sees, as `castSight` does. `side` keeps the two teams' lit bushes apart. */
export function lightFromCell(cast: SightCast, scratch: FogBitmap, side: 0 | 1): void {
  const reach = Math.ceil(cast.radius);
  if (reach > WIDEST_REACH || cast.ignoreWalls || cast.litBushes) {
    castSight(cast);
    return;
  }
  const { grids, bitmap, col, row, bushId } = cast;
  let cells = sightOfCells.get(grids);
  if (!cells) {
    cells = new Map();
    sightOfCells.set(grids, cells);
  }
  const key = ((row * grids.cols + col) * 2 + side) * 32 + reach;
  let sight = cells.get(key);
  if (!sight) {
    sight = {
      radius: -1,
      layer: 0,
      bushId: 0,
      litLo: 0,
      litHi: 0,
      nearLo: 0,
      nearHi: 0,
      rows: new Int32Array(reach * 2 + 1),
    };
    cells.set(key, sight);
  }
  if (!isCurrent(sight, cast)) look(sight, cast, scratch, reach);
  addRows(bitmap, sight.rows, (row - reach) * grids.cols + col - reach, grids.cols);
  // A bush can reach beyond the square.
  const bushCells = bushId > 0 ? grids.bushCells.get(bushId) : undefined;
  if (bushCells)
    for (let i = 0; i < bushCells.length; i++) bitmap[bushCells[i]! >>> 5]! |= 1 << (bushCells[i]! & 31);
}

function isCurrent(sight: CellSight, cast: SightCast): boolean {
  return (
    sight.radius === cast.radius &&
    sight.layer === cast.layer &&
    sight.bushId === cast.bushId &&
    ((cast.litLo ^ sight.litLo) & sight.nearLo) === 0 &&
    ((cast.litHi ^ sight.litHi) & sight.nearHi) === 0
  );
}

function look(sight: CellSight, cast: SightCast, scratch: FogBitmap, reach: number): void {
  if (sight.radius !== cast.radius) noteNearBushes(sight, cast);
  sight.radius = cast.radius;
  sight.layer = cast.layer;
  sight.bushId = cast.bushId;
  sight.litLo = cast.litLo;
  sight.litHi = cast.litHi;
  const target = cast.bitmap;
  cast.bitmap = scratch;
  castSight(cast);
  cast.bitmap = target;
  takeRows(sight.rows, scratch, cast, reach);
  for (const cell of cast.grids.bushCells.get(cast.bushId) ?? []) scratch[cell >>> 5] = 0;
}

/** Moves the rows of the square out of the scratch bitmap, which is empty again afterwards. */
function takeRows(out: Int32Array, scratch: FogBitmap, { grids, col, row }: SightCast, reach: number): void {
  const { cols, rows } = grids;
  const firstCol = Math.max(0, col - reach);
  const lastCol = Math.min(cols - 1, col + reach);
  for (let i = 0; i < out.length; i++) {
    const y = row - reach + i;
    let bits = 0;
    if (y >= 0 && y < rows) {
      for (let x = firstCol; x <= lastCol; x++) {
        const cell = y * cols + x;
        if ((scratch[cell >>> 5]! & (1 << (cell & 31))) !== 0) bits |= 1 << (x - col + reach);
      }
    }
    out[i] = bits;
  }
  const last = (Math.min(rows - 1, row + reach) * cols + lastCol) >>> 5;
  scratch.fill(0, (Math.max(0, row - reach) * cols + firstCol) >>> 5, last + 1);
}

function addRows(bitmap: FogBitmap, rows: Int32Array, firstCell: number, cols: number): void {
  let cell = firstCell;
  for (let i = 0; i < rows.length; i++, cell += cols) {
    const bits = rows[i]!;
    if (bits === 0) continue;
    const word = cell >> 5;
    const shift = cell & 31;
    if (word >= 0) bitmap[word]! |= bits << shift;
    const overflow = shift === 0 ? 0 : bits >>> (32 - shift);
    if (overflow !== 0) bitmap[word + 1]! |= overflow;
  }
}

function noteNearBushes(sight: CellSight, { grids, col, row, radius }: SightCast): void {
  sight.nearLo = 0;
  sight.nearHi = 0;
  for (const { bushId, center, radius: bushRadius } of grids.bushList) {
    const reach = radius + 1 + bushRadius / 100;
    if (bushId > MASKED_BUSHES) continue;
    if (distSq(col + 0.5, row + 0.5, center.x / 100, center.y / 100) > reach * reach) continue;
    if (bushId <= 32) sight.nearLo |= 1 << (bushId - 1);
    else sight.nearHi |= 1 << (bushId - 33);
  }
}
