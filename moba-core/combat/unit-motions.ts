/*
 * Moves units by blinks at once, and by dashes and displacements tick by tick. Starting a motion
 * stores a record on the unit, and stepUnitMotions then advances it: aim, terrain check, ray
 * against walls, move, hits along the path, end. A new motion overwrites the old record, so code
 * that has called a hook compares the record on the unit with its own before going on. When a
 * motion ends, its record is cleared and the unit put on walkable ground before the final hook
 * runs, which lets that hook start another motion.
 */
import { interruptAutoAttack } from '#core/combat/auto-attacks';
import { applyCc } from '#core/combat/crowd-control-effects';
import { atan2 } from '#core/kernel/deterministic-math';
import { dist, normalize } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { hasCc, isOutOfPlay } from '#core/model/crowd-control';
import type {
  BlinkResult,
  DashMotion,
  DashSpec,
  DisplaceMotion,
  DisplaceSpec,
  PointHook,
  PrimitiveRecords,
} from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { isSmallMotionUnit, isStructureLike } from '#core/model/unit-kinds';
import type { PrimCtx } from '#core/model/world-contexts';
import { NAV_HERO_CLEARANCE, NAV_SMALL_CLEARANCE } from '#core/navigation/nav-constants';

// All movement other than walking: blinks, dashes and displacements.

const DEFAULT_STOP_DIST = 10;
/**
 * Units per second, used when a displacement gives neither a speed nor a positive duration.
 */
const DEFAULT_DISPLACE_SPEED = 1200;
/** Duration of a displacement that has neither a duration nor a speed. */
const FALLBACK_DISPLACE_SEC = 0.25;
/** A dash stops following a target that is farther away than this. */
const CHASE_LIMIT = 2500;
/** A target that moved farther than this in one step has teleported rather than walked. */
const TARGET_JUMP = 150;
/**
 * Slack in units for rounding. The check after a step is looser, because the position has just
 * been recomputed by scaling the path.
 */
const ARRIVED = 1e-4;
const ARRIVED_AFTER_STEP = 0.001;
/**
 * A squared distance, so points closer than 0.01 units count as equal and give no direction to
 * face.
 */
const SAME_POINT_SQ = 1e-4;

export function getMotionClearance(unit: Unit): number {
  return isSmallMotionUnit(unit) ? NAV_SMALL_CLEARANCE : NAV_HERO_CLEARANCE;
}

/** The radius used for wall collisions during a dash or displacement. */
export function getMotionWallRadius(unit: Unit): number {
  // The larger value wins, so a motion keeps at least the clearance of the unit's size class even
  // where its terrain radius is smaller.
  return Math.max(unit.terrainRadius, getMotionClearance(unit));
}

/** Moves a unit that stands on blocked ground to the nearest free point. */
export function ensureWalkable(ctx: PrimCtx, unit: Unit, team = unit.team): void {
  const small = isSmallMotionUnit(unit);
  if (ctx.navGrid.isWalkable(unit.x, unit.y, team, small)) return;
  placeAt(unit, ctx.navGrid.findNearestWalkable(unit.x, unit.y, team, small));
}

// ---------------------------------------------------------------- blinks

/** Moves the unit to the point instantly. Only fails for the Flash spell during a dash that forbids it. */
export function executeBlink(
  ctx: PrimCtx,
  unit: Unit,
  x: number,
  y: number,
  range: number,
  isFlash = false,
): BlinkResult {
  // For other blinks this stays null even while a dash runs, so dashFlash has no say in them.
  const dash = isFlash ? unit.activeDash : null;
  // Returns before anything has changed: cast, channel, path and dash all stay as they are.
  if (dash?.dashFlash === 'forbid') return { ok: false, landedPos: positionOf(unit) };

  const radius = getMotionWallRadius(unit);
  const landing = ctx.navGrid.resolveBlinkPoint(unit.x, unit.y, x, y, range, radius, unit.team);
  const landedPos = { x: landing.x, y: landing.y };
  if (dash) {
    flashDuringDash(ctx, unit, dash, landedPos);
  } else {
    if (isFlash) dropUnbufferedCast(unit);
    // Runs before the unit is placed, so the channel's hook still sees the point of departure.
    breakChannel(unit);
    placeAt(unit, landedPos);
    stopWalking(unit);
    interruptAutoAttack(unit);
    ctx.onMobilityEnd(unit);
  }
  return { ok: true, landedPos };
}

