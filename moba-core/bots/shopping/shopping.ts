/*
 * Carries out a bot's visit to the shop and tells in advance whether a visit would be worthwhile.
 * Both entry points first build a pass with a fresh plan, the number of its items allowed so far
 * and the count of finished items. A visit swaps the trinket, goes through the plan in order and
 * ends with the extras. For an open item it usually tries the whole before the components, and it
 * normally stops at the first one it has to save for. Gold and bag change with every accepted
 * order, so costs are computed anew instead of being stored.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { planBuildPath } from '#core/bots/shopping/build-plan';
import { countCompletedItems } from '#core/bots/shopping/item-choice';
import { ownsFinishedBoots } from '#core/bots/shopping/plan-draft';
import { makeRoom } from '#core/bots/shopping/selling';
import { buyExtras, swapTrinket } from '#core/bots/shopping/shop-extras';
import {
  buy,
  countFreeSlots,
  ELIXIR_GOLD,
  LATE_SHOPPING_SEC,
  type ShoppingPass,
  wantsElixir,
} from '#core/bots/shopping/shopping-pass';
import { getItemDef } from '#core/catalogs/item-catalog';
import { holdsItem } from '#core/combat/unit-loadout';
import { computeItemPurchaseCost } from '#core/content/items/purchase-cost';
import { getModeRules } from '#core/map/mode-rules';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { ItemDefinition } from '#core/model/items';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface ShoppingPassResult {
  /** New value of the seat's `lastShopAt`. */
  newLastShopAt: number;
  /**
   * Also false when the visit came too soon after the last one.
   */
  boughtAny: boolean;
}

const PASS_INTERVAL_SEC = 0.25;
const LEAST_GOLD = 50;

/**
 * One visit to the shop; the hero must be allowed to trade at its position. A restricted visit spends an
 * absent player's gold: it sells nothing and buys no extras.
 */
export function runShopping(
  world: BotWorld,
  hero: Unit,
  role: SeatRole,
  profile: BotDifficultyProfile,
  restricted: boolean,
  lastShopAt: number,
  telemetry?: AiTelemetry,
): ShoppingPassResult {
  const now = world.timeSec;
  // Returns the old time, so that frequent calls do not push the next visit back: after a visit at
  // 100 s, a call at 100.2 s does nothing and one at 100.25 s shops.
  if (now - lastShopAt < PASS_INTERVAL_SEC) return { newLastShopAt: lastShopAt, boughtAny: false };
  const pass = beginPass({ world, hero, role, profile, restricted, telemetry });
  swapTrinket(pass);
  // With less gold the plan is skipped, but the trinket and the extras still get their turn.
  if (hero.gold >= LEAST_GOLD) buyPlannedItems(pass);
  buyExtras(pass);
  return { newLastShopAt: now, boughtAny: pass.boughtAny };
}

/** Whether the hero could pay for something of its plan, or for an elixir, if it were at the shop now. */
export function isShoppingWorthwhile(
  world: BotWorld,
  hero: Unit,
  role: SeatRole,
  profile: BotDifficultyProfile,
): boolean {
  const restricted = world.ai.getSeatOfHero(hero)?.controller === 'AI_TAKEOVER';
  const pass = beginPass({ world, hero, role, profile, restricted, telemetry: undefined });
  if (hero.gold >= ELIXIR_GOLD && wantsElixir(pass)) return true;
  // Other bots make room by selling. Here, only an item whose parts are in the bag still fits in.
  const isBagFull = restricted && countFreeSlots(hero) === 0;
  const partBudget = restricted ? RESTRICTED_BUDGET : hero.gold;
  for (let position = 0; position < pass.targetCount; position++) {
    const item = getItemDef(pass.plan.items[position]!);
    if (!item || isSettled(pass, item, position)) continue;
    const { cost, consumedSlots } = computeItemPurchaseCost(hero, item.id);
    if (cost <= hero.gold && (!isBagFull || consumedSlots.length > 0)) return true;
    if (!isBagFull && canAffordPart(hero, item.id, partBudget)) return true;
    // An item with components is one to save for, so later items do not make the trip worthwhile.
    // Boots and items without components let the search go on.
    if (item.from.length > 0 && item.limitGroup !== 'boots') return false;
  }
  return false;
}

type Visit = Pick<ShoppingPass, 'world' | 'hero' | 'role' | 'profile' | 'restricted' | 'telemetry'>;

/**
 * Plan and count stay fixed during the visit. A bot that finishes its third item now can want an
 * elixir only from the next visit on.
 */
function beginPass(visit: Visit): ShoppingPass {
  const { world, hero, role, profile } = visit;
  const plan = planBuildPath(world, hero, role, profile);
  const planned = plan.items.length;
  // Adding 0.5 before `floor` rounds to the nearest number. With six planned items, a rate of 0.8
  // gives 5 (4.8 + 0.5 = 5.3) and 0.95 gives 6. Rates below 0.75 count as 0.75.
  const share = Math.floor(planned * Math.max(0.75, profile.buildCompletionRate) + 0.5);
  return {
    ...visit,
    plan,
    targetCount: buysWholePlan(world) ? planned : Math.min(planned, Math.max(5, share)),
    completed: countCompletedItems(hero),
    boughtAny: false,
  };
}

const CLASSIC_INCOME = getModeRules('classic_5v5').passiveGoldPer10s;

/** The more a mode pays, the earlier; else bots would keep thousands of gold beside an empty slot. */
function buysWholePlan({ timeSec, mode }: BotWorld): boolean {
  // A mode that pays twice the classic income reaches this at 540 s. One without passive income
  // never does, as the division gives no finite limit.
  return timeSec >= (LATE_SHOPPING_SEC * CLASSIC_INCOME) / mode.passiveGoldPer10s;
}

