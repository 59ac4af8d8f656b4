/*
 * Lists the gift codes with their rewards and looks up what a player types. The Chinese summary of
 * each entry is built from its rewards when the module loads, so the two stay in agreement. A
 * lookup does not record that a code was used.
 */
import {
  coupons,
  formatRewardLabel,
  gold,
  item,
  jade,
  type RewardGrant,
} from '#shared/economy/reward-grants';

export interface GiftCodeEntry {
  /** Upper-case Latin letters and digits. */
  readonly code: string;
  readonly titleZh: string;
  readonly titleEn: string;
  /** Summary of the rewards. */
  readonly descZh: string;
  readonly rewards: readonly RewardGrant[];
}

/** Public codes, shown in the reward hub. Guests redeem them on their device. */
export const GIFT_CODE_TABLE: readonly GiftCodeEntry[] = [
  giftCode('VANTOR2026', ['开服庆典礼包', 'Launch Celebration Gift'], [gold(1888), jade(188), coupons(60)]),
  giftCode(
    'QIONGSHA',
    ['初入穹沙见面礼', 'Welcome to the Rift'],
    [gold(888), jade(88), item('hero_fragment', 5)],
  ),
  giftCode('WENDAO', ['问道冲榜补给', 'Ladder Climber Supplies'], [jade(100), item('rank_protect_card', 1)]),
  giftCode('XIANYUAN', ['仙缘结伴礼', 'Kindred Spirits Gift'], [coupons(30), item('speaker_horn', 3)]),
  giftCode(
    'DUANJIANG',
    ['断江试剑礼', 'River-Cleaver Trial Gift'],
    [gold(666), item('hero_trial_lan_zephyr', 1), item('skin_fragment', 3)],
  ),
];

/** Ignores case and surrounding spaces. */
export function findGiftCode(typed: string): GiftCodeEntry | undefined {
  // ' wendao ' becomes 'WENDAO' and matches. Spaces inside the text stay, and unknown or empty
  // input gives undefined.
  const wanted = typed.trim().toUpperCase();
  return GIFT_CODE_TABLE.find(({ code }) => code === wanted);
}

/**
 * Has to remain a function declaration: the table above calls it while the module loads, when a
 * const arrow function would not be initialized yet.
 */
function giftCode(code: string, [titleZh, titleEn]: [string, string], rewards: RewardGrant[]): GiftCodeEntry {
  return {
    code,
    titleZh,
    titleEn,
    descZh: rewards.map((grant) => formatRewardLabel(grant)).join('、'),
    rewards,
  };
}