/**
 * Handles the modes other than "forbid", which executeBlink has already turned away.
 */
function flashDuringDash(ctx: PrimCtx, unit: Unit, dash: DashMotion, landedPos: Vec2): void {
  placeAt(unit, landedPos);
  ctx.onMobilityEnd(unit);
  if (dash.dashFlash !== 'terminate') {
    // The dash continues from the new position, so its wall check must be repeated.
    dash.thinWallCrossAllowed = undefined;
    // Makes a dash that ignores all terrain check its landing again from the new position.
    dash.landingResolved = false;
    return;
  }
  // Uses clearDash rather than settleDash, because onMobilityEnd has already run for this landing.
  // The dash must be gone before its arrival hook, or a dash started there would be erased.
  clearDash(unit);
  stopWalking(unit);
  interruptAutoAttack(unit);
  breakChannel(unit);
  dropUnbufferedCast(unit);
  dash.onArrive?.({ x: landedPos.x, y: landedPos.y });
}

/** Flash cancels the recovery of a cast and every windup that may not continue after it. */
function dropUnbufferedCast(unit: Unit): void {
  const cast = unit.castState;
  if (cast && (cast.phase === 'recovery' || !cast.flashBufferable)) unit.castState = null;
}

function breakChannel(unit: Unit): void {
  const channel = unit.channelState;
  if (!channel) return;
  // Cleared before the hook, so a hook that moves the unit finds no channel to break a second
  // time.
  unit.channelState = null;
  channel.onInterrupt?.('move');
}

function stopWalking(unit: Unit): void {
  // Empties the lists in place, so other holders of the same arrays see them empty as well.
  unit.moveWaypoints.length = 0;
  unit.moveQueue.length = 0;
}

// ---------------------------------------------------------------- starting motions

/** Starts a dash and replaces a running one. The caller must have checked that the unit may dash. */
export function startDash(prims: PrimitiveRecords, unit: Unit, spec: DashSpec): DashMotion {
  const dash: DashMotion = {
    id: prims.ids.nextRecordId++,
    sourceSkillId: spec.sourceSkillId,
    startX: unit.x,
    startY: unit.y,
    targetX: spec.targetX,
    targetY: spec.targetY,
    targetUnitId: spec.targetUnitId,
    speed: spec.speed,
    stopDist: spec.stopDist ?? DEFAULT_STOP_DIST,
    corridorHalfWidth: spec.corridorHalfWidth ?? unit.radius,
    ignoresTerrain: spec.ignoresTerrain ?? 'none',
    ignoresUnitCollision: spec.ignoresUnitCollision === true,
    unstoppable: spec.unstoppable === true,
    dashFlash: spec.dashFlash ?? 'terminate',
    hitSet: new Set(),
    onPathHit: spec.onPathHit,
    onArrive: spec.onArrive,
    onInterrupted: spec.onInterrupted,
    onWallCollide: spec.onWallCollide,
    thinWallCrossAllowed: undefined,
    landingResolved: false,
  };
  // Skills end a recall before they begin, but items and spells dash at once.
  if (unit.channelState?.interruptibleByMove) breakChannel(unit);
  // Overwrites a running dash without calling its hooks here. If this happens inside a hook of the
  // old dash, stepDash sees that the record differs and leaves the new one alone.
  unit.activeDash = dash;
  // Drops the current path but not moveQueue, which a blink empties too.
  unit.moveWaypoints.length = 0;
  unit.analogDir = null;
  const dx = spec.targetX - unit.x;
  const dy = spec.targetY - unit.y;
  // Keeps the old facing when the dash leads nowhere, since such a short vector has no useful
  // direction.
  if (dx * dx + dy * dy > SAME_POINT_SQ) unit.facing = atan2(dy, dx);
  unit.dirtyStats = true;
  return dash;
}

