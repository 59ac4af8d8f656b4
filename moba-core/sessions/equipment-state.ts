/*
 * Takes the part of a hero's equipment that is worth saving and later rebuilds it from a save that
 * is not believed blindly. Restoring builds each slot anew, field by field, after comparing it
 * with the items carried and the item catalogue, and forces numbers into their permitted range. A
 * slot that fails a check becomes null, so the positions still match the inventory. The slots
 * share one map of stacks already granted, which makes their order matter.
 */
import { getItemDef } from '#core/catalogs/item-catalog';
import { chargePeriodSec, maxItemCharges } from '#core/content/items/item-charges';
import { MAX_TEAR_STACKS } from '#core/content/items/tear-charges';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';

/** The state of an item that is saved with a character, besides its id. */
export type SavedSlot = Pick<
  InventoryItem,
  'itemId' | 'stacks' | 'cooldownRemaining' | 'enchantId' | 'charges' | 'chargeTimer' | 'questGold'
>;

export interface EquipmentState {
  slots: (SavedSlot | null)[];
  trinket: SavedSlot | null;
  /** The mana that a tear has gathered. Older saves have none. */
  tearManaStacks?: number;
}

/** Possible range of quest gold for each form of the support item. */
const QUEST_GOLD: ReadonlyMap<string, { min: number; max: number }> = new Map([
  ['i_sup1', { min: 0, max: 399 }],
  ['i_sup2', { min: 400, max: 1000 }],
]);

export function snapshotEquipmentState({ inventory, trinket, tearManaStacks }: Unit): EquipmentState {
  return { slots: inventory.map(saveSlot), trinket: saveSlot(trinket), tearManaStacks };
}

function saveSlot(held: InventoryItem | null): SavedSlot | null {
  if (!held) return null;
  const { itemId, stacks, cooldownRemaining, enchantId, charges, chargeTimer, questGold } = held;
  return { itemId, stacks, cooldownRemaining, enchantId, charges, chargeTimer, questGold };
}

/** Restores the saved state of items the hero still carries; saves may be outdated or edited. */
export function restoreEquipmentState(
  equipment: EquipmentState | undefined,
  itemIds: readonly (string | null)[],
  level: number,
): EquipmentState | undefined {
  // Without a usable list of slots the result is undefined, unlike a readable save whose items
  // have all gone, which gives nulls.
  if (!equipment || !Array.isArray(equipment.slots)) return undefined;
  const extraStacks = new Map<string, number>();
  const slots = equipment.slots.map((saved, index) => {
    // Items are matched by position, so one that has changed its slot since the save loses its
    // state.
    const slot = restoreSlot(saved, itemIds[index], level, false);
    // restoreSlot counts the item itself as one stack; only the stacks beyond it are added here,
    // and earlier slots take the room first.
    if (slot) slot.stacks += grantExtraStacks(slot.itemId, saved, itemIds, extraStacks);
    return slot;
  });
  const { trinket } = equipment;
  const hasTear = itemIds.includes('i_tear') || itemIds.includes('i_seraph');
  const tearManaStacks = hasTear ? Math.min(MAX_TEAR_STACKS, atLeast0(equipment.tearManaStacks)) : 0;
  // The trinket is compared with its own id because `itemIds` is not consulted for it; only the
  // catalogue and the level can reject an id that is present.
  return { slots, trinket: restoreSlot(trinket, trinket?.itemId, level, true), tearManaStacks };
}

function restoreSlot(
  saved: SavedSlot | null | undefined,
  itemId: string | null | undefined,
  level: number,
  isTrinket: boolean,
): SavedSlot | null {
  if (!itemId || saved?.itemId !== itemId) return null;
  const item = getItemDef(itemId);
  // A trinket is refused in a normal slot, and a normal item in the trinket's.
  if (!item || item.category === 'enchant' || (item.category === 'trinket') !== isTrinket) return null;
  if ((item.minLevel ?? 0) > level) return null;
  const slot: SavedSlot = { itemId, stacks: 1, cooldownRemaining: atLeast0(saved.cooldownRemaining) };
  const { enchantId } = saved;
  // If the enchantment does not qualify, the boots are still restored, just without it.
  if (item.bootTier === 2 && enchantId && getItemDef(enchantId)?.category === 'enchant') {
    slot.enchantId = enchantId;
  }
  const maxCharges = maxItemCharges(itemId);
  if (maxCharges === 0) return slot;
  slot.charges = Math.min(maxCharges, Math.floor(atLeast0(saved.charges)));
  const isFull = slot.charges === maxCharges;
  // A full item has no recharge running. Otherwise the remaining time is limited to one period at
  // the current level.
  slot.chargeTimer = isFull ? 0 : Math.min(chargePeriodSec(itemId, level), atLeast0(saved.chargeTimer));
  const quest = QUEST_GOLD.get(itemId);
  // For i_sup2, a saved 250 becomes 400 and 5000 becomes 1000.
  if (quest) slot.questGold = Math.max(quest.min, Math.min(quest.max, atLeast0(saved.questGold)));
  return slot;
}

/** The total number across all slots is limited to the item's maximum stack. */
function grantExtraStacks(
  itemId: string,
  saved: SavedSlot | null | undefined,
  itemIds: readonly (string | null)[],
  granted: Map<string, number>,
): number {
  const maxStack = getItemDef(itemId)?.maxStack ?? 1;
  if (maxStack <= 1) return 0;
  const already = granted.get(itemId) ?? 0;
  // Each carried copy already uses one stack. With a maximum of 5 and two copies saved at 4 each,
  // the first gets min(5 - 2 - 0, 3) = 3 extra and the second 5 - 2 - 3 = 0, so 4 + 1 = 5 in
  // total.
  const room = maxStack - itemIds.filter((id) => id === itemId).length - already;
  const extra = Math.min(Math.max(0, room), Math.max(0, Math.floor(atLeast0(saved?.stacks)) - 1));
  granted.set(itemId, already + extra);
  return extra;
}

function atLeast0(value: unknown): number {
  // Strings, NaN, infinite values and missing fields count as 0, so the arithmetic of the callers
  // cannot yield NaN from a damaged save.
  return typeof value === 'number' && Number.isFinite(value) ? Math.max(0, value) : 0;
}
