import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { BotBuildPlan } from '#core/bots/shopping/build-plan';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** One visit to the shop. */
export interface ShoppingPass {
  readonly world: World;
  readonly hero: Unit;
  readonly role: SeatRole;
  readonly profile: BotDifficultyProfile;
  /** The gold is another person's. */
  readonly restricted: boolean;
  readonly telemetry: AiTelemetry | undefined;
  readonly plan: BotBuildPlan;
  /** How many items of the plan are bought for now. */
  readonly targetCount: number;
  /** Finished items at the beginning. */
  readonly completed: number;
  boughtAny: boolean;
}

/** Sends the order and keeps count. */
export function buy(pass: ShoppingPass, itemId: string): boolean {
  const { world, hero } = pass;
  const isBought = world.applyUnitCommand(hero, { type: 'Buy', itemId }).ok;
  if (isBought) pass.boughtAny = true;
  return isBought;
}

export function countFreeSlots({ inventory }: Unit): number {
  let count = 0;
  for (const held of inventory) if (!held) count++;
  return count;
}

/** From here on bots buy their whole plan, and elixirs. */
export const LATE_SHOPPING_SEC = 1080;
/** With so many finished items every slot is needed for the rest. */
export const FULL_BUILD = 5;
export const ELIXIR_GOLD = 500;
const ELIXIR_DISCIPLINE = 0.75;
const ELIXIR_ITEMS = 3;

/** Late in the match a careful bot keeps the price of an elixir back, or has one. */
export function wantsElixir({ world, hero, profile, restricted, completed }: ShoppingPass): boolean {
  return (
    !restricted &&
    world.timeSec >= LATE_SHOPPING_SEC &&
    profile.economyDiscipline >= ELIXIR_DISCIPLINE &&
    completed >= ELIXIR_ITEMS &&
    !hero.buffs.some(({ key, expireAt }) => key.startsWith('elixir_') && expireAt > world.timeSec) &&
    !hero.inventory.some((held) => held?.itemId.startsWith('c_el_'))
  );
}
