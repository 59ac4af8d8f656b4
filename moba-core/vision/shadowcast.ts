import type { FogBitmap } from '#core/model/vision-records';
import { META_BUSH_SHIFT, META_WALL, type VisionGrids } from '#core/vision/vision-grids';

/** One look around from a cell. */
export interface SightCast {
  grids: VisionGrids;
  /** Cells that are seen get their bit here. */
  bitmap: FogBitmap;
  col: number;
  row: number;
  /** In cells. */
  radius: number;
  layer: number;
  /** The bush that the viewer stands in; 0 for none. */
  bushId: number;
  ignoreWalls: boolean;
  /** Bushes 1-32 and 33-64 that the viewer's team sees into. */
  litLo: number;
  litHi: number;
  /** Bushes above 64, looked up only when there are any. */
  litBushes: ReadonlySet<number> | undefined;
}

/** Layer 0 and 1 see each other; high ground is hidden from both. */
export function effectiveSightLayer(layer: number): number {
  return layer <= 1 ? 1 : layer;
}

/** Lights the cells that the viewer sees: walls, higher ground and dark bushes throw shadows. */
export function castSight(cast: SightCast): void {
  lightOrigin(cast);
  const reach = Math.ceil(cast.radius);
  growSlopes(reach);
  for (let octant = 0; octant < 8; octant++) {
    const at = octant * 4;
    castOctant(cast, 1, 1, 0, reach, OCTANTS[at]!, OCTANTS[at + 1]!, OCTANTS[at + 2]!, OCTANTS[at + 3]!);
  }
}

/** Lights a full disc: nothing blocks. */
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

/** The viewer's own cell and its whole bush, however far that reaches. */
function lightOrigin(cast: SightCast): void {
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

/** xx, xy, yx, yy of each octant: how a scan offset becomes a map offset. */
const OCTANTS = [
  ...[1, 0, 0, 1],
  ...[0, 1, 1, 0],
  ...[0, -1, 1, 0],
  ...[-1, 0, 0, 1],
  ...[-1, 0, 0, -1],
  ...[0, -1, -1, 0],
  ...[0, 1, -1, 0],
  ...[1, 0, 0, -1],
];

/** Slopes of the cell at row j and distance i from the octant's edge, at index j * SLOPE_STRIDE + i. */
const SLOPE_STRIDE = 64;
let slopeRows = 0;
let leftSlopes = new Float64Array(0);
let rightSlopes = new Float64Array(0);

function growSlopes(rows: number): void {
  if (rows < slopeRows) return;
  slopeRows = Math.min(SLOPE_STRIDE, Math.max(16, rows + 1));
  leftSlopes = new Float64Array(slopeRows * SLOPE_STRIDE);
  rightSlopes = new Float64Array(slopeRows * SLOPE_STRIDE);
  for (let j = 1; j < slopeRows; j++) {
    for (let i = 0; i <= j; i++) {
      leftSlopes[j * SLOPE_STRIDE + i] = (-i - 0.5) / (-j + 0.5);
      rightSlopes[j * SLOPE_STRIDE + i] = (-i + 0.5) / (-j - 0.5);
    }
  }
}

function castOctant(
  cast: SightCast,
  firstRow: number,
  startSlope: number,
  end: number,
  reach: number,
  xx: number,
  xy: number,
  yx: number,
  yy: number,
): void {
  if (startSlope < end) return;
  const { grids, bitmap, col, row, layer } = cast;
  const { cols, rows, cellMetaGrid } = grids;
  const lefts = leftSlopes;
  const rights = rightSlopes;
  const radiusSq = cast.radius * cast.radius;
  // One step along a row of the scan moves this far on the map.
  const cellStep = yx * cols + xx;
  const isInside = col >= reach && row >= reach && col + reach < cols && row + reach < rows;
  let start = startSlope;
  let newStart = start;
  for (let j = firstRow; j <= reach; j++) {
    let blocked = false;
    const dy = -j;
    let dx = start < 1 ? Math.max(dy, Math.floor(start * (dy - 0.5) - 0.5)) : dy;
    let slope = j * SLOPE_STRIDE - dx;
    let cell = (row + dx * yx + dy * yy) * cols + col + dx * xx + dy * xy;
    for (; dx <= 0; dx++, slope--, cell += cellStep) {
      const rightSlope = rights[slope]!;
      if (start < rightSlope) continue;
      const leftSlope = lefts[slope]!;
      if (end > leftSlope) break;
      if (!isInside) {
        const x = col + dx * xx + dy * xy;
        const y = row + dx * yx + dy * yy;
        if (x < 0 || y < 0 || x >= cols || y >= rows) continue;
      }
      const meta = cellMetaGrid[cell]!;
      const opaque = meta > layer && isOpaque(cast, meta);
      if (!opaque && dx * dx + j * j <= radiusSq) bitmap[cell >>> 5]! |= 1 << (cell & 31);
      if (blocked) {
        if (opaque) newStart = rightSlope;
        else {
          blocked = false;
          start = newStart;
        }
      } else if (opaque && j < reach) {
        blocked = true;
        castOctant(cast, j + 1, start, leftSlope, reach, xx, xy, yx, yy);
        newStart = rightSlope;
      }
    }
    if (blocked) return;
  }
}

function isOpaque(cast: SightCast, meta: number): boolean {
  if ((meta & META_WALL) !== 0 && !cast.ignoreWalls) return true;
  if ((meta & 3) > cast.layer) return true;
  const bush = meta >>> META_BUSH_SHIFT;
  if (bush === 0 || bush === cast.bushId) return false;
  if (bush <= 32) return (cast.litLo & (1 << (bush - 1))) === 0;
  if (bush <= 64) return (cast.litHi & (1 << (bush - 33))) === 0;
  return !cast.litBushes?.has(bush);
}
