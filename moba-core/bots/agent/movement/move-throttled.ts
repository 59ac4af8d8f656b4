import { hasDurableTurretCover } from '#core/bots/agent/movement/turret-cover';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import { distSq } from '#core/kernel/geometry';
import { turretReachWithMargin, turretThreatRadius } from '#core/lanes/structures/turret-reach';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** How far outside a turret's reach a goal is put, and how close to it one may stay. */
const GOAL_MARGIN = 90;
const DANGER_MARGIN = 35;
/** The same for turrets on the way, wider: whoever brushes past one is shot at, turns away and tries again. */
const PASSING_MARGIN = 130;
const PASSING_DANGER_MARGIN = 65;
const PATH_MARGIN = 40;
const PATH_GOAL_MARGIN = 110;
const CHECKED_WAYPOINTS = 4;
/** Shorter walks are over before a turret matters. */
const LONG_WALK_SQ = 300 * 300;
const TURRET_SIGHT_SQ = 2000 * 2000;

/** Where the hero is sent; reused by every call. */
const goal: Vec2 = { x: 0, y: 0 };

/**
 * The road by which every bot walks: leaves out orders that would only repeat the last one, and keeps out of the reach
 * of uncovered enemy turrets unless told otherwise. It runs for every wish to walk: no allocation before an order.
 */
export function moveThrottled(
  world: World,
  seat: BotSeat,
  hero: Unit,
  x: number,
  y: number,
  urgent = false,
  skipTurretAvoidance = false,
): void {
  goal.x = x;
  goal.y = y;
  const avoidsTurrets = !skipTurretAvoidance && world.timeSec >= botMemory(hero)._diveCommitUntil;
  const isDetour = avoidsTurrets && keepOutOfTurrets(world, seat, hero);
  if (isRepetition(world, seat, hero, urgent, isDetour)) return;
  if (!urgent && isHastyReversal(world, seat, hero)) return;

  const point = world.navGrid.clampToWalkable(goal.x, goal.y, seat.team);
  if (!world.applyUnitCommand(hero, { type: 'Move', x: point.x, y: point.y }).ok) return;
  seat.lastMoveGoal = point;
  seat.lastMoveAt = world.timeSec;
  const turret = avoidsTurrets ? findTurretOnPath(world, seat, hero) : undefined;
  if (turret) waitOutside(world, seat, hero, turret);
}

/** Changes the goal when it, or the straight way to it, lies in the reach of an uncovered turret; true for a way round. */
function keepOutOfTurrets(world: World, seat: BotSeat, hero: Unit): boolean {
  const { allStructures, map } = world;
  const walkX = goal.x - hero.x;
  const walkY = goal.y - hero.y;
  const walkSq = walkX * walkX + walkY * walkY;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (!isEnemyTurret(turret, seat)) continue;
    const reach = turretThreatRadius(turret, hero.radius, DANGER_MARGIN);
    const reachSq = reach * reach;
    if (distSq(turret.x, turret.y, goal.x, goal.y) < reachSq) {
      if (hasDurableTurretCover(world, seat.team, turret, hero)) continue;
      const pushOut = turretReachWithMargin(turret, hero.radius, GOAL_MARGIN);
      pushGoalOut(turret, map.fountain[seat.team], pushOut);
      return false;
    }

    const turretX = turret.x - hero.x;
    const turretY = turret.y - hero.y;
    const turretSq = turretX * turretX + turretY * turretY;
    if (walkSq <= LONG_WALK_SQ || turretSq <= reachSq || turretSq > TURRET_SIGHT_SQ) continue;
    const along = (turretX * walkX + turretY * walkY) / walkSq;
    if (along <= 0 || along >= 1) continue;
    const danger = turretThreatRadius(turret, hero.radius, PASSING_DANGER_MARGIN);
    const dangerSq = danger * danger;
    if (distSq(turretX, turretY, walkX * along, walkY * along) >= dangerSq) continue;
    if (hasDurableTurretCover(world, seat.team, turret, hero)) continue;
    // Past the turret on the side where the hero stands.
    const length = Math.sqrt(walkSq);
    const pushOut = turretReachWithMargin(turret, hero.radius, PASSING_MARGIN);
    const side = walkY * turretX - walkX * turretY >= 0 ? pushOut : -pushOut;
    const aside = world.navGrid.clampToWalkable(
      turret.x - (walkY / length) * side,
      turret.y + (walkX / length) * side,
      seat.team,
    );
    if (distSq(turret.x, turret.y, aside.x, aside.y) < dangerSq) continue;
    goal.x = aside.x;
    goal.y = aside.y;
    return true;
  }
  return false;
}

