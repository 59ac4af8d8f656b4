import { getItemDef } from '#core/content/catalogs/item-catalog';
import { computeItemPurchaseCost } from '#core/content/items/purchase-cost';
import type { InventorySlots, ItemDefinition } from '#core/model/items';

/*
 * What the shop never sells to a hero, however much gold he has. The match asks before it sells, screens before
 * they offer.
 */

export interface BuyerTraits {
  hasSmite: boolean;
  hasMana: boolean;
  /** Whoever sells the item of the support quest has given up the quest. */
  hasSoldQuestItem: boolean;
}

export type PurchaseBar = 'questReward' | 'needsSmite' | 'forbidsSmite' | 'questGivenUp' | 'needsMana';

export function findPurchaseBar(item: ItemDefinition, buyer: BuyerTraits): PurchaseBar | undefined {
  if (item.notDirectlyPurchasable) return 'questReward';
  if (item.requiresSmite && !buyer.hasSmite) return 'needsSmite';
  if (item.forbidsSmite && buyer.hasSmite) return 'forbidsSmite';
  if (item.id === 'i_sup1' && buyer.hasSoldQuestItem) return 'questGivenUp';
  return item.id === 'c_mp' && !buyer.hasMana ? 'needsMana' : undefined;
}

/** Whether another held item forbids this one. An item that the recipe uses up does not count. */
export function hasLimitConflict(
  { inventory }: { readonly inventory: InventorySlots },
  item: ItemDefinition,
  consumedSlots: readonly number[],
): boolean {
  if (!item.limitGroup) return false;
  return inventory.some(
    (held, slot) =>
      held && !consumedSlots.includes(slot) && getItemDef(held.itemId)?.limitGroup === item.limitGroup,
  );
}

/** Whether an offer makes sense: the hero may own the item, also beside those that he holds. */
export function isForSaleTo(item: ItemDefinition, buyer: BuyerTraits, inventory: InventorySlots): boolean {
  if (findPurchaseBar(item, buyer)) return false;
  const { consumedSlots } = computeItemPurchaseCost({ inventory }, item.id);
  return !hasLimitConflict({ inventory }, item, consumedSlots);
}
