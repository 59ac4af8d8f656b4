import { steerHeroAroundUnits } from '#core/collision/hero-steering';
import {
  forgetTaunter,
  interruptAutoAttack,
  isInAttackRange,
  isValidAttackTarget,
  pickAutoAttackTarget,
} from '#core/combat/auto-attacks';
import { dist } from '#core/kernel/geometry';
import type { LastSeen } from '#core/model/auto-attacks';
import type { Vec2 } from '#core/model/basics';
import { CC_FLAGS, CC_MASK_BLOCKS_MOVE, type CcEntry, isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isSmallMotionUnit } from '#core/model/unit-kinds';
import {
  NEAREST_APPROACH,
  type PathWalker,
  REACH_MARGIN,
  type SteerAround,
  type WalkingGround,
  walkStep,
} from '#core/navigation/path-follower';
import { keepGoalBeyondBarrier } from '#core/world/fountain-barrier';
import type { MatchWorld } from '#core/world/match-world';
import { trackHeroBodyblockCage } from '#core/world/movement/bodyblock-watch';
import { planChase, planRoute } from '#core/world/movement/unit-routes';
import { aimAttackMove, leaveCast } from '#core/world/orders/move-orders';
import { canLeaveCastByWalking, isFreeToWalk } from '#core/world/orders/order-gates';

/*
 * Movement for every unit that is walking: by joystick, along a path, towards an attack target, or forced
 * by fear, charm and taunt. Lane minions and jungle monsters have their own rules.
 */

const CC_MASK_FORCED_WALK = CC_FLAGS.taunt | CC_FLAGS.charm | CC_FLAGS.fear;
/** Within this distance of its destination, an attack-move has arrived. */
const ARRIVED_DIST = 25;
/** A path that ends farther than this from its goal was blocked and is planned again. */
const BLOCKED_DIST = 140;
/** How long a unit that has lost its target waits for it. */
const LOST_TARGET_SEC = 1;

export function stepUnitWalkMovement(world: MatchWorld, dt: number): void {
  const { units, heroes } = world;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!unit.alive) continue;
    const isHero = unit.kind === 'hero';
    if (!isHero && !isSentSomewhere(unit)) continue;
    const isPressing = isFreeOfMotions(unit) && walk(world, unit, dt);
    if (isHero) trackHeroBodyblockCage(world, unit, isPressing);
  }
  for (let i = 0; i < heroes.length; i++) if (heroes[i]!.alive) lookAgain(world, heroes[i]!, dt);
}

/**
 * Whoever stopped in reach of an enemy who then walked away follows in the same tick, and an attack-move notices
 * whom it has caught up with. Otherwise reach would depend on who walks first, which is always the same team.
 */
function lookAgain(world: MatchWorld, hero: Unit, dt: number): void {
  if (!isFreeOfMotions(hero)) return;
  const { targetId, phase, attackMovePos } = hero.autoAttack;
  const hasWalked = hero.vx !== 0 || hero.vy !== 0;
  if (targetId === null) {
    if (hasWalked && attackMovePos && !hero.pendingCast) lookForTarget(world, hero);
  } else if (!hasWalked && phase !== 'windup') {
    const target = world.getUnit(targetId);
    if (target && !isInAttackRange(hero, target)) walk(world, hero, dt);
  }
}

function isSentSomewhere(unit: Unit): boolean {
  if (unit.moveWaypoints.length > 0 || unit.analogDir) return true;
  return (unit.ccMask & CC_MASK_FORCED_WALK) !== 0 && unit.mass < Infinity;
}

function isFreeOfMotions(unit: Unit): boolean {
  return !unit.activeDash && !unit.activeDisplace;
}

