import type { BotWorld } from '#core/bots/agent/bot-world';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { BotBuildPlan } from '#core/bots/shopping/build-plan';
import { getItemDef } from '#core/catalogs/item-catalog';
import { isElixirBuff } from '#core/content/items/elixirs';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** The state of one visit to the shop. */
export interface ShoppingPass {
  readonly world: BotWorld;
  readonly hero: Unit;
  readonly role: SeatRole;
  readonly profile: BotDifficultyProfile;
  /** Whether the gold belongs to a human player who is away. */
  readonly restricted: boolean;
  readonly telemetry: AiTelemetry | undefined;
  readonly plan: BotBuildPlan;
  /** How many items of the plan may be bought so far. */
  readonly targetCount: number;
  /** Finished items at the start of the visit. */
  readonly completed: number;
  boughtAny: boolean;
}

/** Gives the order and updates the totals. */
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

/** Match time from which bots buy elixirs and, in modes with the usual income, their whole plan. */
export const LATE_SHOPPING_SEC = 1080;
/** With this many finished items, all remaining slots are needed. */
export const FULL_BUILD = 5;
/** All elixirs cost the same. */
export const ELIXIR_GOLD = getItemDef('c_el_iron')!.cost;
const ELIXIR_DISCIPLINE = 0.75;
const ELIXIR_ITEMS = 3;

/** Late in the match, a careful bot saves gold for an elixir unless it has one. */
export function wantsElixir({ world, hero, profile, restricted, completed }: ShoppingPass): boolean {
  return (
    !restricted &&
    world.timeSec >= LATE_SHOPPING_SEC &&
    profile.economyDiscipline >= ELIXIR_DISCIPLINE &&
    completed >= ELIXIR_ITEMS &&
    !hero.buffs.some((buff) => isElixirBuff(buff) && buff.expireAt > world.timeSec) &&
    !hero.inventory.some((held) => held?.itemId.startsWith('c_el_'))
  );
}
