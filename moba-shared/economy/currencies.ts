/**
 * Defines the economy's currencies as a literal list of ids, a display record for each id, and a
 * runtime check for unknown values. The CurrencyId type is derived from the list, and CURRENCIES
 * is a Record over that type, so an id added to the list fails to compile until it has a record
 * too. Balances are plain amounts by id.
 */
export const CURRENCY_IDS = ['spirit_stone', 'jade', 'coupon'] as const;
export type CurrencyId = (typeof CURRENCY_IDS)[number];

/** Non-negative integers; missing currencies count as 0. */
export type CurrencyBalances = Readonly<Partial<Record<CurrencyId, number>>>;

export interface CurrencyDef {
  readonly id: CurrencyId;
  readonly nameZh: string;
  readonly nameEn: string;
  /** One character. */
  readonly shortZh: string;
  readonly shortEn: string;
  /** An older name that some descriptions and messages still use. */
  readonly aliasZh: string;
  readonly color: string;
  /** Where the currency comes from, in one line. */
  readonly obtainHintZh: string;
  readonly obtainHintEn: string;
}

export const CURRENCIES: Readonly<Record<CurrencyId, CurrencyDef>> = {
  spirit_stone: {
    id: 'spirit_stone',
    nameZh: '金币',
    shortZh: '金',
    aliasZh: '灵石',
    nameEn: 'Gold',
    shortEn: 'G',
    color: '#fbbf24',
    obtainHintZh: '对局结算、每日任务、签到与观看激励广告获取',
    obtainHintEn: 'Earned from matches, tasks, check-in, and rewarded ads',
  },
  jade: {
    id: 'jade',
    nameZh: '钻石',
    shortZh: '钻',
    aliasZh: '灵玉',
    nameEn: 'Diamonds',
    shortEn: 'D',
    color: '#38bdf8',
    obtainHintZh: '排位周常、成就奖励、活动与观看激励广告获取',
    obtainHintEn: 'Earned from ranked, achievements, events, and rewarded ads',
  },
  coupon: {
    id: 'coupon',
    nameZh: '点券',
    shortZh: '券',
    aliasZh: '点券',
    nameEn: 'Vouchers',
    shortEn: 'V',
    color: '#f59e0b',
    obtainHintZh: '活动赠送、看广告领点券与邮件福利获取',
    obtainHintEn: 'Earned via events, rewarded ads, and gifts',
  },
};

/**
 * Object.hasOwn accepts only the keys written in CURRENCIES. A check with the in operator would
 * also accept inherited names such as 'constructor' or 'toString'.
 */
export function isCurrencyId(value: unknown): value is CurrencyId {
  return typeof value === 'string' && Object.hasOwn(CURRENCIES, value);
}
