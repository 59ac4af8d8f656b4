import { getItemDef } from '#core/content/catalogs/item-catalog';
import {
  computeItemPurchaseCost,
  findFinishedBoots,
  inventoryFromNumericIds,
  resolveRecipeComponents,
} from '#core/content/items/purchase-cost';

export interface EffectiveItemCost {
  /** Gold still to pay; infinite where this inventory cannot buy the item. */
  readonly effectiveCost: number;
  /** Gold that the owned parts, or the enchant that is replaced, take off the price. */
  readonly discount: number;
  /** The slots that the purchase uses up; for an enchant, that of the boots. */
  readonly matchedSlots: readonly number[];
}

/** The shop's own price rule, for an inventory as the HUD carries it: numeric item ids, and enchant ids by slot. */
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
