import { createStore } from 'zustand/vanilla';
import { apiClient } from '#app/account/api-client';
import { formatRewards } from '#app/economy/currency-labels';
import type { AdRewardStatus } from '#shared/account-api/rewards';
import { MATCH_BONUS_OFFER_ID } from '#shared/economy/ad-offers';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';
import type { TextPair } from '#shared/text/text-pair';
import { isChinese, say } from '#ui/language/i18n';

export interface VideoRewardsState {
  status: AdRewardStatus | undefined;
  line: string;
  busy: boolean;
  /** Seconds since the status was received. */
  passedSec: number;
}

/** Added to the waiting time, so that the reward is also available by the server's clock. */
const REFRESH_MARGIN_MS = 350;

/**
 * The video rewards of the account that was signed in when the model was created. Only updated while a panel
 * shows them.
 */
export class VideoRewardsModel {
  readonly store = createStore<VideoRewardsState>(() => ({
    status: undefined,
    line: '',
    busy: false,
    passedSec: 0,
  }));
  readonly accountId = apiClient.accountId;
  onBalancesUpdated: ((balances: CurrencyBalances) => void) | undefined;
  private isOpen = false;
  private nextRefresh: ReturnType<typeof setTimeout> | undefined;
  private ticker: ReturnType<typeof setInterval> | undefined;

  /** Starts the updates and returns a function that stops them. */
  open(): () => void {
    this.isOpen = true;
    void this.refresh();
    return () => {
      this.isOpen = false;
      this.stopTimers();
    };
  }

  /** All requests go through here. A request is ignored while another one is running. */
  async refresh(request: () => Promise<AdRewardStatus> = apiClient.adStatus): Promise<void> {
    if (this.store.getState().busy || !this.isCurrent()) return;
    this.store.setState({ busy: true, line: '' });
    const status = await request().catch(() => undefined);
    this.store.setState({ busy: false });
    if (!this.isCurrent()) return;
    this.store.setState({ status, passedSec: 0, line: lineAbout(status) });
    this.stopTimers();
    if (!status) return;
    this.startTimers(status);
    this.onBalancesUpdated?.(status.balances);
  }

  readonly refreshIfSeen = (): void => {
    if (!globalThis.document?.hidden) void this.refresh();
  };

  /** Claims a reward without a video, for players with an ad-free pass. */
  claimOffer(offerId: string): Promise<void> {
    const matchId = offerId === MATCH_BONUS_OFFER_ID ? this.store.getState().status?.matchId : undefined;
    return this.refresh(async () => {
      const { skipAd, sessionId, adToken, provider } = await apiClient.createAdSession(
        offerId,
        'web_commercial',
        matchId,
      );
      if (!skipAd || apiClient.accountId !== this.accountId) throw new Error('Pass expired');
      return apiClient.claimAdSession({ sessionId, adToken, provider });
    });
  }

  claimChest(target: number): Promise<void> {
    return this.refresh(() => apiClient.claimAdMilestone(target));
  }

  private isCurrent(): boolean {
    return this.isOpen && this.accountId !== undefined && this.accountId === apiClient.accountId;
  }

  private startTimers({ placements }: AdRewardStatus): void {
    const arrival = Date.now();
    const cooldowns = placements
      .map(({ cooldownRemainingSec }) => 1000 * cooldownRemainingSec)
      .filter((ms) => ms > 0);
    const wait = Math.min(economyDayStart(arrival) + DAY_MS - arrival, ...cooldowns);
    this.nextRefresh = setTimeout(this.refreshIfSeen, wait + REFRESH_MARGIN_MS);
    if (cooldowns.length === 0) return;
    this.ticker = setInterval(
      () => this.store.setState({ passedSec: Math.floor((Date.now() - arrival) / 1000) }),
      1000,
    );
  }

  private stopTimers(): void {
    clearTimeout(this.nextRefresh);
    clearInterval(this.ticker);
  }
}

function lineAbout(status: AdRewardStatus | undefined): string {
  if (!status) return say('暂未确认最新进度，请刷新查看。', 'Could not confirm rewards. Refresh to check.');
  return status.rewards
    ? say('已到账 · ', 'Received · ') + formatRewards(status.rewards, isChinese(), ' + ')
    : '';
}

/**
 * The status text of an offer; undefined if it can be claimed. `matchId` is the match that the panel was
 * opened for.
 */
export function offerStateLabel(
  offerId: string,
  { status, passedSec }: Pick<VideoRewardsState, 'status' | 'passedSec'>,
  matchId?: string,
): TextPair | undefined {
  const placement = status?.placements.find(({ id }) => id === offerId);
  if (!status || !placement) return ['奖励预览', 'Preview'];
  const isMatchLocked =
    offerId === MATCH_BONUS_OFFER_ID && (!status.matchId || (matchId ?? status.matchId) !== status.matchId);
  const wait = placement.cooldownRemainingSec - passedSec;
  if (status.adFreeActive && placement.canWatch && !isMatchLocked) return undefined;
  if (placement.paused) return ['已暂停', 'Paused'];
  if (isMatchLocked)
    return matchId ? ['暂无可领对局', 'No eligible match'] : ['结算后 1 小时内', 'Within 1h'];
  if (placement.remainingToday === 0) return ['今日已领完', 'Daily limit'];
  if (wait > 0) return [`冷却 ${wait}s`, `Wait ${wait}s`];
  return status.wechatReady && placement.canWatch
    ? ['微信内观看', 'Watch in WeChat']
    : ['暂不可领', 'Unavailable'];
}
