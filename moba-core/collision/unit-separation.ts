import {
  bodyCollisionDistance,
  getCollisionRadius,
  isCollidable,
  isEpicMonster,
  isMinionLike,
  isMovingUnit,
  isSmallMonsterLike,
  isStationaryHero,
  structureCollisionDistance,
} from '#core/collision/unit-bodies';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { isImmobilized } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isSmallUnit, isStructure } from '#core/model/unit-kinds';
import type { NavGrid } from '#core/navigation/nav-grid';

/** Ids beyond this make the tables below grow. */
const INITIAL_IDS = 2048;
const COINCIDENT_SQ = 1e-8;
/** Bodies that overlap by less only touch. Each push leaves a part of the overlap, so that a crowd would never come to rest. */
const TOUCH = 0.001;
/** A unit that was moved less than this has not been moved. */
const STIRRED_SQ = 1e-4;
const LATERAL_SHARE = 0.48;
/** To the chosen side, to the other, and last without a step aside. */
const ASIDE_TRIES: readonly number[] = [1, -1, 0];

/** How the push of a pair is shared out, and with it how much of the overlap one call closes. */
const IMMOVABLE_PAIR = 0;
const EXACT_PRIORITY_PAIR = 1;
const PRIORITY_PAIR = 2;
const MASS_PAIR = 3;
const CLOSED_SHARE: readonly number[] = [1, 0.85, 0.85, 0.65];

const NO_BODY = 0;
const BODY = 1;
const STRUCTURE = 2;
const LAST_EPOCH = 0x3fffffff;

// By unit id, for the units whose stamp is the current epoch.
let stamps = new Uint32Array(INITIAL_IDS);
let radii = new Float64Array(INITIAL_IDS);
let inverseMasses = new Float64Array(INITIAL_IDS);
let bodyKinds = new Uint8Array(INITIAL_IDS);
let epoch = 0;

let pairKind = MASS_PAIR;

/**
 * Pushes overlapping bodies apart: great monsters shove everyone, monsters shove minions, a standing
 * hero holds its ground where a walking one steps aside, and else the heavier unit moves less. Nobody
 * is pushed into a wall. Returns whether any unit moved; neighbours are those of the hash's last
 * rebuild. Runs every tick and allocates nothing.
 */
export function resolveUnitSeparation(
  units: readonly Unit[],
  spatialHash: SpatialHashGrid,
  navGrid: NavGrid,
  scratch: Unit[],
  passes: number,
): boolean {
  beginEpoch();
  let moved = false;
  for (let pass = 1; pass <= passes; pass++) {
    for (let i = 0; i < units.length; i++) {
      const a = units[i]!;
      if (!a.alive || a.kind === 'ward') continue;
      const found = spatialHash.queryRadiusHigherId(a.x, a.y, a.radius, a.id, scratch);
      if (found === 0 || !hasBody(a)) continue;
      for (let j = 0; j < found; j++) {
        const b = scratch[j]!;
        if (hasBody(b) && separatePair(a, b, pass === passes, navGrid)) moved = true;
      }
    }
  }
  return moved;
}

function beginEpoch(): void {
  epoch++;
  if (epoch < LAST_EPOCH) return;
  stamps.fill(0);
  epoch = 1;
}

/** Most units touch nobody, so a body is looked at only when it first does. */
function hasBody(unit: Unit): boolean {
  const { id } = unit;
  if (id >= stamps.length) growTables(id);
  if (stamps[id] !== epoch) noteBody(unit);
  return bodyKinds[id] !== NO_BODY;
}

function noteBody(unit: Unit): void {
  const { id, mass } = unit;
  stamps[id] = epoch;
  bodyKinds[id] = !isCollidable(unit) ? NO_BODY : isStructure(unit) ? STRUCTURE : BODY;
  radii[id] = getCollisionRadius(unit);
  inverseMasses[id] = mass > 0 && mass < Number.POSITIVE_INFINITY ? 1 / mass : 0;
}

