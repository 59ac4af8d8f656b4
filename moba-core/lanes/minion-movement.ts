/*
 * Moves one lane minion per call by trying three behaviours in order: returning to the lane,
 * following the auto-attack target, and marching along the waypoints to the enemy nexus. A
 * behaviour that claims the tick ends it; otherwise control falls through to the next, so a minion
 * that drops its target can march in the same tick. The helpers share module-level records for
 * match state, lane projection, waypoint and goal. Each behaviour writes the goal, may bend it for
 * formation or structures, and then steps towards it, so the order of these calls matters.
 */
import {
  createLaneProjection,
  isNearLaneSegment,
  projectOntoLane,
  resolveLaneWaypointAroundStructure,
  type ShiftedLaneWaypoint,
} from '#core/lanes/lane-geometry';
import {
  BACK_ON_LANE,
  CHASING,
  driftOf,
  dropEverything,
  edgeDistance,
  endReturnToLane,
  forgetChase,
  ignoreHero,
  isNearEnemyNexus,
  logMinion,
  OFF_LANE,
  OUT_OF_REACH_SEC,
  REACH_SLACK,
  startReturnToLane,
} from '#core/lanes/minion-leash';
import { applyMinionStep, type SteeringGoal, steerAroundStructures } from '#core/lanes/minion-steering';
import type { Vec2 } from '#core/model/basics';
import { canMove, isTargetable } from '#core/model/crowd-control';
import type { MapLayout } from '#core/model/map-layout';
import type { MinionData, MinionType } from '#core/model/minions';
import type { TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { NavGrid } from '#core/navigation/nav-grid';
import { isWalkableAt } from '#core/navigation/walkability';

/** Match state used by the functions below. One record, refilled for every minion. */
interface Walk {
  map: MapLayout;
  getUnit: UnitLookup | undefined;
  navGrid: NavGrid | undefined;
  telemetry: TelemetrySink | undefined;
  isTargetVisible: TeamVisibilityTest | undefined;
  now: number;
  dt: number;
  /** Distance the minion can move in this tick. */
  step: number;
}

/**
 * Filled by stepMinionMovement before the helpers read it. This record and the three below hold
 * the data of one minion at a time, so a helper must not rely on values from an earlier call.
 */
const walk = {} as Walk;
const onLane = createLaneProjection();
const waypoint: ShiftedLaneWaypoint = { x: 0, y: 0, fwdX: 0, fwdY: 0, shifted: false };
const goal: SteeringGoal = { x: 0, y: 0, avoided: false };

/**
 * Moves a lane minion for one tick: back to its lane if it was lured away, towards its target until in
 * range, or along the lane. Allocates only for the paths of stuck minions.
 */
export function stepMinionMovement(
  minion: Unit,
  dt: number,
  map: MapLayout,
  getUnit: UnitLookup | undefined,
  navGrid: NavGrid | undefined,
  telemetry: TelemetrySink | undefined,
  now: number,
  isTargetVisible?: TeamVisibilityTest,
): void {
  const data = minion.minionData;
  // A minion held by a windup, dash, displacement or cast keeps its lane and chase state unchanged
  // for this tick.
  if (!data || !isFreeToWalk(minion)) return;
  walk.map = map;
  walk.getUnit = getUnit;
  walk.navGrid = navGrid;
  walk.telemetry = telemetry;
  walk.isTargetVisible = isTargetVisible;
  walk.now = now;
  walk.dt = dt;
  // A speed of 325 and a dt of 0.05 give a step of 16.25 units.
  walk.step = minion.stats.ms * dt;
  // The return comes before the target, because otherwise a target could keep pulling the minion
  // away from its lane.
  if (walkBackToLane(minion, data)) return;
  if (minion.autoAttack.targetId !== null && followTarget(minion, data, minion.autoAttack.targetId)) return;
  marchAlongLane(minion, data);
}

function isFreeToWalk(minion: Unit): boolean {
  return (
    minion.autoAttack.phase !== 'windup' &&
    !minion.activeDash &&
    !minion.activeDisplace &&
    !minion.castState &&
    canMove(minion)
  );
}

// ---------------------------------------------------------------- back to the lane

/** Aims at a point up to this far ahead on the lane, so that the minion returns at an angle. */
const RETURN_LEAD = 180;
/**
 * The lead shrinks with the distance to the lane: 400 units away it is 100, and from 720 units on
 * it stays at 180.
 */
const RETURN_LEAD_SHARE = 0.25;

/** Returns whether the minion used this tick to return. */
function walkBackToLane(minion: Unit, data: MinionData): boolean {
  // Near the enemy nexus the lane no longer binds the minion, and a return in progress is
  // cancelled.
  if (isNearEnemyNexus(minion, walk.map)) {
    data.returningToLane = false;
    return false;
  }
  const lane = walk.map.lanes[data.lane];
  if (!lane || lane.length < 2) return false;
  const { team } = minion;
  // A returning minion skips this shortcut, since it has to go on until it is within BACK_ON_LANE
  // and not merely within OFF_LANE.
  if (!data.returningToLane && isNearLaneSegment(minion, lane, team, data.waypointIndex, OFF_LANE))
    return false;
  projectOntoLane(minion.x, minion.y, lane, team, onLane);
  const { lateralDist } = onLane;
  if (!data.returningToLane) {
    if (lateralDist <= OFF_LANE) return false;
    // Must run before the target is cleared below, because it reads the target to find the hero to
    // ignore.
    leaveForLane(minion, data);
  }
  // Starting and ending a return use separate limits, so that a minion at the edge does not switch
  // back and forth. The tick is not used up here, and the minion can march at once.
  if (lateralDist <= BACK_ON_LANE) {
    endReturnToLane(data, onLane);
    data.retargetTimer = 0;
    return false;
  }
  // Without a step there is no return to make, so the target stays and followTarget decides about
  // the tick.
  if (walk.step <= 0) return false;
  // Repeated on every tick of the return, so that a target picked up on the way does not stop it.
  minion.autoAttack.targetId = null;
  data.aggroHeroId = null;
  const { projX, projY, dirX, dirY } = onLane;
  const lead = Math.min(RETURN_LEAD, RETURN_LEAD_SHARE * lateralDist);
  const { x, y } = minion;
  goal.x = projX + dirX * lead;
  goal.y = projY + dirY * lead;
  stepTowardGoal(minion);
  // The path leads to the nearest lane point itself, not to the point ahead of it. Its step is
  // added to the one that barely moved the minion.
  if (isStuck(minion, x, y)) assistReturn(minion, projX, projY);
  return true;
}

function leaveForLane(minion: Unit, data: MinionData): void {
  const target = targetOf(minion);
  if (target?.kind === 'hero') ignoreHero(data, target.id, walk.now);
  startReturnToLane(minion, data, onLane);
  const { telemetry } = walk;
  // The counter rises even when telemetry is not enabled; only the message and its facts are
  // skipped then.
  telemetry?.incEnv('minionLeashReturns');
  if (!telemetry?.enabled) return;
  const lateralDist = Math.round(onLane.lateralDist);
  const message = `Off-lane deviation (${lateralDist}u); snapping back to ${data.lane} lane`;
  logMinion(telemetry, walk.now, minion, message, { lane: data.lane, lateralDist });
}

function targetOf(minion: Unit): Unit | undefined {
  const { targetId } = minion.autoAttack;
  return targetId === null ? undefined : walk.getUnit?.(targetId);
}

// ---------------------------------------------------------------- after the target

const LOST_REACH = 20;
/**
 * Compared with the minion's drift, not with its distance to the target.
 */
const CHASE_LEASH = 880;
const RANGED_SPREAD = 68;
const MELEE_SPREAD = 44;
/** Melee minions spread out while the target is this far out of range. */
const FAN_OUT_FROM = 14;
/**
 * Measured from edge to edge, whereas FAN_OUT_FROM counts from the attack range. With a range of
 * 105, melee minions spread out between 119 and 280 units.
 */
const FAN_OUT_TO = 280;

/** Returns whether the minion keeps following its target, which ends its tick. */
function followTarget(minion: Unit, data: MinionData, targetId: number): boolean {
  const target = walk.getUnit?.(targetId);
  // Without a unit lookup no target can be found, so the target is dropped here as well.
  if (!target || !isTargetable(target)) {
    minion.autoAttack.targetId = null;
    forgetChase(data);
    return false;
  }
  const distance = edgeDistance(minion, target);
  const { range } = minion.stats;
  const isHero = target.kind === 'hero';
  // Only heroes and summons can be given up for distance; other targets are followed for as long
  // as they are targetable.
  if ((isHero || target.kind === 'summon') && isChaseOver(minion, data, target, distance - range)) {
    dropChase(minion, data);
    return false;
  }
  // Claims the tick without moving, so that a minion in range stands and attacks instead of
  // marching on.
  if (distance <= range || walk.step <= 0) return true;

  const { x, y } = minion;
  aimBeside(minion, data, target, distance - range, distance);
  const { navGrid, map } = walk;
  // The goal is both input and output. This works because its coordinates are passed as numbers
  // before the record is overwritten. The target's id is passed so that a structure under attack
  // is not avoided.
  steerAroundStructures(minion, goal.x, goal.y, minion.team, targetId, navGrid, map.size, goal);
  stepTowardGoal(minion);
  if (isHero && isStuck(minion, x, y)) assistChase(minion, target.x, target.y);
  return true;
}

/** `beyond` is the distance by which the target is out of attack range. */
function isChaseOver(minion: Unit, data: MinionData, target: Unit, beyond: number): boolean {
  const { now, telemetry } = walk;
  const isHero = target.kind === 'hero';
  // Records when the target was last within reach, whether or not an attack took place.
  if (beyond <= REACH_SLACK) data.aggroLastAttackAt = now;
  // Without a visibility test, heroes count as visible.
  if (isHero && walk.isTargetVisible && !walk.isTargetVisible(minion.team, target)) {
    telemetry?.incEnv('minionBushBreaks');
    return true;
  }
  const lastReached = data.aggroLastAttackAt;
  // The timer cannot end the chase while no time of reach is recorded, so a minion still
  // approaching its first target is not stopped by it.
  if (beyond > LOST_REACH && lastReached !== undefined && now - lastReached >= OUT_OF_REACH_SEC) {
    telemetry?.incEnv('minionLeashReturns');
    return true;
  }
  // A minion this close to its range may go on, however far it has drifted.
  if (beyond <= CHASING) return false;
  const drifted = driftOf(minion, data);
  if (drifted <= CHASE_LEASH) return false;
  // Only a chase ended by the leash makes the minion ignore the hero; losing sight or reach does
  // not.
  if (isHero) ignoreHero(data, target.id, now);
  telemetry?.incEnv('minionLeashReturns');
  if (telemetry?.enabled) {
    const facts = { targetId: target.id, drifted: Math.round(drifted) };
    // The text repeats the value of CHASE_LEASH, so the two have to be changed together.
    logMinion(telemetry, now, minion, 'Chase exceeded 880u leash; resuming lane march', facts);
  }
  return true;
}

function dropChase(minion: Unit, data: MinionData): void {
  dropEverything(minion, data);
  // Otherwise the next chase would start with the old time and could end at once.
  data.aggroLastAttackAt = undefined;
  data.retargetTimer = 0;
}

/** Aims at the target or at a point beside it, so that a group does not run in single file. */
function aimBeside(minion: Unit, data: MinionData, target: Unit, beyond: number, distance: number): void {
  let aside = 0;
  // Back-line minions keep their slot at every distance. The others get one of five places by id,
  // from -88 to 88: id 9 gives (4 - 2) * 44 = 88, and id 7 gives 0.
  if (isBackLine(data.minionType)) aside = slotOf(minion, data) * RANGED_SPREAD;
  else if (beyond > FAN_OUT_FROM && distance < FAN_OUT_TO) aside = ((minion.id % 5) - 2) * MELEE_SPREAD;
  goal.x = target.x;
  goal.y = target.y;
  if (aside !== 0) shiftGoalAside(minion, aside);
}

function isBackLine(type: MinionType): boolean {
  // A cannon minion is not listed, so it fans out like the melee types.
  return type === 'ranged' || type === 'mage' || type === 'healer' || type === 'super_ranged';
}

/** Moves the goal to the left, relative to the walking direction. */
function shiftGoalAside(minion: Unit, aside: number): void {
  const dx = goal.x - minion.x;
  const dy = goal.y - minion.y;
  const length = Math.sqrt(dx * dx + dy * dy);
  // A goal at the minion's own position has no direction, and dividing by zero would turn the goal
  // into NaN.
  if (length === 0) return;
  // Adds the walking direction turned by 90 degrees: from (0, 0) towards (100, 0), an offset of 68
  // moves the goal to (100, 68).
  goal.x -= (dy / length) * aside;
  goal.y += (dx / length) * aside;
}

function slotOf(minion: Unit, data: MinionData): number {
  // Without an assigned slot, the id yields -1, 0 or 1. An assigned slot of 0 is kept.
  return data.formationSlot ?? (minion.id % 3) - 1;
}

// ---------------------------------------------------------------- along the lane

const ARRIVED = 145;
/**
 * A blocked waypoint is noticed within 460 units and counts as reached within 390. Between the
 * two, only a lack of progress skips it.
 */
const ARRIVED_AT_BLOCKED = 390;
const PASSED_WITHIN = 290;
const PASSED_SLACK = 25;
const NEXUS_STANDOFF = 250;
const SKIP_BLOCKED_WITHIN = 460;
const LITTLE_PROGRESS = 0.25;
/** Minions leave their formation this close to a waypoint. */
const CLOSE_UP = 95;

const LONG_SEGMENT = 520;
const CARROT_FROM = 240;
const CARROT_LEAD = 320;
const NEAR_WAYPOINT = 220;
const NEAR_SHIFTED_WAYPOINT = 470;

function marchAlongLane(minion: Unit, data: MinionData): void {
  const lane = walk.map.lanes[data.lane];
  if (!lane || lane.length === 0) return;
  const index = data.waypointIndex;
  // The index counts waypoints from the team's own end, and red walks the array backwards: in a
  // lane of 5 points, its index 1 is point 3 and its index 5 is -1, which leads to the nexus.
  const laneIndex = minion.team === 'red' ? lane.length - 1 - index : index;
  if (laneIndex >= 0 && laneIndex < lane.length) marchToWaypoint(minion, data, lane, laneIndex);
  else marchToNexus(minion, data);
}

function marchToWaypoint(minion: Unit, data: MinionData, lane: readonly Vec2[], laneIndex: number): void {
  const { map, navGrid, step } = walk;
  const { team } = minion;
  resolveLaneWaypointAroundStructure(lane, laneIndex, team, minion.radius, navGrid, map.size, waypoint);
  const distance = distanceTo(minion, waypoint);
  const isBlocked =
    distance <= SKIP_BLOCKED_WITHIN && !!navGrid && !isWalkableAt(navGrid, waypoint, team, true);
  // Checked before isFreeToMarch, so that a minion which cannot march now still moves on to its
  // next waypoint. Advancing uses up the tick without a step.
  if (distance <= (isBlocked ? ARRIVED_AT_BLOCKED : PASSED_WITHIN) && hasArrived(minion, isBlocked)) {
    data.waypointIndex++;
    return;
  }
  if (!isFreeToMarch(minion)) return;
  goal.x = waypoint.x;
  goal.y = waypoint.y;
  // Needs the waypoint as the goal already, since it replaces the goal only on long segments.
  aimAlongLongSegment(minion, lane, laneIndex);
  const { x, y } = minion;
  stepInFormation(minion, data, distance);
  if (!isBlocked) return;
  // If there is no path to the waypoint and no progress towards it, continue with the next one.
  const dx = goal.x - x;
  // The goal now holds the point after formation and steering, so progress is measured along the
  // direction actually walked. With a step of 16, less than 4 units counts as none.
  const dy = goal.y - y;
  const length = Math.sqrt(dx * dx + dy * dy);
  const progress = ((minion.x - x) * dx + (minion.y - y) * dy) / (length || 1);
  if (progress < LITTLE_PROGRESS * step) data.waypointIndex++;
}

/** After the last waypoint, minions walk to the enemy nexus. */
function marchToNexus(minion: Unit, data: MinionData): void {
  const { nexus } = walk.map;
  const { x, y } = minion.team === 'blue' ? nexus.red : nexus.blue;
  goal.x = x;
  goal.y = y;
  const distance = distanceTo(minion, goal);
  // The stop distance grows with the minion's size: a radius of 48 ends the march 298 units from
  // the nexus centre.
  if (!isFreeToMarch(minion) || distance <= minion.radius + NEXUS_STANDOFF) return;
  stepInFormation(minion, data, distance);
}

function isFreeToMarch(minion: Unit): boolean {
  return minion.moveWaypoints.length === 0 && walk.step > 0;
}

function distanceTo(minion: Unit, point: Vec2): number {
  const dx = point.x - minion.x;
  const dy = point.y - minion.y;
  return Math.sqrt(dx * dx + dy * dy);
}

function stepInFormation(minion: Unit, data: MinionData, distance: number): void {
  // The formation comes first, so that the detour around structures is worked out for the shifted
  // goal and has the last word.
  if (distance > CLOSE_UP) takeFormation(minion, data);
  steerAroundStructures(minion, goal.x, goal.y, minion.team, -1, walk.navGrid, walk.map.size, goal);
  stepTowardGoal(minion);
}

/** Whether the minion has reached or passed the waypoint. A waypoint inside a wall counts as reached. */
function hasArrived(minion: Unit, isBlocked: boolean): boolean {
  if (isBlocked) return true;
  const { x, y, fwdX, fwdY } = waypoint;
  const dx = minion.x - x;
  const dy = minion.y - y;
  if (dx * dx + dy * dy <= ARRIVED * ARRIVED) return true;
  // Passing counts even far to the side: with a forward direction of (1, 0), a minion 20 units
  // before the waypoint and 200 beside it gets -20 and has arrived. A zero direction disables this
  // test.
  return (fwdX !== 0 || fwdY !== 0) && dx * fwdX + dy * fwdY >= -PASSED_SLACK;
}

/** On a long segment the minion follows the line itself by aiming at a point ahead on it. */
function aimAlongLongSegment(minion: Unit, lane: readonly Vec2[], laneIndex: number): void {
  const end = lane[laneIndex];
  // The previous waypoint in walking direction. The first waypoint has none, so the minion heads
  // straight for it.
  const start = lane[laneIndex + (minion.team === 'red' ? 1 : -1)];
  if (!start || !end) return;
  const sx = end.x - start.x;
  const sy = end.y - start.y;
  const lengthSq = sx * sx + sy * sy;
  if (lengthSq <= LONG_SEGMENT * LONG_SEGMENT) return;
  const ex = end.x - minion.x;
  const ey = end.y - minion.y;
  // A shifted waypoint lies off the line, so the minion leaves the line earlier to head for it.
  const near = waypoint.shifted ? NEAR_SHIFTED_WAYPOINT : NEAR_WAYPOINT;
  if (ex * ex + ey * ey <= near * near) return;
  const length = Math.sqrt(lengthSq);
  const progress = ((minion.x - start.x) * sx + (minion.y - start.y) * sy) / length;
  if (progress <= CARROT_FROM) return;
  // On a segment of 1000 units with 400 walked, the goal lies at 720. The minimum keeps it from
  // passing the end of the segment.
  const ahead = Math.min(length, progress + CARROT_LEAD) / length;
  goal.x = start.x + sx * ahead;
  goal.y = start.y + sy * ahead;
}

function takeFormation(minion: Unit, data: MinionData): void {
  const aside = slotOf(minion, data) * formationSpacing(data.minionType);
  if (aside === 0) return;
  const { x, y } = goal;
  shiftGoalAside(minion, aside);
  const { navGrid } = walk;
  // If the shifted goal is not walkable, the minion aims at the unshifted one again.
  if (!navGrid || isWalkableAt(navGrid, goal, minion.team, true)) return;
  goal.x = x;
  goal.y = y;
}

function formationSpacing(type: MinionType): number {
  switch (type) {
    case 'ranged':
    case 'mage':
    case 'healer':
      return 68;
    case 'super':
    case 'super_ranged':
    case 'warlord':
      return 38;
    case 'melee':
    case 'vanguard':
      return 28;
    default:
      // Types without a case, such as the cannon, walk in the middle of the lane.
      return 0;
  }
}

// ---------------------------------------------------------------- steps and paths

function stepTowardGoal(minion: Unit): void {
  const dx = goal.x - minion.x;
  const dy = goal.y - minion.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance === 0) return;
  // The limit of 1 prevents overshooting: with 4 units left and a step of 16, the minion lands on
  // the goal.
  const share = Math.min(1, walk.step / distance);
  applyMinionStep(minion, dx * share, dy * share, walk.dt, walk.navGrid);
}

