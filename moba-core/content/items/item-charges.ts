import { levelScaledValue } from '#core/combat/stat-growth';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { InventoryItem } from '#core/model/items';

/** Charges that an item can hold; 0 for items without charges. Runs per item and tick. */
export function maxItemCharges(itemId: string): number {
  switch (itemId) {
    case 'i_sup1':
      return 3;
    case 'i_sup2':
      return 4;
    case 't_yellow':
      return 2;
    default:
      return 0;
  }
}

/** Seconds until an item regains a charge. */
export function chargePeriodSec(itemId: string, heroLevel: number): number {
  if (itemId === 'i_sup1') return 90;
  if (itemId === 'i_sup2') return 60;
  return levelScaledValue(120, 90, heroLevel);
}

/** From then on, a trinket starts on cooldown and without charges. */
const EARLY_SWAP_UNTIL_SEC = 90;

/** A newly bought trinket. */
export function createTrinket(itemId: string, heroLevel: number, timeSec: number): InventoryItem {
  const isEarly = timeSec < EARLY_SWAP_UNTIL_SEC;
  const trinket = createInventoryItem(itemId, timeSec);
  if (!isEarly) trinket.cooldownRemaining = Math.round(levelScaledValue(60, 30, heroLevel));
  if (trinket.maxCharges) trinket.charges = isEarly ? 1 : 0;
  return trinket;
}

/** A new item, off cooldown and with full charges. */
export function createInventoryItem(itemId: string, purchasedAt: number): InventoryItem {
  const maxCharges = maxItemCharges(itemId) || undefined;
  const item: InventoryItem = {
    itemId,
    stacks: 1,
    cooldownRemaining: 0,
    purchasedAt,
    enchantId: undefined,
    charges: maxCharges,
    maxCharges,
    chargeTimer: maxCharges && 0,
    questGold: undefined,
  };
  return fixRecordLayout(item, ['stacks']);
}