/**
 * Pushes, pulls or knocks up a unit. The crowd control and the motion end independently. Returns false when
 * the target is immune.
 */
export function applyDisplace(
  prims: PrimitiveRecords,
  ctx: PrimCtx,
  target: Unit,
  spec: DisplaceSpec,
): boolean {
  if (isImmuneToDisplacement(target)) return false;
  const { sourceId, fromEnemyAbility, durationSec = 0 } = spec;
  if (spec.mode === 'knockup') {
    // Passes the duration on as given, without the default of 0. No motion record is made, so the
    // unit is controlled but stays in place.
    const airborne = { type: 'airborne', duration: spec.durationSec, sourceId, fromEnemyAbility } as const;
    return !!applyCc(target, airborne, ctx.timeSec);
  }

  // A negative distance counts as 0, so the direction of a pull has to come from dirX and dirY.
  const distance = Math.max(0, spec.distance ?? 0);
  // A given speed wins, then distance over duration, then the default. For example, 400 units in
  // 0.5 seconds gives 800.
  const speed = spec.speed ?? (durationSec > 0 ? distance / durationSec : DEFAULT_DISPLACE_SPEED);
  let duration = durationSec;
  // A given duration is kept even when the speed makes the motion shorter: 300 units at speed 1000
  // end after 0.3 seconds, while a duration of 1 still controls for the full second. The fallback
  // is reached just for a speed that is not positive.
  if (duration <= 0) duration = speed > 0 ? distance / speed : FALLBACK_DISPLACE_SEC;
  const type = spec.mode === 'knockback' ? 'knockback' : 'pull';
  // Control comes first: if it is refused, the unit is not moved either.
  if (!applyCc(target, { type, duration, sourceId, fromEnemyAbility }, ctx.timeSec)) return false;

  const direction = normalize(spec.dirX ?? 1, spec.dirY ?? 0);
  // Replaces a running displacement without calling its hooks. The hit set starts with the unit
  // itself, because the collision query would otherwise report it as its own obstacle.
  target.activeDisplace = {
    id: prims.ids.nextRecordId++,
    sourceId,
    mode: spec.mode,
    dirX: direction.x,
    dirY: direction.y,
    speed,
    remainingDist: distance,
    ignoresTerrain: spec.ignoresTerrain ?? 'none',
    collideRadius: spec.collideRadius ?? 0,
    hitSet: new Set([target.id]),
    onWallCollide: spec.onWallCollide,
    onUnitCollide: spec.onUnitCollide,
    onComplete: spec.onComplete,
  };
  return true;
}

function isImmuneToDisplacement(unit: Unit): boolean {
  if (!unit.alive || unit.monsterData?.isEpic || hasCc(unit, 'stasis')) return true;
  // The running dash is asked directly, so its immunity holds from startDash on and does not wait
  // for stats to be recomputed.
  if (unit.stats.unstoppable || unit.activeDash?.unstoppable) return true;
  return isStructureLike(unit);
}

// ---------------------------------------------------------------- stepping

/** Advances every displacement and dash by one tick. A dash pauses while its unit is displaced. */
export function stepUnitMotions(prims: PrimitiveRecords, ctx: PrimCtx, dt: number): void {
  const { units } = ctx;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i] as Unit;
    if (!unit.alive) continue;
    if (unit.pendingSnapOutOfWall) {
      // Reset first, so the snap happens once per request. It comes before the motion, which then
      // starts from walkable ground.
      unit.pendingSnapOutOfWall = false;
      ensureWalkable(ctx, unit);
      ctx.onMobilityEnd(unit);
    }
    // A dash record is left untouched here while a displacement runs. It goes on from wherever the
    // unit ends up, at the earliest one tick after the displacement ends.
    if (unit.activeDisplace) stepDisplacement(prims, ctx, unit, unit.activeDisplace, dt);
    else if (unit.activeDash) stepDash(prims, ctx, unit, unit.activeDash, dt);
  }
}

