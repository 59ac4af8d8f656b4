/*
 * Launches missiles, flies them one tick at a time and ends them at units, barriers or the end of
 * their range. `spawnMissile` and `spawnBarrier` add records to the lists in `prims`;
 * `stepMissiles` then drops old barriers and moves the missiles, which fly straight, home in on a
 * target or, as boomerangs, return to their owner. A hit, block or expiry clears `alive`, emits
 * `MissileHit` and calls its hook, in that order; the list entry goes afterwards. Two flags on the
 * missile record which team already knows of it, so that later sightings are not announced twice.
 */
import { cos, sin } from '#core/kernel/deterministic-math';
import {
  closestPointOnSegment,
  dist,
  distSq,
  normalize,
  pointInCapsule,
  segmentsIntersect,
} from '#core/kernel/geometry';
import type { PlayTeam, Team, Vec2 } from '#core/model/basics';
import { isOutOfPlay, isTargetable } from '#core/model/crowd-control';
import type { MissileHitEvent } from '#core/model/match-events';
import type { LineBarrier, Missile, MissileSpec, PrimitiveRecords, TargetFilter } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { isPickup } from '#core/model/unit-kinds';
import type { PrimCtx } from '#core/model/world-contexts';

// Projectiles and the line barriers that stop them.

/** Remaining range reported to clients when a boomerang turns back. */
const RETURN_DIST = 3000;
/** Minimum remaining range reported to clients, so that a missile seen late is still drawn. */
const MIN_SHOWN_DIST = 150;
/**
 * Squared distance, so 0.01 units: a target nearer than that gives no usable launch direction.
 */
const SAME_POINT_SQ = 1e-4;
/**
 * The summed steps may round to just under `maxDist`; without the slack such a missile would
 * linger for another tick.
 */
const RANGE_END_SLACK = 0.001;

export function spawnMissile(prims: PrimitiveRecords, ctx: PrimCtx, spec: MissileSpec): Missile {
  const direction = launchDirection(ctx, spec);
  const missile: Missile = {
    id: prims.ids.nextRecordId++,
    ownerId: spec.ownerId,
    team: spec.team,
    key: spec.key,
    kind: spec.kind,
    x: spec.x,
    y: spec.y,
    vx: direction.x * spec.speed,
    vy: direction.y * spec.speed,
    dirX: direction.x,
    dirY: direction.y,
    targetId: spec.targetId,
    speed: spec.speed,
    maxDist: spec.maxDist,
    traveled: 0,
    radius: spec.radius,
    pierce: spec.pierce === true,
    blockable: spec.blockable !== false,
    targetFilter: spec.targetFilter ?? 'enemy',
    canDamageStructures: spec.canDamageStructures === true,
    returning: false,
    alive: true,
    hitSet: new Set(),
    revealedToBlue: false,
    revealedToRed: false,
    attackInstance: spec.attackInstance,
    isTurretShot: spec.isTurretShot,
    onHit: spec.onHit,
    onExpire: spec.onExpire,
    onBlocked: spec.onBlocked,
  };
  // Set before the missile is first stepped: a team that sees the launch gets no
  // `ProjectileAppear` from `revealMissile` later.
  missile.revealedToBlue = isSeenAtLaunch(ctx, missile, 'blue');
  missile.revealedToRed = isSeenAtLaunch(ctx, missile, 'red');
  prims.missiles.push(missile);
  emitSpawn(ctx, missile, missile.maxDist, missile.targetId);
  return missile;
}

/**
 * Moves every missile by one tick. Walks from the last to the first, so that missiles launched by a
 * hook wait for the next tick and ended ones can leave the list on the way.
 */
export function stepMissiles(prims: PrimitiveRecords, ctx: PrimCtx, dt: number): void {
  // Runs before any missile moves, so a barrier that expires at exactly this time stops nothing in
  // this tick.
  dropExpiredBarriers(prims.barriers, ctx.timeSec);
  const { missiles } = prims;
  for (let i = missiles.length - 1; i >= 0; i--) {
    const missile = missiles[i];
    if (!missile) continue;
    // A missile whose `alive` was cleared outside its own step leaves here without an event or a
    // hook.
    const end = missile.alive ? stepMissile(prims, ctx, missile, dt) : MissileEnd.Remove;
    if (end === MissileEnd.Flying) {
      // `onHit` of a piercing missile may clear `alive` while the step still returns `Flying`.
      // Such a missile is not revealed any more and leaves the list on the next tick.
      if (missile.alive) revealMissile(ctx, missile);
    } else if (missiles[i] === missile) {
      // Swapping skips nobody, because everything above `i` has had its turn or was launched
      // during this walk. With five missiles and `i` = 2, the one at 4 moves to 2 and the walk
      // goes on at 1.
      if (end === MissileEnd.Swap) swapRemove(missiles, i);
      else missiles.splice(i, 1);
    }
  }
}

