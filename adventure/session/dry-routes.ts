import { groundDistance } from '#adventure/ground-geometry';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { hasLava, isInLiquid } from '#adventure/world/terrain/liquids';
import { clampToRegion, PLAYER_RADIUS } from '#adventure/world/terrain/region-terrain';
import { lerp } from '#core/kernel/geometry';
import type { ScenePoint } from '#core/sessions/arena-scene';

const CELL_M = 2;
const UNREACHED = 0xffffffff;
/** Walkers rather take this many further steps than one through lava. */
const LAVA_STEPS = 200;
/** A walker heads for the furthest of this many next cells to which the way is dry. */
const FORESIGHT = 14;
/** In cells. */
const BESIDE = 2;
const MOST_CORNERS = 20;
const LAST_STEPS_M = 6;
/** Walkers keep this far from obstacles. */
export const CLEARANCE_M = PLAYER_RADIUS + 0.4;

/** The land of a region in square cells. */
interface Land {
  readonly side: number;
  readonly isDry: Uint8Array;
  /** Lava can be crossed if there is no other way. */
  readonly canWade: boolean;
  /** For the last goal: the number of cells between it and each cell. */
  readonly steps: Uint32Array;
  goalCell: number;
}

const lands = new Map<RegionId, Land>();

/** Takes noticeable time when a region is first used. */
export function prepareRoutes(regionId: RegionId): void {
  landOf(regionId);
}

/**
 * Returns where to walk first on the way to a goal: around water and lava, by the bridges. That is the goal itself if
 * nothing is in between, or if no dry way exists.
 */
export function nextDryPoint(regionId: RegionId, from: ScenePoint, goal: ScenePoint): ScenePoint {
  const land = landOf(regionId);
  if (isOpenBetween(land, from, goal) || isDryStep(regionId, from, goal)) return goal;
  const goalCell = openCellNear(land, goal);
  if (goalCell !== land.goalCell) spreadFrom(land, goalCell);
  const { steps } = land;
  let cell = cellOf(land, from);
  let next: ScenePoint | undefined;
  if (steps[cell] === UNREACHED) {
    cell = openCellNear(land, from);
    next = pointOf(land, cell);
  }
  if (steps[cell] === UNREACHED) return goal;
  for (let step = 0; step < FORESIGHT && cell !== goalCell; step++) {
    cell = neighbours(land, cell).reduce(
      (best, other) => (steps[other]! < steps[best]! ? other : best),
      cell,
    );
    const point = pointOf(land, cell);
    if (next && !isOpenBetween(land, from, point)) break;
    next = point;
  }
  return next ?? goal;
}

/** Returns the place nearest to a point that can be reached on foot. */
export function nearestDryPlace(regionId: RegionId, from: ScenePoint, point: ScenePoint): ScenePoint {
  const land = landOf(regionId);
  const { steps, isDry } = land;
  const start = openCellNear(land, from);
  spreadFrom(land, start);
  // Whoever has landed far out in the water can leave it on any side.
  const isReached = (cell: number) => isDry[cell] === 1 && (steps[cell] !== UNREACHED || isDry[start] === 0);
  const { x, z } = point;
  // Beside an obstacle or a bank, one may stand where a cell counts as closed.
  const isFree = !isInLiquid(regionId, x, z) && !clampToRegion(regionId, x, z, CLEARANCE_M).blocked;
  let found = from;
  if (isReached(isFree ? openCellNear(land, point) : cellOf(land, point))) found = point;
  else
    for (const cell of steps.keys()) {
      const place = pointOf(land, cell);
      if (isReached(cell) && groundDistance(place, point) < groundDistance(found, point)) found = place;
    }
  return { x: found.x, z: found.z };
}

/** Returns the points where the dry way to a goal turns. */
export function dryCorners(regionId: RegionId, from: ScenePoint, goal: ScenePoint): ScenePoint[] {
  const corners: ScenePoint[] = [];
  let next = nextDryPoint(regionId, from, goal);
  while (next !== goal && corners.length < MOST_CORNERS) {
    corners.push(next);
    next = nextDryPoint(regionId, next, goal);
  }
  return corners;
}