function growTables(largestId: number): void {
  let size = stamps.length;
  while (size <= largestId) size *= 2;
  const old = { stamps, radii, inverseMasses, bodyKinds };
  stamps = new Uint32Array(size);
  radii = new Float64Array(size);
  inverseMasses = new Float64Array(size);
  bodyKinds = new Uint8Array(size);
  stamps.set(old.stamps);
  radii.set(old.radii);
  inverseMasses.set(old.inverseMasses);
  bodyKinds.set(old.bodyKinds);
}

function separatePair(a: Unit, b: Unit, isLastPass: boolean, navGrid: NavGrid): boolean {
  const inverseA = inverseMasses[a.id]!;
  const inverseB = inverseMasses[b.id]!;
  if (inverseA + inverseB <= 0) return false;
  const minDist = minimumDistance(a, b);
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const distanceSq = dx * dx + dy * dy;
  if (!(distanceSq < (minDist - TOUCH) * (minDist - TOUCH))) return false;

  let distance = 0;
  let dirX: number;
  let dirY: number;
  if (distanceSq < COINCIDENT_SQ) {
    const angle = (((a.id * 73 + b.id * 137) & 255) / 256) * 2 * Math.PI;
    dirX = cos(angle);
    dirY = sin(angle);
  } else {
    distance = Math.sqrt(distanceSq);
    dirX = dx / distance;
    dirY = dy / distance;
  }
  const shareA = shareOfPush(a, b, inverseA, inverseB);
  const overlap = minDist - distance;
  const push =
    pairKind === EXACT_PRIORITY_PAIR && isLastPass ? overlap + 0.001 : overlap * CLOSED_SHARE[pairKind]!;
  const movedA = shareA > 0 && pushAway(a, b, -dirX, -dirY, push, shareA, navGrid);
  const movedB = shareA < 1 && pushAway(b, a, dirX, dirY, push, 1 - shareA, navGrid);
  return movedA || movedB;
}

function minimumDistance(a: Unit, b: Unit): number {
  if (bodyKinds[a.id] === STRUCTURE) return structureCollisionDistance(a, b);
  if (bodyKinds[b.id] === STRUCTURE) return structureCollisionDistance(b, a);
  return bodyCollisionDistance(a, radii[a.id]!, b, radii[b.id]!);
}

/** The part of the push that A takes; B takes the rest. Sets `pairKind`. */
function shareOfPush(a: Unit, b: Unit, inverseA: number, inverseB: number): number {
  const massShare = inverseA / (inverseA + inverseB);
  if (inverseA === 0 || inverseB === 0) {
    pairKind = IMMOVABLE_PAIR;
    return massShare;
  }
  pairKind = EXACT_PRIORITY_PAIR;
  const shareA = priorityShare(a, b);
  if (shareA >= 0) return shareA;
  const shareB = priorityShare(b, a);
  if (shareB >= 0) return 1 - shareB;
  if (a.kind === 'monster' && b.kind === 'monster') {
    const isLargeA = a.monsterData?.isLarge === true;
    if (isLargeA !== (b.monsterData?.isLarge === true)) {
      pairKind = PRIORITY_PAIR;
      return isLargeA ? 0 : 1;
    }
  }
  pairKind = MASS_PAIR;
  return massShare;
}

/** 0 when A holds its ground against B, 1 when it gives way, -1 when its rank says nothing about B. */
function priorityShare(a: Unit, b: Unit): number {
  if (isEpicMonster(a)) return isEpicMonster(b) ? -1 : 0;
  if (isSmallMonsterLike(a)) return isMinionLike(b) ? 0 : -1;
  if (a.kind !== 'hero') return -1;
  const stands = isStationaryHero(a);
  if (isSmallMonsterLike(b)) return stands && isMovingUnit(b) ? 0 : 1;
  if (isMinionLike(b)) return stands ? 0 : 1;
  if (b.kind === 'hero' && stands !== isStationaryHero(b)) return stands ? 0 : 1;
  return -1;
}

