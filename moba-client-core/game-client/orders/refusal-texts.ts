import {
  explainClosedShop,
  explainLimit,
  explainPoverty,
  explainPurchaseBar,
  explainWornTrinket,
  FULL_BAG,
  isShopLeftForGood,
  namesInText,
  type ShopSurroundings,
} from '#client/game-client/orders/purchase-obstacles';
import type { MessagePair } from '#client/game-client/player-messages';
import { SPELL_PARAMS } from '#core/content/catalogs/spell-catalog';
import { type BuyerTraits, findPurchaseBar } from '#core/content/items/purchase-rules';
import type { ItemDefinition } from '#core/model/items';
import type { BattleHudToast } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CmdRejectCode } from '#shared/wire/wire-enums';

/** The message for a refused order. */
export interface Refusal extends MessagePair {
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
  // For example a recall by its key, which has no button there.
  [CmdRejectCode.ForbiddenMode, refusal('此模式下不可使用', 'Not possible in this mode', 'info', 1300)],
  [CmdRejectCode.NotOwned, refusal('该栏位没有装备', 'No item in that slot', 'info', 1300)],
  // The player already sees and hears the ping, and would believe that the team does, too.
  [
    CmdRejectCode.PingLimit,
    refusal('信号过于频繁，队友未收到', 'Too many pings. Nobody saw it.', 'info', 1300),
  ],
  [CmdRejectCode.WardLimit, refusal('守卫数量已达上限', "You can't place more wards", 'warn', 1500)],
]);

const { minHeroLevel, unlockSec } = SPELL_PARAMS.s_tp;

export const TELEPORT_LOCKED = refusal(
  `传送需 ${minHeroLevel} 级且开局满 ${unlockSec / 60} 分钟`,
  `Teleport unlocks at level ${minHeroLevel} and ${unlockSec / 60}:00`,
  'warn',
  2200,
);

export const RANK_LOCKED = refusal(
  '等级不足，该技能暂不能升级',
  "You can't raise this skill yet",
  'warn',
  1700,
);

export const EMOTE_LOCKED = refusal('当前状态无法做表情动作', "You can't emote right now", 'warn', 1400);

export const WITHOUT_ACTIVE = refusal(
  '该装备无需使用，持有即生效',
  'This item works by itself',
  'info',
  1300,
);

const BEHIND_TURRET = refusal(
  '目标建筑受护阵保护，需先摧毁外塔',
  'Protected. Destroy the turret in front of it first.',
  'info',
  1350,
);
const BEHIND_INHIBITOR = refusal(
  '目标建筑受护阵保护，需先摧毁高地水晶',
  'Protected. Destroy an inhibitor first.',
  'info',
  1350,
);

/** Tells what must fall before any of these structures can be attacked. */
export function explainProtection(structures: readonly InterpolatedUnit[]): Refusal {
  // An inhibitor that was restored protects the turrets of the nexus again.
  const guards = structures.filter(({ kind }) => kind !== 'nexus');
  const isLastLine = guards.length > 0 && guards.every(({ turretTier }) => turretTier === 'nexus');
  return isLastLine ? BEHIND_INHIBITOR : BEHIND_TURRET;
}

function refusal(zh: string, en: string, tone: Refusal['tone'], durationMs: number): Refusal {
  return { zh, en, tone, durationMs };
}

/** Only the shop refuses with these codes. */
export const SHOP_CODES: ReadonlySet<number> = new Set([
  CmdRejectCode.NotInShop,
  CmdRejectCode.NoGold,
  CmdRejectCode.InvFull,
  CmdRejectCode.UndoEmpty,
]);

/**
 * The reason for the shop's refusal. The item is the requested one, if any. Why a hero cannot buy an item is told
 * in the words of the shop's window.
 */
export function explainShopRefusal(
  code: number,
  item: ItemDefinition | undefined,
  { buyer, ...surroundings }: ShopSurroundings & { buyer: BuyerTraits | undefined },
): MessagePair {
  switch (code) {
    case CmdRejectCode.NotInShop:
      return explainClosedShop(isShopLeftForGood(surroundings));
    case CmdRejectCode.NoGold:
      return explainPoverty(item);
    case CmdRejectCode.InvFull:
      return FULL_BAG;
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

function explainItemRule(item: ItemDefinition, buyer: BuyerTraits | undefined): MessagePair {
  const { zh, en } = namesInText(item);
  if (item.category === 'trinket') {
    return item.minLevel
      ? {
          zh: `已佩戴该饰品或未达 Lv.${item.minLevel}`,
          en: `You wear it already, or are below level ${item.minLevel}`,
        }
      : explainWornTrinket(item);
  }
  if (item.category === 'enchant') {
    return { zh: `需先拥有二级鞋且未重复附魔${zh}`, en: `${en} goes on finished boots that lack it` };
  }
  const bar = buyer && findPurchaseBar(item, buyer);
  if (bar) return explainPurchaseBar(bar, item);
  if (item.limitGroup) return explainLimit(item, item.limitGroup);
  return { zh: `当前条件不满足，无法购买${zh}`, en: `You can't buy ${en} now` };
}
