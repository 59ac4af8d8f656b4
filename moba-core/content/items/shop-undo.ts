import { getItemActiveGroup } from '#core/catalogs/item-actives';
import { getItemDef } from '#core/catalogs/item-catalog';
import { accepted, refused } from '#core/content/command-results';
import { createTrinket } from '#core/content/items/item-charges';
import { syncOwnershipEffects } from '#core/content/items/ownership-effects';
import { isUnitInShopZone, type ShopRulesCtx } from '#core/content/items/shop-zone';
import type { InventoryItem, InventorySlots, ShopUndoEntry } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { CommandResult } from '#core/model/unit-command';

/** The network format has four bits for the length of the history. */
const MAX_UNDO_DEPTH = 15;

/** Tolerance for rounding errors when gold is compared with a price. */
const GOLD_TOLERANCE = 0.000001;

export function canAfford(unit: Unit, price: number): boolean {
  return unit.gold + GOLD_TOLERANCE >= price;
}

/**
 * Undoes the newest trade: gold, slots, trinket and item counters are restored. Anything used since stays
 * used: an undo never resets a cooldown or refills a charge.
 */
export function undoShopAction(unit: Unit, ctx: ShopRulesCtx): CommandResult {
  if (!isUnitInShopZone(unit, ctx)) return refused('E_NOT_IN_SHOP');
  const entry = unit.undoStack.at(-1);
  if (!entry) return refused('E_UNDO_EMPTY');
  if (entry.goldDelta > 0 && !canAfford(unit, entry.goldDelta)) return refused('E_NO_GOLD');
  unit.undoStack.pop();

  unit.gold -= entry.goldDelta;
  const restored = copyInventorySlots(entry.prevInventory);
  for (const item of restored) if (item) keepUsage(item, unit.inventory);
  unit.inventory = restored;
  unit.trinket = restoreTrinket(unit, entry.prevTrinket, ctx.timeSec);

  unit.soldQuestItemLocked = entry.prevSoldQuestLocked;
  unit.gloryStacks = entry.prevGloryStacks;
  unit.tearManaStacks = entry.prevTearManaStacks;
  syncOwnershipEffects(unit, ctx.timeSec);
  unit.dirtyStats = true;
  return accepted();
}

/** The unit's state before a trade; must be taken before anything changes. */
export type ShopSnapshot = Omit<ShopUndoEntry, 'kind' | 'itemId' | 'goldDelta' | 'slotIndex'>;

export function takeShopSnapshot(unit: Unit, timeSec: number): ShopSnapshot {
  return {
    prevInventory: copyInventorySlots(unit.inventory),
    prevTrinket: copyItem(unit.trinket),
    prevSoldQuestLocked: unit.soldQuestItemLocked,
    prevGloryStacks: unit.gloryStacks,
    prevTearManaStacks: unit.tearManaStacks,
    prevHp: unit.hp,
    prevMp: unit.mp,
    timestamp: timeSec,
  };
}

/** When the history is full, the oldest trade can no longer be undone. */
export function pushShopUndoEntry(unit: Unit, entry: ShopUndoEntry): void {
  unit.undoStack.push(entry);
  if (unit.undoStack.length > MAX_UNDO_DEPTH) unit.undoStack.shift();
}

export function clearShopUndo(unit: Unit): void {
  unit.undoStack.length = 0;
}

export function copyInventorySlots(inventory: InventorySlots): InventorySlots {
  return inventory.map(copyItem);
}

function copyItem(item: InventoryItem | null): InventoryItem | null {
  return item && { ...item };
}

/** A trinket restored by an undo starts like a newly bought one. */
function restoreTrinket(unit: Unit, previous: InventoryItem | null, timeSec: number): InventoryItem | null {
  const { trinket: current } = unit;
  if (!previous) return null;
  const restored = { ...previous };
  const isSame = current?.itemId === previous.itemId;
  keepUsage(restored, [isSame ? current : createTrinket(previous.itemId, unit.level, timeSec)]);
  return restored;
}

/**
 * Carries over cooldowns and charges used since the trade, including those of items in the same active
 * group.
 */
function keepUsage(item: InventoryItem, usedItems: InventorySlots): void {
  const group = activeGroupOf(item);
  for (const used of usedItems) {
    if (!used || (used.itemId !== item.itemId && (group === null || activeGroupOf(used) !== group))) continue;
    item.cooldownRemaining = Math.max(item.cooldownRemaining, used.cooldownRemaining);
    if (item.charges === undefined || used.charges === undefined || used.charges >= item.charges) continue;
    item.charges = used.charges;
    item.chargeTimer = used.chargeTimer;
  }
}

function activeGroupOf(item: InventoryItem): string | null {
  const active = getItemDef(item.itemId)?.active;
  return active ? getItemActiveGroup(active.id) : null;
}
