import { botMemory } from '#core/bots/awareness/bot-memory';
import { isInOwnFountain } from '#core/bots/awareness/lanes/lane-queries';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { goHome, isSiegeWorthFinishing, mayRecall } from '#core/bots/recall/recall-steps';
import { priceOfNextBigItem } from '#core/bots/shopping/build-plan';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { countLegendaries } from '#core/combat/unit-loadout';

/**
 * Later in the match there is always another wave to clear, so these recalls do not wait for a quiet
 * moment.
 */

const LEAST_SKILL = 0.3;
const CALM_SEC = 3;
const WALK_SEC = 8.5;
/** Time before an interrupted recall is attempted again. */
const PAUSE_SEC = 12;
const SLIP_AWAY_SEC = 2.5;
/** If an opponent recently interrupted a recall, the hero walks farther away before the next one. */
const CHASED_OFF = { rememberedSec: 30, walkSec: 6 };

export function recallToGetReady(turn: BrainTurn): boolean {
  const { context, now, mustStay, focusTarget } = turn;
  const { world, hero, tier } = context;
  const memory = botMemory(hero);
  const { _lastRecallCheckAt, _lastPlannedRecallAt } = memory;
  // Only on turns on which the regular recall was considered and rejected.
  if (now !== _lastRecallCheckAt || isLaningPhase(world) || tier.macroTempoSkill < LEAST_SKILL) return false;
  if (mustStay || !mayRecall(turn) || isInOwnFountain(world, hero)) return false;
  const isUrgent = needsItemForBaron(turn);
  if (isUrgent && now - memory._recallAbortUntil < CHASED_OFF.rememberedSec) {
    memory._walkHomeUntil = now + CHASED_OFF.walkSec;
    memory._retreatCommitUntil = memory._walkHomeUntil + SLIP_AWAY_SEC;
    return false;
  }
  if (!isUrgent && now - _lastPlannedRecallAt < PAUSE_SEC) return false;
  if (!isUrgent && (!(isUnfitToFight(turn) || isItemOverdue(turn)) || isSiegeWorthFinishing(turn)))
    return false;
  if (!focusTarget && now - hero.lastDamagedAt >= CALM_SEC && goHome(turn, 'planned', WALK_SEC)) return true;
  // An opponent on the other side of the wave does not prevent this recall, but a fight does.
  const isFighting = now - Math.max(hero.lastHeroDamageTakenAt, hero.lastHeroDamageDealtAt) < CALM_SEC;
  if (isUrgent && !isFighting) memory._retreatCommitUntil = now + SLIP_AWAY_SEC;
  return false;
}

const FIT_TO_FIGHT = 0.55;
const FIGHT_ORDERS: ReadonlySet<MacroOrder> = new Set<MacroOrder>([
  'GROUP_FIGHT',
  'CROSS_MAP_TRADE',
  'CONTEST_BARON',
  'CONTEST_DRAGON',
  'PREPARE_BARON',
  'PREPARE_DRAGON',
]);

/** A hero with little health would weaken its whole team in the next fight. */
function isUnfitToFight({ order, health }: BrainTurn): boolean {
  return health < FIT_TO_FIGHT && FIGHT_ORDERS.has(order);
}

const FARM_ORDERS: ReadonlySet<MacroOrder> = new Set<MacroOrder>(['LANING', 'CATCH_WAVE', 'SPLIT_PUSH']);
const OVERDUE = { leastGold: 1100, spareGold: 250 };

/** Whether the hero has had enough gold for an item for a while. */
function isItemOverdue({ context: { world, hero, role, tier }, order }: BrainTurn): boolean {
  if (!FARM_ORDERS.has(order) || hero.gold < OVERDUE.leastGold) return false;
  return hero.gold >= priceOfNextBigItem(world, hero, role, tier) + OVERDUE.spareGold;
}

/** Seconds before the first baron: the first fight of whole teams, for which items should be finished. */
const BEFORE_BARON = { from: 70, firstItemFrom: 200, to: 8 };

function needsItemForBaron({ context: { world, hero, role, tier }, now }: BrainTurn): boolean {
  const untilBaron = world.mode.baronFirstSpawnSec - now;
  if (untilBaron > BEFORE_BARON.firstItemFrom || untilBaron < BEFORE_BARON.to) return false;
  if (untilBaron > BEFORE_BARON.from && countLegendaries(hero) > 0) return false;
  return hero.gold >= priceOfNextBigItem(world, hero, role, tier);
}
