/*
 * Holds the shop's catalogue as plain data and works out from which moment purchases count towards
 * a pack's limit. Each pack links a price in one currency to the list of rewards that a purchase
 * yields, built with the constructors for reward parts. The limit gives a period and a count;
 * `limitPeriodStart` turns the period into a start time, from which past purchases are to be
 * counted and compared with that count. Nothing here charges, grants or counts anything itself.
 */
import type { CurrencyId } from '#shared/economy/currencies';
import { economyDayStart, economyWeekStart } from '#shared/economy/economy-day';
import { gold, item, type RewardGrant } from '#shared/economy/reward-grants';

export interface ShopPack {
  /**
   * Identifies the offer and not the good: `rename_card` and `rename_card_jade` both grant the
   * item `rename_card`. Pack ids and item ids are separate sets, even where the same text occurs
   * in both.
   */
  readonly id: string;
  readonly name: string;
  /**
   * Free text that repeats amounts and limits from the fields below. Nothing keeps the two in
   * step, so a change to `grants` or `limit` usually needs a change here too.
   */
  readonly desc: string;
  /** A single good, or a set of several. */
  readonly category: 'item' | 'pack';
  /**
   * The price of one purchase of the whole pack, however many units `grants` contains.
   */
  readonly price: { readonly currency: CurrencyId; readonly amount: number };
  /**
   * What one purchase yields. Several units of one good are a single entry with a higher amount,
   * as in `item('speaker_horn', 5)`.
   */
  readonly grants: readonly RewardGrant[];
  /** Can be bought any number of times if absent. */
  readonly limit?: PurchaseLimit;
  readonly onShelf: boolean;
}

/** The number of purchases an account can make per period. */
export interface PurchaseLimit {
  readonly period: 'day' | 'week' | 'forever';
  /**
   * Counts purchases, not units: `speaker_horn_stone` allows 3 purchases a day with 5 horns each,
   * so up to 15 horns a day.
   */
  readonly count: number;
}

/** Start of the period for which purchases are counted. */
export function limitPeriodStart(limit: PurchaseLimit | undefined, now: number): number {
  // Day and week boundaries come from the shared economy calendar, so `now` has to be in the form
  // that those functions expect.
  if (limit?.period === 'day') return economyDayStart(now);
  // Both "forever" and a missing limit give 0, the earliest start, so no purchase is left out for
  // its age. The result alone can't tell the two apart: the caller must still look at `limit` to
  // know whether there is a maximum.
  return limit?.period === 'week' ? economyWeekStart(now) : 0;
}

/**
 * The category follows the number of entries in `grants`: packs with one entry are "item", even
 * with several units such as 3 cards, and those with two or three entries are "pack". Limits are
 * set per offer, so a good sold for several currencies has several: `rune_page_slot` has 17 for
 * coupons, 17 for gold and 14 for jade. The items `gold_double` and `double_stone_card` have the
 * same display name but different ids, so they can't be swapped freely.
 */
