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
import type { Vec2 } from '#core/model/basics';
import { isImmobilized } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isSmallMotionUnit, isStructure } from '#core/model/unit-kinds';
import type { NavGrid } from '#core/navigation/nav-grid';
import { isWalkableAt } from '#core/navigation/walkability';

/** Initial size of the tables below; they grow when a unit id exceeds it. */
const INITIAL_IDS = 2048;
const COINCIDENT_SQ = 1e-8;
/**
 * Overlaps smaller than this are ignored. Each push leaves part of the overlap, so a crowd would otherwise
 * never come to rest.
 */
const TOUCH = 0.001;
/** Squared distance below which a unit does not count as moved. */
const STIRRED_SQ = 1e-4;
const LATERAL_SHARE = 0.48;
const MAKE_ROOM_SHARE = 0.25;
/** Tries in order: a sidestep to the chosen side, one to the other side, no sidestep. */
const ASIDE_TRIES: readonly number[] = [1, -1, 0];

/** How a pair shares the push, which also decides how much of the overlap one call resolves. */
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

// Numbers are passed in shared records because some script engines allocate for every fraction passed
// between functions.
/** The push on the unit being moved: direction, length, and the share of it that this unit takes. */
const push = { dirX: 0, dirY: 0, length: 0, share: 0, pairKind: MASS_PAIR };
const step: Vec2 = { x: 0, y: 0 };
const lateral: Vec2 = { x: 0, y: 0 };
const slantedStep: Vec2 = { x: 0, y: 0 };
const goal: Vec2 = { x: 0, y: 0 };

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
      const found = spatialHash.queryTouchingHigherId(a, scratch);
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

/** Most units touch nobody, so this is computed only when a unit first does. */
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
  if (inverseMasses[a.id]! + inverseMasses[b.id]! <= 0) return false;
  const minDist = minimumDistance(a, b);
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const distanceSq = dx * dx + dy * dy;
  if (!(distanceSq < (minDist - TOUCH) * (minDist - TOUCH))) return false;

  let distance = 0;
  if (distanceSq < COINCIDENT_SQ) {
    const angle = (((a.id * 73 + b.id * 137) & 255) / 256) * 2 * Math.PI;
    push.dirX = -cos(angle);
    push.dirY = -sin(angle);
  } else {
    distance = Math.sqrt(distanceSq);
    push.dirX = -dx / distance;
    push.dirY = -dy / distance;
  }
  shareOutPush(a, b);
  const overlap = minDist - distance;
  const isExact = push.pairKind === EXACT_PRIORITY_PAIR && isLastPass;
  push.length = isExact ? overlap + 0.001 : overlap * CLOSED_SHARE[push.pairKind]!;
  const movedA = push.share > 0 && pushAway(a, b, navGrid);
  push.dirX = -push.dirX;
  push.dirY = -push.dirY;
  push.share = 1 - push.share;
  const movedB = push.share > 0 && pushAway(b, a, navGrid);
  return movedA || movedB;
}

function minimumDistance(a: Unit, b: Unit): number {
  if (bodyKinds[a.id] === STRUCTURE) return structureCollisionDistance(a, b);
  if (bodyKinds[b.id] === STRUCTURE) return structureCollisionDistance(b, a);
  return bodyCollisionDistance(a, radii[a.id]!, b, radii[b.id]!);
}

/** Sets the kind of the pair and the share of the push that A takes; B takes the rest. */
function shareOutPush(a: Unit, b: Unit): void {
  const inverseA = inverseMasses[a.id]!;
  const inverseB = inverseMasses[b.id]!;
  push.share = inverseA / (inverseA + inverseB);
  push.pairKind = inverseA === 0 || inverseB === 0 ? IMMOVABLE_PAIR : MASS_PAIR;
  if (push.pairKind === IMMOVABLE_PAIR) return;
  const shareA = priorityShare(a, b);
  const shareB = shareA >= 0 ? 1 - shareA : priorityShare(b, a);
  if (shareB >= 0) {
    push.pairKind = EXACT_PRIORITY_PAIR;
    push.share = 1 - shareB;
  } else if (a.kind === 'monster' && b.kind === 'monster' && isLarge(a) !== isLarge(b)) {
    push.pairKind = PRIORITY_PAIR;
    push.share = isLarge(a) ? 0 : 1;
  }
}

