/*
 * Carries out shop commands on a unit: buying, selling and rearranging items. A command first runs
 * its checks, which end in a refusal code, and only then changes gold and slots. Purchases split
 * by category into trinkets, boot enchants and ordinary items; the last go onto a stack, into a
 * slot or, with a full inventory, straight into effect as an elixir. A trade that can be undone
 * takes its snapshot before the first change and pushes it with the gold difference afterwards, so
 * that order must hold.
 */
import { getItemActiveGroup } from '#core/catalogs/item-actives';
import { getItemDef } from '#core/catalogs/item-catalog';
import { countHeld, holdsItem } from '#core/combat/unit-loadout';
import { accepted, refused } from '#core/content/command-results';
import { applyElixir, isElixirActive } from '#core/content/items/elixirs';
import { createInventoryItem, createTrinket } from '#core/content/items/item-charges';
import { armSpellShield, endOwnership } from '#core/content/items/ownership-effects';
import {
  computeItemPurchaseCost,
  computeItemRefund,
  findFinishedBoots,
} from '#core/content/items/purchase-cost';
import {
  type BuyerTraits,
  findPurchaseBar,
  hasLimitConflict,
  PURCHASE_BAR_LABELS,
} from '#core/content/items/purchase-rules';
import { canAfford, clearShopUndo, pushShopUndoEntry, takeShopSnapshot } from '#core/content/items/shop-undo';
import { isUnitInShopZone, type ShopRulesCtx } from '#core/content/items/shop-zone';
import { INVENTORY_SLOT_COUNT, type ItemDefinition } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { CommandResult } from '#core/model/unit-command';

/** Buys an item, or with `commit` false only checks whether it could be bought. */
export function buyItem(unit: Unit, itemId: string, ctx: ShopRulesCtx, commit: boolean): CommandResult {
  if (!isUnitInShopZone(unit, ctx)) return refused('E_NOT_IN_SHOP');
  const item = getItemDef(itemId);
  if (!item) return refused('E_BAD_ARG');
  const bar = findPurchaseBar(item, buyerTraitsOf(unit));
  if (bar) return refused('E_BAD_ARG', PURCHASE_BAR_LABELS[bar].zh);
  // Trinkets and enchants leave here, before the slot checks below, because neither takes up an
  // inventory slot.
  if (item.category === 'trinket') return swapTrinket(unit, item, ctx, commit);
  if (item.category === 'enchant') return buyEnchant(unit, item, ctx, commit);

  const { cost, consumedSlots } = computeItemPurchaseCost(unit, itemId);
  if (!canAfford(unit, cost)) return refused('E_NO_GOLD');
  if (hasLimitConflict(unit, item, consumedSlots)) return refused('E_BAD_ARG', '同类唯一限制');
  if (item.maxStack > 1) {
    // The limit is tested before a stack is looked for, so a purchase at the limit is refused even
    // when slots are free.
    if (countHeld(unit, itemId) >= item.maxStack)
      return refused('E_INV_FULL', `最多携带 ${item.maxStack} 个`);
    const stackSlot = unit.inventory.findIndex((held) => held?.itemId === itemId);
    if (stackSlot >= 0) {
      if (commit) addToStack(unit, stackSlot, cost, ctx);
      return accepted();
    }
  }
  // The first consumed part gives up its slot to the new item, so an upgrade fits into a full
  // inventory. With consumed slots 3 and 1, both are emptied and the item lands in 3. Without
  // parts the first empty slot is taken, and -1 means there is none.
  const targetSlot = consumedSlots[0] ?? unit.inventory.indexOf(null);
  if (targetSlot < 0) {
    // With a full inventory an elixir is drunk immediately.
    if (!isElixirActive(item.active?.id) || !unit.alive) return refused('E_INV_FULL');
    if (commit) drinkAtShop(unit, item, cost, ctx);
    return accepted();
  }
  if (commit) placeItem(unit, item, { cost, consumedSlots, targetSlot }, ctx);
  return accepted();
}

/** Sells one of what the slot holds. */
export function sellItem(unit: Unit, slotIndex: number, ctx: ShopRulesCtx): CommandResult {
  if (!isUnitInShopZone(unit, ctx)) return refused('E_NOT_IN_SHOP');
  if (!isItemSlot(slotIndex)) return refused('E_BAD_ARG');
  const held = unit.inventory[slotIndex];
  if (!held) return refused('E_NOT_OWNED');
  if (!getItemDef(held.itemId)?.sellable) return refused('E_BAD_ARG');

  // Refund and snapshot must come before the stack shrinks, because `held` is changed in place.
  const refund = computeItemRefund(held);
  const snapshot = takeShopSnapshot(unit, ctx.timeSec);
  const { itemId } = held;
  // A stack of 3 becomes 2 and keeps its slot; a single item empties the slot.
  if (held.stacks > 1) held.stacks--;
  else unit.inventory[slotIndex] = null;
  unit.gold += refund;

  // buyerTraitsOf passes this flag on to the purchase rules for later purchases.
  if (itemId === 'i_sup1' || itemId === 'i_sup2') unit.soldQuestItemLocked = true;
  // Runs after the slot was updated, so that another copy or the rest of the stack still counts as
  // owned.
  if (!holdsItem(unit, itemId)) endOwnership(unit, itemId, ctx.timeSec);
  unit.dirtyStats = true;
  pushShopUndoEntry(unit, { kind: 'sell', itemId, goldDelta: refund, slotIndex, ...snapshot });
  return accepted();
}

