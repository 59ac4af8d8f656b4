import type { MessagePair } from '#client/game-client/player-messages';
import type { PurchaseBar } from '#core/content/items/purchase-rules';
import { getModeRules } from '#core/map/mode-rules';
import { ITEM_LIMIT_GROUP_LABELS } from '#core/model/balance-rules';
import type { ItemDefinition } from '#core/model/items';
import type { RoyaleZone } from '#core/model/map-layout';

/*
 * Why a hero cannot buy an item, in one sentence. The shop's window, the buttons for quick purchases and the match
 * all refuse in these words.
 */

export const FULL_BAG: MessagePair = {
  zh: '装备栏已满 (6/6)，请先出售或合成进阶装备',
  en: 'Your bag is full. Sell or combine something.',
};

/**
 * Whether a living hero who is not at the shop should wait for the next death instead of going back: because the mode
 * forbids shopping, or because the ring burns whoever walks to the fountain.
 */
export function isShopLeftForGood({ modeId, royaleZone }: ShopSurroundings): boolean {
  return getModeRules(modeId).isAramShopLock || (royaleZone?.phaseIndex ?? 0) > 0;
}

export interface ShopSurroundings {
  modeId: string;
  royaleZone?: Pick<RoyaleZone, 'phaseIndex'> | null | undefined;
}

/** Explains when a living hero who is not at the shop can trade again. */
export function explainClosedShop(isLeftForGood: boolean): MessagePair {
  return isLeftForGood
    ? { zh: '此模式离开泉水后，阵亡时才能购买装备', en: 'In this mode you shop again when you die' }
    : { zh: '需在泉水商店范围内购买', en: 'Go back to the fountain to shop' };
}

/** The missing gold is told if it is known. */
export function explainPoverty(item: ItemDefinition | undefined, missing?: number): MessagePair {
  if (!item) return { zh: '金币不足，无法购买', en: 'Not enough gold' };
  const { zh, en } = namesInText(item);
  return missing === undefined
    ? { zh: `金币不足，无法购买${zh}`, en: `Not enough gold for ${en}` }
    : { zh: `金币不足，购买${zh}还差 ${missing} 金`, en: `Need ${missing}g more for ${en}` };
}

export function explainPurchaseBar(bar: PurchaseBar, item: ItemDefinition): MessagePair {
  const { zh, en } = namesInText(item);
  switch (bar) {
    case 'questReward':
      return { zh: `${zh}仅可通过辅助任务进化获得`, en: `Your quest item turns into ${en} by itself` };
    case 'needsSmite':
      return { zh: `需携带【惩戒】才可购买${zh}`, en: `${en} needs Smite` };
    case 'forbidsSmite':
      return { zh: `携带【惩戒】时不可购买${zh}`, en: `You can't buy ${en} with Smite` };
    case 'needsMana':
      return { zh: '当前英雄无需法力值，不可购买法力药水', en: 'Your hero uses no mana' };
  }
}

export function explainLimit(item: ItemDefinition, group: keyof typeof ITEM_LIMIT_GROUP_LABELS): MessagePair {
  const { zh, en } = namesInText(item);
  return {
    zh: `限购冲突（${ITEM_LIMIT_GROUP_LABELS[group].zh}），无法同时装备${zh}`,
    en: `${en} clashes with an item you own`,
  };
}

export function explainWornTrinket(item: ItemDefinition): MessagePair {
  const { zh, en } = namesInText(item);
  return { zh: `当前已佩戴${zh}`, en: `You already wear ${en}` };
}

/** The item's name, as it stands in a sentence. */
export function namesInText({ name, nameEn }: ItemDefinition): MessagePair {
  return { zh: `【${name}】`, en: nameEn || name };
}
