import { getItemByNumericId, getItemDef, getRegularRefund } from '#core/catalogs/item-catalog';
import {
  INVENTORY_SLOT_COUNT,
  type InventoryItem,
  type InventorySlots,
  type ItemPurchaseCost,
} from '#core/model/items';

/**
 * What the item costs this owner, and which slots the purchase uses up: owned components, or for an enchant
 * the boots. Replacing an enchant costs the difference.
 */
export function computeItemPurchaseCost(
  owner: { readonly inventory: InventorySlots },
  itemId: string,
): ItemPurchaseCost {
  const item = getItemDef(itemId);
  if (!item) return { cost: Number.POSITIVE_INFINITY, consumedSlots: [] };
  if (item.category === 'enchant') {
    const bootsSlot = findFinishedBoots(owner.inventory);
    const current = owner.inventory[bootsSlot]?.enchantId;
    if (bootsSlot < 0 || current === itemId) return { cost: Number.POSITIVE_INFINITY, consumedSlots: [] };
    const paid = current ? (getItemDef(current)?.cost ?? 0) : 0;
    return { cost: Math.max(0, item.cost - paid), consumedSlots: [bootsSlot] };
  }
  const { consumedSlots, discount } = resolveRecipeComponents(owner.inventory, itemId, new Set());
  return { cost: Math.max(0, item.cost - discount), consumedSlots };
}

export interface RecipeComponents {
  /** In the order in which the recipe used them. */
  consumedSlots: number[];
  discount: number;
}

/**
 * Owned components of a recipe; a missing component is replaced by those of its own parts that are owned.
 */
export function resolveRecipeComponents(
  inventory: InventorySlots,
  itemId: string,
  taken: Set<number>,
): RecipeComponents {
  const result: RecipeComponents = { consumedSlots: [], discount: 0 };
  for (const componentId of getItemDef(itemId)?.from ?? []) {
    const slot = inventory.findIndex((held, index) => held?.itemId === componentId && !taken.has(index));
    if (slot >= 0) {
      taken.add(slot);
      result.consumedSlots.push(slot);
      result.discount += getItemDef(componentId)?.cost ?? 0;
      continue;
    }
    const parts = resolveRecipeComponents(inventory, componentId, taken);
    result.consumedSlots.push(...parts.consumedSlots);
    result.discount += parts.discount;
  }
  return result;
}

/** The parts of a recipe that the owner still lacks, each followed by its own missing parts. */
export function missingParts(itemId: string, owned: readonly (string | null)[]): string[] {
  const unused = [...owned];
  const open = (id: string): string[] =>
    (getItemDef(id)?.from ?? []).flatMap((part) => {
      const slot = unused.indexOf(part);
      if (slot < 0) return [part, ...open(part)];
      unused[slot] = null;
      return [];
    });
  return open(itemId);
}

/** The sale price of one held item including its enchant; 0 when it cannot be sold. */
export function computeItemRefund(held: Pick<InventoryItem, 'itemId' | 'enchantId'>): number {
  const item = getItemDef(held.itemId);
  if (!item?.sellable) return 0;
  const regular = getRegularRefund(item.cost);
  // Older records store the rounded regular refund here; only a clearly lower price is a real override.
  const isOverridden = item.sellPrice > 0 && item.sellPrice < regular - 1;
  const enchant = held.enchantId ? getItemDef(held.enchantId) : undefined;
  return (isOverridden ? item.sellPrice : regular) + (enchant ? getRegularRefund(enchant.cost) : 0);
}

/** Slot of the boots that can carry an enchant, or -1. */
export function findFinishedBoots(inventory: InventorySlots): number {
  return inventory.findIndex((held) => held !== null && getItemDef(held.itemId)?.bootTier === 2);
}

/**
 * Converts an inventory of numeric item and enchant ids, as screens have it, into the form that the price
 * rules use.
 */
export function inventoryFromNumericIds(
  numericIds: readonly number[],
  enchantIds: readonly (string | null | undefined)[] = [],
): InventorySlots {
  return numericIds.slice(0, INVENTORY_SLOT_COUNT).map((numericId, slot) => {
    const itemId = getItemByNumericId(numericId)?.id;
    const enchantId = enchantIds[slot] ?? undefined;
    return itemId ? { itemId, enchantId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 } : null;
  });
}
