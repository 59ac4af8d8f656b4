/*
 * Builds the guide to earning each currency, with descriptions that quote the actual reward
 * tables. When the module loads, the helpers at the end add up the tables by currency, the
 * constants keep those sums, and the guide's texts insert them. The helpers are function
 * declarations, so the constants can call them before they appear. The headlines in payoutZh and
 * payoutEn are fixed text instead, so a change to a table updates the descriptions but not the
 * headlines.
 */
import { ACTIVITY_CHESTS } from '#shared/economy/activity-chests';
import { AD_REWARD_OFFERS } from '#shared/economy/ad-offers';
import type { CurrencyId } from '#shared/economy/currencies';
import { GIFT_CODE_TABLE } from '#shared/economy/gift-codes';
import { MATCH_BONUS_CONFIG } from '#shared/economy/match-bonus';
import { ONLINE_TIME_GIFTS } from '#shared/economy/online-gifts';
import { MAX_ACCOUNT_LEVEL, PROGRESSION_CONFIG } from '#shared/economy/progression';
import type { RewardGrant } from '#shared/economy/reward-grants';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';

/** Where the button next to a source leads. */
export type EarnAction =
  'battle' | 'tasks_activity' | 'welfare_ads' | 'tasks_online' | 'cdk' | 'ranked' | 'tasks_event';

/** One way to earn a currency. */
export interface CurrencySourceEntry {
  /**
   * Must be unique within its list, as the view uses it as the React key. The test also finds
   * entries by it.
   */
  readonly id: string;
  /**
   * Repeats the key of the list that holds the entry; the view takes the panel's icon from here.
   */
  readonly currency: CurrencyId;
  readonly titleZh: string;
  readonly titleEn: string;
  /**
   * Written by hand, so it has to be adjusted together with the reward tables.
   */
  readonly payoutZh: string;
  readonly payoutEn: string;
  /**
   * Carries the computed amounts, where there are any, as plain digits, while the English text
   * groups them with commas.
   */
  readonly descZh: string;
  readonly descEn: string;
  readonly frequencyZh: string;
  readonly frequencyEn: string;
  /**
   * Passed on unchanged when the button is clicked. Several entries may share one action.
   */
  readonly action: EarnAction;
  readonly ctaZh: string;
  readonly ctaEn: string;
  /**
   * Gives the panel its emphasis and the button its jade variant; leaving it out counts as false.
   */
  readonly highlight?: boolean;
}

// The amounts in the texts come from the actual reward tables.
const { firstWinGold } = MATCH_BONUS_CONFIG;
/**
 * The cap quoted with these amounts limits the gold for playing and winning; the first win is paid
 * on top, as in the local match payout.
 */
const match = PROGRESSION_CONFIG.matchReward;
/**
 * Holds separate sums for daily and weekly tasks. Tasks of other periods are not in it, which is
 * why growth tasks and achievements are added up on their own below.
 */
const tasks = byPeriod(PROGRESSION_CONFIG.tasks);
const chests = byPeriod(ACTIVITY_CHESTS);
/**
 * Growth tasks and achievements are merged into one sum because the texts quote them together.
 */
const once = total(
  PROGRESSION_CONFIG.tasks.filter(({ period }) => period === 'growth' || period === 'achievement'),
);
/**
 * The sum over all level rewards, not the reward for one level. The test expects it to come to
 * 1,410 jade, 19,900 spirit_stone and 570 coupon.
 */
const levels = total(PROGRESSION_CONFIG.levelRewards);
/**
 * Assumes that every online gift of a day is claimed; the test expects 450 spirit_stone from them.
 */
const online = total(ONLINE_TIME_GIFTS);
/**
 * Adds up the whole table, so a new code raises the quoted sums at once. The test pins them at 376
 * jade and 90 coupon, and then has to change along with the fixed headlines.
 */
const codes = total(GIFT_CODE_TABLE);
/**
 * Relies on the season rewards being ordered from the lowest rank to the highest. Slicing keeps an
 * array, as total expects, and an empty table would give zeros instead of an error.
 */
const leastSeason = total(RANKED_CONFIG.seasonRewards.slice(0, 1));
/**
 * The last row is quoted as the most that a season can pay, so a higher rank has to be appended at
 * the end.
 */
const bestSeason = total(RANKED_CONFIG.seasonRewards.slice(-1));
/**
 * The amounts of an offer are for one video, with the number of videos a day next to them in
 * times.
 */