function stepDisplacement(
  prims: PrimitiveRecords,
  ctx: PrimCtx,
  unit: Unit,
  motion: DisplaceMotion,
  dt: number,
): void {
  const { x: fromX, y: fromY } = unit;
  // Shortens the last step to what is left: 100 units at 40 per tick go as 40, 40 and 20.
  const step = Math.min(motion.remainingDist, motion.speed * dt);
  const hit = ctx.navGrid.raycastWall(
    fromX,
    fromY,
    fromX + motion.dirX * step,
    fromY + motion.dirY * step,
    unit.team,
    motion.ignoresTerrain,
    getMotionWallRadius(unit),
  );
  const hitWall = hit.hit;
  // The ray's end point is used with or without a hit, so a free path ends at the requested point.
  moveTo(unit, hit.x, hit.y, dt);

  if (motion.onUnitCollide && motion.collideRadius > 0) {
    // Searches the stretch really covered, which a wall may have cut short.
    reportCollisions(prims, ctx, unit, motion, fromX, fromY);
    // A hook may have displaced the unit again, ended this motion or killed the unit.
    if (unit.activeDisplace !== motion) return;
  }
  // Subtracts the planned step even when a wall shortened it, which has no effect because a wall
  // ends the motion anyway.
  motion.remainingDist -= step;
  if (!hitWall && motion.remainingDist > ARRIVED) return;
  unit.activeDisplace = null;
  ensureWalkable(ctx, unit);
  // Calls one hook or the other: a wall met on the very last step counts as a collision, not as
  // completion.
  callWithPosition(hitWall ? motion.onWallCollide : motion.onComplete, unit);
}

function reportCollisions(
  prims: PrimitiveRecords,
  ctx: PrimCtx,
  unit: Unit,
  motion: DisplaceMotion,
  fromX: number,
  fromY: number,
): void {
  // This list is shared with reportPathHits, and just the first count entries belong to the
  // current query.
  const found = prims.queryScratch;
  const count = ctx.spatialHash.querySegment(
    fromX,
    fromY,
    unit.x,
    unit.y,
    motion.collideRadius,
    found,
    false,
  );
  for (let i = 0; i < count; i++) {
    const other = found[i] as Unit;
    // There is no team check, so allies are hit as well, unlike in a dash.
    if (!other.alive || motion.hitSet.has(other.id) || isOutOfPlay(other)) continue;
    // Recorded before the hook runs, so a unit is reported once per motion even if the next tick
    // finds it again.
    motion.hitSet.add(other.id);
    motion.onUnitCollide?.(other);
    if (unit.activeDisplace !== motion) return;
  }
}