/** Moves a unit by its share of the push away from the other; whoever has to move alone also steps aside. */
function pushAway(
  unit: Unit,
  other: Unit,
  dirX: number,
  dirY: number,
  push: number,
  share: number,
  navGrid: NavGrid,
): boolean {
  const { x, y } = unit;
  const dx = dirX * push * share;
  const dy = dirY * push * share;
  const isAgainstImmovable = pairKind === IMMOVABLE_PAIR;
  const isOnlyMover = share === 1 && (pairKind === EXACT_PRIORITY_PAIR || pairKind === PRIORITY_PAIR);
  if (isOnlyMover || (isAgainstImmovable && isMovingUnit(unit))) {
    const { gx, gy } = lateralSteerOffset(unit, dirX, dirY, push);
    if (!nudgeUnitWithLateral(unit, dx, dy, gx, gy, navGrid) && canAskAllyToMakeRoom(unit, other)) {
      moveUnitIfWalkable(other, -dirX * 0.25 * push, -dirY * 0.25 * push, navGrid, true);
      return true;
    }
  } else {
    moveUnitIfWalkable(unit, dx, dy, navGrid, isAgainstImmovable);
  }
  return unit.x !== x || unit.y !== y;
}

function canAskAllyToMakeRoom(unit: Unit, other: Unit): boolean {
  return (
    unit.kind === 'hero' &&
    other.kind === 'hero' &&
    unit.team === other.team &&
    inverseMasses[other.id]! > 0 &&
    !isImmobilized(other)
  );
}

export interface LateralOffset {
  gx: number;
  gy: number;
}

/** Reused by every call; the caller reads it before the next. */
const lateral: LateralOffset = { gx: 0, gy: 0 };

/** A step aside for a unit that is pushed along (nx, ny): toward its heading, else the side it last chose. */
export function lateralSteerOffset(unit: Unit, nx: number, ny: number, amount: number): LateralOffset {
  const speedSq = unit.vx * unit.vx + unit.vy * unit.vy;
  const speed = Math.sqrt(speedSq);
  const headingX = speedSq > 1 ? unit.vx / speed : cos(unit.facing);
  const headingY = speedSq > 1 ? unit.vy / speed : sin(unit.facing);
  let lean = -ny * headingX + nx * headingY;
  if (Math.abs(lean) <= 0.08) {
    const { _minionSteerLatX: lastX = 0, _minionSteerLatY: lastY = 0 } = unit.customState;
    lean = -ny * lastX + nx * lastY;
    if (Math.abs(lean) <= 0.1) lean = unit.id % 2 === 0 ? 1 : -1;
  }
  const aside = (lean > 0 ? 1 : -1) * LATERAL_SHARE * amount;
  lateral.gx = -ny * aside;
  lateral.gy = nx * aside;
  return lateral;
}

/** Moves a unit by a push and a step aside, to whichever side is free; returns whether it moved. */
export function nudgeUnitWithLateral(
  unit: Unit,
  dx: number,
  dy: number,
  gx: number,
  gy: number,
  navGrid: NavGrid,
): boolean {
  const { x, y } = unit;
  const small = isSmallUnit(unit);
  for (let side = 1; side >= -1; side -= 2) {
    const nextX = x + dx + side * gx;
    const nextY = y + dy + side * gy;
    if (!navGrid.isWalkable(nextX, nextY, unit.team, small)) continue;
    unit.x = nextX;
    unit.y = nextY;
    return true;
  }
  for (const aside of ASIDE_TRIES) {
    unit.x = x;
    unit.y = y;
    moveUnitIfWalkable(unit, dx + aside * gx, dy + aside * gy, navGrid, true);
    if ((unit.x - x) * (unit.x - x) + (unit.y - y) * (unit.y - y) > STIRRED_SQ) return true;
  }
  return false;
}

/** Moves a unit by a step if it may stand there, or along the wall if it may slide. */
export function moveUnitIfWalkable(
  unit: Unit,
  dx: number,
  dy: number,
  navGrid: NavGrid,
  allowSlide: boolean,
): void {
  const small = isSmallUnit(unit);
  if (navGrid.isWalkable(unit.x + dx, unit.y + dy, unit.team, small)) {
    unit.x += dx;
    unit.y += dy;
  } else if (allowSlide) {
    const slide = navGrid.tryMoveWithWallSlide(unit.x, unit.y, dx, dy, unit.team, small);
    if (!slide.moved) return;
    unit.x = slide.x;
    unit.y = slide.y;
  }
}
