/*
 * These steps of a bot's turn choose an enemy hero and carry out the fight against it. Sizing up
 * comes first: it writes the target and the head counts into the turn and returns false, and the
 * fighting step later reads that target along with the trade and dive found there. The fighting
 * step returns true once it has acted. A combo that has begun is continued separately, from its
 * own stored target.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { selectCombatTarget } from '#core/bots/fight/focus-target';
import { executeCombatAgainstHero } from '#core/bots/fight/hero-fight';
import { tryCombo } from '#core/bots/skills/combo';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import type { TowerDiveDecision } from '#core/bots/turrets/tower-dive';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const FOCUS_RANGE = 1000;
/**
 * An enemy 1020 away still counts as near, though it is past the range given to the target choice.
 */
const NEAR_RADIUS = 1050;

/** Determines which heroes are nearby and which enemy the hero would fight. */
export function sizeUpFight(turn: BrainTurn): boolean {
  const { hero, visibleEnemies, allies } = turn.context;
  turn.focusTarget = selectFocusTarget(turn.context, visibleEnemies);
  turn.nearEnemyCount = countWithin(visibleEnemies, hero, NEAR_RADIUS);
  turn.nearAllyCount = countWithin(allies, hero, NEAR_RADIUS);
  return false;
}

/**
 * Takes the enemies as a separate list, so a caller can offer fewer than all visible ones.
 */
export function selectFocusTarget(
  { hero, tier, tactical, allies, humanAllyIds }: BotActionContext,
  enemies: readonly Unit[],
): Unit | undefined {
  return selectCombatTarget(hero, enemies, FOCUS_RANGE, tier, tactical, allies, humanAllyIds);
}

/** Fights an enemy hero for this turn; the calling step ends afterwards. */
export function fightHero(turn: BrainTurn, enemy: Unit, dive?: TowerDiveDecision): void {
  const { seat, context, positioning } = turn;
  const { world, hero, tier, takeover, allies, visibleEnemies, tactical, humanAllyIds } = context;
  executeCombatAgainstHero(
    world,
    seat,
    hero,
    tier,
    takeover,
    positioning,
    enemy,
    allies,
    visibleEnemies,
    tactical,
    humanAllyIds,
    dive,
  );
}

const COMBO_REACH_SQ = 1100 * 1100;

/** Continues a combo while its target is visible and in range. */
export function continueCombo({ context, now }: BrainTurn): boolean {
  const { world, hero, combo, visibleEnemies } = context;
  if (combo.activeKey === null || now >= combo.expiresAt || combo.targetId === null) return false;
  const target = world.getUnit(combo.targetId);
  // A hero must be in the bot's own list of visible enemies; for other units the world is asked. A
  // target that no longer exists counts as unseen.
  const isSeen =
    target?.kind === 'hero'
      ? visibleEnemies.includes(target)
      : target !== undefined && world.isUnitVisibleToViewer(hero, target);
  if (
    isSeen &&
    target?.alive &&
    target.selectable &&
    distSq(hero.x, hero.y, target.x, target.y) <= COMBO_REACH_SQ
  ) {
    return tryCombo(combatContextOf(context, target));
  }
  // Reached when the target is gone, dead, hidden, not selectable or more than 1100 away. Without
  // a key, the next call returns at the first check.
  combo.activeKey = null;
  return false;
}

const TRADE_COUNT_SEC = 4;

export function fightFocusTarget(turn: BrainTurn): boolean {
  const { seat, context, now, focusTarget, trade, dive } = turn;
  const { currentIntent } = seat;
  const isFighting =
    currentIntent === 'FIGHT_ENGAGE' || currentIntent === 'KITE_POKE' || currentIntent === 'PEEL_ALLY';
  if (!isFighting || !focusTarget) return false;
  const memory = botMemory(context.hero);
  // Affects only the statistics. A long trade is counted again after more than four seconds: with
  // turns at 10, 12 and 14.5 s, it counts at 10 and 14.5.
  if (trade && trade.tradeAdvantage > 0 && now - memory._lastTradeStatAt > TRADE_COUNT_SEC) {
    memory._lastTradeStatAt = now;
    context.telemetry.incHero(context.hero.id, 'tradesInitiated');
  }
  fightHero(turn, focusTarget, dive);
  return true;
}