/** Exchanges two item slots, anywhere and at any time. */
export function swapItems(unit: Unit, a: number, b: number): CommandResult {
  if (!isItemSlot(a) || !isItemSlot(b)) return refused('E_BAD_ARG');
  const { inventory } = unit;
  // An empty slot has to stay null rather than undefined, because buyItem finds free slots with
  // `indexOf(null)`.
  const held = inventory[a] ?? null;
  inventory[a] = inventory[b] ?? null;
  inventory[b] = held;
  // Of two equal unique passives the one in the lower slot counts, so stats may change.
  unit.dirtyStats = true;
  return accepted();
}

export function hasSmite(unit: Unit): boolean {
  return unit.spells?.some((spell) => spell.spellId === 's_smite') === true;
}

/**
 * Fractions, NaN and negative numbers fail here, so callers may index the inventory directly.
 */
function isItemSlot(index: number): boolean {
  return Number.isInteger(index) && index >= 0 && index < INVENTORY_SLOT_COUNT;
}

/** Trinkets are free and replace each other; swapping them cannot be undone. */
function swapTrinket(unit: Unit, item: ItemDefinition, ctx: ShopRulesCtx, commit: boolean): CommandResult {
  // A trinket without a minimum level is open from the start, and the one already worn is refused.
  if (unit.level < (item.minLevel ?? 0) || unit.trinket?.itemId === item.id) return refused('E_BAD_ARG');
  if (commit) unit.trinket = createTrinket(item.id, unit.level, ctx.timeSec);
  return accepted();
}

function buyerTraitsOf(unit: Unit): BuyerTraits {
  return {
    hasSmite: hasSmite(unit),
    hasMana: unit.resourceType === 'mana',
    hasSoldQuestItem: unit.soldQuestItemLocked,
  };
}

function buyEnchant(unit: Unit, enchant: ItemDefinition, ctx: ShopRulesCtx, commit: boolean): CommandResult {
  const slotIndex = findFinishedBoots(unit.inventory);
  const boots = unit.inventory[slotIndex];
  // Also covers an index outside the inventory, such as -1, which reads as undefined.
  if (!boots) return refused('E_BAD_ARG', '需先拥有二级鞋');
  // Only the same enchant is refused; a different one overwrites the old.
  if (boots.enchantId === enchant.id) return refused('E_NO_GOLD', '已附魔当前技能');
  const { cost } = computeItemPurchaseCost(unit, enchant.id);
  if (!canAfford(unit, cost)) return refused('E_NO_GOLD');
  if (!commit) return accepted();
  const snapshot = takeShopSnapshot(unit, ctx.timeSec);
  unit.gold -= cost;
  boots.enchantId = enchant.id;
  unit.dirtyStats = true;
  pushShopUndoEntry(unit, { kind: 'buy', itemId: enchant.id, goldDelta: -cost, slotIndex, ...snapshot });
  return accepted();
}

/**
 * The caller has already checked the gold, the limit and that the slot is filled.
 */
function addToStack(unit: Unit, slotIndex: number, cost: number, ctx: ShopRulesCtx): void {
  const held = unit.inventory[slotIndex]!;
  const snapshot = takeShopSnapshot(unit, ctx.timeSec);
  unit.gold -= cost;
  held.stacks++;
  pushShopUndoEntry(unit, { kind: 'buy', itemId: held.itemId, goldDelta: -cost, slotIndex, ...snapshot });
}

function drinkAtShop(unit: Unit, item: ItemDefinition, cost: number, ctx: ShopRulesCtx): void {
  unit.gold -= cost;
  applyElixir(unit, item.active?.id ?? '', ctx.timeSec);
  // The elixir works at once and leaves no item to give back, so the undo history ends here.
  clearShopUndo(unit);
  unit.dirtyStats = true;
}

interface Placement {
  cost: number;
  consumedSlots: readonly number[];
  /**
   * Either the first of `consumedSlots` or an empty slot.
   */
  targetSlot: number;
}

function placeItem(unit: Unit, item: ItemDefinition, placement: Placement, ctx: ShopRulesCtx): void {
  const { cost, consumedSlots, targetSlot } = placement;
  const snapshot = takeShopSnapshot(unit, ctx.timeSec);
  const bought = createInventoryItem(item.id, ctx.timeSec);
  // Has to be read while the parts are still in their slots, because the loop below removes them.
  bought.cooldownRemaining = inheritedCooldown(unit, item, consumedSlots);
  if (item.id === 'i_sup1') bought.questGold = 0;
  unit.gold -= cost;
  // Emptying comes before placing: the target is often one of these slots, and the reverse order
  // would delete the new item.
  for (const slot of consumedSlots) unit.inventory[slot] = null;
  unit.inventory[targetSlot] = bought;
  if (item.id === 'i_banshee') armSpellShield(unit, ctx.timeSec);
  unit.dirtyStats = true;
  pushShopUndoEntry(unit, {
    kind: 'buy',
    itemId: item.id,
    goldDelta: -cost,
    slotIndex: targetSlot,
    ...snapshot,
  });
}

/** An item that grows from another one with the same kind of active keeps its running cooldown. */
function inheritedCooldown(unit: Unit, item: ItemDefinition, consumedSlots: readonly number[]): number {
  // The longest cooldown among matching parts wins: parts with 12 and 30 seconds left give 30,
  // while a part from another group is ignored. Without an active or a matching part the item
  // starts ready.
  if (!item.active) return 0;
  const group = getItemActiveGroup(item.active.id);
  let cooldown = 0;
  for (const slot of consumedSlots) {
    const part = unit.inventory[slot];
    const active = part ? getItemDef(part.itemId)?.active : undefined;
    if (!part || !active || getItemActiveGroup(active.id) !== group) continue;
    cooldown = Math.max(cooldown, part.cooldownRemaining);
  }
  return cooldown;
}
