import { canHealAtHome, staysInRing } from '#core/bots/awareness/ring-sense';
import { priceOfNextBigItem } from '#core/bots/shopping/build-plan';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { pointTowards } from '#core/kernel/geometry';

/** When running away gains nothing, and a hero fights on however bad it looks. */

/** Where nobody can go home to heal, a hero is worth nothing behind its base. */
export function isLastStand({ context, order, hasNothingToLose }: BrainTurn): boolean {
  return hasNothingToLose || (order === 'DEFEND_BASE' && !canHealAtHome(context.world, context.hero));
}

export function hasNothingToLose(turn: BrainTurn): boolean {
  const { world, hero } = turn.context;
  return !canHealAtHome(world, hero) && (isCornered(turn) || isWorthMoreAfterDeath(turn));
}

const STEP_BACK = 600;

/** The next step back would end in the fire of the ring. */
function isCornered({ context: { world, hero, team } }: BrainTurn): boolean {
  if (!world.royaleZone) return false;
  const { x, y } = pointTowards(hero, world.map.fountain[team], STEP_BACK);
  return !staysInRing(world, x, y);
}

const LEAST_GOLD = 2500;
/** The share of its health that an item is worth to a hero, and the most that it gives for several. */
const ITEM_WORTH = 0.35;
const MOST_HEALTH = 0.7;

/** Only the dead can shop there: a hurt hero comes back whole, and with the item that its gold has long been enough for. */
function isWorthMoreAfterDeath({ context, health }: BrainTurn): boolean {
  const { world, hero, role, tier } = context;
  if (!world.mode.isAramShopLock || health >= MOST_HEALTH || hero.gold < LEAST_GOLD) return false;
  const items = hero.gold / priceOfNextBigItem(world, hero, role, tier);
  return items >= 1 && health < ITEM_WORTH * items;
}