function stepDash(prims: PrimitiveRecords, ctx: PrimCtx, unit: Unit, dash: DashMotion, dt: number): void {
  if (dash.targetUnitId !== undefined && !followTarget(ctx, unit, dash)) {
    // Settled before the hook, which therefore receives the position after a possible move out of
    // a wall.
    settleDash(ctx, unit);
    callWithPosition(dash.onInterrupted, unit);
    return;
  }
  // Must come before the distance is measured, because it can change both the target point and the
  // stop distance.
  resolveTerrain(ctx, unit, dash);

  const { x: fromX, y: fromY } = unit;
  const dx = dash.targetX - fromX;
  const dy = dash.targetY - fromY;
  const remaining = Math.sqrt(dx * dx + dy * dy);
  // Ends without moving, for example when a followed target has walked up to the unit. It also
  // keeps a remaining distance of zero out of the division below.
  if (remaining <= dash.stopDist + ARRIVED) {
    arrive(ctx, unit, dash);
    return;
  }
  unit.facing = atan2(dy, dx);
  // The part of the remaining way covered in this tick. With 50 left, a stop distance of 10 and 50
  // per tick, it is 40 / 50 = 0.8, so the unit stops 10 short.
  const share = Math.min(remaining - dash.stopDist, dash.speed * dt) / remaining;
  const crossesThin = dash.thinWallCrossAllowed === true;
  // A dash that may cross thin walls but was refused this crossing is treated like one that
  // ignores nothing, so the wall stops it.
  const hit = ctx.navGrid.raycastWall(
    fromX,
    fromY,
    fromX + dx * share,
    fromY + dy * share,
    unit.team,
    dash.ignoresTerrain === 'thin' && !crossesThin ? 'none' : dash.ignoresTerrain,
    getMotionWallRadius(unit),
    crossesThin,
  );
  const hitWall = hit.hit;
  moveTo(unit, hit.x, hit.y, dt);

  if (dash.onPathHit) {
    reportPathHits(prims, ctx, unit, dash, fromX, fromY);
    // A hook may have started another dash, or the hit may have stopped or killed the unit.
    if (unit.activeDash !== dash) return;
  }
  // Both hooks run, since a dash stopped by a wall has also landed. The dash is settled before
  // either of them.
  if (hitWall) {
    settleDash(ctx, unit);
    callWithPosition(dash.onWallCollide, unit);
    callWithPosition(dash.onArrive, unit);
  } else if (dist(unit.x, unit.y, dash.targetX, dash.targetY) <= dash.stopDist + ARRIVED_AFTER_STEP) {
    arrive(ctx, unit, dash);
  }
}

/** Aims the dash at the target's current position; false when the target is lost. */
function followTarget(ctx: PrimCtx, unit: Unit, dash: DashMotion): boolean {
  const target = ctx.getUnit(dash.targetUnitId as number);
  if (!target?.alive || isOutOfPlay(target)) return false;
  if (dist(unit.x, unit.y, target.x, target.y) > CHASE_LIMIT) return false;
  // Compares the last aim with the target's position now. After a jump the old answer about thin
  // walls no longer fits the path, and resolveTerrain asks again in this same tick. A walking
  // target keeps the answer.
  if (dist(dash.targetX, dash.targetY, target.x, target.y) > TARGET_JUMP) {
    dash.thinWallCrossAllowed = undefined;
  }
  dash.targetX = target.x;
  dash.targetY = target.y;
  return true;
}

/** Decides once per dash which walls it may cross and where it lands. */
function resolveTerrain(ctx: PrimCtx, unit: Unit, dash: DashMotion): void {
  // A dash that follows a unit is left out, because its landing point changes with the target;
  // settleDash moves it off blocked ground at the end.
  if (dash.ignoresTerrain === 'all' && dash.targetUnitId === undefined && !dash.landingResolved) {
    dash.landingResolved = true;
    resolveLanding(ctx, unit, dash);
  } else if (dash.ignoresTerrain === 'thin' && dash.thinWallCrossAllowed === undefined) {
    resolveThinCrossing(ctx, unit, dash);
  }
}

function resolveLanding(ctx: PrimCtx, unit: Unit, dash: DashMotion): void {
  const { navGrid } = ctx;
  const { team } = unit;
  const length = dist(unit.x, unit.y, dash.targetX, dash.targetY);
  if (length <= ARRIVED) return;
  const radius = getMotionWallRadius(unit);
  // A dynamic ring across the path rules out the destination even for a dash that ignores all
  // terrain.
  const isFree =
    !navGrid.findDynamicRingBlock(unit.x, unit.y, dash.targetX, dash.targetY, team, radius) &&
    navGrid.isWalkable(dash.targetX, dash.targetY, team, isSmallMotionUnit(unit));
  if (isFree) {
    // The destination is free but the point short of it may lie in a wall, so the dash then goes
    // all the way.
    if (!isStopPointWalkable(ctx, unit, dash)) dash.stopDist = 0;
    return;
  }
  // The dash's own length serves as the range of the search.
  const landing = navGrid.resolveBlinkPoint(unit.x, unit.y, dash.targetX, dash.targetY, length, radius, team);
  dash.targetX = landing.x;
  dash.targetY = landing.y;
  // The landing was picked as a place to stand, and stopping short of it could end on blocked
  // ground.
  dash.stopDist = 0;
}

