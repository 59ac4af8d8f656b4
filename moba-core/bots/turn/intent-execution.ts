/*
 * Turns the intent stored on the seat into commands for the hero. Each exported step returns false
 * if the seat holds another intent, so the steps can be tried one after another. True means that
 * the step has claimed the turn, even if the hero cannot move just now and no command was given.
 * Several steps fall back on the lane or jungle routine when their own plan finds nothing to do.
 * Ambushes are shared through the team blackboard, while the bot memory keeps what a single hero
 * has already done.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { type AmbushPlan, liveNote } from '#core/bots/awareness/team-notes';
import { moveTowards } from '#core/bots/command/lane-anchors';
import { lastHitDamageOn } from '#core/bots/fight/attack-damage';
import { fightHero } from '#core/bots/fight/fight-steps';
import { runBuffRaid } from '#core/bots/jungle/buff-raid';
import {
  findEngagedVisibleCrab,
  findNearestMonster,
  findSafeCarrySideCamp,
} from '#core/bots/jungle/camp-queries';
import { runJungleRoutine } from '#core/bots/jungle/jungle-routine';
import { chaseScuttleCrab } from '#core/bots/jungle/river-crab';
import { smiteIfDue } from '#core/bots/jungle/smite';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import { isBigMinion } from '#core/bots/lane/last-hit-choice';
import { standStill } from '#core/bots/movement/standing';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { findPrey, tryBushAmbush } from '#core/bots/roam/ambush';
import { tryJoinGank, tryStartGank } from '#core/bots/roam/gank';
import { executeLaneSupportTask } from '#core/bots/roam/lane-support';
import { castTemplateSelfW } from '#core/bots/skills/self-casts';
import { withHardPush } from '#core/bots/turn/action-context';
import { type BrainTurn, isWindingUp } from '#core/bots/turn/brain-turn';
import { isInPlace } from '#core/bots/vision/vision-steps';
import { dist, distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** Carries out the chosen intent. */

export function invadeBuff({ seat, context }: BrainTurn): boolean {
  if (seat.currentIntent !== 'INVADE_BUFF') return false;
  return runBuffRaid(context) || runLaneWaveRoutine(context);
}

// ---------------------------------------------------------------- structures

export function siegeTower(turn: BrainTurn): boolean {
  const { seat, context, siegeStructure, isSiegeSafe, canMove, visibleIds } = turn;
  if (seat.currentIntent !== 'SIEGE_TOWER' || !siegeStructure || !isSiegeSafe) return false;
  if (!visibleIds.has(siegeStructure.id)) {
    // From below nobody sees what stands on high ground.
    if (canMove) context.moveTo(siegeStructure.x, siegeStructure.y, true);
    // The siege keeps the turn even while the hero cannot move; otherwise a later step could send
    // it elsewhere.
    return true;
  }
  const minion = findMinionBetween(turn, siegeStructure);
  // The self-cast is kept for hits on the structure and not spent on a last hit.
  if (!minion) castTemplateSelfW(context.world, context.hero);
  context.attackUnit((minion ?? siegeStructure).id);
  return true;
}

const LEAST_LAST_HIT_RATE = 0.45;
const NEARLY_DOWN = 0.18;
const FINISH_TEMPO_SKILL = 0.45;
const REACH_MARGIN = 10;
/**
 * Leaves a small reserve in the damage estimate: with 60 expected damage, a minion counts up to
 * 59.1 health.
 */
const SURE_HIT = 0.985;

/** A minion worth a last hit between two attacks on a turret. */
function findMinionBetween({ context, order, visibleIds }: BrainTurn, structure: Unit): Unit | undefined {
  const { world, hero, team, role, tier } = context;
  if (role === 'support' || tier.lastHitRate < LEAST_LAST_HIT_RATE || structure.kind !== 'turret') {
    return undefined;
  }
  const isOnSiege = order === 'GROUP_FIGHT' || order === 'CROSS_MAP_TRADE' || order === 'SPLIT_PUSH';
  // A turret below 18% health is finished first, for example one with less than 540 of 3000.
  if (structure.hp < NEARLY_DOWN * structure.stats.maxHp) return undefined;
  // Bots with enough sense of tempo do not interrupt a siege that the team has ordered; in other
  // orders, such as LANING, they still take last hits.
  if (isOnSiege && tier.macroTempoSkill >= FINISH_TEMPO_SKILL) return undefined;
  let best: Unit | undefined;
  let bestValue = Number.NEGATIVE_INFINITY;
  for (const minion of world.units) {
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
    const reach = hero.stats.range + hero.radius + minion.radius + REACH_MARGIN;
    if (distSq(hero.x, hero.y, minion.x, minion.y) > reach * reach || !visibleIds.has(minion.id)) continue;
    if (minion.hp > SURE_HIT * lastHitDamageOn(hero, minion)) continue;
    // A big minion wins unless it has at least 200 more health than a small one: 300 - 80 = 220
    // beats 100 - 20 = 80. Among equals in size, the one with less health is taken.
    const value = (isBigMinion(minion) ? 300 : 100) - minion.hp;
    if (value <= bestValue) continue;
    best = minion;
    bestValue = value;
  }
  return best;
}