const goldAd = video('daily_gold_supply');
const jadeAd = video('daily_diamond_supply');
const couponAd = video('daily_coupon_welfare');
/**
 * The bonus after a match is quoted in the lists of two currencies, spirit_stone and jade, so both
 * amounts are read from this one offer.
 */
const matchAd = video('match_double_reward');

/**
 * The Record type makes the compiler demand a list for every currency. Entries appear in the order
 * written here, so the first one is what the player sees at the top. The texts are put together
 * once at load and do not depend on the player or the day.
 */
export const CURRENCY_SOURCE_GUIDE: Readonly<Record<CurrencyId, readonly CurrencySourceEntry[]>> = {
  spirit_stone: [
    {
      id: 'gold_match',
      currency: 'spirit_stone',
      titleZh: '匹配 / 排位 / 人机对局结算',
      titleEn: 'Match & Bot Battle Payouts',
      payoutZh: '80~150 金币/局 · 首胜额外 +200',
      payoutEn: '80-150 Gold/match + 200 First Win',
      descZh: `每局结算 ${match.base} 金币，获胜再加 ${match.winBonus}，每日至多 ${match.dailyCap}；当日首胜另得 ${firstWinGold} 金币。`,
      descEn: english`Every match pays ${match.base} Gold and a win ${match.winBonus} more, up to ${match.dailyCap} a day. The day's first win adds ${firstWinGold}.`,
      frequencyZh: '每日',
      frequencyEn: 'Daily',
      action: 'battle',
      ctaZh: '去对局',
      ctaEn: 'Play Match',
      highlight: true,
    },
    {
      id: 'gold_activity',
      currency: 'spirit_stone',
      titleZh: '每日/每周任务与活跃度宝箱',
      titleEn: 'Daily/Weekly Tasks & Activity Chests',
      payoutZh: '日产出 1,350+ 金币 · 周宝箱 +800',
      payoutEn: '1,350+ Gold/day + 800 Weekly Chest',
      descZh: `每日任务共 ${tasks.daily.spirit_stone} 金币，日活跃宝箱再给 ${chests.daily.spirit_stone}；每周任务与周宝箱另有 ${tasks.weekly.spirit_stone + chests.weekly.spirit_stone} 金币。`,
      descEn: english`Daily tasks pay ${tasks.daily.spirit_stone} Gold and the daily chests ${chests.daily.spirit_stone}. Weekly tasks and chests add ${tasks.weekly.spirit_stone + chests.weekly.spirit_stone}.`,
      frequencyZh: '日/周刷新',
      frequencyEn: 'Daily/Weekly',
      action: 'tasks_activity',
      ctaZh: '领活跃宝箱',
      ctaEn: 'Claim Chests',
      highlight: true,
    },
    {
      id: 'gold_ads',
      currency: 'spirit_stone',
      titleZh: '激励视频广告 & 战后补给',
      titleEn: 'Rewarded Video Ads & Post-Match Bonus',
      payoutZh: '最高 2,950 金币/日',
      payoutEn: 'Up to 2,950 Gold/day',
      descZh: `金币补给每次 ${goldAd.spirit_stone}，每日 ${goldAd.times} 次；联网对局的战后补给每次 ${matchAd.spirit_stone}，每日 ${matchAd.times} 次。`,
      descEn: english`The Gold video pays ${goldAd.spirit_stone}, ${goldAd.times} times a day. The bonus after an online match pays ${matchAd.spirit_stone}, ${matchAd.times} times a day.`,
      frequencyZh: '每日刷新',
      frequencyEn: 'Daily',
      action: 'welfare_ads',
      ctaZh: '看广告领金币',
      ctaEn: 'Watch Ad',
    },
    {
      id: 'gold_online_checkin',
      currency: 'spirit_stone',
      titleZh: '每日在线礼 · 七日签到 · 宗门签到',
      titleEn: 'Online Gifts, 7-Day & Sect Check-In',
      payoutZh: '在线 +450/日 · 宗门 +200/日',
      payoutEn: '+450 Online + 200 Sect/day',
      descZh: `每日在线礼共 ${online.spirit_stone} 金币；七日签到与宗门签到每天各可领取一次。`,
      descEn: english`The online gifts add up to ${online.spirit_stone} Gold a day. The 7-day check-in and your sect's each pay once a day.`,
      frequencyZh: '每日',
      frequencyEn: 'Daily',
      action: 'tasks_online',
      ctaZh: '去签到/在线领',
      ctaEn: 'Claim Daily',
    },
    {
      id: 'gold_stage_ranked',
      currency: 'spirit_stone',
      titleZh: '排位赛季里程碑 · 仙途闯关 · 兑换码',
      titleEn: 'Ranked Milestones, Stages & Gift Codes',
      payoutZh: '里程碑最高 +4,200 · 兑换码立领',
      payoutEn: 'Up to 4,200 Ranked + Gift Codes',
      descZh: `排位场次里程碑与仙途闯关都有金币可领（镇妖塔高层及重复通关的免仙露关卡，每日合计至多 ${match.dailyCap}），赛季结算最高 ${bestSeason.spirit_stone}；公开兑换码共 ${codes.spirit_stone} 金币。`,
      descEn: english`Ranked milestones and stages pay Gold, and the season's end up to ${bestSeason.spirit_stone}. Stages that cost no stamina, when won again, and the tower's upper floors pay up to ${match.dailyCap} a day in all. The public gift codes hold ${codes.spirit_stone}.`,
      frequencyZh: '常驻/赛季',
      frequencyEn: 'Season/Ongoing',
      action: 'cdk',
      ctaZh: '输兑换码',
      ctaEn: 'Redeem Code',
    },
  ],
  jade: [
    {
      id: 'jade_ranked',
      currency: 'jade',
      titleZh: '排位赛赛季结算 & 场次里程碑',
      titleEn: 'Ranked Season Settlement & Milestones',
      payoutZh: '赛季结算 300~4,000 钻石 + 里程碑 700 钻',
      payoutEn: '300-4,000 Season + 700 Milestones',
      descZh: `赛季结束时按境界发放钻石，炼气 ${leastSeason.jade}，仙尊 ${bestSeason.jade}；打满排位场次另有里程碑奖励。`,
      descEn: english`The season ends with Diamonds by rank, from ${leastSeason.jade} at the second to ${bestSeason.jade} at the highest. Milestones pay for games played.`,
      frequencyZh: '每赛季',
      frequencyEn: 'Per Season',
      action: 'ranked',
      ctaZh: '去打排位',
      ctaEn: 'Go Ranked',
      highlight: true,
    },
    {
      id: 'jade_activity_ach',
      currency: 'jade',
      titleZh: '日/周活跃宝箱 · 成长任务 · 永久成就 · 升级礼',
      titleEn: 'Activity Chests, Achievements & Level-Up',
      payoutZh: '日活跃 +100 钻 · 周活跃 +300 钻 · 升级累计 1,400+ 钻',
      payoutEn: '+100/day, +300/wk, 1,400+ Level-Up',
      descZh: `活跃宝箱每日 ${chests.daily.jade}、每周 ${chests.weekly.jade} 钻石；成长任务与成就共 ${once.jade}，升至 ${MAX_ACCOUNT_LEVEL} 级累计 ${levels.jade} 钻石与 ${levels.spirit_stone} 金币。`,
      descEn: english`Activity chests hold ${chests.daily.jade} Diamonds a day and ${chests.weekly.jade} a week. Growth tasks and achievements pay ${once.jade}, and the way to level ${MAX_ACCOUNT_LEVEL} pays ${levels.jade} with ${levels.spirit_stone} Gold.`,
      frequencyZh: '日/周/永久',
      frequencyEn: 'Daily/Permanent',
      action: 'tasks_activity',
      ctaZh: '去领钻石',
      ctaEn: 'Claim Diamonds',
      highlight: true,
    },
    {
      id: 'jade_ads',
      currency: 'jade',
      titleZh: '钻石宝匣广告 · 累计观看宝箱 · 战后补给',
      titleEn: 'Diamond Ads, Daily Chests & Match Bonus',
      payoutZh: '最高 335 钻石/日',
      payoutEn: 'Up to 335 Diamonds/day',
      descZh: `钻石宝匣每次 ${jadeAd.jade}，每日 ${jadeAd.times} 次；战后补给每次 ${matchAd.jade}，累计观看还能开启宝箱。`,
      descEn: english`The Diamond video pays ${jadeAd.jade}, ${jadeAd.times} times a day, and each post-match bonus ${matchAd.jade}. The day's videos also open chests.`,
      frequencyZh: '每日刷新',
      frequencyEn: 'Daily',
      action: 'welfare_ads',
      ctaZh: '看广告领钻',
      ctaEn: 'Watch Ad',
    },
    {
      id: 'jade_online_sect',
      currency: 'jade',
      titleZh: '每日在线礼 · 宗门签到 · 活动兑换 · 闯关星级箱',
      titleEn: 'Online Gifts, Sect Check-In & Events',
      payoutZh: '在线 +60 钻/日 · 宗门 +15 钻/日 · 活动 +500 钻',
      payoutEn: '+60 Online + 15 Sect/day + 500 Event',
      descZh: `每日在线礼共 ${online.jade} 钻石；宗门签到、活动兑换与闯关星级宝箱也有产出。`,
      descEn: english`The online gifts add up to ${online.jade} Diamonds a day. Sect check-ins, event shops and the stages' star chests pay more.`,
      frequencyZh: '每日/活动',
      frequencyEn: 'Daily/Events',
      action: 'tasks_online',
      ctaZh: '领在线与签到',
      ctaEn: 'Claim Now',
    },
    {
      id: 'jade_cdk',
      currency: 'jade',
      titleZh: '官方福利口令 / 兑换码（CDK）',
      titleEn: 'Official Gift Codes (CDK)',
      payoutZh: '开服码立领 376+ 钻石',
      payoutEn: '376+ Diamonds Instant',
      descZh: `${GIFT_CODE_TABLE.length} 个公开兑换码共含 ${codes.jade} 钻石，每个限兑一次。`,
      descEn: english`The ${GIFT_CODE_TABLE.length} public gift codes hold ${codes.jade} Diamonds. Each can be redeemed once.`,
      frequencyZh: '常驻/版本活动',
      frequencyEn: 'Promo',
      action: 'cdk',
      ctaZh: '立即兑换',
      ctaEn: 'Redeem CDK',
    },
  ],
  coupon: [
    {
      id: 'coupon_ads',
      currency: 'coupon',
      titleZh: '商业激励视频 & 每日累计广告宝箱（主力免费来源）',
      titleEn: 'Rewarded Video Ads & Daily Milestones',
      payoutZh: '最高 210 活动点券/日',
      payoutEn: 'Up to 210 Vouchers/day',
      descZh: `点券视频每次 ${couponAd.coupon}，每日 ${couponAd.times} 次；当日累计观看还能开启点券宝箱。`,
      descEn: english`The Voucher video pays ${couponAd.coupon}, ${couponAd.times} times a day. The day's videos also open chests of Vouchers.`,
      frequencyZh: '每日刷新',
      frequencyEn: 'Daily',
      action: 'welfare_ads',
      ctaZh: '看广告领点券',
      ctaEn: 'Earn Vouchers',
      highlight: true,
    },
    {
      id: 'coupon_activity_online',
      currency: 'coupon',
      titleZh: '日/周活跃满值宝箱 & 在线 60 分钟满勤礼',
      titleEn: 'Daily/Weekly Activity & 60m Online Grand Gift',
      payoutZh: '日产 35 券 · 周产 90 券',
      payoutEn: '35/day + 90/week Vouchers',
      descZh: `日活跃满值得 ${chests.daily.coupon} 点券，在线满勤礼 ${online.coupon} 点券；周活跃宝箱共 ${chests.weekly.coupon} 点券。`,
      descEn: english`The last daily chest holds ${chests.daily.coupon} Vouchers and the last online gift ${online.coupon}. The weekly chests hold ${chests.weekly.coupon}.`,
      frequencyZh: '日/周刷新',
      frequencyEn: 'Daily/Weekly',
      action: 'tasks_activity',
      ctaZh: '领活跃点券',
      ctaEn: 'Claim Vouchers',
      highlight: true,
    },
    {
      id: 'coupon_events_checkin',
      currency: 'coupon',
      titleZh: '七日签到第 5 日 & 全民英雄派对活动兑换',
      titleEn: '7-Day Check-In & Event Shop Exchange',
      payoutZh: '活动兑换 180 券 + 签到每轮 30 券',
      payoutEn: '180 Event Exchange + 30/cycle Sign-in',
      descZh: '每轮七日签到的第 5 日赠送点券；活动期间可用对局所得的信物在活动商店兑换。',
      descEn:
        'The fifth day of each check-in round pays Vouchers, and event shops trade them for the tokens that matches drop.',
      frequencyZh: '每周/活动期',
      frequencyEn: 'Weekly/Event',
      action: 'tasks_event',
      ctaZh: '去活动兑换',
      ctaEn: 'Event Shop',
    },
    {
      id: 'coupon_ranked_level',
      currency: 'coupon',
      titleZh: '排位高段赛季结算 · 里程碑 · 升级 & 成就',
      titleEn: 'Ranked Season, Milestones, Levels & Achievements',
      payoutZh: '成长+成就+排位累计 900+ 活动点券',
      payoutEn: '900+ Vouchers Total',
      descZh: `升级礼累计 ${levels.coupon} 点券，成长任务与成就共 ${once.coupon}；渡劫及以上的赛季结算最高 ${bestSeason.coupon}。`,
      descEn: english`Level rewards add up to ${levels.coupon} Vouchers, growth tasks and achievements to ${once.coupon}. The top ranks end a season with up to ${bestSeason.coupon}.`,
      frequencyZh: '成长/赛季',
      frequencyEn: 'Growth/Season',
      action: 'ranked',
      ctaZh: '查看排位/成长',
      ctaEn: 'View Rewards',
    },
    {
      id: 'coupon_cdk_mail',
      currency: 'coupon',
      titleZh: '官方口令兑换码（CDK）& 运营补偿邮件',
      titleEn: 'CDK Gift Codes & Mail',
      payoutZh: '口令立领 90+ 券',
      payoutEn: '90+ Instant via CDK',
      descZh: `公开兑换码共含 ${codes.coupon} 点券；活动与补偿邮件的附件也别忘了领取。`,
      descEn: english`The public gift codes hold ${codes.coupon} Vouchers. Mail from events and compensations may carry more.`,
      frequencyZh: '随时兑换',
      frequencyEn: 'Anytime',
      action: 'cdk',
      ctaZh: '输入兑换码',
      ctaEn: 'Redeem CDK',
    },
  ],
};