function resolveThinCrossing(ctx: PrimCtx, unit: Unit, dash: DashMotion): void {
  const { targetX, targetY } = dash;
  const crossing = ctx.navGrid.resolveThinWallDashTarget(
    unit.x,
    unit.y,
    targetX,
    targetY,
    unit.team,
    getMotionWallRadius(unit),
  );
  dash.thinWallCrossAllowed = crossing.canCrossThin;
  // The target stays as it was, and stepDash lets the wall stop the dash.
  if (!crossing.canCrossThin) return;
  dash.targetX = crossing.targetX;
  dash.targetY = crossing.targetY;
  // A dash that follows a unit gets a new target point on the next tick, so its stop distance is
  // kept.
  if (dash.targetUnitId !== undefined || dash.stopDist <= 0) return;
  const moved = dash.targetX !== targetX || dash.targetY !== targetY;
  if (moved || !isStopPointWalkable(ctx, unit, dash)) dash.stopDist = 0;
}

/** Whether the unit may stand where the dash would end, short of its destination. */
function isStopPointWalkable(ctx: PrimCtx, unit: Unit, dash: DashMotion): boolean {
  const dx = dash.targetX - unit.x;
  const dy = dash.targetY - unit.y;
  const length = Math.sqrt(dx * dx + dy * dy);
  // With a length of 200 and a stop distance of 10 this is 0.95. A stop distance beyond the length
  // gives 0, the unit's own position.
  const share = length > 0 ? (length - Math.min(dash.stopDist, length)) / length : 0;
  const small = isSmallMotionUnit(unit);
  return ctx.navGrid.isWalkable(unit.x + dx * share, unit.y + dy * share, unit.team, small);
}

function reportPathHits(
  prims: PrimitiveRecords,
  ctx: PrimCtx,
  unit: Unit,
  dash: DashMotion,
  fromX: number,
  fromY: number,
): void {
  const found = prims.queryScratch;
  const count = ctx.spatialHash.querySegment(fromX, fromY, unit.x, unit.y, dash.corridorHalfWidth, found);
  for (let i = 0; i < count; i++) {
    const other = found[i] as Unit;
    // Whoever is on another team counts, including neutral units.
    if (!other.alive || other.team === unit.team || dash.hitSet.has(other.id)) continue;
    if (other.id === unit.id || isOutOfPlay(other)) continue;
    dash.hitSet.add(other.id);
    dash.onPathHit?.(other);
    if (unit.activeDash !== dash) return;
  }
}

function arrive(ctx: PrimCtx, unit: Unit, dash: DashMotion): void {
  settleDash(ctx, unit);
  callWithPosition(dash.onArrive, unit);
}

/**
 * The order matters: onMobilityEnd finds the dash gone and the unit at its final position.
 */
function settleDash(ctx: PrimCtx, unit: Unit): void {
  clearDash(unit);
  ensureWalkable(ctx, unit);
  ctx.onMobilityEnd(unit);
}

function clearDash(unit: Unit): void {
  unit.activeDash = null;
  unit.dirtyStats = true;
}

function moveTo(unit: Unit, x: number, y: number, dt: number): void {
  // Velocity comes from the distance really covered, so it has to be computed before the position
  // is overwritten, and a wall lowers it. With a dt of 0 the old velocity stays.
  if (dt > 0) {
    unit.vx = (x - unit.x) / dt;
    unit.vy = (y - unit.y) / dt;
  }
  unit.x = x;
  unit.y = y;
}

/**
 * Leaves the velocity alone, unlike moveTo, because a jump is not travel.
 */
function placeAt(unit: Unit, point: Readonly<Vec2>): void {
  unit.x = point.x;
  unit.y = point.y;
}

function positionOf(unit: Unit): Vec2 {
  return { x: unit.x, y: unit.y };
}

/**
 * The hook gets a fresh point, so changing it does not move the unit.
 */
function callWithPosition(hook: PointHook | undefined, unit: Unit): void {
  hook?.(positionOf(unit));
}