function isEnemyTurret({ kind, alive, team }: Unit, seat: BotSeat): boolean {
  return kind === 'turret' && alive && team !== seat.team;
}

function pushGoalOut(turret: Unit, home: Vec2, distance: number): void {
  const dx = home.x - turret.x;
  const dy = home.y - turret.y;
  const scale = distance / Math.max(1, Math.sqrt(dx * dx + dy * dy));
  goal.x = turret.x + dx * scale;
  goal.y = turret.y + dy * scale;
}

const NEAR_GOAL = 80;
const NEAR_URGENT_GOAL = 28;
const SAME_GOAL = 300;
const SAME_URGENT_GOAL = 24;
const SIMILAR_GOAL = 420;
const SIMILAR_GOAL_SEC = 0.5;

/** Whether the hero is there, or on its way to about the same point. */
function isRepetition(
  world: World,
  { lastMoveGoal, lastMoveAt }: BotSeat,
  hero: Unit,
  urgent: boolean,
  isDetour: boolean,
): boolean {
  // A way round ends exactly beside the turret: from short of it the straight way would still pass too close.
  const near = urgent || isDetour ? NEAR_URGENT_GOAL : NEAR_GOAL;
  if (distSq(hero.x, hero.y, goal.x, goal.y) < near * near) return true;
  if (!lastMoveGoal) return false;
  const changeSq = distSq(lastMoveGoal.x, lastMoveGoal.y, goal.x, goal.y);
  const same = urgent ? SAME_URGENT_GOAL : SAME_GOAL;
  if ((isWalkingToGoal(hero) || world.isFountainBarrierActive()) && changeSq <= same * same) return true;
  return !urgent && world.timeSec - lastMoveAt < SIMILAR_GOAL_SEC && changeSq <= SIMILAR_GOAL * SIMILAR_GOAL;
}

/** A hero that runs after somebody has waypoints, too, but not those of its last goal. */
function isWalkingToGoal({ moveWaypoints, autoAttack }: Unit): boolean {
  return moveWaypoints.length > 0 && autoAttack.targetId === null;
}

const REVERSAL_SEC = 0.48;
const RUNNING_SPEED_SQ = 90 * 90;
const LEAST_LENGTH = 25;
const REVERSAL_COS = -0.4;

/** Whether the hero would turn on its heel right after the last order. */
function isHastyReversal({ timeSec }: World, seat: BotSeat, hero: Unit): boolean {
  if (timeSec - Math.max(seat.lastMoveAt, botMemory(hero)._lastAttackMoveAt) >= REVERSAL_SEC) return false;
  let headingX = hero.vx;
  let headingY = hero.vy;
  if (headingX * headingX + headingY * headingY <= RUNNING_SPEED_SQ) {
    const next = seat.lastMoveGoal && (hero.moveWaypoints[0] ?? seat.lastMoveGoal);
    if (!next) return false;
    headingX = next.x - hero.x;
    headingY = next.y - hero.y;
  }
  const goalX = goal.x - hero.x;
  const goalY = goal.y - hero.y;
  const heading = Math.sqrt(headingX * headingX + headingY * headingY);
  const way = Math.sqrt(goalX * goalX + goalY * goalY);
  if (heading <= LEAST_LENGTH || way <= LEAST_LENGTH) return false;
  return headingX * goalX + headingY * goalY < REVERSAL_COS * heading * way;
}

/** The first uncovered turret in whose reach the path that the hero just got leads. */
function findTurretOnPath(world: World, seat: BotSeat, hero: Unit): Unit | undefined {
  const { moveWaypoints } = hero;
  const { allStructures } = world;
  const checked = Math.min(CHECKED_WAYPOINTS, moveWaypoints.length);
  for (let i = 0; i < checked; i++) {
    const { x, y } = moveWaypoints[i]!;
    for (let k = 0; k < allStructures.length; k++) {
      const turret = allStructures[k]!;
      if (!isEnemyTurret(turret, seat)) continue;
      const reach = turretThreatRadius(turret, hero.radius, PATH_MARGIN);
      if (distSq(turret.x, turret.y, x, y) > reach * reach) continue;
      if (!hasDurableTurretCover(world, seat.team, turret, hero)) return turret;
    }
  }
  return undefined;
}

function waitOutside(world: World, seat: BotSeat, hero: Unit, turret: Unit): void {
  pushGoalOut(
    turret,
    world.map.fountain[seat.team],
    turretReachWithMargin(turret, hero.radius, PATH_GOAL_MARGIN),
  );
  const point = world.navGrid.clampToWalkable(goal.x, goal.y, seat.team);
  world.applyUnitCommand(hero, { type: 'Move', x: point.x, y: point.y });
  seat.lastMoveGoal = point;
}