const STUCK_SHARE = 0.3;
const PATH_EVERY_SEC = 0.45;
const PATH_POINT_REACHED = 20;

/** Whether the last step barely moved the minion. */
function isStuck(minion: Unit, x: number, y: number): boolean {
  const dx = minion.x - x;
  const dy = minion.y - y;
  // With a step of 16, moving less than 4.8 units counts as stuck. Without a grid no minion does,
  // as there would be no path to search.
  const least = STUCK_SHARE * walk.step;
  return !!walk.navGrid && dx * dx + dy * dy < least * least;
}

function assistReturn(minion: Unit, x: number, y: number): void {
  const state = minion.customState;
  if (isPathDue(state._laneReturnPathAt)) {
    // The time is stored even if no path is found, so a failed search is not repeated on every
    // tick. Returning and chasing keep separate times and points.
    state._laneReturnPathAt = walk.now;
    state._laneReturnNextPt = firstPathPoint(minion, x, y);
  }
  followPathPoint(minion, state._laneReturnNextPt);
}

function assistChase(minion: Unit, x: number, y: number): void {
  const state = minion.customState;
  if (isPathDue(state._chasePathAt)) {
    state._chasePathAt = walk.now;
    state._chaseNextPt = firstPathPoint(minion, x, y);
  }
  followPathPoint(minion, state._chaseNextPt);
}

function isPathDue(searchedAt: number | undefined): boolean {
  return searchedAt === undefined || walk.now - searchedAt >= PATH_EVERY_SEC;
}

function firstPathPoint(minion: Unit, x: number, y: number): Vec2 | undefined {
  return walk.navGrid?.findPath(minion.x, minion.y, x, y, minion.team, true)[0];
}

function followPathPoint(minion: Unit, point: Vec2 | undefined): void {
  if (!point) return;
  const dx = point.x - minion.x;
  const dy = point.y - minion.y;
  // Close to the point the minion waits for the next search, which starts from its new position.
  if (dx * dx + dy * dy <= PATH_POINT_REACHED * PATH_POINT_REACHED) return;
  goal.x = point.x;
  goal.y = point.y;
  stepTowardGoal(minion);
}