// ---------------------------------------------------------------- the plan

const DEAR_COST = 2300;
/**
 * Limits the price of a single component, not the spending of a whole visit.
 */
const RESTRICTED_BUDGET = 1100;

function buyPlannedItems(pass: ShoppingPass): void {
  const { world, hero, restricted, plan, targetCount, completed } = pass;
  for (let position = 0; position < targetCount; position++) {
    const itemId = plan.items[position]!;
    const item = getItemDef(itemId);
    if (!item || isSettled(pass, item, position)) continue;
    const hasBegun = item.from.some((part) => holdsItem(hero, part));
    // An expensive item is begun with one component per visit, and the loop moves on instead of
    // saving. Once a direct component is in the bag, the item takes the normal path below.
    if (restricted && item.cost >= DEAR_COST && !hasBegun) {
      if (buyItemComponents(world, hero, itemId, RESTRICTED_BUDGET)) pass.boughtAny = true;
      continue;
    }
    const { cost, consumedSlots } = computeItemPurchaseCost(hero, itemId);
    // If the purchase uses up components from the bag, it frees a slot by itself and nothing has
    // to go. The result is ignored because the purchase is tried either way.
    if (completed >= 1 && consumedSlots.length === 0) makeRoom(pass, position, cost <= hero.gold);
    if (buyWhole(pass, itemId) || item.from.length === 0) continue;
    if (buyParts(pass, item, position)) continue;

    const freeSlots = countFreeSlots(hero);
    const isBoots = item.limitGroup === 'boots';
    if (!isBoots && freeSlots >= 2 && hero.gold >= 300 && !ownsBoots(hero)) buy(pass, 'i_boots');
    // The bot saves for this item before it buys any later one.
    if (!isBoots || freeSlots <= 1 || hero.gold < 350) return;
  }
}

const STARTER_UNTIL_SEC = 480;

/** Whether the hero already has the item, or it is too late to buy it. */
function isSettled(
  { world, hero, completed }: ShoppingPass,
  item: ItemDefinition,
  position: number,
): boolean {
  if (holdsItem(hero, item.id)) return true;
  // Without this, a hero that holds `i_sup2` would buy `i_sup1` again.
  if (item.id === 'i_sup1') return holdsItem(hero, 'i_sup2');
  // The first position holds the starting item, which is pointless after a finished item or from
  // 480 s on.
  if (position === 0 && (completed >= 1 || world.timeSec >= STARTER_UNTIL_SEC)) return true;
  return item.limitGroup === 'boots' && ownsFinishedBoots(hero);
}

function ownsBoots({ inventory }: Unit): boolean {
  return inventory.some((held) => held && getItemDef(held.itemId)?.limitGroup === 'boots');
}

function buyWhole(pass: ShoppingPass, itemId: string): boolean {
  const { hero, plan, telemetry } = pass;
  if (hero.gold < computeItemPurchaseCost(hero, itemId).cost || !buy(pass, itemId)) return false;
  if (plan.swappedItems.has(itemId)) telemetry?.incHero(hero.id, 'counterItemsBought');
  return true;
}

// ---------------------------------------------------------------- components

const MOST_PARTS = 4;

/** Buys components of the item while there is enough gold; returns whether the item was completed. */
function buyParts(pass: ShoppingPass, { id }: ItemDefinition, position: number): boolean {
  const { world, hero, restricted } = pass;
  // The elixir's price is held back from components only. `buyWhole` may still spend it on a
  // complete item.
  const reserve = wantsElixir(pass) ? ELIXIR_GOLD : 0;
  for (let count = 0; count < MOST_PARTS; count++) {
    const budget = restricted ? RESTRICTED_BUDGET : hero.gold - reserve;
    if (budget <= 0) return false;
    // Room is made only after a first attempt has failed, so nothing is sold for a component that
    // can be bought anyway.
    const hasPart =
      buyItemComponents(world, hero, id, budget) ||
      (makeRoom(pass, position, canAffordPart(hero, id, budget)) &&
        buyItemComponents(world, hero, id, budget));
    if (!hasPart) return false;
    pass.boughtAny = true;
    // A restricted visit skips this attempt, so for it the method returns false in every case.
    if (!restricted && buyWhole(pass, id)) return true;
  }
  return false;
}

/**
 * Searches the recipe at any depth but passes over components already held, together with their
 * own parts. It checks gold only, not slots.
 */
function canAffordPart(hero: Unit, itemId: string, budget: number): boolean {
  return (getItemDef(itemId)?.from ?? []).some(
    (partId) =>
      !holdsItem(hero, partId) &&
      (computeItemPurchaseCost(hero, partId).cost <= Math.min(budget, hero.gold) ||
        canAffordPart(hero, partId, budget)),
  );
}

/** Buys the next affordable component; at most one. */
export function buyItemComponents(world: World, hero: Unit, itemId: string, budget: number): boolean {
  for (const partId of getItemDef(itemId)?.from ?? []) {
    const part = holdsItem(hero, partId) ? undefined : getItemDef(partId);
    if (!part) continue;
    const { cost } = computeItemPurchaseCost(hero, partId);
    if (
      cost <= Math.min(budget, hero.gold) &&
      world.applyUnitCommand(hero, { type: 'Buy', itemId: partId }).ok
    ) {
      return true;
    }
    // Goes deeper before trying the next component: with a budget of 500, a 900 gold component
    // made from a 400 gold one leads to buying the latter.
    if (part.from.length > 0 && buyItemComponents(world, hero, partId, budget)) return true;
  }
  return false;
}
