/*
 * Defines how players collect online gifts, gift codes and rewards for videos. For a video,
 * `createAdSession` returns a ticket, and `claimAdSession` sends its session, token and provider
 * back. The claims are settled once, so repeating one after a lost reply returns the first payment
 * instead of paying again. Asking for a ticket pays nothing and is not settled.
 */
import type { CurrencyBalances } from '../economy/currencies';
import type { OnlineGiftTiers } from '../economy/online-gifts';
import type { RewardGrant } from '../economy/reward-grants';
import { get, post, settledOnce } from './operation';

/** What was just paid, and the new balances. */
export interface Payment {
  rewards: readonly RewardGrant[];
  balances: CurrencyBalances;
}

export interface OnlineGiftClaim extends Payment {
  onlineRewards: OnlineGiftTiers;
}

export interface GiftCodeRedemption extends Payment {
  code: string;
  titleZh: string;
  titleEn: string;
  redeemedCodes: readonly string[];
}

/**
 * Answers the status query as well as the claims of videos and milestones, so a claim also brings
 * fresh limits and balances without a second request.
 */
export interface AdRewardStatus {
  balances: CurrencyBalances;
  /** Only in replies to a claim. */
  rewards?: readonly RewardGrant[];
  placements: AdPlacementStatus[];
  totalToday: number;
  /** Whether the mini-game in which videos are watched is available. */
  wechatReady: boolean;
  miniGameUrl?: string;
  adFreeActive: boolean;
  /**
   * Can be a number or text, so convert it before comparing it with a time.
   */
  adFreeUntil?: number | string;
  /** The match whose bonus can still be claimed. */
  matchId?: string;
  milestones: AdMilestone[];
}

export interface AdPlacementStatus {
  id: string;
  cooldownRemainingSec: number;
  paused: boolean;
  remainingToday: number;
  dailyLimit: number;
  canWatch: boolean;
  rewards: readonly RewardGrant[];
}

export interface AdMilestone {
  /**
   * Also identifies the milestone: for a target of 5, `claimAdMilestone(5)` sends `{ target: 5 }`.
   */
  target: number;
  rewards: readonly RewardGrant[];
  claimed: boolean;
  reached: boolean;
}

export interface AdSessionTicket {
  /** Whether an ad-free pass allows claiming without a video. */
  skipAd: boolean;
  sessionId: string;
  adToken: string;
  provider: string;
}

export const REWARD_OPERATIONS = {
  claimOnlineReward: settledOnce(
    post('/rewards/online', (tierId: string) => ({ tierId })).answers<OnlineGiftClaim>(),
  ),
  redeemGiftCode: settledOnce(
    post('/rewards/gift-code', (code: string) => ({ code })).answers<GiftCodeRedemption>(),
  ),
  adStatus: get('/rewards/videos').answers<AdRewardStatus>(),
  createAdSession: post(
    '/rewards/videos/tickets',
    (placementId: string, channel: string, matchId?: string) => ({
      placementId,
      channel,
      matchId,
    }),
  ).answers<AdSessionTicket>(),
  claimAdSession: settledOnce(
    post(
      '/rewards/videos/claim',
      (ticket: Omit<AdSessionTicket, 'skipAd'>) => ticket,
    ).answers<AdRewardStatus>(),
  ),
  claimAdMilestone: settledOnce(
    post('/rewards/videos/chests', (target: number) => ({ target })).answers<AdRewardStatus>(),
  ),
};
