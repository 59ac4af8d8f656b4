import { distSq } from '#core/kernel/geometry';
import { NEAR_REACH } from '#core/vision/blocker-rows';
import { lookAround, NEAR_SIDE } from '#core/vision/near-sight';
import { addNearRows, castSight, lightOrigin, type SightCast } from '#core/vision/shadowcast';
import { MASKED_BUSHES, VISION_CONFIG } from '#core/vision/vision-config';

/*
 * What is visible from a cell depends only on the map, the viewer's properties and which nearby bushes are
 * revealed. Results can therefore be reused when a unit stands where another one stood before. They are
 * kept in a table of fixed size; the slot depends on the cell and the viewer, and new results replace old
 * ones.
 */

const SLOT_BITS = 14;
/**
 * Layout of a slot: the cell and viewer, the revealed bushes, the bushes that matter, then the rows of
 * visible cells.
 */
const CELL = 0;
const VIEWER = 1;
const LIT_LO = 2;
const LIT_HI = 3;
const NEAR_LO = 4;
const NEAR_HI = 5;
const ROWS = 6;
const SLOT_WORDS = ROWS + NEAR_SIDE;
const GOLDEN_RATIO_BITS = 0x9e3779b1 | 0;

export function createKeptLooks(): Int32Array {
  return new Int32Array(SLOT_WORDS << SLOT_BITS);
}

/**
 * Marks the cells that a viewer sees, like `castSight`, but uses cached results. `side` separates the two
 * teams' revealed bushes. Allocates nothing.
 */
export function lightFromCell(cast: SightCast, side: 0 | 1): void {
  if (cast.radius > NEAR_REACH || cast.ignoreWalls || cast.litBushes) {
    castSight(cast);
    return;
  }
  const looks = cast.grids.keptLooks;
  const cell = cast.row * cast.grids.cols + cast.col;
  const viewer = viewerKey(cast);
  const key = (cell * 2 + side) * (NEAR_REACH + 1) + Math.ceil(cast.radius);
  const slot = (Math.imul(key, GOLDEN_RATIO_BITS) >>> (32 - SLOT_BITS)) * SLOT_WORDS;
  const isKept = looks[slot + CELL] === cell && looks[slot + VIEWER] === viewer;
  if (!isKept) {
    looks[slot + CELL] = cell;
    looks[slot + VIEWER] = viewer;
    noteNearBushes(cast, slot);
  }
  const changedBushes =
    ((cast.litLo ^ looks[slot + LIT_LO]!) & looks[slot + NEAR_LO]!) |
    ((cast.litHi ^ looks[slot + LIT_HI]!) & looks[slot + NEAR_HI]!);
  if (!isKept || changedBushes !== 0) {
    looks[slot + LIT_LO] = cast.litLo;
    looks[slot + LIT_HI] = cast.litHi;
    lookAround(cast, looks, slot + ROWS);
  }
  lightOrigin(cast);
  addNearRows(cast, looks, slot + ROWS);
}

/**
 * Combines everything about the viewer that affects the result; of the radius, only the resulting set of
 * cells matters. Never 0.
 */
function viewerKey({ radius, layer, bushId }: SightCast): number {
  return (1 << 24) | (Math.floor(radius * radius) << 16) | (Math.ceil(radius) << 12) | (layer << 8) | bushId;
}

function noteNearBushes({ grids, col, row, radius }: SightCast, slot: number): void {
  const { bushList, keptLooks: looks } = grids;
  const { cell } = VISION_CONFIG.grid;
  looks[slot + NEAR_LO] = 0;
  looks[slot + NEAR_HI] = 0;
  for (let i = 0; i < bushList.length; i++) {
    const { bushId, center, radius: bushRadius } = bushList[i]!;
    const reach = (Math.ceil(radius) + 1) * cell + bushRadius;
    if (bushId > MASKED_BUSHES) continue;
    if (distSq((col + 0.5) * cell, (row + 0.5) * cell, center.x, center.y) > reach * reach) continue;
    looks[slot + (bushId <= 32 ? NEAR_LO : NEAR_HI)]! |= 1 << (bushId - 1);
  }
}