function isOpenBetween(land: Land, from: ScenePoint, to: ScenePoint): boolean {
  const pieces = Math.ceil(Math.hypot(to.x - from.x, to.z - from.z));
  for (let piece = 1; piece < pieces; piece++) {
    const share = piece / pieces;
    const cell = cellOf(land, { x: from.x + (to.x - from.x) * share, z: from.z + (to.z - from.z) * share });
    if (land.isDry[cell] === 0) return false;
  }
  return true;
}

/** For the last steps, cells are too large: goals may lie beside an obstacle or a bank. */
function isDryStep(regionId: RegionId, from: ScenePoint, to: ScenePoint): boolean {
  if (groundDistance(from, to) > LAST_STEPS_M) return false;
  return [0.2, 0.4, 0.6, 0.8, 1].every(
    (share) => !isInLiquid(regionId, lerp(from.x, to.x, share), lerp(from.z, to.z, share)),
  );
}

function landOf(regionId: RegionId): Land {
  const land = lands.get(regionId) ?? surveyLand(regionId);
  lands.set(regionId, land);
  return land;
}

/** A cell counts as dry if a walker can stand on all its corners. */
function surveyLand(regionId: RegionId): Land {
  const { halfSize } = worldRegions[regionId];
  const side = Math.ceil((2 * halfSize) / CELL_M);
  const along = (index: number) => (index - side / 2) * CELL_M;
  const corners = side + 1;
  const isOpen = Array.from({ length: corners * corners }, (_, corner) => {
    const x = along(corner % corners);
    const z = along(Math.floor(corner / corners));
    return !isInLiquid(regionId, x, z) && !clampToRegion(regionId, x, z).blocked;
  });
  const isDry = Uint8Array.from({ length: side * side }, (_, cell) => {
    const corner = Math.floor(cell / side) * corners + (cell % side);
    return Number([0, 1, corners, corners + 1].every((offset) => isOpen[corner + offset]));
  });
  return { side, isDry, steps: new Uint32Array(side * side), canWade: hasLava(regionId), goalCell: -1 };
}

/** Counts the cells on the way from everywhere to the goal, first those without lava in between. */
function spreadFrom(land: Land, goalCell: number): void {
  const { steps, isDry, canWade } = land;
  land.goalCell = goalCell;
  steps.fill(UNREACHED);
  steps[goalCell] = 0;
  for (let reached = [goalCell]; reached.length > 0; ) {
    const wet: number[] = [];
    for (const cell of reached) {
      for (const next of neighbours(land, cell)) {
        if (steps[next] !== UNREACHED || (isDry[next] === 0 && !canWade)) continue;
        steps[next] = steps[cell]! + (isDry[next] === 1 ? 1 : LAVA_STEPS);
        (isDry[next] === 1 ? reached : wet).push(next);
      }
    }
    reached = wet;
  }
}

/** Walkers, and what they are looking for, may be in a cell that counts as closed, beside an obstacle or a bank. */
function openCellNear(land: Land, point: ScenePoint): number {
  const { side, isDry } = land;
  const own = cellOf(land, point);
  if (isDry[own] === 1) return own;
  let found = own;
  let least = Infinity;
  for (let row = -BESIDE; row <= BESIDE; row++)
    for (let column = -BESIDE; column <= BESIDE; column++) {
      const cell = own + row * side + column;
      const distance = isDry[cell] === 1 ? groundDistance(pointOf(land, cell), point) : Infinity;
      if (distance >= least) continue;
      least = distance;
      found = cell;
    }
  return found;
}

function neighbours({ side, isDry }: Land, cell: number): number[] {
  const column = cell % side;
  const found = [cell - side, cell + side].filter((other) => other >= 0 && other < isDry.length);
  if (column > 0) found.push(cell - 1);
  if (column < side - 1) found.push(cell + 1);
  return found;
}

function cellOf({ side }: Land, { x, z }: ScenePoint): number {
  const along = (value: number) => Math.min(side - 1, Math.max(0, Math.floor(value / CELL_M + side / 2)));
  return along(z) * side + along(x);
}

function pointOf({ side }: Land, cell: number): ScenePoint {
  const along = (index: number) => (index + 0.5 - side / 2) * CELL_M;
  return { x: along(cell % side), z: along(Math.floor(cell / side)) };
}
