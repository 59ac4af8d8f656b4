import { canHealAtHome, staysInRing } from '#core/bots/awareness/places/ring-sense';
import { priceOfNextBigItem } from '#core/bots/shopping/build-plan';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { pointTowards } from '#core/kernel/geometry';

/** Situations in which retreating gains nothing, so the hero keeps fighting. */

/** In modes without healing at home, there is no point in retreating behind the base. */
export function isLastStand({ context, order, hasNothingToLose }: BrainTurn): boolean {
  return hasNothingToLose || (order === 'DEFEND_BASE' && !canHealAtHome(context.world, context.hero));
}

export function hasNothingToLose(turn: BrainTurn): boolean {
  const { world, hero } = turn.context;
  return !canHealAtHome(world, hero) && (isCornered(turn) || isWorthMoreAfterDeath(turn));
}

const STEP_BACK = 600;

/** Whether another step back would leave the shrinking ring. */
function isCornered({ context: { world, hero, team } }: BrainTurn): boolean {
  if (!world.royaleZone) return false;
  const { x, y } = pointTowards(hero, world.map.fountain[team], STEP_BACK);
  return !staysInRing(world, x, y);
}

const LEAST_GOLD = 2500;
/** How much an affordable item counts as additional health, and the maximum for several. */
const ITEM_WORTH = 0.35;
const MOST_HEALTH = 0.7;

/**
 * In modes where only dead heroes can shop, dying lets an injured hero return healthy and with an item it
 * could already afford.
 */
function isWorthMoreAfterDeath({ context, health }: BrainTurn): boolean {
  const { world, hero, role, tier } = context;
  if (!world.mode.isAramShopLock || health >= MOST_HEALTH || hero.gold < LEAST_GOLD) return false;
  const items = hero.gold / priceOfNextBigItem(world, hero, role, tier, false);
  return items >= 1 && health < ITEM_WORTH * items;
}