// ---------------------------------------------------------------- ambushes and ganks

export function layAmbush(turn: BrainTurn): boolean {
  const { seat, context, now } = turn;
  if (seat.currentIntent !== 'BUSH_AMBUSH') return false;
  const { hero, tactical } = context;
  const plan = liveNote(tactical.blackboard.ambushPlan, now);
  // Who has laid one itself also keeps enemy eyes out of the bush, and gives it up when it fails.
  const isOwn = plan?.leaderId === hero.id && botMemory(hero)._ambushState?.startedAt === plan.createdAt;
  // Without a live plan the second condition is true as well, so the bot tries to lay an ambush of
  // its own. Comparing the start time with the plan's creation time keeps the memory of an earlier
  // ambush from counting as this one.
  if (isOwn || !plan?.participants.includes(hero.id))
    return tryBushAmbush(context) || runLaneWaveRoutine(context);
  waitInAmbush(turn, plan);
  return true;
}

function waitInAmbush(turn: BrainTurn, { createdAt, pos }: AmbushPlan): void {
  const { context, canMove } = turn;
  const { hero, allies, visibleEnemies, tactical, telemetry, moveTo } = context;
  const prey = findPrey(hero, visibleEnemies);
  if (prey) {
    const memory = botMemory(hero);
    // The creation time serves as the plan's key, so a hero counts the same ambush once, even if
    // it gets here again.
    if (memory._lastAmbushTrigAt !== createdAt) {
      memory._lastAmbushTrigAt = createdAt;
      telemetry.incHero(hero.id, 'ambushesTriggered');
    }
    // The plan is cleared before the fight, so that the other participants no longer find it and
    // stop waiting at the spot.
    tactical.blackboard.ambushPlan = null;
    fightHero(turn, prey);
  } else if (isInPlace(allies, hero, pos)) {
    standStill(context);
  } else if (canMove) {
    moveTo(pos.x, pos.y);
  }
}

export function gankOrRoam(turn: BrainTurn): boolean {
  const { seat, context, focusTarget, trade, nearAllyCount, nearEnemyCount } = turn;
  if (seat.currentIntent !== 'GANK_ROAM') return false;
  // Joining comes before starting, so that a hero supports a gank under way before it opens
  // another.
  if (tryJoinGank(context) || tryStartGank(context)) return true;
  // Equal numbers are enough even for an unsafe trade, or when no trade was evaluated: two against
  // two fights, one against two needs a safe trade.
  if (focusTarget && (trade?.safeToEngage || nearAllyCount >= nearEnemyCount)) {
    fightHero(turn, focusTarget);
    return true;
  }
  return context.role === 'jungle' ? runJungleRoutine(context) : runLaneWaveRoutine(context);
}

// ---------------------------------------------------------------- camps

const CRAB_RADIUS = 1550;
/**
 * Measured from the camp, not from the hero, so a monster pulled farther away is not picked.
 */
const CAMP_RADIUS = 620;
const CHASE_MARGIN = 220;

export function clearJungle(turn: BrainTurn): boolean {
  const { seat, context, visibleIds, canMove } = turn;
  if (seat.currentIntent !== 'JUNGLE_CLEAR') return false;
  const { world, hero, team, role, allies, moveTo, attackUnit } = context;
  const crab = findEngagedVisibleCrab(world, hero, visibleIds, CRAB_RADIUS);
  if (crab) {
    // A smite takes the place of the chase for this turn. The crab comes before the role check, so
    // laners finish one they have engaged too.
    if (!smiteIfDue(context)) chaseScuttleCrab(context, crab);
    return true;
  }
  if (role === 'jungle') return runJungleRoutine(context);
  const camp = findSafeCarrySideCamp(world, team, hero, allies);
  if (!camp) return false;
  const monster = findNearestMonster(world, camp.x, camp.y, CAMP_RADIUS, false, visibleIds);
  const reach = hero.stats.range + CHASE_MARGIN;
  // With a range of 550 the hero attacks from up to 770 away. If no monster is visible there or it
  // is farther off, the hero walks to the camp itself.
  if (monster && distSq(hero.x, hero.y, monster.x, monster.y) <= reach * reach) attackUnit(monster.id);
  else if (canMove) moveTo(camp.x, camp.y);
  return true;
}

// ---------------------------------------------------------------- waves

export function workWave(turn: BrainTurn): boolean {
  const { seat, context, order } = turn;
  const { currentIntent } = seat;
  if (currentIntent !== 'WAVE_CONTROL' && currentIntent !== 'CATCH_WAVE') return false;
  const { lane, role, tactical } = context;
  const threatenedTower =
    currentIntent === 'CATCH_WAVE' && order === 'CATCH_WAVE'
      ? tactical.getWave(lane).threatenedTowerPos
      : null;
  // The order of these attempts matters: saving the tower comes before helping, and stepping back
  // before farming, because the lane routine would otherwise claim the turn first.
  if (threatenedTower && runToTower(turn, threatenedTower)) return true;
  if (role === 'jungle' && helpLane(turn, threatenedTower !== null)) return true;
  if (stepBackFromMelee(turn)) return true;
  const forceHardPush = context.forceHardPush || isPushingOrder(order);
  return runLaneWaveRoutine(withHardPush(context, forceHardPush)) || clearOwnBase(turn);
}

