import type { BotSeat } from '#core/bots/agent/bot-seat';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { pullIntoRing } from '#core/bots/awareness/places/ring-sense';
import { hasDurableTurretCover } from '#core/bots/turrets/turret-cover';
import { findTurretOnPath, findWayAroundTurrets } from '#core/bots/turrets/turret-detour';
import { distSq } from '#core/kernel/geometry';
import { turretReachWithMargin, turretThreatRadius } from '#core/lanes/structures/turret-reach';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The hero's destination; reused by every call. */
const goal: Vec2 = { x: 0, y: 0 };

/**
 * All bots walk through this function. It omits orders that repeat the last one, stays inside the shrinking
 * ring, and avoids enemy turrets unless told otherwise. Called very often, so nothing is allocated before
 * an order is given.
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
  pullIntoRing(world, goal);
  const avoidsTurrets = !skipTurretAvoidance && world.timeSec >= botMemory(hero)._diveCommitUntil;
  if (avoidsTurrets) keepGoalOutOfTurrets(world, seat, hero);
  if (isRepetition(world, seat, hero, urgent)) return;
  if (!urgent && isHastyReversal(world, seat, hero)) return;
  if (!skipTurretAvoidance && isSwaying(world, hero)) return;

  const point = world.navGrid.clampToWalkable(goal.x, goal.y, seat.team);
  if (!world.applyUnitCommand(hero, { type: 'Move', x: point.x, y: point.y }).ok) return;
  seat.lastMoveGoal = point;
  seat.lastMoveAt = world.timeSec;
  const turret = avoidsTurrets ? findTurretOnPath(world, seat.team, hero) : undefined;
  if (turret) walkAround(world, seat, hero, turret);
}

// ---------------------------------------------------------------- turrets

/** How far outside a turret's range a destination is moved, and how close to it a hero may stay. */
const GOAL_MARGIN = 90;
const DANGER_MARGIN = 35;

function keepGoalOutOfTurrets(world: World, { team }: BotSeat, hero: Unit): void {
  const { allStructures } = world;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const danger = turretThreatRadius(turret, hero.radius, DANGER_MARGIN);
    if (distSq(turret.x, turret.y, goal.x, goal.y) >= danger * danger) continue;
    if (hasDurableTurretCover(world, team, turret, hero)) continue;
    putGoalBefore(world, team, turret, turretReachWithMargin(turret, hero.radius, GOAL_MARGIN));
    return;
  }
}

/** Moves the destination to the side of the turret that faces the own base. */
function putGoalBefore({ map }: World, team: BotSeat['team'], turret: Unit, distance: number): void {
  const home = map.fountain[team];
  const dx = home.x - turret.x;
  const dy = home.y - turret.y;
  const scale = distance / Math.max(1, Math.sqrt(dx * dx + dy * dy));
  goal.x = turret.x + dx * scale;
  goal.y = turret.y + dy * scale;
}

const WAITING_MARGIN = 110;
const NO_WAY_SEC = 2;

/** Sends the hero around the turret, or lets it wait in front until there is a way. */
function walkAround(world: World, seat: BotSeat, hero: Unit, turret: Unit): void {
  const wish = seat.lastMoveGoal!;
  const way = findWayAroundTurrets(world, seat.team, hero, wish);
  if (way) {
    for (let i = 0; i < way.length; i++) {
      const { x, y } = way[i]!;
      world.applyUnitCommand(hero, { type: 'Move', x, y, queue: i > 0 });
    }
    return;
  }
  const memory = botMemory(hero);
  memory._noWayTo = wish;
  memory._noWayUntil = world.timeSec + NO_WAY_SEC;
  putGoalBefore(world, seat.team, turret, turretReachWithMargin(turret, hero.radius, WAITING_MARGIN));
  const point = world.navGrid.clampToWalkable(goal.x, goal.y, seat.team);
  world.applyUnitCommand(hero, { type: 'Move', x: point.x, y: point.y });
  seat.lastMoveGoal = point;
}

// ---------------------------------------------------------------- avoiding unnecessary orders

const NEAR_GOAL = 80;
const NEAR_URGENT_GOAL = 28;
const SAME_GOAL = 300;
const SAME_URGENT_GOAL = 24;
const SIMILAR_GOAL = 420;
const SIMILAR_GOAL_SEC = 0.5;

/**
 * Whether the hero has arrived, is already walking to about the same point, or knows that there is no path.
 */
function isRepetition(world: World, seat: BotSeat, hero: Unit, urgent: boolean): boolean {
  const near = urgent ? NEAR_URGENT_GOAL : NEAR_GOAL;
  if (distSq(hero.x, hero.y, goal.x, goal.y) < near * near) return true;
  const { lastMoveGoal, lastMoveAt } = seat;
  const { _noWayTo, _noWayUntil } = botMemory(hero);
  if (_noWayTo && world.timeSec < _noWayUntil && isNearGoal(_noWayTo, SAME_GOAL)) return true;
  if (!lastMoveGoal) return false;
  const isOnWay = isWalkingToGoal(hero) || world.isFountainBarrierActive();
  if (isOnWay && isNearGoal(lastMoveGoal, urgent ? SAME_URGENT_GOAL : SAME_GOAL)) return true;
  return !urgent && world.timeSec - lastMoveAt < SIMILAR_GOAL_SEC && isNearGoal(lastMoveGoal, SIMILAR_GOAL);
}

function isNearGoal({ x, y }: Vec2, distance: number): boolean {
  return distSq(x, y, goal.x, goal.y) <= distance * distance;
}

/** A hero pursuing a target also has waypoints, but they do not lead to its last destination. */
function isWalkingToGoal({ moveWaypoints, moveQueue, autoAttack }: Unit): boolean {
  return (moveWaypoints.length > 0 || moveQueue.length > 0) && autoAttack.targetId === null;
}

const REVERSAL_SEC = 0.48;
const RUNNING_SPEED_SQ = 90 * 90;
const LEAST_LENGTH = 25;
const REVERSAL_COS = -0.4;

/** Whether the hero would turn around right after its last order. */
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

const SWAY = { turns: 3, withinSec: 0.7, steadySec: 0.8 };

/**
 * Two urgent reasons can turn the hero round at every decision, for example where an enemy comes into sight.
 * After a few such turns it keeps to what it is doing for a moment, instead of trembling on the spot.
 */
function isSwaying({ timeSec }: World, hero: Unit): boolean {
  const memory = botMemory(hero);
  if (timeSec < memory._dodgeMoveUntil) return false;
  if (timeSec < memory._steadyUntil) return hero.moveWaypoints.length > 0;
  if (hero.vx * (goal.x - hero.x) + hero.vy * (goal.y - hero.y) >= 0) return false;
  memory._turnsBack = timeSec - memory._turnedBackAt < SWAY.withinSec ? memory._turnsBack + 1 : 1;
  memory._turnedBackAt = timeSec;
  if (memory._turnsBack < SWAY.turns) return false;
  memory._turnsBack = 0;
  memory._steadyUntil = timeSec + SWAY.steadySec;
  return true;
}
