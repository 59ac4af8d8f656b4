import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { canHealAtHome, staysInRing } from '#core/bots/awareness/ring-sense';
import { priceOfNextBigItem } from '#core/bots/behaviours/economy/build-plan';
import { moveTowards } from '#core/bots/command/lane-anchors';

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
  const { x, y } = moveTowards(hero, world.map.fountain[team], STEP_BACK);
  return !staysInRing(world, x, y);
}

const SPENT_HEALTH = 0.4;
const LEAST_GOLD = 2500;

/** Only the dead can shop there: a hurt hero comes back whole, and with the item that its gold has long been enough for. */
function isWorthMoreAfterDeath({ context, health }: BrainTurn): boolean {
  const { world, hero, role, tier } = context;
  if (!world.mode.isAramShopLock || health >= SPENT_HEALTH || hero.gold < LEAST_GOLD) return false;
  return hero.gold >= priceOfNextBigItem(world, hero, role, tier);
}
