/*
 * Runs the wave part of a bot's turn when its intent is to control or catch a wave. Steps are
 * tried in a fixed order, from reaching a threatened tower, through jungler help and backing off
 * from a melee opponent, to the normal lane routine and finally base defence. The first step that
 * returns true ends the sequence, so a step returns false to let the next one try.
 */
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { executeLaneSupportTask } from '#core/bots/roam/lane-support';
import { withHardPush } from '#core/bots/turn/action-context';
import { type BrainTurn, isWindingUp } from '#core/bots/turn/brain-turn';
import { dist, distSq, pointTowards } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

export function workWave(turn: BrainTurn): boolean {
  const { seat, context, order } = turn;
  const { currentIntent } = seat;
  if (currentIntent !== 'WAVE_CONTROL' && currentIntent !== 'CATCH_WAVE') return false;
  const { lane, role, tactical } = context;
  // Both the intent and the order must be about catching the wave; otherwise the tower is ignored,
  // even if it is threatened.
  const threatenedTower =
    currentIntent === 'CATCH_WAVE' && order === 'CATCH_WAVE'
      ? tactical.getWave(lane).threatenedTowerPos
      : null;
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
  if (focusTarget || dist(hero.x, hero.y, tower.x, tower.y) <= FAR_FROM_TOWER) return false;
  if (canMove) moveTo(tower.x, tower.y, true);
  // Also true when the bot cannot move now, so the later steps do not start farming far from the
  // tower.
  return true;
}

const AT_ANCHOR = 220;

function helpLane(turn: BrainTurn, isSavingTower: boolean): boolean {
  const { context, order, assignment, supportTask, canMove } = turn;
  const { hero, lane, moveTo } = context;
  // While a tower is being saved, only a support task in that same lane may go first.
  const isForLane = supportTask && (!isSavingTower || supportTask.lane === lane);
  if (isForLane && executeLaneSupportTask(context, supportTask)) return true;
  const isCatching = order === 'CATCH_WAVE';
  const forceHardPush = isPushingOrder(order) || isCatching || order === 'CROSS_MAP_TRADE';
  if (runLaneWaveRoutine(withHardPush(context, forceHardPush))) return true;
  if (!isCatching || !assignment || !canMove) return false;
  const { x, y } = assignment.anchor;
  // Close to the anchor there is no need to walk, so the remaining steps get their chance.
  if (dist(hero.x, hero.y, x, y) <= AT_ANCHOR) return false;
  moveTo(x, y, true);
  return true;
}

const SPACING_CAUTION = 0.55;
const LOSING = 0.62;
const MELEE_REACH = 380;
const STEP_BACK = 220;
/** A laner in a losing lane stays out of melee range. */
function stepBackFromMelee(turn: BrainTurn): boolean {
  const { context, order, focusTarget, trade, canMove } = turn;
  const { hero, tier, moveTo } = context;
  if (order !== 'LANING' || !canMove || !focusTarget || trade?.safeToEngage || isWindingUp(turn))
    return false;
  if (focusTarget.stats.rangeType !== 'melee' || tier.retreatCaution < SPACING_CAUTION) return false;
  const distance = dist(hero.x, hero.y, focusTarget.x, focusTarget.y);
  // Compares absolute hit points, not shares: with 600 against 1000 the bot steps back, since 600
  // is below 620.
  if (hero.hp >= LOSING * focusTarget.hp || distance >= MELEE_REACH) return false;
  // The negative distance gives a point on the side facing away from the opponent.
  const { x, y } = pointTowards(hero, focusTarget, -STEP_BACK);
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
  // Serves as both the search limit and the best distance so far, so minions more than 3600 from
  // the nexus never qualify. On a tie the earlier minion stays.
  let leastSq = BASE_RADIUS * BASE_RADIUS;
  for (const minion of world.units) {
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
    const distanceSq = distSq(minion.x, minion.y, nexus.x, nexus.y);
    if (distanceSq > leastSq || (intruder && distanceSq === leastSq)) continue;
    intruder = minion;
    leastSq = distanceSq;
  }
  if (!intruder) return false;
  // Within this reach the bot attacks; beyond it, it walks to the minion first.
  const reach = hero.stats.range + hero.radius + intruder.radius + DEFENCE_MARGIN;
  if (distSq(hero.x, hero.y, intruder.x, intruder.y) <= reach * reach) attackUnit(intruder.id);
  else moveTo(intruder.x, intruder.y, true);
  return true;
}
