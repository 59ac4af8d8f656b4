/*
 * Lets the action core decide and carry out every shop order, then copies the result into the
 * world state. All orders go through trade, which copies only after success, so a refusal leaves
 * the player as he was. Buying asks for a quote first, and applyPresetSmartBuy repeats single
 * purchases until the preset has been gone through.
 */
import { actionCore, copyEquipment, isInShopZone } from '#adventure/world/state/fight/live-sandbox';
import type { WorldState } from '#adventure/world/state/world-state';
import { getItemDef } from '#core/catalogs/item-catalog';
import type { UnitCommand } from '#core/model/unit-command';
import type { ItemQuote } from '#core/sessions/pve-combat-session';

/* The item shop of a match, at the region's spawn point. */

export interface ShopTradeResult {
  ok: boolean;
  reason?: 'not_in_shop' | 'not_enough_gold' | 'inventory_full' | 'limit_group' | 'not_found';
  reasonZh: string;
  cost: number;
  /** Slots whose items are used up by the purchase. */
  consumedSlots: number[];
}

export interface SellResult {
  ok: boolean;
  refund: number;
}

export interface UndoResult {
  ok: boolean;
  reasonZh: string;
}

export interface PresetBuyResult {
  bought: string[];
  spent: number;
  /** Why the next item could not be bought. One that clashes with a held item only counts if no other is missing. */
  refusal?: ShopTradeResult;
}

/**
 * The keys have to match the core's reason texts exactly. Any other text is taken for a limit
 * group clash if the item has such a group, otherwise for an unknown item.
 */
const REASONS: ReadonlyMap<string, ShopTradeResult['reason']> = new Map([
  ['需回补给点', 'not_in_shop'],
  ['缺金币', 'not_enough_gold'],
  ['背包已满', 'inventory_full'],
]);

export function quoteMobaEquipment(state: WorldState, itemId: string): ShopTradeResult {
  return toShopTradeResult(itemId, actionCore(state).quoteItem(itemId));
}

function toShopTradeResult(itemId: string, { canBuy, ...quote }: ItemQuote): ShopTradeResult {
  if (canBuy) return { ok: true, ...quote };
  const reason =
    REASONS.get(quote.reasonZh) ?? (getItemDef(itemId)?.limitGroup ? 'limit_group' : 'not_found');
  return { ok: false, reason, ...quote };
}

export function buyMobaEquipment(state: WorldState, itemId: string): ShopTradeResult {
  // Taken before the purchase, because cost and consumed slots depend on the items held at that
  // moment.
  const quote = quoteMobaEquipment(state, itemId);
  if (!quote.ok) return quote;
  const { ok, reasonZh } = trade(state, { type: 'Buy', itemId });
  // The core may still refuse after a good quote. No slots are then reported as used up.
  return ok
    ? quote
    : toShopTradeResult(itemId, { canBuy: false, reasonZh, cost: quote.cost, consumedSlots: [] });
}

export function sellMobaEquipment(state: WorldState, invSlot: number): SellResult {
  const { gold } = state.player;
  const { ok } = trade(state, { type: 'Sell', invSlot });
  // The refund is the difference in the player's gold, so it relies on trade having copied the new
  // gold. A refused sale gives 0.
  return { ok, refund: state.player.gold - gold };
}

export function swapMobaEquipment(state: WorldState, a: number, b: number): boolean {
  return trade(state, { type: 'SwapItem', a, b }).ok;
}

export function undoMobaEquipment(state: WorldState): UndoResult {
  return trade(state, { type: 'Undo' });
}

export function canUndoMobaEquipment(state: WorldState): boolean {
  // Checks the place as well as the undo stack, so the answer turns false when the hero walks off.
  return isInShopZone(state) && actionCore(state).hero.undoStack.length > 0;
}

function trade(state: WorldState, command: UnitCommand): UndoResult {
  const sandbox = actionCore(state);
  const { ok, reasonZh } = sandbox.shop(command);
  if (ok) copyEquipment(state, sandbox);
  return { ok, reasonZh };
}

/** Buys the missing items of a preset in order. If an item is too expensive, buys missing components. */
export function applyPresetSmartBuy(state: WorldState, index: number): PresetBuyResult {
  const { player } = state;
  const result: PresetBuyResult = { bought: [], spent: 0 };
  const buy = (itemId: string) => {
    const purchase = buyMobaEquipment(state, itemId);
    if (purchase.ok) {
      result.bought.push(itemId);
      result.spent += purchase.cost;
    }
    return purchase;
  };
  // Away from the shop the result is empty and carries no refusal.
  if (!isInShopZone(state)) return result;
  for (const itemId of state.getActiveHeroChar().presets[index]?.items ?? []) {
    // player.items is read anew for each entry, so an item bought earlier in this loop is skipped
    // when the preset names it twice.
    if (player.items.includes(itemId)) continue;
    const purchase = buy(itemId);
    // The first refusal other than 'limit_group' stays. After a clash, a lack of gold replaces it;
    // a full inventory later on no longer does.
    if (!purchase.ok && (result.refusal?.reason ?? 'limit_group') === 'limit_group')
      result.refusal = purchase;
    // Components only help when gold is short. The loop goes on to later items, which may be cheap
    // enough, and refused components are not reported.
    if (purchase.reason !== 'not_enough_gold') continue;
    for (const component of missingComponents(itemId, player.items)) buy(component);
  }
  return result;
}

/**
 * Counts copies: a recipe of [A, A] with one A held leaves one A missing. Each match is blanked in
 * the copied list so that it cannot serve twice, and the player's own items stay untouched.
 */
function missingComponents(itemId: string, items: readonly (string | null)[]): string[] {
  const spare = [...items];
  return (getItemDef(itemId)?.from ?? []).filter((component) => {
    const slot = spare.indexOf(component);
    if (slot >= 0) spare[slot] = null;
    return slot < 0;
  });
}
