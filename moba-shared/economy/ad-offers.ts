/*
 * Defines what players get for watching videos: offers that are claimed one by one under a daily
 * limit, and milestone chests for the number watched in a day. All of it is plain data, so limits,
 * cooldowns and watch times are only stated here, not enforced. `MATCH_BONUS_OFFER_ID` ties the
 * one offer made after a match to its entry in the table.
 */
import { coupons, gold, item, jade, type RewardGrant } from '#shared/economy/reward-grants';

/** The reward for watching a video. The account server uses the same id for limits and cooldowns. */
export interface AdRewardOffer {
  readonly id: string;
  readonly titleZh: string;
  readonly titleEn: string;
  readonly descZh: string;
  readonly descEn: string;
  /**
   * Short label; there is only a Chinese one.
   */
  readonly badgeZh: string;
  /** Maximum number of claims per economy day. */
  readonly dailyLimit: number;
  readonly cooldownSec: number;
  /**
   * The table uses 12 for the coupons and 10 for the other offers.
   */
  readonly minWatchSec: number;
  /**
   * For a single claim: 20 coupons with a limit of 3 make 60 a day.
   */
  readonly rewards: readonly RewardGrant[];
  /**
   * Left out, not false, where it does not apply.
   */
  readonly featured?: boolean;
}

/** The only offer connected to a match. */
export const MATCH_BONUS_OFFER_ID = 'match_double_reward';

/** Chests for watching this many videos in an economy day. */
export const AD_MILESTONES: readonly { target: number; rewards: readonly RewardGrant[] }[] = [
  { target: 3, rewards: [jade(30)] },
  { target: 6, rewards: [coupons(50)] },
  { target: 10, rewards: [coupons(100)] },
];

/**
 * The descriptions state the amounts as text, so they have to change together with `rewards`. The
 * limits add up to 22 claims a day, or 17 without the match bonus, while the highest milestone
 * asks for 10 videos.
 */
export const AD_REWARD_OFFERS: readonly AdRewardOffer[] = [
  {
    id: 'daily_coupon_welfare',
    titleZh: '观看广告领活动点券',
    titleEn: 'Watch Ad for Bonus Vouchers',
    descZh: '观看激励影像即领 20 活动点券，积攒可直兑英雄与珍宝',
    descEn: 'Watch a rewarded video to claim 20 bonus Vouchers for heroes and items.',
    badgeZh: '免费点券',
    dailyLimit: 3,
    cooldownSec: 120,
    minWatchSec: 12,
    rewards: [coupons(20)],
    featured: true,
  },
  {
    id: 'daily_gold_supply',
    titleZh: '观看广告领金币补给',
    titleEn: 'Watch Ad for Gold Supply',
    descZh: '每日免费观看领 350 金币，轻松加速解锁全系神话神将',
    descEn: 'Claim 350 Gold per rewarded video to unlock more heroes.',
    badgeZh: '海量金币',
    dailyLimit: 5,
    cooldownSec: 60,
    minWatchSec: 10,
    rewards: [gold(350)],
  },
  {
    id: 'daily_diamond_supply',
    titleZh: '观看广告领钻石宝匣',
    titleEn: 'Watch Ad for Diamonds',
    descZh: '观看激励广告领取 45 钻石（灵玉），可用于兑换英雄与商城道具',
    descEn: 'Claim 45 Diamonds for heroes and shop items.',
    badgeZh: '免费钻石',
    dailyLimit: 4,
    cooldownSec: 90,
    minWatchSec: 10,
    rewards: [jade(45)],
  },
  {
    id: 'daily_fragment_box',
    titleZh: '观看广告领双碎片礼盒',
    titleEn: 'Watch Ad for Fragment Box',
    descZh: '每次观看赠双碎片各 3 枚，零元兑换永久神将与钻石',
    descEn: 'Earn 3 Hero Fragments + 3 Skin Fragments per rewarded video.',
    badgeZh: '碎片礼盒',
    dailyLimit: 3,
    cooldownSec: 90,
    minWatchSec: 10,
    rewards: [item('hero_fragment', 3), item('skin_fragment', 3)],
  },
  {
    id: MATCH_BONUS_OFFER_ID,
    titleZh: '战后额外补给',
    titleEn: 'Post-Match Bonus',
    descZh: '联网对局结算后一小时内可领 240 金币与 25 钻石，原结算奖励不变',
    descEn: 'Watch a post-match ad for +240 Gold and +25 Diamonds bonus.',
    badgeZh: '战后补给',
    dailyLimit: 5,
    cooldownSec: 30,
    minWatchSec: 10,
    rewards: [gold(240), jade(25)],
  },
  {
    id: 'hero_trial_unlock',
    titleZh: '观看广告领限定体验卡',
    titleEn: 'Watch Ad for Hero Trials',
    descZh: '领取玄霄、瓦格纳英雄体验卡各 1 张，每张可体验 3 天',
    descEn: 'Get 3-day hero trial cards for Xuanxiao and Vagner.',
    badgeZh: '限定体验',
    dailyLimit: 2,
    cooldownSec: 180,
    minWatchSec: 10,
    rewards: [item('hero_trial_pk_jianxian', 1), item('hero_trial_vagner', 1)],
  },
];
