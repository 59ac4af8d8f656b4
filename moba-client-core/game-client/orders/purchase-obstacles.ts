import type { MessagePair } from '#client/game-client/player-messages';
import type { PurchaseBar } from '#core/content/items/purchase-rules';
import { getModeRules } from '#core/map/mode-rules';
import { ITEM_LIMIT_GROUP_LABELS } from '#core/model/balance-rules';
import type { ItemDefinition } from '#core/model/items';
import type { RoyaleZone } from '#core/model/map-layout';

/* Why a hero cannot buy an item, in one sentence, as the shop's window tells it. */

export const FULL_BAG: MessagePair = {
  zh: '装备栏已满 (6/6)，请先出售或合成进阶装备',
  en: 'Inventory full (6/6) — sell or upgrade an item first',
};

/**
 * Whether a living hero who has left the fountain shops again only after the next death: the mode wants it so, or the
 * shrinking ring burns at the fountain more than the way there is worth. In its second phase the fountain still heals
 * faster.
 */
export function isShopLeftForGood({ modeId, royaleZone }: ShopSurroundings): boolean {
  return getModeRules(modeId).isAramShopLock || (royaleZone?.phaseIndex ?? 0) > 1;
}

export interface ShopSurroundings {
  modeId: string;
  royaleZone?: Pick<RoyaleZone, 'phaseIndex'> | null | undefined;
}

export const SHOP_LEFT_FOR_GOOD: MessagePair = {
  zh: '此模式离开泉水后，阵亡时才能购买装备',
  en: 'In this mode you shop again when you die',
};

/** Explains when a living hero who is not at the shop can trade again. */
export function explainClosedShop(isLeftForGood: boolean): MessagePair {
  return isLeftForGood
    ? SHOP_LEFT_FOR_GOOD
    : { zh: '离开泉水商店范围，无法购买装备', en: 'Return to fountain to purchase items' };
}

export function explainPoverty(item: ItemDefinition, missing: number): MessagePair {
  const { zh, en } = itemNames(item);
  return { zh: `金币不足，购买【${zh}】还差 ${missing} 金`, en: `Need ${missing}g more for ${en}` };
}

export function explainPurchaseBar(bar: PurchaseBar, item: ItemDefinition): MessagePair {
  const { zh, en } = itemNames(item);
  switch (bar) {
    case 'questReward':
      return { zh: `【${zh}】仅可通过辅助任务进化获得`, en: `${en} unlocks via quest upgrade` };
    case 'needsSmite':
      return { zh: `需携带【惩戒】才可购买【${zh}】`, en: `Requires Smite to buy ${en}` };
    case 'forbidsSmite':
      return { zh: `携带【惩戒】时不可购买【${zh}】`, en: `Cannot buy ${en} with Smite` };
    case 'questGivenUp':
      return {
        zh: `已出售过辅助任务装备，本局不能再购买【${zh}】`,
        en: `You sold your quest item, so ${en} is gone for this match`,
      };
    case 'needsMana':
      return { zh: '当前英雄无需法力值，不可购买法力药水', en: 'Manaless hero cannot buy Mana Potion' };
  }
}

export function explainLimit(item: ItemDefinition, group: keyof typeof ITEM_LIMIT_GROUP_LABELS): MessagePair {
  const label = ITEM_LIMIT_GROUP_LABELS[group];
  return {
    zh: `限购冲突（${label.zh}），无法同时装备【${item.name}】`,
    en: `Item limit conflict: ${label.en}`,
  };
}

export function explainFullStack(item: ItemDefinition): MessagePair {
  const { zh, en } = itemNames(item);
  const most = item.maxStack;
  return { zh: `【${zh}】最多携带 ${most} 个`, en: `You can't carry more than ${most} of ${en}` };
}

export function explainWornTrinket(item: ItemDefinition): MessagePair {
  const { zh, en } = itemNames(item);
  return { zh: `当前已佩戴【${zh}】`, en: `${en} is already equipped` };
}

export function itemNames({ name, nameEn }: ItemDefinition): MessagePair {
  return { zh: name, en: nameEn || name };
}
