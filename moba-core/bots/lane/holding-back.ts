/*
 * Pulls a hero in a side lane back when it has gone too far forward while enemies are out of
 * sight. Each of the two holds returns true when it has taken over the movement of the turn. Past
 * its limits it stores a point nearer home and a deadline in the bot's memory; afterwards it keeps
 * the hero there until the time runs out or a lower limit is passed. The gap between the limits
 * stops the hero from stepping back and forth.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { deriveBotCognition } from '#core/bots/difficulty/difficulty-profile';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { dist, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Prevents a hero from standing too far forward in a side lane while enemies are missing. */

const HOLD_SEC = 2.5;
/**
 * Within this distance the hero counts as arrived and gets no new order.
 */
const AT_HOLD = 120;

function isInSideLane({ context: { lane } }: BrainTurn): boolean {
  return lane === 'top' || lane === 'bot';
}

const CRUMBLING = 0.35;

/** A turret that is nearly destroyed is worth the risk. */
function hasTurretToFinish({ siegeStructure, isSiegeSafe }: BrainTurn): boolean {
  // `siegeStructure` is read without a check, so `isSiegeSafe` may be true only when there is one.
  return isSiegeSafe && siegeStructure!.hp < CRUMBLING * siegeStructure!.stats.maxHp;
}

function walkTo({ context: { hero, moveTo } }: BrainTurn, { x, y }: Vec2): void {
  if (dist(hero.x, hero.y, x, y) > AT_HOLD) moveTo(x, y);
}

function stepBack({ context: { world, hero, team } }: BrainTurn, towards: Vec2, distance: number): Vec2 {
  const { x, y } = pointTowards(hero, towards, distance);
  return world.navGrid.clampToWalkable(x, y, team);
}

// ---------------------------------------------------------------- split pushing

const SPLIT_TEMPO_SKILL = 0.65;
/**
 * Slightly below zero, so that an ally just short of that depth still counts as forward.
 */
const LEAST_FORWARD = -0.06;
const SPLIT_STEP = 620;

export function holdSplitPush(turn: BrainTurn): boolean {
  const { context, now, order, plan, focusTarget } = turn;
  const { world, hero, team, lane, tier, allies, tactical } = context;
  if (order !== 'SPLIT_PUSH' || !isInSideLane(turn) || lane === plan.pushLane || focusTarget) return false;
  const { missingEnemyCount } = tactical.blackboard;
  if (tier.macroTempoSkill < SPLIT_TEMPO_SKILL || missingEnemyCount < 1 || hasTurretToFinish(turn)) {
    return false;
  }
  const depth = tactical.computeLaneDepth(world, hero.x, hero.y);
  // How much further the hero is than the wave the team is pushing: depth 0.30 against a wave at
  // 0.05 gives 0.25, enough for a hold.
  const lead = depth - tactical.getWave(plan.pushLane).pushDepth;
  let forwardAllies = 0;
  for (const ally of allies) {
    if (ally === hero || !ally.alive) continue;
    if (tactical.computeLaneDepth(world, ally.x, ally.y) >= LEAST_FORWARD) forwardAllies++;
  }
  const isIsolated = depth >= 0.14 && forwardAllies <= 1 && missingEnemyCount >= 2;
  const memory = botMemory(hero);
  // While this is true, every turn renews the deadline and sets a new point from the current
  // position, so the hero keeps retreating.
  if ((depth >= 0.22 && lead >= 0.24) || isIsolated) {
    memory._splitHoldUntil = now + HOLD_SEC;
    memory._splitHoldPt = stepBack(turn, world.map.fountain[team], SPLIT_STEP);
    context.moveTo(memory._splitHoldPt.x, memory._splitHoldPt.y);
    return true;
  }
  // The point is set together with the deadline, which is why `walkTo` can rely on it below.
  if (now >= memory._splitHoldUntil || lead < 0.14) return false;
  walkTo(turn, memory._splitHoldPt!);
  return true;
}

// ---------------------------------------------------------------- missing enemies

const FOG_INFERENCE = 0.5;
const GANK_RISK = 0.55;
const FOG_RISK = 0.78;
const TOO_DEEP = 0.18;
const STILL_DEEP = 0.06;
const FOG_STEP = 680;

export function holdAgainstFog(turn: BrainTurn): boolean {
  const { context, now, order, focusTarget } = turn;
  const { world, hero, team, role, lane, tier, tactical } = context;
  if (role === 'support' || !isInSideLane(turn) || focusTarget) return false;
  if (order !== 'SPLIT_PUSH' && order !== 'LANING' && order !== 'CATCH_WAVE') return false;
  if (deriveBotCognition(tier).fogInference < FOG_INFERENCE || world.jungle.hasBaronBuff(hero, now)) {
    return false;
  }
  // A high gank risk for the lane is enough by itself; fog around the hero counts only with two or
  // more enemies missing.
  const { fogBelief, missingEnemyCount } = tactical.blackboard;
  const isRisky =
    fogBelief.laneGankRisk[lane] >= GANK_RISK ||
    (missingEnemyCount >= 2 && tactical.sampleFogRisk(hero.x, hero.y) >= FOG_RISK);
  if (!isRisky || hasTurretToFinish(turn)) return false;
  const depth = tactical.computeLaneDepth(world, hero.x, hero.y);
  const memory = botMemory(hero);
  if (depth >= TOO_DEEP) {
    const home = world.map.fountain[team];
    const { width, height } = world.map;
    // A point 65% of the way from the middle of the map to the fountain. With a width of 10000 and
    // a fountain at x = 0, x is 1750.
    const ownSide = { x: 0.65 * home.x + 0.175 * width, y: 0.65 * home.y + 0.175 * height };
    memory._fogHoldUntil = now + HOLD_SEC;
    memory._fogHoldPt = stepBack(turn, ownSide, FOG_STEP);
    context.moveTo(memory._fogHoldPt.x, memory._fogHoldPt.y);
    return true;
  }
  if (now >= memory._fogHoldUntil || depth < STILL_DEEP) return false;
  walkTo(turn, memory._fogHoldPt!);
  return true;
}