/** Whether a missile or area of this team and owner can hit the unit. */
export function matchesFilter(
  team: Team,
  ownerId: number,
  unit: Unit,
  filter: TargetFilter,
  canDamageStructures = false,
): boolean {
  if (!isTargetable(unit)) return false;
  switch (unit.kind) {
    case 'ward':
    case 'flag':
      return false;
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      if (!canDamageStructures) return false;
      break;
    case 'summon':
      if (isUntouchableSummon(unit)) return false;
      break;
  }
  // `ally` includes the owner, while the default case accepts both teams but not the owner.
  // Structures that passed the switch above must still match here.
  switch (filter) {
    case 'enemyHero':
      return unit.kind === 'hero' && unit.team !== team;
    case 'enemy':
      return unit.team !== team && unit.id !== ownerId;
    case 'ally':
      return unit.team === team;
    default:
      return unit.id !== ownerId;
  }
}

// ---------------------------------------------------------------- barriers

export function spawnBarrier(
  prims: PrimitiveRecords,
  ownerId: number,
  team: Team,
  ax: number,
  ay: number,
  bx: number,
  by: number,
  durationSec: number,
  now: number,
): LineBarrier {
  // Missiles draw from the same counter, so a barrier and a missile in these records do not share
  // an id.
  const id = prims.ids.nextRecordId++;
  const barrier: LineBarrier = { id, ownerId, team, ax, ay, bx, by, expireAt: now + durationSec };
  prims.barriers.push(barrier);
  return barrier;
}

/** Whether a barrier of another team stops a missile of this radius on its way from A to B. */
export function isBlockedByBarrier(
  barriers: readonly LineBarrier[],
  ax: number,
  ay: number,
  bx: number,
  by: number,
  radius: number,
  team: Team,
): boolean {
  for (let i = 0; i < barriers.length; i++) {
    const wall = barriers[i] as LineBarrier;
    // Neutral is no alliance here: a neutral missile is stopped by neutral barriers too.
    if (wall.team === team && team !== 'neutral') continue;
    // The capsule tests catch a missile whose centre misses the wall but whose body touches it.
    // With radius 60, a path from (0, 0) to (100, 0) and a wall from (50, 40) to (50, 200),
    // nothing crosses and the end is 64 away, but the midpoint is only 40 away, so it is blocked.
    if (
      segmentsIntersect(ax, ay, bx, by, wall.ax, wall.ay, wall.bx, wall.by) ||
      pointInCapsule(bx, by, radius, wall.ax, wall.ay, wall.bx, wall.by) ||
      pointInCapsule((ax + bx) / 2, (ay + by) / 2, radius, wall.ax, wall.ay, wall.bx, wall.by)
    ) {
      return true;
    }
  }
  return false;
}

function dropExpiredBarriers(barriers: LineBarrier[], now: number): void {
  for (let i = barriers.length - 1; i >= 0; i--) {
    if ((barriers[i] as LineBarrier).expireAt <= now) barriers.splice(i, 1);
  }
}

// ---------------------------------------------------------------- flight

const MissileEnd = {
  Flying: 0,
  /** Removes the missile and keeps the order of the others. */
  Remove: 1,
  /** Removes the missile and moves the last one into its place. */
  Swap: 2,
} as const;
type MissileEnd = (typeof MissileEnd)[keyof typeof MissileEnd];

/**
 * Moves first, then tests barriers, units and range, in that order. The later tests need both the
 * start of the step and the new position.
 */
