/*
 * Holds the fixed content of the events: missions that earn tokens, shop offers that cost them,
 * candidates for a skin vote, and weekend buffs. There is no logic here; the token event combines
 * missions and offers with a player's RewardBook. Their ids become claim keys there, so renaming
 * one makes it claimable again within the current period, and using one twice merges two claims.
 */
import type { CurrencyId } from '#shared/economy/currencies';
import type { TaskEvent } from '#shared/economy/progression';

export interface MissionRule {
  id: string;
  group: 'daily' | 'accelerated';
  title: string;
  desc: string;
  /** The required action; without one, taking part is enough. */
  action?: TaskEvent | 'share';
  target: number;
  tokens: number;
  /**
   * Paid when the mission is claimed, even if its tokens are cut by the cap.
   */
  bonus?: { kind: 'item'; id: string; amount: number; name: string };
}

export type OfferRule = {
  id: string;
  name: string;
  /**
   * Has no effect on the default prize for a hero, which is granted by its id alone.
   */
  amount: number;
  /**
   * Tokens for a single exchange.
   */
  cost: number;
  /**
   * Exchanges allowed per round of two weeks.
   */
  limit: number;
  featured?: boolean;
} & ({ kind: 'currency'; targetId: CurrencyId } | { kind: 'hero' | 'item'; targetId: string });

/**
 * tokenId is also the name of the tally that holds the balance, so a new value would leave
 * existing balances behind. tokenCap limits what is held at one time, not the total earned;
 * spending makes room again.
 */
export const HERO_PARTY_EVENT = {
  id: 'hero_party_free_skin',
  title: '全英雄狂欢 · 免费送英雄',
  subtitle: '参与每日对局集结星辰币，免费兑换精选英雄与英雄自选礼包！',
  tokenId: 'hero_party_token',
  tokenName: '星辰币',
  tokenCap: 1200,
};

/**
 * The daily missions give 40 + 60 + 20 = 120 tokens a day, and the accelerated one gives 180 once
 * per round. Over 14 days that is 14 * 120 + 180 = 1860, more than tokenCap, so a player starting
 * from zero has to spend in between to receive all of it.
 */
export const HERO_PARTY_MISSIONS: readonly MissionRule[] = [
  {
    id: 'hp_daily_login',
    group: 'daily',
    title: '每日登录九霄仙界',
    desc: '今日进入大厅即可领取星辰币',
    target: 1,
    tokens: 40,
  },
  {
    id: 'hp_daily_match',
    group: 'daily',
    title: '完成 1 场 5v5 或娱乐对局',
    desc: '匹配、排位或人机演武均可计入',
    action: 'match_played',
    target: 1,
    tokens: 60,
  },
  {
    id: 'hp_daily_share',
    group: 'daily',
    title: '邀道友同赴狂欢',
    desc: '分享一次活动链接',
    action: 'share',
    target: 1,
    tokens: 20,
  },
  {
    id: 'hp_acc_win3',
    group: 'accelerated',
    title: '累计赢得 3 场对战胜利',
    desc: '加速冲刺英雄大礼',
    action: 'match_won',
    target: 3,
    tokens: 180,
    bonus: { kind: 'item', id: 'skin_fragment', amount: 2, name: '皮肤碎片×2' },
  },
];

/**
 * Taking every offer up to its limit costs 600 + 3 * 120 + 5 * 60 + 200 + 5 * 80 = 1860 tokens,
 * exactly what all missions of one round give. Changing a cost, a limit or a mission's tokens
 * shifts this balance.
 */
export const HERO_PARTY_OFFERS: readonly OfferRule[] = [
  {
    id: 'ex_free_hero',
    name: '孙悟空·齐天大圣 (精选英雄)',
    kind: 'hero',
    targetId: 'wukong_jade',
    amount: 1,
    cost: 600,
    limit: 1,
    featured: true,
  },
  {
    id: 'ex_coupon_60',
    name: '活动点券×60（免费赠送）',
    kind: 'currency',
    targetId: 'coupon',
    amount: 60,
    cost: 120,
    limit: 3,
    featured: true,
  },
  {
    id: 'ex_jade_100',
    name: '钻石（灵玉）×100',
    kind: 'currency',
    targetId: 'jade',
    amount: 100,
    cost: 60,
    limit: 5,
  },
  {
    id: 'ex_hero_choice',
    name: '英雄自选大礼包',
    kind: 'item',
    targetId: 'hero_choice_pack',
    amount: 1,
    cost: 200,
    limit: 1,
  },
  {
    id: 'ex_skin_frag_10',
    name: '皮肤碎片×10',
    kind: 'item',
    targetId: 'skin_fragment',
    amount: 10,
    cost: 80,
    limit: 5,
  },
];

/** Given instead of the event's hero if the player already owns it. */
export const OWNED_HERO_SKIN_FRAGMENTS = 88;

export const SKIN_VOTE_GOLD = 50;

/** The base votes are only used for the demo on a device; the server starts at zero. */
export const SKIN_VOTE_CANDIDATES = [
  {
    heroId: 'pk_jianxian',
    skinId: 'pk_jianxian_classic',
    baseVotes: 54820,
    tagZh: '断江剑宗',
    tagEn: 'CLASSIC',
  },
  { heroId: 'vagner', skinId: 'vagner_classic', baseVotes: 51460, tagZh: '奥术重铸者', tagEn: 'FEATURED' },
  { heroId: 'lyra', skinId: 'lyra_classic', baseVotes: 49930, tagZh: '织星者', tagEn: 'FEATURED' },
] as const;

/** What the buffs give in a week at most. Each lasts one day. */
export const WEEKEND_BUFF_LIMITS = { extraGold: 2000, shieldedLosses: 2 };

/**
 * The descriptions repeat the weekly limits of 2000 and 2 from WEEKEND_BUFF_LIMITS as plain text,
 * so both places must be changed together.
 */
export const WEEKEND_BUFFS = [
  {
    id: 'buff_2x_stone',
    titleZh: '双倍灵石符',
    titleEn: '2x Spirit Stone Charm',
    badgeZh: '灵石翻倍',
    badgeEn: '2x STONES',
    descZh: '激活后 24 小时内联网 5v5 / 排位 / 乱斗对局结算灵石收益翻倍，每周最高累计 +2000 灵石。',
    descEn: 'Double Spirit Stone rewards across online matches for 24 hours (up to +2000 a week).',
    durationZh: '24 小时有效',
    iconId: 'gold_double_card',
  },
  {
    id: 'buff_2x_exp',
    titleZh: '双倍经验丹',
    titleEn: '2x Mastery Elixir',
    badgeZh: '经验翻倍',
    badgeEn: '2x EXP',
    descZh: '账号等级经验与神将熟练度同步双倍成长，助你快速达成紫标满级熟练度。',
    descEn: 'Double account XP and hero mastery points in every match.',
    durationZh: '24 小时有效',
    iconId: 'exp_double_card',
  },
  {
    id: 'buff_rank_shield',
    titleZh: '周末排位保星契',
    titleEn: 'Weekend Rank Shield',
    badgeZh: '败方保星',
    badgeEn: 'STAR GUARD',
    descZh: '开启后 24 小时内排位赛落败自动抵扣一次掉星（单周限 2 次生效）。',
    descEn: 'Protects your rank star on defeat for 24 hours, up to 2 times a week.',
    durationZh: '本周限生效 2 次',
    iconId: 'rank_protect_card',
  },
] as const;

export type WeekendBuff = (typeof WEEKEND_BUFFS)[number];
