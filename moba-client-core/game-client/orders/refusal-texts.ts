/*
 * Holds the texts for refused orders and picks the fitting one where a code alone is too vague.
 * Ordinary codes are looked up in a table whose entries also carry tone and duration. Shop
 * refusals are worded from the code, the requested item and the state of the client, and come back
 * as a bare pair of texts, so the caller supplies the style. The wording for distance and full
 * stacks relies on the same helpers that explain obstacles before a purchase.
 */
import type { GameClient } from '#client/game-client/game-client';
import {
  explainFullStack,
  isShopLeftForGood,
  itemNames,
  SHOP_LEFT_FOR_GOOD,
  type ShopSurroundings,
} from '#client/game-client/orders/purchase-obstacles';
import type { MessagePair } from '#client/game-client/player-messages';
import { getItemNumericId } from '#core/catalogs/item-catalog';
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
  [CmdRejectCode.NoResource, refusal('法力/能量不足', 'Not enough mana/energy', 'error', 1650)],
  [CmdRejectCode.Cooldown, refusal('技能冷却中', 'Ability on cooldown', 'info', 1300)],
  [CmdRejectCode.NoTarget, refusal('射程内无有效目标', 'No valid target in range', 'warn', 1550)],
  [CmdRejectCode.NotVisible, refusal('目标已进入迷雾', 'Target entered fog of war', 'info', 1300)],
  [CmdRejectCode.RateLimited, refusal('操作过于频繁', 'Actions too frequent', 'info', 1100)],
  [CmdRejectCode.OutOfRange, refusal('目标超出施法距离', 'Target out of range', 'warn', 1550)],
  [CmdRejectCode.NotLearned, refusal('请先学习该技能', 'Learn this ability first', 'warn', 1550)],
  [CmdRejectCode.InvalidState, refusal('当前状态无法施放', 'Cannot cast right now', 'warn', 1400)],
  [CmdRejectCode.Dead, refusal('已阵亡，无法操作', 'Unavailable while dead', 'warn', 1400)],
  // For example a recall by its key, which has no button there.
  [CmdRejectCode.ForbiddenMode, refusal('此模式下不可使用', 'Not possible in this mode', 'info', 1300)],
  [CmdRejectCode.WardLimit, refusal('守卫数量已达上限', 'Ward limit reached', 'warn', 1500)],
]);

/**
 * This and the next text replace the general one for `InvalidState` when a skill could not be
 * raised: here the hero's level is too low, there no rank is left.
 */
export const RANK_LOCKED = refusal(
  '等级不足，该技能暂不能升级',
  "You can't raise this skill yet",
  'warn',
  1700,
);
export const RANK_MAXED = refusal('该技能已满级', 'Skill already maxed', 'warn', 1700);

export const EMOTE_REFUSED = refusal('当前状态无法做表情动作', "You can't emote right now", 'warn', 1400);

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
  // The length check matters because `every` is true for an empty list. A nexus with its own
  // turrets gives the hint about the inhibitor, while a nexus alone, or any turret of another tier
  // in the list, gives the one about the turret in front.
  const isLastLine = guards.length > 0 && guards.every(({ turretTier }) => turretTier === 'nexus');
  return isLastLine ? BEHIND_INHIBITOR : BEHIND_TURRET;
}

/**
 * Has to stay a function declaration: the constants above call it while the module loads, and a
 * `const` arrow function would not be initialised yet.
 */
function refusal(zh: string, en: string, tone: Refusal['tone'], durationMs: number): Refusal {
  return { zh, en, tone, durationMs };
}

/** Only the shop refuses with these codes. */
export const SHOP_CODES: ReadonlySet<number> = new Set([
  CmdRejectCode.NotInShop,
  CmdRejectCode.NoGold,
  CmdRejectCode.InvFull,
  CmdRejectCode.NotOwned,
  CmdRejectCode.UndoEmpty,
]);

/**
 * Sends the player back to the fountain only if shopping there is still possible. A ring with
 * `phaseIndex` 2 gives the message about dying, and one with 1 does so only if the mode itself
 * locks the shop.
 */
export function explainDistance(surroundings: ShopSurroundings): MessagePair {
  return isShopLeftForGood(surroundings)
    ? SHOP_LEFT_FOR_GOOD
    : { zh: '需在泉水商店范围内购买', en: 'Return to fountain to shop' };
}

/** The reason for the shop's refusal. The item is the requested one, if any. */
export function explainShopRefusal(
  code: number,
  item: ItemDefinition | undefined,
  client: GameClient,
): MessagePair {
  switch (code) {
    case CmdRejectCode.NotInShop:
      // The client itself serves as the surroundings, so it must keep offering `modeId` and
      // `royaleZone`.
      return explainDistance(client);
    case CmdRejectCode.NoGold:
      return item
        ? { zh: `金币不足，无法购买【${item.name}】`, en: `Not enough gold for ${item.nameEn || item.name}` }
        : { zh: '金币不足，无法购买', en: 'Not enough gold' };
    case CmdRejectCode.InvFull: {
      // The bag holds numeric ids, hence the conversion below. If the bag is unknown, the general
      // text about a full inventory is used.
      const held = client.session.getSelfHeroHudDetail()?.items;
      // One more of an item that is already stacked needs no slot, so it is the stack that is full.
      return item && item.maxStack > 1 && held?.includes(getItemNumericId(item.id))
        ? explainFullStack(item)
        : { zh: '装备栏已满 (6/6)，请先出售或合成', en: 'Inventory full (6/6)' };
    }
    case CmdRejectCode.NotOwned:
      return { zh: '该栏位无可出售装备', en: 'No item in that slot' };
    case CmdRejectCode.UndoEmpty:
      return { zh: '没有可撤销的交易记录', en: 'Nothing to undo' };
    default:
      // Any other code does not say which rule was broken, so the reason is inferred from the
      // item.
      return item ? explainItemRule(item) : { zh: '当前无法完成商店操作', en: 'Shop action unavailable' };
  }
}

/**
 * Names the likeliest rule from the properties of the item, and the first match wins. An item that
 * needs Smite and also has a limit group is explained by Smite, so moving a line changes the
 * message. The texts for trinkets and enchants name two possible causes, since the item alone does
 * not tell which applies.
 */
function explainItemRule(item: ItemDefinition): MessagePair {
  const { zh, en } = itemNames(item);
  if (item.category === 'trinket') {
    return {
      zh: item.minLevel ? `已佩戴该饰品或未达 Lv.${item.minLevel}` : `已佩戴【${zh}】`,
      en: 'Trinket already equipped or level too low',
    };
  }
  if (item.category === 'enchant')
    return { zh: `需先拥有二级鞋且未重复附魔【${zh}】`, en: 'Requires T2 Boots or already enchanted' };
  if (item.requiresSmite) return { zh: `需携带【惩戒】才可购买【${zh}】`, en: `Requires Smite to buy ${en}` };
  if (item.forbidsSmite) return { zh: `携带【惩戒】时不可购买【${zh}】`, en: `Cannot buy ${en} with Smite` };
  if (item.limitGroup) return { zh: `同类限购冲突，无法购买【${zh}】`, en: 'Unique item limit reached' };
  // Reached if the item carries none of the restrictions above.
  return { zh: `当前条件不满足，无法购买【${zh}】`, en: `Cannot purchase ${en}` };
}