/** Moves the unit by one step; returns false if it has no destination or is blocked. */
function walk(world: MatchWorld, unit: Unit, dt: number): boolean {
  if (unit.autoAttack.lastSeen) watchTarget(world, unit, unit.autoAttack.lastSeen);
  const blocked = unit.ccMask & CC_MASK_BLOCKS_MOVE;
  if ((blocked & ~CC_MASK_FORCED_WALK) !== 0) return false;
  if (blocked !== 0) return walkUnderControl(world, unit, dt);

  followOrders(world, unit);
  if (!unit.analogDir && unit.moveWaypoints.length === 0) return false;
  if (unit.channelState || unit.autoAttack.phase === 'windup') return false;
  if (unit.castState) {
    if (!canLeaveCastByWalking(world, unit)) return false;
    leaveCast(unit);
  }
  const goal = unit.moveWaypoints[unit.moveWaypoints.length - 1];
  stepAlong(world, unit, unit.moveWaypoints, unit.analogDir, dt);
  if (goal && unit.moveWaypoints.length === 0) onPathEnd(world, unit, goal);
  return true;
}

// ---------------------------------------------------------------- orders

/** Plans the unit's path according to its current orders. */
function followOrders(world: MatchWorld, unit: Unit): void {
  const { autoAttack } = unit;
  if (unit.kind === 'hero') {
    forgetTaunter(unit);
    if (autoAttack.targetId !== null) pursueTarget(world, unit);
    const { lastSeen } = autoAttack;
    if (autoAttack.targetId === null && lastSeen && !unit.pendingCast) seekLostTarget(world, unit, lastSeen);
    if (autoAttack.targetId === null && (autoAttack.attackMovePos || autoAttack.holding)) {
      lookForTarget(world, unit);
    }
    if (hasStoppedEarly(world, unit)) setOutForNext(world, unit);
  }
  if (!unit.pathDirty) return;
  const goal = unit.moveWaypoints[unit.moveWaypoints.length - 1];
  if (goal) planRoute(world, unit, goal.x, goal.y);
  unit.pathDirty = false;
}

/** Walks into attack range and stops there. */
function pursueTarget(world: MatchWorld, unit: Unit): void {
  const { autoAttack } = unit;
  const target = world.getUnit(autoAttack.targetId!);
  if (!target || !isValidAttackTarget(unit, target, world.isKnownTarget)) {
    autoAttack.targetId = null;
    interruptAutoAttack(unit);
    return;
  }
  if (autoAttack.noChase || isSightOutdated(world)) return;
  const hasArrived = autoAttack.phase === 'windup' || isInAttackRange(unit, target);
  if (hasArrived) endChase(unit);
  if (autoAttack.attackMovePos || autoAttack.holding) {
    if (!hasArrived) autoAttack.targetId = null;
    // During an attack-move, the path to its destination is recalculated after the fight.
    else if (autoAttack.attackMovePos) unit.moveWaypoints.length = 0;
    return;
  }
  if (hasArrived) return;
  const reach = unit.stats.range + unit.radius + target.radius - REACH_MARGIN;
  planChase(world, unit, target, Math.max(NEAREST_APPROACH, reach));
}

/** Even a unit that cannot move sees where its target goes. */
function watchTarget(world: MatchWorld, { team }: Unit, lastSeen: LastSeen): void {
  const target = world.getUnit(lastSeen.targetId);
  if (!target || isSightOutdated(world) || !world.isKnownTarget(team, target)) return;
  lastSeen.x = target.x;
  lastSeen.y = target.y;
}

/** Goes to where the target was last seen, and attacks it as soon as that is possible again. */
function seekLostTarget(world: MatchWorld, unit: Unit, lastSeen: LastSeen): void {
  if (isSightOutdated(world)) return;
  const target = world.getUnit(lastSeen.targetId);
  if (isValidAttackTarget(unit, target, world.isKnownTarget)) {
    unit.autoAttack.targetId = lastSeen.targetId;
    lastSeen.untilSec = undefined;
    return;
  }
  const isHidden = target?.alive && !world.isKnownTarget(unit.team, target);
  // In stasis, or untargetable for a moment: the attack goes on afterwards.
  if (target?.alive && !isHidden && isOutOfPlay(target)) return;
  endChase(unit);
  if (isHidden && isStillSought(world, unit, lastSeen)) return;
  unit.autoAttack.lastSeen = null;
  unit.moveWaypoints.length = 0;
}