function stepMissile(prims: PrimitiveRecords, ctx: PrimCtx, missile: Missile, dt: number): MissileEnd {
  if (missile.kind === 'homing') return stepHoming(prims, ctx, missile, dt);
  const { x: fromX, y: fromY } = missile;
  if (missile.returning) {
    // Arrival and a lost owner both end the flight here, before barriers or units are tested for
    // this step.
    if (!flyBack(ctx, missile, missile.speed * dt)) return expire(ctx, missile);
  } else {
    // The last step is cut to the range that is left: at speed 1200 and `dt` 0.05 a step is 60,
    // but after 980 of 1000 it is 20.
    const step = Math.min(missile.speed * dt, Math.max(0, missile.maxDist - missile.traveled));
    advance(missile, step);
    missile.traveled += step;
  }
  // Barriers win over units: if one step meets both, the missile is blocked even when the unit was
  // nearer. Target 0 means that no unit was involved.
  if (isStopped(prims, missile, fromX, fromY)) return block(ctx, missile, 0);
  if (hitUnits(prims, ctx, missile, fromX, fromY)) return MissileEnd.Remove;

  // `traveled` stays at its full value on the way back, so without the `returning` test a
  // boomerang would turn again on each tick.
  if (missile.alive && !missile.returning && missile.traveled >= missile.maxDist - RANGE_END_SLACK) {
    if (missile.kind !== 'boomerang') return expire(ctx, missile);
    turnBack(ctx, missile);
  }
  return MissileEnd.Flying;
}

function stepHoming(prims: PrimitiveRecords, ctx: PrimCtx, missile: Missile, dt: number): MissileEnd {
  const target = missile.targetId === undefined ? undefined : ctx.getUnit(missile.targetId);
  // Without a `targetId` the argument is undefined, and `expire` falls back to its default of 0.
  if (!target?.alive || isOutOfPlay(target)) return expire(ctx, missile, missile.targetId);

  const { x: fromX, y: fromY } = missile;
  const distance = dist(fromX, fromY, target.x, target.y);
  const step = missile.speed * dt;
  // Arrival counts from edge to edge: with a step of 60 and radii of 65 and 20, the missile lands
  // from 145 away. This also keeps a distance of zero from reaching the division below.
  if (distance <= step + target.radius + missile.radius) {
    // Placed on the target before the barrier test, so that the test covers the whole remaining
    // path.
    missile.x = target.x;
    missile.y = target.y;
    if (isStopped(prims, missile, fromX, fromY)) return block(ctx, missile, target.id);
    return hit(ctx, missile, target);
  }
  steer(missile, (target.x - fromX) / distance, (target.y - fromY) / distance);
  advance(missile, step);
  missile.traveled += step;
  // For homing missiles a `maxDist` of 0 means no limit. Range is tested before barriers here, so
  // a missile that meets both on one step expires instead of being blocked.
  if (missile.maxDist > 0 && missile.traveled >= missile.maxDist) {
    expire(ctx, missile, target.id);
    return MissileEnd.Swap;
  }
  if (isStopped(prims, missile, fromX, fromY)) {
    block(ctx, missile, target.id);
    return MissileEnd.Swap;
  }
  return MissileEnd.Flying;
}

/** Flies towards the owner; false when it has arrived or the owner is gone. */
function flyBack(ctx: PrimCtx, missile: Missile, step: number): boolean {
  const owner = ctx.getUnit(missile.ownerId);
  if (!owner?.alive) return false;
  const distance = dist(missile.x, missile.y, owner.x, owner.y);
  // A distance that is not finite counts as arrival, which keeps NaN out of the direction. The
  // move onto the owner makes the expiry event carry the owner's position.
  if (!Number.isFinite(distance) || distance <= step + owner.radius) {
    missile.x = owner.x;
    missile.y = owner.y;
    return false;
  }
  steer(missile, (owner.x - missile.x) / distance, (owner.y - missile.y) / distance);
  advance(missile, step);
  return true;
}

/** At the end of its range a boomerang turns; clients see it as a new flight of the same missile. */
function turnBack(ctx: PrimCtx, missile: Missile): void {
  missile.returning = true;
  // Lets the return flight hit units again that were already hit on the way out.
  missile.hitSet.clear();
  const owner = ctx.getUnit(missile.ownerId);
  if (owner) {
    const direction = normalize(owner.x - missile.x, owner.y - missile.y);
    steer(missile, direction.x, direction.y);
  } else {
    steer(missile, -missile.dirX, -missile.dirY);
  }
  // Only the flags are set, without `ProjectileAppear`, because the `MissileSpawn` below already
  // announces the missile.
  if (ctx.isPointVisibleToTeam('blue', missile.x, missile.y)) missile.revealedToBlue = true;
  if (ctx.isPointVisibleToTeam('red', missile.x, missile.y)) missile.revealedToRed = true;
  emitSpawn(ctx, missile, RETURN_DIST, missile.ownerId);
}

