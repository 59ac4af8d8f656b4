import { type BuyerTraits, findPurchaseBar } from '#core/content/items/purchase-rules';
import { getModeRules } from '#core/map/mode-rules';
import type { ItemDefinition } from '#core/model/items';
import type { BattleHudToast } from '#shared/view/hud-snapshot';
import { CmdRejectCode } from '#shared/wire/wire-enums';

/** The message for a refused order. */
interface Refusal {
  zh: string;
  en: string;
  tone: BattleHudToast['tone'];
  durationMs: number;
}

/** Refusals of ordinary orders. Codes that are not listed show no message. */
export const ORDER_REFUSALS: ReadonlyMap<number, Refusal> = new Map([
  [CmdRejectCode.NoResource, refusal('法力/能量不足', 'Not enough mana or energy', 'error', 1650)],
  [CmdRejectCode.Cooldown, refusal('技能冷却中', 'Skill on cooldown', 'info', 1300)],
  [CmdRejectCode.NoTarget, refusal('射程内无有效目标', 'No target in range', 'warn', 1550)],
  [CmdRejectCode.NotVisible, refusal('目标已进入迷雾', 'You lost sight of the target', 'info', 1300)],
  [CmdRejectCode.RateLimited, refusal('操作过于频繁', 'Too fast. Slow down.', 'info', 1100)],
  [CmdRejectCode.OutOfRange, refusal('目标超出施法距离', 'Out of range', 'warn', 1550)],
  [CmdRejectCode.NotLearned, refusal('请先学习该技能', 'Learn this skill first', 'warn', 1550)],
  [CmdRejectCode.InvalidState, refusal('当前状态无法施放', "You can't cast right now", 'warn', 1400)],
  [CmdRejectCode.Dead, refusal('已阵亡，无法操作', "You can't do that while dead", 'warn', 1400)],
  [CmdRejectCode.WardLimit, refusal('守卫数量已达上限', "You can't place more wards", 'warn', 1500)],
]);

function refusal(zh: string, en: string, tone: Refusal['tone'], durationMs: number): Refusal {
  return { zh, en, tone, durationMs };
}

export const SHOP_CODES: ReadonlySet<number> = new Set([
  CmdRejectCode.NotInShop,
  CmdRejectCode.NoGold,
  CmdRejectCode.InvFull,
  CmdRejectCode.NotOwned,
  CmdRejectCode.UndoEmpty,
]);

type BothTexts = Pick<Refusal, 'zh' | 'en'>;

/** Explains when a living hero who is not at the shop can trade again. */
export function explainClosedShop(modeId: string): BothTexts {
  return getModeRules(modeId).isAramShopLock
    ? { zh: '此模式离开泉水后，阵亡时才能购买装备', en: 'In this mode you shop again when you die' }
    : { zh: '需在泉水商店范围内购买', en: 'Go back to the fountain to shop' };
}

/** The reason for the shop's refusal. The item is the requested one, if any. */
export function explainShopRefusal(
  code: number,
  item: ItemDefinition | undefined,
  { modeId, buyer }: { modeId: string; buyer: BuyerTraits | undefined },
): BothTexts {
  switch (code) {
    case CmdRejectCode.NotInShop:
      return explainClosedShop(modeId);
    case CmdRejectCode.NoGold:
      if (!item) return { zh: '金币不足，无法购买', en: 'Not enough gold' };
      return { zh: `金币不足，无法购买【${item.name}】`, en: `Not enough gold for ${englishName(item)}` };
    case CmdRejectCode.InvFull:
      return { zh: '装备栏已满 (6/6)，请先出售或合成', en: 'Your bag is full. Sell or combine something.' };
    case CmdRejectCode.NotOwned:
      return { zh: '该栏位无可出售装备', en: 'Nothing to sell in that slot' };
    case CmdRejectCode.UndoEmpty:
      return { zh: '没有可撤销的交易记录', en: 'Nothing to undo' };
    default:
      return item
        ? explainItemRule(item, buyer)
        : { zh: '当前无法完成商店操作', en: "The shop can't do that now" };
  }
}

function explainItemRule(item: ItemDefinition, buyer: BuyerTraits | undefined): BothTexts {
  const { name } = item;
  if (item.category === 'trinket') {
    return item.minLevel
      ? {
          zh: `已佩戴该饰品或未达 Lv.${item.minLevel}`,
          en: `You wear it already, or are below level ${item.minLevel}`,
        }
      : { zh: `已佩戴【${name}】`, en: `You already wear ${englishName(item)}` };
  }
  if (item.category === 'enchant') {
    return {
      zh: `需先拥有二级鞋且未重复附魔【${name}】`,
      en: `${englishName(item)} needs finished boots without it`,
    };
  }
  const bar = buyer && findPurchaseBar(item, buyer);
  if (bar === 'questGivenUp') return explainLostQuest(item);
  if (bar === 'needsSmite') {
    return { zh: `需携带【惩戒】才可购买【${name}】`, en: `${englishName(item)} needs Smite` };
  }
  if (bar === 'forbidsSmite') {
    return { zh: `携带【惩戒】时不可购买【${name}】`, en: `You can't buy ${englishName(item)} with Smite` };
  }
  if (item.limitGroup) {
    return {
      zh: `同类限购冲突，无法购买【${name}】`,
      en: `${englishName(item)} clashes with an item you own`,
    };
  }
  return { zh: `当前条件不满足，无法购买【${name}】`, en: `You can't buy ${englishName(item)} now` };
}

/** Whoever sells the item of the support quest gives up the quest. */
export function explainLostQuest(item: ItemDefinition): BothTexts {
  return {
    zh: `已出售过辅助任务装备，本局不能再购买【${item.name}】`,
    en: `You sold your quest item, so ${englishName(item)} is gone for this match`,
  };
}

function englishName({ nameEn, name }: ItemDefinition): string {
  return nameEn || name;
}