/** Formats the amounts as in English: 19,900. */
function english(texts: TemplateStringsArray, ...amounts: number[]): string {
  // Takes the cooked strings as raw, so escapes in a text are already resolved, and lets
  // String.raw join them with the amounts. For instance, a text with 1410 and 19900 in its gaps
  // becomes "pays 1,410 with 19,900 Gold". The locale is fixed so that the commas do not vary with
  // the browser's language.
  return String.raw({ raw: texts }, ...amounts.map((amount) => amount.toLocaleString('en-US')));
}

/**
 * The one property that total needs, which lets tasks, chests, gifts, codes, season rows and video
 * offers all be added up by the same function.
 */
interface Rewarding {
  readonly rewards: readonly RewardGrant[];
}

/**
 * Adds up the currency grants of all rows and skips other kinds of reward. Two rows with 100
 * spirit_stone and 5 jade, and 50 spirit_stone, give 150, 5 and 0 coupon.
 */
function total(rows: readonly Rewarding[]): Record<CurrencyId, number> {
  // Each currency starts at 0, so a text can quote one that no row pays. A new currency needs its
  // zero here too, or the return type no longer fits.
  const sums = { spirit_stone: 0, jade: 0, coupon: 0 };
  for (const grant of rows.flatMap(({ rewards }) => rewards)) {
    if (grant.type === 'currency') sums[grant.currency] += grant.amount;
  }
  return sums;
}

/**
 * Splits the rows by period before adding them up. A row whose period is neither daily nor weekly
 * is left out without notice.
 */
function byPeriod(rows: readonly (Rewarding & { readonly period: string })[]) {
  const totalOf = (period: string) => total(rows.filter((row) => row.period === period));
  return { daily: totalOf('daily'), weekly: totalOf('weekly') };
}

/**
 * Combines what one viewing pays with how often it can be repeated: an offer of 200 spirit_stone
 * with a limit of 5 gives spirit_stone 200 and times 5, not 1,000.
 */
function video(offerId: string) {
  // The id must exist in the offer table. An unknown one would throw while the module loads, and
  // so break everything that imports the guide.
  const offer = AD_REWARD_OFFERS.find(({ id }) => id === offerId)!;
  return { ...total([offer]), times: offer.dailyLimit };
}