/** Reports the units met on this step; true when the missile ended at one of them. */
function hitUnits(
  prims: PrimitiveRecords,
  ctx: PrimCtx,
  missile: Missile,
  fromX: number,
  fromY: number,
): boolean {
  const found = prims.queryScratch;
  const { x: toX, y: toY } = missile;
  const count = ctx.spatialHash.querySegment(fromX, fromY, toX, toY, missile.radius, found);
  let nearest: Unit | undefined;
  let nearestSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    const unit = found[i] as Unit;
    // For a piercing missile, `hitSet` keeps a unit that stays within reach over several ticks
    // from being hit on each of them.
    if (missile.hitSet.has(unit.id) || !canHit(missile, unit)) continue;
    if (missile.pierce) {
      missile.hitSet.add(unit.id);
      const point = closestPointOnSegment(unit.x, unit.y, fromX, fromY, toX, toY);
      emitHit(ctx, missile, unit.id, point.x, point.y, 'pierced');
      missile.onHit?.(unit, missile);
      // False although the missile has ended: the caller then returns `Flying`, and the next tick
      // removes it.
      if (!missile.alive) return false;
      continue;
    }
    const d = distSq(fromX, fromY, unit.x, unit.y);
    // Equal distances go to the lower id, so the result does not depend on the order in which the
    // query lists the units.
    if (d < nearestSq || (d === nearestSq && nearest && unit.id < nearest.id)) {
      nearest = unit;
      nearestSq = d;
    }
  }
  if (!nearest) return false;
  missile.hitSet.add(nearest.id);
  const point = closestPointOnSegment(nearest.x, nearest.y, fromX, fromY, toX, toY);
  // Pulls the missile back from the end of its step to the point on its path nearest to the unit,
  // so that the event and `onHit` both see it there.
  missile.x = point.x;
  missile.y = point.y;
  hit(ctx, missile, nearest);
  return true;
}

function canHit(missile: Missile, unit: Unit): boolean {
  const { team, ownerId, targetFilter, canDamageStructures } = missile;
  return matchesFilter(team, ownerId, unit, targetFilter, canDamageStructures);
}

function isUntouchableSummon(unit: Unit): boolean {
  return unit.summonData?.isTrap === true || isPickup(unit);
}

function isStopped(prims: PrimitiveRecords, missile: Missile, fromX: number, fromY: number): boolean {
  if (!missile.blockable || prims.barriers.length === 0) return false;
  const { x, y, radius, team } = missile;
  return isBlockedByBarrier(prims.barriers, fromX, fromY, x, y, radius, team);
}

/**
 * Direction and velocity must change together: `advance` flies by the direction, while clients are
 * sent the velocity.
 */
function steer(missile: Missile, dirX: number, dirY: number): void {
  missile.dirX = dirX;
  missile.dirY = dirY;
  missile.vx = dirX * missile.speed;
  missile.vy = dirY * missile.speed;
}

/**
 * Leaves `traveled` alone; callers add the step themselves when it counts towards the range.
 */
function advance(missile: Missile, step: number): void {
  missile.x += missile.dirX * step;
  missile.y += missile.dirY * step;
}

// ---------------------------------------------------------------- endings

function hit(ctx: PrimCtx, missile: Missile, unit: Unit): MissileEnd {
  // Cleared before the event and the hook, so that `onHit` already sees an ended missile.
  missile.alive = false;
  emitHit(ctx, missile, unit.id, missile.x, missile.y, 'hit');
  missile.onHit?.(unit, missile);
  return MissileEnd.Remove;
}

function block(ctx: PrimCtx, missile: Missile, targetId: number): MissileEnd {
  missile.alive = false;
  emitHit(ctx, missile, targetId, missile.x, missile.y, 'blocked');
  missile.onBlocked?.(missile);
  return MissileEnd.Remove;
}

function expire(ctx: PrimCtx, missile: Missile, targetId = 0): MissileEnd {
  missile.alive = false;
  emitHit(ctx, missile, targetId, missile.x, missile.y, 'expired');
  missile.onExpire?.(missile);
  return MissileEnd.Remove;
}

/**
 * If `index` was the last place, `pop` has already removed the missile and the length test
 * prevents it from being written back.
 */
