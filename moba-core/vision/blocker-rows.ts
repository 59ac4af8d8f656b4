import type { SightCast } from '#core/vision/shadowcast';

/** Bits of a cell's meta word: 0-1 the vision layer, 2 a wall, 3 and up the bush id. */
export const META_WALL = 4;
export const META_BUSH_SHIFT = 3;

/** Maximum radius, in cells, of the fast vision algorithm: more than any hero, minion or ward needs. */
export const NEAR_REACH = 15;

/** Whether a cell with this meta word blocks vision. */
export function isOpaque(cast: SightCast, meta: number): boolean {
  if ((meta & META_WALL) !== 0 && !cast.ignoreWalls) return true;
  if ((meta & 3) > cast.layer) return true;
  const bush = meta >>> META_BUSH_SHIFT;
  if (bush === 0 || bush === cast.bushId) return false;
  if (bush <= 32) return (cast.litLo & (1 << (bush - 1))) === 0;
  if (bush <= 64) return (cast.litHi & (1 << (bush - 33))) === 0;
  return !cast.litBushes?.has(bush);
}

/** The cells of a map as rows of bits, with an empty border so that reads outside the map find nothing. */
export interface BlockerRows {
  wordsPerRow: number;
  /** Cells that block the viewer's vision, by `blockerKind`. */
  solid: readonly Int32Array[];
  /** Cells that may block vision, depending on the viewer. */
  bushes: Int32Array;
}

const WALLS = 1;
const HIGH_GROUND = 2;
const HIGH_LAYER = 2;

export function blockerKind({ ignoreWalls, layer }: SightCast): number {
  return (ignoreWalls ? 0 : WALLS) | (layer < HIGH_LAYER ? HIGH_GROUND : 0);
}

export function packBlockerRows(cellMeta: Uint16Array, cols: number, rows: number): BlockerRows {
  const wordsPerRow = (cols >>> 5) + 2;
  const wordCount = wordsPerRow * (rows + 2 * NEAR_REACH);
  const solid = Array.from({ length: 4 }, () => new Int32Array(wordCount));
  const bushes = new Int32Array(wordCount);
  for (let cell = 0; cell < cellMeta.length; cell++) {
    const meta = cellMeta[cell]!;
    const row = Math.floor(cell / cols);
    const bit = cell - row * cols + NEAR_REACH;
    const word = (row + NEAR_REACH) * wordsPerRow + (bit >>> 5);
    const kinds = ((meta & META_WALL) !== 0 ? WALLS : 0) | ((meta & 3) >= HIGH_LAYER ? HIGH_GROUND : 0);
    for (let kind = 1; kind < 4; kind++) if ((kind & kinds) !== 0) solid[kind]![word]! |= 1 << (bit & 31);
    if (meta >>> META_BUSH_SHIFT !== 0) bushes[word]! |= 1 << (bit & 31);
  }
  return { wordsPerRow, solid, bushes };
}