function isPushingOrder(order: MacroOrder): boolean {
  return order === 'GROUP_FIGHT' || order === 'DEFEND_BASE' || order === 'BACKDOOR';
}

const FAR_FROM_TOWER = 1800;

function runToTower({ context, focusTarget, canMove }: BrainTurn, tower: { x: number; y: number }): boolean {
  const { hero, moveTo } = context;
  // An enemy to deal with ends the run, and within 1800 of the tower the normal wave work takes
  // over.
  if (focusTarget || dist(hero.x, hero.y, tower.x, tower.y) <= FAR_FROM_TOWER) return false;
  if (canMove) moveTo(tower.x, tower.y, true);
  return true;
}

const AT_ANCHOR = 220;

function helpLane(turn: BrainTurn, isSavingTower: boolean): boolean {
  const { context, order, assignment, supportTask, canMove } = turn;
  const { hero, lane, moveTo } = context;
  // While a tower is to be saved, a support task counts only if it is for the hero's own lane.
  const isForLane = supportTask && (!isSavingTower || supportTask.lane === lane);
  if (isForLane && executeLaneSupportTask(context, supportTask)) return true;
  const isCatching = order === 'CATCH_WAVE';
  const forceHardPush = isPushingOrder(order) || isCatching || order === 'CROSS_MAP_TRADE';
  if (runLaneWaveRoutine(withHardPush(context, forceHardPush))) return true;
  if (!isCatching || !assignment || !canMove) return false;
  const { x, y } = assignment.anchor;
  // Close to the anchor the helper gives up its claim, so the remaining attempts of workWave still
  // get their chance.
  if (dist(hero.x, hero.y, x, y) <= AT_ANCHOR) return false;
  moveTo(x, y, true);
  return true;
}

const SPACING_CAUTION = 0.55;
/**
 * Compares absolute health, not shares: against an enemy with 500, a hero with 300 gives way
 * because 300 < 310, but one with 320 stays.
 */
const LOSING = 0.62;
const MELEE_REACH = 380;
const STEP_BACK = 220;
/** A fit laner would else be kept from every creep by any opponent with a longer health bar. */
const FIT_FOR_BRAWL = 0.6;

/** A hurt and losing laner keeps out of arm's length, unless that would drive it still farther from home. */
function stepBackFromMelee(turn: BrainTurn): boolean {
  const { context, order, health, focusTarget, trade, canMove } = turn;
  const { world, hero, team, tier, moveTo } = context;
  if (health >= FIT_FOR_BRAWL) return false;
  // A safe trade needs no retreat, and a hero that is winding up is not moved.
  if (order !== 'LANING' || !canMove || !focusTarget || trade?.safeToEngage || isWindingUp(turn))
    return false;
  if (focusTarget.stats.rangeType !== 'melee' || tier.retreatCaution < SPACING_CAUTION) return false;
  const distance = dist(hero.x, hero.y, focusTarget.x, focusTarget.y);
  if (hero.hp >= LOSING * focusTarget.hp || distance >= MELEE_REACH) return false;
  // The negative distance moves the point away from the enemy instead of towards it.
  const { x, y } = moveTowards(hero, focusTarget, -STEP_BACK);
  const home = world.map.fountain[team];
  // An enemy standing between the hero and its fountain would push it deeper into the lane. In
  // that case the hero does not step back and goes on with the wave.
  if (dist(x, y, home.x, home.y) > dist(hero.x, hero.y, home.x, home.y)) return false;
  moveTo(x, y, true);
  return true;
}

const BASE_RADIUS = 3600;
const DEFENCE_MARGIN = 140;

function clearOwnBase({ context, order, canMove }: BrainTurn): boolean {
  const { world, hero, team, moveTo, attackUnit } = context;
  if (order !== 'DEFEND_BASE' || !canMove) return false;
  const nexus = world.map.nexus[team];
  let intruder: Unit | undefined;
  let leastSq = BASE_RADIUS * BASE_RADIUS;
  for (const minion of world.units) {
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
    const distanceSq = distSq(minion.x, minion.y, nexus.x, nexus.y);
    // Keeps the minion closest to the nexus, not to the hero. One at exactly 3600 still counts,
    // and in a tie the first one found stays.
    if (distanceSq > leastSq || (intruder && distanceSq === leastSq)) continue;
    intruder = minion;
    leastSq = distanceSq;
  }
  if (!intruder) return false;
  const reach = hero.stats.range + hero.radius + intruder.radius + DEFENCE_MARGIN;
  if (distSq(hero.x, hero.y, intruder.x, intruder.y) <= reach * reach) attackUnit(intruder.id);
  else moveTo(intruder.x, intruder.y, true);
  return true;
}