/** Where it lost its target, the unit waits for a moment, since he may only have stepped through a bush. */
function isStillSought(world: MatchWorld, unit: Unit, lastSeen: LastSeen): boolean {
  const { x, y, untilSec } = lastSeen;
  if (untilSec !== undefined) return world.timeSec < untilSec;
  if (unit.moveWaypoints.length === 0) planRoute(world, unit, x, y);
  if (unit.moveWaypoints.length === 0) awaitTarget(world, lastSeen);
  return true;
}

function awaitTarget({ timeSec }: MatchWorld, lastSeen: LastSeen): void {
  lastSeen.untilSec = timeSec + LOST_TARGET_SEC;
}

/**
 * When somebody has just blinked or recalled. Until sight is updated, a target would be followed out of sight, or not
 * be noticed by a hunter who has blinked to it.
 */
function isSightOutdated({ visionDirty, vision }: MatchWorld): boolean {
  return visionDirty && !vision.disableFogOfWar;
}

function endChase(unit: Unit): void {
  if (!unit.customState._chasePath) return;
  delete unit.customState._chasePath;
  unit.moveWaypoints.length = 0;
}

/** During an attack-move or while holding position, the unit attacks enemies in range. */
function lookForTarget(world: MatchWorld, unit: Unit): void {
  const { autoAttack } = unit;
  const found = world.trapQueryScratch;
  world.spatialHash.queryRadius(unit.x, unit.y, unit.stats.range + unit.radius, found);
  const cursor = autoAttack.attackMoveNearestToSelf ? null : autoAttack.attackMovePos;
  const target = pickAutoAttackTarget(
    unit,
    found,
    world.isKnownTarget,
    cursor,
    autoAttack.attackMoveChampionsOnly,
  );
  if (target) {
    autoAttack.targetId = target.id;
    return;
  }
  const point = autoAttack.attackMovePos;
  if (!point || unit.moveWaypoints.length > 0 || unit.customState._goalBeyondBarrier) return;
  if (dist(unit.x, unit.y, point.x, point.y) > ARRIVED_DIST) planRoute(world, unit, point.x, point.y);
  if (unit.moveWaypoints.length === 0) arriveOnAttackMove(world, unit);
}

/** The unit holds its position at the destination, unless more orders follow. */
function arriveOnAttackMove(world: MatchWorld, unit: Unit): void {
  unit.autoAttack.attackMovePos = null;
  unit.autoAttack.holding = !setOutForNext(world, unit);
}

/** Starts the next queued order; returns false if there is none. */
function setOutForNext(world: MatchWorld, unit: Unit): boolean {
  const next = unit.moveQueue.shift();
  if (!next) return false;
  if (next.type === 'AttackMove') aimAttackMove(unit, next);
  planRoute(world, unit, next.x, next.y);
  keepGoalBeyondBarrier(world, unit, next);
  return true;
}

/** A dash ends the way to the current point, but not the queued orders. */
function hasStoppedEarly(world: MatchWorld, unit: Unit): boolean {
  const [next] = unit.moveQueue;
  if (!next || unit.moveWaypoints.length > 0 || unit.analogDir) return false;
  // A dash that is about to begin would end the way to this point, too, but not an attack-move.
  if (next.type === 'Move' && !isFreeToWalk(world, unit)) return false;
  const { autoAttack, pendingCast, customState } = unit;
  if (autoAttack.targetId !== null || autoAttack.attackMovePos) return false;
  return !pendingCast && !customState._goalBeyondBarrier;
}

function onPathEnd(world: MatchWorld, unit: Unit, goal: Vec2): void {
  const { autoAttack } = unit;
  if (autoAttack.targetId !== null || unit.pendingCast || unit.customState._goalBeyondBarrier) return;
  // Beside a target in stasis, or untargetable for a moment, the unit waits.
  if (unit.customState._chasePath) return;
  if (autoAttack.attackMovePos) {
    if (dist(unit.x, unit.y, goal.x, goal.y) <= BLOCKED_DIST) arriveOnAttackMove(world, unit);
    return;
  }
  if (dist(unit.x, unit.y, goal.x, goal.y) > BLOCKED_DIST && gotAwayFromLastBlock(unit)) {
    planRoute(world, unit, goal.x, goal.y);
    return;
  }
  if (autoAttack.lastSeen) awaitTarget(world, autoAttack.lastSeen);
  setOutForNext(world, unit);
}