function isLarge(monster: Unit): boolean {
  return monster.monsterData?.isLarge === true;
}

/**
 * 0 when A stands its ground against B, 1 when A gives way, -1 when priority does not decide between them.
 */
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

/**
 * Moves a unit away from the other by its share of the push. A unit that has to do all the moving also
 * steps aside.
 */
function pushAway(unit: Unit, other: Unit, navGrid: NavGrid): boolean {
  const { x, y } = unit;
  const { dirX, dirY, length, share, pairKind } = push;
  step.x = dirX * length * share;
  step.y = dirY * length * share;
  const isAgainstImmovable = pairKind === IMMOVABLE_PAIR;
  const isOnlyMover = share === 1 && (pairKind === EXACT_PRIORITY_PAIR || pairKind === PRIORITY_PAIR);
  if (isOnlyMover || (isAgainstImmovable && isMovingUnit(unit))) {
    const isNudged = nudgeUnitWithLateral(unit, step, lateralSteerOffset(unit), navGrid);
    if (!isNudged && canAskAllyToMakeRoom(unit, other)) {
      step.x = -dirX * MAKE_ROOM_SHARE * length;
      step.y = -dirY * MAKE_ROOM_SHARE * length;
      moveUnitIfWalkable(other, step, navGrid, true);
      return true;
    }
  } else {
    moveUnitIfWalkable(unit, step, navGrid, isAgainstImmovable);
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

/** A step aside from the push: toward the unit's heading, else to the side it last chose. */
function lateralSteerOffset(unit: Unit): Readonly<Vec2> {
  const { dirX: nx, dirY: ny, length } = push;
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
  const aside = (lean > 0 ? 1 : -1) * LATERAL_SHARE * length;
  lateral.x = -ny * aside;
  lateral.y = nx * aside;
  return lateral;
}

/** Moves a unit by a push and a step aside, to whichever side is free; returns whether it moved. */
function nudgeUnitWithLateral(
  unit: Unit,
  by: Readonly<Vec2>,
  aside: Readonly<Vec2>,
  navGrid: NavGrid,
): boolean {
  const { x, y } = unit;
  for (let side = 1; side >= -1; side -= 2) {
    goal.x = x + by.x + side * aside.x;
    goal.y = y + by.y + side * aside.y;
    if (stepOntoGoal(unit, navGrid)) return true;
  }
  for (const side of ASIDE_TRIES) {
    unit.x = x;
    unit.y = y;
    slantedStep.x = by.x + side * aside.x;
    slantedStep.y = by.y + side * aside.y;
    moveUnitIfWalkable(unit, slantedStep, navGrid, true);
    if ((unit.x - x) * (unit.x - x) + (unit.y - y) * (unit.y - y) > STIRRED_SQ) return true;
  }
  return false;
}

/** Moves a unit by a step if it may stand there, or along the wall if it may slide. */
function moveUnitIfWalkable(unit: Unit, by: Readonly<Vec2>, navGrid: NavGrid, allowSlide: boolean): void {
  goal.x = unit.x + by.x;
  goal.y = unit.y + by.y;
  if (stepOntoGoal(unit, navGrid) || !allowSlide) return;
  const slide = navGrid.tryMoveWithWallSlide(unit.x, unit.y, by.x, by.y, unit.team, isSmallMotionUnit(unit));
  if (!slide.moved) return;
  unit.x = slide.x;
  unit.y = slide.y;
}

function stepOntoGoal(unit: Unit, navGrid: NavGrid): boolean {
  if (!isWalkableAt(navGrid, goal, unit.team, isSmallMotionUnit(unit))) return false;
  unit.x = goal.x;
  unit.y = goal.y;
  return true;
}
