import { clearShopUndo } from '#core/content/items/shop-undo';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';

export const SUPPORT_QUEST_UPGRADE_GOLD = 400;
/** Total gold after which hitting enemies no longer pays. */
export const SUPPORT_QUEST_END_GOLD = 1000;

/** Charges that the support item spends on executes and tributes. */
export const MAX_SUPPORT_CHARGES = 3;

/** The first slot that holds either form of the support item. */
export function findSupportItem(hero: Unit): InventoryItem | undefined {
  const { inventory } = hero;
  for (let i = 0; i < inventory.length; i++) {
    const held = inventory[i];
    if (held && (held.itemId === 'i_sup1' || held.itemId === 'i_sup2')) return held;
  }
  return undefined;
}

/** Adds gold to the support quest's progress; at 400 the item upgrades to its finished form. */
export function advanceSupportQuest(hero: Unit, item: InventoryItem, gold: number): void {
  item.questGold = Math.min(SUPPORT_QUEST_END_GOLD, (item.questGold ?? 0) + gold);
  if (item.itemId !== 'i_sup1' || item.questGold < SUPPORT_QUEST_UPGRADE_GOLD) return;
  item.itemId = 'i_sup2';
  hero.dirtyStats = true;
  // Undoing an older trade would restore the unfinished item.
  clearShopUndo(hero);
}

export function getSupportCharges(hero: Unit): number {
  return hero.customState.supExecCharges ?? MAX_SUPPORT_CHARGES;
}

export function spendSupportCharge(hero: Unit): void {
  hero.customState.supExecCharges = Math.max(0, getSupportCharges(hero) - 1);
}