function swapRemove(missiles: Missile[], index: number): void {
  const last = missiles.pop();
  if (last && index < missiles.length) missiles[index] = last;
}

// ---------------------------------------------------------------- what clients learn

function launchDirection(ctx: PrimCtx, spec: MissileSpec): Vec2 {
  const hasX = Number.isFinite(spec.dirX);
  const hasY = Number.isFinite(spec.dirY);
  // One finite component is enough, and the other defaults to x = 1 or y = 0. With only `dirY` = 1
  // the missile flies diagonally along (1, 1), not straight along y.
  if (hasX || hasY) return normalize(hasX ? (spec.dirX as number) : 1, hasY ? (spec.dirY as number) : 0);
  const target = spec.targetId === undefined ? undefined : ctx.getUnit(spec.targetId);
  if (target && distSq(spec.x, spec.y, target.x, target.y) > SAME_POINT_SQ) {
    return normalize(target.x - spec.x, target.y - spec.y);
  }
  // Last resort, for a missing target or one at the launch point: the owner's facing, or the
  // positive x axis without an owner.
  const owner = ctx.getUnit(spec.ownerId);
  return owner ? normalize(cos(owner.facing), sin(owner.facing)) : { x: 1, y: 0 };
}

/** The target of a turret always sees the shot, even if it cannot see the turret. */
function isSeenAtLaunch(ctx: PrimCtx, missile: Missile, viewer: PlayTeam): boolean {
  if (missile.team === viewer || ctx.isPointVisibleToTeam(viewer, missile.x, missile.y)) return true;
  if (!missile.isTurretShot || missile.targetId === undefined) return false;
  const target = ctx.getUnit(missile.targetId);
  if (!target?.alive) return false;
  // A turret shot is also shown to a team that merely sees the target, not just to the target's
  // own team.
  return target.team === viewer || ctx.isPointVisibleToTeam(viewer, target.x, target.y);
}

function revealMissile(ctx: PrimCtx, missile: Missile): void {
  if (!missile.revealedToBlue && ctx.isPointVisibleToTeam('blue', missile.x, missile.y)) {
    missile.revealedToBlue = true;
    emitAppear(ctx, missile, 'blue');
  }
  if (!missile.revealedToRed && ctx.isPointVisibleToTeam('red', missile.x, missile.y)) {
    missile.revealedToRed = true;
    emitAppear(ctx, missile, 'red');
  }
}

/**
 * Range and target are parameters because `turnBack` announces the return flight with values that
 * differ from those stored in the missile.
 */
function emitSpawn(ctx: PrimCtx, missile: Missile, maxDist: number, targetId: number | undefined): void {
  const { id, ownerId, team, key, x, y, vx, vy, radius } = missile;
  const { tick, timeSec } = ctx;
  ctx.events.emit({
    type: 'MissileSpawn',
    tick,
    timeSec,
    missileId: id,
    ownerId,
    team,
    key,
    x,
    y,
    vx,
    vy,
    maxDist,
    radius,
    targetId,
  });
}

/**
 * Sends the current position and the range left, not the launch data. After 900 of 1000 only 100
 * remain, so 150 is sent; the same floor covers homing missiles without a limit.
 */
function emitAppear(ctx: PrimCtx, missile: Missile, viewerTeam: PlayTeam): void {
  const { id, ownerId, team, key, x, y, vx, vy, radius } = missile;
  const { tick, timeSec } = ctx;
  ctx.events.emit({
    type: 'ProjectileAppear',
    tick,
    timeSec,
    viewerTeam,
    missileId: id,
    ownerId,
    team,
    key,
    x,
    y,
    vx,
    vy,
    maxDist: Math.max(MIN_SHOWN_DIST, missile.maxDist - missile.traveled),
    radius,
    targetId: missile.targetId || undefined,
  });
}

/**
 * The position is passed separately because a pierced unit is reported at a point on the path,
 * while the missile itself is already at the end of its step.
 */
function emitHit(
  ctx: PrimCtx,
  missile: Missile,
  targetId: number,
  x: number,
  y: number,
  reason: MissileHitEvent['reason'],
): void {
  const { tick, timeSec } = ctx;
  const { id, ownerId } = missile;
  ctx.events.emit({ type: 'MissileHit', tick, timeSec, missileId: id, ownerId, targetId, x, y, reason });
}