/** A unit that is blocked twice at the same position gives up. */
function gotAwayFromLastBlock(unit: Unit): boolean {
  const state = unit.customState;
  const isElsewhere = dist(unit.x, unit.y, state._blockedX ?? -1, state._blockedY ?? -1) > ARRIVED_DIST;
  state._blockedX = unit.x;
  state._blockedY = unit.y;
  return isElsewhere;
}

// ---------------------------------------------------------------- forced walking

/** Feared units run away from the source; charmed and taunted ones walk towards it. */
function walkUnderControl(world: MatchWorld, unit: Unit, dt: number): boolean {
  const entry = strongestCall(unit);
  if (!entry) return false;
  const source = world.getUnit(entry.sourceId);
  const place = entry.type === 'fear' ? (entry.originPos ?? source) : (source ?? entry.originPos);
  if (!place) return false;
  const distance = dist(unit.x, unit.y, place.x, place.y);
  if (entry.type !== 'fear') {
    const bodies = unit.radius + (source?.radius ?? 0);
    const reach = entry.type === 'taunt' ? unit.stats.range + bodies - REACH_MARGIN : bodies;
    if (distance <= reach || unit.autoAttack.phase === 'windup') return false;
  }
  const sign = entry.type === 'fear' ? -1 : 1;
  if (distance > 0) {
    forcedDir.x = (sign * (place.x - unit.x)) / distance;
    forcedDir.y = (sign * (place.y - unit.y)) / distance;
  } else {
    forcedDir.x = 1;
    forcedDir.y = 0;
  }
  stepAlong(world, unit, NO_WAYPOINTS, forcedDir, dt);
  return true;
}

/** Charm takes precedence over fear, and fear over taunt; among equal ones the newest counts. */
function strongestCall(unit: Unit): CcEntry | undefined {
  let call: CcEntry | undefined;
  for (const entry of unit.ccs) {
    if ((CC_FLAGS[entry.type] & CC_MASK_FORCED_WALK) === 0) continue;
    if (!call || CC_FLAGS[entry.type] >= CC_FLAGS[call.type]) call = entry;
  }
  return call;
}

const forcedDir: Vec2 = { x: 1, y: 0 };
const NO_WAYPOINTS: Vec2[] = [];

// ---------------------------------------------------------------- one step

// Reused by every step of every world: walking allocates nothing.
const walker: PathWalker = { x: 0, y: 0, facing: 0, waypoints: NO_WAYPOINTS, analogDir: null };
const ground: WalkingGround = { navGrid: null, team: 'neutral', small: false, steer: null };
const steering: { world: MatchWorld | null; unit: Unit | null; ignoredId: number | null } = {
  world: null,
  unit: null,
  ignoredId: null,
};
const steerAroundBodies: SteerAround = (dirX, dirY, goalDistance, isFinalLeg) => {
  const world = steering.world!;
  const unit = steering.unit!;
  return steerHeroAroundUnits(
    unit,
    dirX,
    dirY,
    goalDistance,
    isFinalLeg,
    steering.ignoredId,
    world.spatialHash,
    world.navGrid,
    world.collisionScratch,
  );
};

function stepAlong(
  world: MatchWorld,
  unit: Unit,
  waypoints: Vec2[],
  analogDir: Vec2 | null,
  dt: number,
): void {
  const { x, y } = unit;
  walker.x = x;
  walker.y = y;
  walker.facing = unit.facing;
  walker.waypoints = waypoints;
  walker.analogDir = analogDir;
  ground.navGrid = world.navGrid;
  ground.team = unit.team;
  ground.small = isSmallMotionUnit(unit);
  ground.steer = unit.kind === 'hero' ? steerAroundBodies : null;
  steering.world = world;
  steering.unit = unit;
  steering.ignoredId = unit.autoAttack.targetId ?? unit.pendingCast?.targetId ?? null;

  walkStep(walker, unit.stats.ms * dt, ground);
  unit.x = walker.x;
  unit.y = walker.y;
  unit.facing = walker.facing;
  unit.vx = (walker.x - x) / dt;
  unit.vy = (walker.y - y) / dt;
}
