import { getItemDef } from '#core/catalogs/item-catalog';
import {
  computeItemPurchaseCost,
  findFinishedBoots,
  inventoryFromNumericIds,
  resolveRecipeComponents,
} from '#core/content/items/purchase-cost';

export interface EffectiveItemCost {
  /** Gold that must be paid. Infinity if the item cannot be bought with this inventory. */
  readonly effectiveCost: number;
  /** How much cheaper the item is because of owned components or a replaced enchantment. */
  readonly discount: number;
  /** Slots whose items are used up by the purchase. For an enchantment, the slot of the boots. */
  readonly matchedSlots: readonly number[];
}

/**
 * Applies the price rules of the shop to an inventory from the HUD, which contains numeric item ids and the
 * enchantment of each slot.
 */
export function computeEffectiveItemCost(
  numericIds: readonly number[],
  itemId: string,
  enchantIds?: readonly (string | null | undefined)[],
): EffectiveItemCost {
  const inventory = inventoryFromNumericIds(numericIds, enchantIds);
  const { cost } = computeItemPurchaseCost({ inventory }, itemId);
  if (getItemDef(itemId)?.category !== 'enchant') {
    const { discount, consumedSlots } = resolveRecipeComponents(inventory, itemId, new Set());
    return { effectiveCost: cost, discount, matchedSlots: consumedSlots };
  }
  const boots = findFinishedBoots(inventory);
  const replaced = Number.isFinite(cost) ? getItemDef(inventory[boots]?.enchantId ?? '') : undefined;
  return { effectiveCost: cost, discount: replaced?.cost ?? 0, matchedSlots: boots < 0 ? [] : [boots] };
}