export const SHOP_PACKS: readonly ShopPack[] = [
  {
    id: 'daily_stone_pack',
    name: '每日金币补给（点券）',
    desc: '3000 金币（灵石），每日限购 1 次',
    category: 'item',
    price: { currency: 'coupon', amount: 60 },
    grants: [gold(3000)],
    limit: { period: 'day', count: 1 },
    onShelf: true,
  },
  {
    id: 'daily_gold_jade_pack',
    name: '每日金币补给（钻石）',
    desc: '1200 金币（灵石），每日限购 2 次',
    category: 'item',
    price: { currency: 'jade', amount: 35 },
    grants: [gold(1200)],
    limit: { period: 'day', count: 2 },
    onShelf: true,
  },
  {
    id: 'rename_card',
    name: '改名卡',
    desc: '修改一次大区角色名称',
    category: 'item',
    price: { currency: 'coupon', amount: 120 },
    grants: [item('rename_card', 1)],
    onShelf: true,
  },
  {
    id: 'rename_card_jade',
    name: '改名卡（钻石特惠）',
    desc: '使用钻石优惠购买改名卡，每周限购 1 次',
    category: 'item',
    price: { currency: 'jade', amount: 180 },
    grants: [item('rename_card', 1)],
    limit: { period: 'week', count: 1 },
    onShelf: true,
  },
  {
    id: 'rune_page_slot',
    name: '命符页扩展（点券）',
    desc: '永久增加 1 个命符/铭文页槽位',
    category: 'item',
    price: { currency: 'coupon', amount: 150 },
    grants: [item('rune_page_slot', 1)],
    limit: { period: 'forever', count: 17 },
    onShelf: true,
  },
  {
    id: 'rune_page_slot_stone',
    name: '命符页扩展（金币）',
    desc: '使用金币永久增加 1 个命符/铭文页槽位',
    category: 'item',
    price: { currency: 'spirit_stone', amount: 6300 },
    grants: [item('rune_page_slot', 1)],
    limit: { period: 'forever', count: 17 },
    onShelf: true,
  },
  {
    id: 'rune_page_slot_jade',
    name: '命符页扩展（钻石）',
    desc: '使用钻石永久增加 1 个命符/铭文页槽位',
    category: 'item',
    price: { currency: 'jade', amount: 280 },
    grants: [item('rune_page_slot', 1)],
    limit: { period: 'forever', count: 14 },
    onShelf: true,
  },
  {
    id: 'double_stone_card_week',
    name: '双倍金币卡礼包（周）',
    desc: '3 张 1 日双倍金币卡，每周限购 1 次',
    category: 'item',
    price: { currency: 'jade', amount: 90 },
    grants: [item('double_stone_card', 3)],
    limit: { period: 'week', count: 1 },
    onShelf: true,
  },
  {
    id: 'gold_double_1d',
    name: '双倍金币卡（1日）',
    desc: '激活后 24 小时内联网对局结算金币翻倍',
    category: 'item',
    price: { currency: 'jade', amount: 45 },
    grants: [item('gold_double', 1)],
    limit: { period: 'day', count: 2 },
    onShelf: true,
  },
  {
    id: 'exp_double_1d',
    name: '双倍经验卡（1日）',
    desc: '激活后 24 小时内对局账号经验翻倍',
    category: 'item',
    price: { currency: 'spirit_stone', amount: 300 },
    grants: [item('exp_double', 1)],
    limit: { period: 'day', count: 2 },
    onShelf: true,
  },
  {
    id: 'forget_potion_jade',
    name: '忘忧水（战绩重置）',
    desc: '清空单个英雄的历史赛季战绩与胜率记录',
    category: 'item',
    price: { currency: 'jade', amount: 120 },
    grants: [item('forget_potion', 1)],
    limit: { period: 'week', count: 3 },
    onShelf: true,
  },
  {
    id: 'rank_protect_card_jade',
    name: '排位保星卡',
    desc: '排位赛落败时抵消一次掉星保护，每周限购 2 张',
    category: 'item',
    price: { currency: 'jade', amount: 150 },
    grants: [item('rank_protect_card', 1)],
    limit: { period: 'week', count: 2 },
    onShelf: true,
  },
  {
    id: 'spirit_chest_jade',
    name: '九霄金币匣',
    desc: '开启后获得 500 金币（灵石），每日限购 5 个',
    category: 'item',
    price: { currency: 'jade', amount: 25 },
    grants: [item('spirit_chest', 1)],
    limit: { period: 'day', count: 5 },
    onShelf: true,
  },
  {
    id: 'ad_free_card_3d',
    name: '免广告畅玩卡（3日·钻石）',
    desc: '激活后 3 天内免看广告直接领取全部广告福利奖励',
    category: 'item',
    price: { currency: 'jade', amount: 120 },
    grants: [item('ad_free_card_3d', 1)],
    limit: { period: 'week', count: 1 },
    onShelf: true,
  },
  {
    id: 'ad_free_card_coupon',
    name: '免广告畅玩卡（3日·点券）',
    desc: '激活后 3 天内免看广告直接领取全部广告福利奖励',
    category: 'item',
    price: { currency: 'coupon', amount: 60 },
    grants: [item('ad_free_card_3d', 1)],
    limit: { period: 'week', count: 2 },
    onShelf: true,
  },
  {
    id: 'speaker_horn_stone',
    name: '全服传音喇叭（×5）',
    desc: '在世界/大区频道发送高亮招募消息',
    category: 'item',
    price: { currency: 'spirit_stone', amount: 500 },
    grants: [item('speaker_horn', 5)],
    limit: { period: 'day', count: 3 },
    onShelf: true,
  },
  {
    id: 'starter_welfare_pack',
    name: '新手成长特惠包',
    desc: '含英雄自选大礼包×1、金币宝箱×2、双倍金币卡×2，永久限购 1 次',
    category: 'pack',
    price: { currency: 'jade', amount: 188 },
    grants: [item('hero_choice_pack', 1), item('spirit_chest', 2), item('gold_double', 2)],
    limit: { period: 'forever', count: 1 },
    onShelf: true,
  },
  {
    id: 'fragment_supply_pack',
    name: '每周碎片补给箱',
    desc: '含英雄碎片×10 + 皮肤碎片×10，加速兑换永久英雄与钻石，每周限购 2 次',
    category: 'pack',
    price: { currency: 'jade', amount: 120 },
    grants: [item('hero_fragment', 10), item('skin_fragment', 10)],
    limit: { period: 'week', count: 2 },
    onShelf: true,
  },
  {
    id: 'trial_mystery_box',
    name: '穹沙名侠体验双卡礼盒',
    desc: '含断江剑宗「玄霄」体验卡(3日)×1 + 奥术重铸者「瓦格纳」体验卡(3日)×1，金币直购',
    category: 'pack',
    price: { currency: 'spirit_stone', amount: 600 },
    grants: [item('hero_trial_pk_jianxian', 1), item('hero_trial_vagner', 1)],
    limit: { period: 'day', count: 2 },
    onShelf: true,
  },
];
