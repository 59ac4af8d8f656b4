/*
 * Models a reward as a list of parts, each a currency or an item, told apart by `type`. Small
 * constructor functions build the parts, `addGrants` books the currency parts onto balances, and
 * `formatRewardLabel` turns one part into display text. The label function accepts a looser shape
 * than `RewardGrant`, because its input may come from a server that knows more kinds of reward. It
 * therefore falls back to raw ids, where `addGrants` relies on the strict types.
 */
import { CURRENCIES, type CurrencyBalances, type CurrencyId, isCurrencyId } from '#shared/economy/currencies';

/** One part of a reward. Amounts are positive integers; lists are shown in this order. */
export type RewardGrant = CurrencyGrant | ItemGrant;

export interface CurrencyGrant {
  readonly type: 'currency';
  readonly currency: CurrencyId;
  readonly amount: number;
}

export interface ItemGrant {
  readonly type: 'item';
  readonly id: string;
  readonly amount: number;
}

/**
 * The currency id behind gold is `spirit_stone`, so `gold(3000)` raises that balance. Like the
 * other constructors, it doesn't check the amount; keeping it a positive integer is up to the
 * caller.
 */
export const gold = (amount: number): CurrencyGrant => ({
  type: 'currency',
  currency: 'spirit_stone',
  amount,
});
export const jade = (amount: number): CurrencyGrant => ({ type: 'currency', currency: 'jade', amount });
export const coupons = (amount: number): CurrencyGrant => ({ type: 'currency', currency: 'coupon', amount });
export const item = (id: string, amount: number): ItemGrant => ({ type: 'item', id, amount });

/** A copy of the balances plus the currencies in the list. */
export function addGrants(balances: CurrencyBalances, grants: readonly RewardGrant[]): CurrencyBalances {
  // The copy leaves the caller's balances as they were.
  const sums = { ...balances };
  for (const grant of grants) {
    // Item parts are skipped, so whoever calls this has to hand out the items separately. A
    // missing balance counts as 0, and repeated currencies add up: 5 jade plus `jade(10)` twice
    // gives 25.
    if (grant.type === 'currency') sums[grant.currency] = (sums[grant.currency] ?? 0) + grant.amount;
  }
  return sums;
}

/** The names of these goods in lists of rewards. */
export const REWARD_ITEM_NAMES: ReadonlyMap<string, { readonly zh: string; readonly en: string }> = new Map([
  ['hero_fragment', { zh: '英雄碎片', en: 'Hero Frag' }],
  ['skin_fragment', { zh: '皮肤碎片', en: 'Skin Frag' }],
  ['honor_crystal', { zh: '瑶光水晶', en: 'Honor Crystal' }],
  ['king_crystal', { zh: '星耀水晶', en: 'Star Crystal' }],
  ['gold_double', { zh: '双倍金币卡(1日)', en: '2x Gold Card' }],
  ['double_stone_card', { zh: '双倍金币卡(1日)', en: '2x Gold Card' }],
  ['exp_double', { zh: '双倍经验卡(1日)', en: '2x EXP Card' }],
  ['rename_card', { zh: '改名卡', en: 'Rename Card' }],
  ['forget_potion', { zh: '忘忧水', en: 'Forget Potion' }],
  ['rank_protect_card', { zh: '排位保星卡', en: 'Rank Protect Card' }],
  ['rune_page_slot', { zh: '命符页扩展', en: 'Rune Page Slot' }],
  ['spirit_chest', { zh: '金币宝箱', en: 'Gold Chest' }],
  ['diamond_chest', { zh: '钻石礼匣', en: 'Diamond Chest' }],
  ['coupon_gift_box', { zh: '活动点券礼盒', en: 'Voucher Gift Box' }],
  ['fragment_pack', { zh: '双碎片补给箱', en: 'Fragment Box' }],
  ['ad_free_card_3d', { zh: '免广告畅玩卡(3日)', en: 'Ad-Free Pass (3d)' }],
  ['speaker_horn', { zh: '全服传音喇叭', en: 'Realm Horn' }],
  ['hero_choice_pack', { zh: '英雄自选礼包', en: 'Hero Choice Pack' }],
  ['hero_trial_pk_jianxian', { zh: '玄霄英雄体验卡(3日)', en: 'Xuanxiao Hero Trial (3d)' }],
  ['hero_trial_vagner', { zh: '瓦格纳英雄体验卡(3日)', en: 'Vagner Hero Trial (3d)' }],
  ['hero_trial_lyra', { zh: '莱拉英雄体验卡(3日)', en: 'Lyra Hero Trial (3d)' }],
  ['hero_trial_lan_zephyr', { zh: '岚英雄体验卡(3日)', en: 'Lan Hero Trial (3d)' }],
  ['attack_speed', { zh: '攻速符文碎片', en: 'Attack Speed Shard' }],
  ['frame_season_gold', { zh: '赛季鎏金头像框', en: 'Gilded Season Frame' }],
  ['frame_season_star', { zh: '赛季星辉头像框', en: 'Starlit Season Frame' }],
  ['frame_season_dujie', { zh: '赛季渡劫头像框', en: 'Tribulation Season Frame' }],
  ['frame_bond', { zh: '鎏金仙缘头像框', en: 'Gilded Bond Frame' }],
]);

/**
 * A reward as sent by a server, which may contain types, currencies or items that this client does not
 * know.
 */
interface AnyGrant {
  readonly type: string;
  readonly id?: string;
  readonly currency?: string;
  readonly amount?: number;
}

/** For example "金币×3000", "3000 Gold" or "Rename Card×1". Unknown ids are shown as they are. */
export function formatRewardLabel(grant: AnyGrant, zh = true): string {
  const { type, id = '', currency = '', amount = 0 } = grant;
  // Looked up before the type is checked, since parts of an unknown type are also shown by this
  // name.
  const name = REWARD_ITEM_NAMES.get(id)?.[zh ? 'zh' : 'en'] ?? id;
  if (type === 'item') return `${name}×${amount}`;
  // The amount is left out for an unknown type; without an id the label is empty.
  if (type !== 'currency') return name;
  // Must come before the lookup in `CURRENCIES`, which would have no names to destructure for an
  // unknown id. An unknown currency "ruby" with amount 5 gives "ruby×5" in both languages.
  if (!isCurrencyId(currency)) return `${currency}×${amount}`;
  const { nameZh, nameEn } = CURRENCIES[currency];
  return zh ? `${nameZh}×${amount}` : `${amount} ${nameEn}`;
}
