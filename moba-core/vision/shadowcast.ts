import type { FogBitmap } from '#core/model/vision-records';
import { NEAR_REACH } from '#core/vision/blocker-rows';
import { castFarSight } from '#core/vision/far-sight';
import { lookAround, NEAR_SIDE } from '#core/vision/near-sight';
import type { VisionGrids } from '#core/vision/vision-grids';

/** One vision calculation from a cell. */
export interface SightCast {
  grids: VisionGrids;
  /** The bits of visible cells are set here. */
  bitmap: FogBitmap;
  col: number;
  row: number;
  /** In cells. */
  radius: number;
  layer: number;
  /** The bush that the viewer stands in; 0 for none. */
  bushId: number;
  ignoreWalls: boolean;
  /** Bushes 1-32 and 33-64 that the viewer's team can see into. */
  litLo: number;
  litHi: number;
  /** Bushes above 64; only used if there are any. */
  litBushes: ReadonlySet<number> | undefined;
}

/** Layers 0 and 1 can see each other; raised ground cannot be seen from either. */
export function effectiveSightLayer(layer: number): number {
  return layer <= 1 ? 1 : layer;
}

/** Marks the cells that the viewer sees. Walls, raised ground and unrevealed bushes block vision. */
export function castSight(cast: SightCast): void {
  lightOrigin(cast);
  if (cast.radius > NEAR_REACH) {
    castFarSight(cast);
  } else {
    lookAround(cast, nearRows, 0);
    addNearRows(cast, nearRows, 0);
  }
}

const nearRows = new Int32Array(NEAR_SIDE);

/** Marks the cells found by `lookAround`. */
export function addNearRows({ grids, bitmap, col, row }: SightCast, rows: Int32Array, offset: number): void {
  const { cols } = grids;
  let cell = (row - NEAR_REACH) * cols + col - NEAR_REACH;
  for (let i = 0; i < NEAR_SIDE; i++, cell += cols) {
    const bits = rows[offset + i]!;
    if (bits === 0) continue;
    const word = cell >> 5;
    const shift = cell & 31;
    if (word >= 0) bitmap[word]! |= bits << shift;
    const overflow = shift === 0 ? 0 : bits >>> (32 - shift);
    if (overflow !== 0) bitmap[word + 1]! |= overflow;
  }
}

/** Marks a full circle, because nothing blocks vision. */
export function fillSight(cast: SightCast): void {
  lightOrigin(cast);
  const { col, row, radius } = cast;
  const { cols, rows } = cast.grids;
  const reach = Math.ceil(radius);
  const radiusSq = radius * radius;
  for (let y = Math.max(0, row - reach); y <= Math.min(rows - 1, row + reach); y++) {
    for (let x = Math.max(0, col - reach); x <= Math.min(cols - 1, col + reach); x++) {
      const dx = x - col;
      const dy = y - row;
      if (dx * dx + dy * dy <= radiusSq) light(cast, y * cols + x);
    }
  }
}

/** Marks the viewer's own cell and the whole bush it stands in. */
export function lightOrigin(cast: SightCast): void {
  const { cols, rows, bushCells } = cast.grids;
  const { col, row } = cast;
  if (col >= 0 && row >= 0 && col < cols && row < rows) light(cast, row * cols + col);
  if (cast.bushId <= 0) return;
  const cells = bushCells.get(cast.bushId);
  if (cells) for (let i = 0; i < cells.length; i++) light(cast, cells[i]!);
}

function light(cast: SightCast, cell: number): void {
  cast.bitmap[cell >>> 5]! |= 1 << (cell & 31);
}
