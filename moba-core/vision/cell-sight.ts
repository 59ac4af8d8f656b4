import { distSq } from '#core/kernel/geometry';
import { NEAR_REACH } from '#core/vision/blocker-rows';
import { lookAround } from '#core/vision/near-sight';
import { addNearRows, castSight, lightOrigin, type SightCast } from '#core/vision/shadowcast';
import type { VisionGrids } from '#core/vision/vision-grids';

/**
 * What is seen from one cell. It depends only on the map and on which bushes near the cell are lit, so units
 * that walk where others walked before need no look of their own, in this match or another on the same map.
 */
interface CellSight {
  radius: number;
  layer: number;
  bushId: number;
  litLo: number;
  litHi: number;
  nearLo: number;
  nearHi: number;
  rows: Int32Array;
}

const MASKED_BUSHES = 64;
const sightOfCells = new WeakMap<VisionGrids, Map<number, CellSight>>();

/** Lights what a viewer sees, as `castSight` does. `side` keeps the two teams' lit bushes apart. */
export function lightFromCell(cast: SightCast, side: 0 | 1): void {
  if (cast.radius > NEAR_REACH || cast.ignoreWalls || cast.litBushes) {
    castSight(cast);
    return;
  }
  const { grids, col, row } = cast;
  let cells = sightOfCells.get(grids);
  if (!cells) {
    cells = new Map();
    sightOfCells.set(grids, cells);
  }
  const key = ((row * grids.cols + col) * 2 + side) * 16 + Math.ceil(cast.radius);
  let sight = cells.get(key);
  if (!sight) {
    const rows = new Int32Array(2 * NEAR_REACH + 1);
    sight = { radius: -1, layer: 0, bushId: 0, litLo: 0, litHi: 0, nearLo: 0, nearHi: 0, rows };
    cells.set(key, sight);
  }
  if (!isCurrent(sight, cast)) look(sight, cast);
  lightOrigin(cast);
  addNearRows(cast, sight.rows);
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

function look(sight: CellSight, cast: SightCast): void {
  if (sight.radius !== cast.radius) noteNearBushes(sight, cast);
  sight.radius = cast.radius;
  sight.layer = cast.layer;
  sight.bushId = cast.bushId;
  sight.litLo = cast.litLo;
  sight.litHi = cast.litHi;
  lookAround(cast, sight.rows);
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
