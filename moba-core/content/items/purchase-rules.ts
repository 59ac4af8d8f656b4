import { getItemDef } from '#core/catalogs/item-catalog';
import { computeItemPurchaseCost, missingParts } from '#core/content/items/purchase-cost';
import { INVENTORY_SLOT_COUNT, type InventorySlots, type ItemDefinition } from '#core/model/items';

/*
 * What the shop never sells to a hero, however much gold he has, and what he had better buy first. The match asks
 * before it sells, screens before they offer.
 */

export interface BuyerTraits {
  hasSmite: boolean;
  hasMana: boolean;
  /** Whoever sells the item of the support quest has given up the quest. */
  hasSoldQuestItem: boolean;
  /** Leaves the minions of the lane to a teammate. */
  isSupport?: boolean;
}

export type PurchaseBar = 'questReward' | 'needsSmite' | 'forbidsSmite' | 'questGivenUp' | 'needsMana';

/** In the few words that fit on a buy button. */
export const PURCHASE_BAR_LABELS: Readonly<Record<PurchaseBar, { zh: string; en: string }>> = {
  questReward: { zh: '任务自动进化获得', en: 'Quest Auto-Upgrade' },
  needsSmite: { zh: '需携带【惩戒】', en: 'Requires Smite' },
  forbidsSmite: { zh: '不可与【惩戒】同携', en: 'Forbidden with Smite' },
  questGivenUp: { zh: '已放弃辅助任务', en: 'Quest Given Up' },
  needsMana: { zh: '无法力英雄不可购买', en: 'Manaless Hero' },
};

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

/** The item whose quest pays in the hero's place, whoever he is. Nothing on a lane of his own. */
export function questItemFor({ hasSmite, isSupport, hasSoldQuestItem }: BuyerTraits): string | undefined {
  if (hasSmite) return 'i_jg';
  return isSupport && !hasSoldQuestItem ? 'i_sup1' : undefined;
}

interface Customer {
  gold: number;
  buyer: BuyerTraits;
  inventory: InventorySlots;
}

/** What the gold buys towards an item: all of it, else its dearest missing part. Without either, the item. */
export function findAffordableStep(
  item: ItemDefinition,
  { gold, buyer, inventory }: Customer,
): ItemDefinition {
  const hasRoom = inventory.filter(Boolean).length < INVENTORY_SLOT_COUNT;
  const heldIds = inventory.flatMap((held) => held?.itemId ?? []);
  const missing = missingParts(item.id, heldIds).flatMap((id) => getItemDef(id) ?? []);
  const affordable = [item, ...missing].filter((step) => {
    const { cost, consumedSlots } = computeItemPurchaseCost({ inventory }, step.id);
    return cost <= gold && (hasRoom || consumedSlots.length > 0) && isForSaleTo(step, buyer, inventory);
  });
  return affordable.toSorted((a, b) => b.cost - a.cost)[0] ?? item;
}

/** While the gold doesn't pay the next item, a part of it stands before it. */
export function withAffordableStep(items: readonly ItemDefinition[], customer: Customer): ItemDefinition[] {
  const [next] = items;
  return next ? [...new Set([findAffordableStep(next, customer), ...items])] : [];
}
