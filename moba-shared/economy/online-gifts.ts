import { coupons, gold, item, jade, type RewardGrant } from '#shared/economy/reward-grants';

export interface OnlineTimeGift {
  readonly id: string;
  /** Minutes online during the economy day required for the gift. */
  readonly minutes: number;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly rewards: readonly RewardGrant[];
}

export const ONLINE_TIME_GIFTS: readonly OnlineTimeGift[] = [
  { id: 'online_5m', minutes: 5, nameZh: '在线 5 分钟礼', nameEn: '5 Min Online Gift', rewards: [gold(150)] },
  {
    id: 'online_15m',
    minutes: 15,
    nameZh: '在线 15 分钟礼',
    nameEn: '15 Min Online Gift',
    rewards: [jade(25)],
  },
  {
    id: 'online_30m',
    minutes: 30,
    nameZh: '在线 30 分钟礼',
    nameEn: '30 Min Online Gift',
    rewards: [gold(300), jade(35)],
  },
  {
    id: 'online_60m',
    minutes: 60,
    nameZh: '在线 60 分钟满勤礼',
    nameEn: '60 Min Online Grand Gift',
    rewards: [coupons(20), item('hero_fragment', 3)],
  },
];

export interface OnlineGiftTiers {
  todayKey: string;
  elapsedMinutes: number;
  tiers: (OnlineTimeGift & { reached: boolean; claimed: boolean; remainingMinutes: number })[];
}

/**
 * State of one day. The time starts when the player first looks at the gifts that day, and continues while
 * offline.
 */
export interface OnlineGiftDay {
  dayKey: string;
  sessionStartAt: number;
  claimedOnlineIds: readonly string[];
}

/** Makes the first gift available immediately. */
const HEAD_START_MINUTES = 5;

export function onlineGiftTiersOf(day: OnlineGiftDay, now: number): OnlineGiftTiers {
  const elapsedMinutes = Math.max(0, Math.floor((now - day.sessionStartAt) / 60_000)) + HEAD_START_MINUTES;
  const tiers = ONLINE_TIME_GIFTS.map((gift) => ({
    ...gift,
    reached: elapsedMinutes >= gift.minutes,
    claimed: day.claimedOnlineIds.includes(gift.id),
    remainingMinutes: Math.max(0, gift.minutes - elapsedMinutes),
  }));
  return { todayKey: day.dayKey, elapsedMinutes, tiers };
}
