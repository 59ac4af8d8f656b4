/*
 * Turns currencies, rewards and purchase limits into text in Chinese or English, and picks the
 * picture for a product. The functions keep no state and depend only on their arguments and fixed
 * tables.
 */
import type { ShopProduct } from '#shared/account-api/store';
import { CURRENCIES, isCurrencyId } from '#shared/economy/currencies';
import { formatRewardLabel } from '#shared/economy/reward-grants';

export function currencyDisplayName(currency: string, zh = true): string {
  // An unknown currency is shown by its raw id instead of failing.
  if (!isCurrencyId(currency)) return currency;
  if (!zh) return CURRENCIES[currency].nameEn;
  return currency === 'coupon' ? '活动点券' : CURRENCIES[currency].nameZh;
}

export function formatRewards(grants: ShopProduct['grants'], zh: boolean, separator = '、'): string {
  return grants.map((grant) => formatRewardLabel(grant, zh)).join(separator);
}

const PERIOD_WORDS = new Map([
  ['day', { zh: '今日剩余', en: 'Left today' }],
  ['week', { zh: '本周剩余', en: 'Left this week' }],
]);

/**
 * With 2 of 5 bought the result is "Left today 3/5"; with 7 bought it stays at 0/5. An unlisted
 * period gets the general word for a limit.
 */
export function purchaseLimitLabel(period: string, bought: number, count: number, zh: boolean): string {
  const words = PERIOD_WORDS.get(period) ?? { zh: '限购', en: 'Limit' };
  return `${words[zh ? 'zh' : 'en']} ${Math.max(0, count - bought)}/${count}`;
}

const CURRENCY_CHESTS = { spirit_stone: 'spirit_chest', jade: 'diamond_chest', coupon: 'coupon_gift_box' };

/** The item whose picture is shown for a product: the first thing that it contains. */
export function productIconId({ grants: [first] }: Pick<ShopProduct, 'grants'>): string {
  // A product without contents still needs a picture.
  if (!first) return 'spirit_chest';
  if (first.type === 'currency') return CURRENCY_CHESTS[first.currency];
  return first.type === 'item' ? first.id : 'hero_choice_pack';
}
