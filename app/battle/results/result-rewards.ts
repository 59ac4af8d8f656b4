import type { Confirmation } from '#app/battle/results/match-confirmation';
import type { MatchResultRow } from '#app/battle/results/match-rows';
import type { MatchPayout, MatchPlayerStat } from '#shared/account-api/matches';
import { say } from '#ui/language/i18n';

/** Only shows rewards that were actually given; mastery and brave points only come from a server. */
export function rewardFigures(
  self: MatchResultRow | undefined,
  victory: boolean,
  payout: MatchPayout | undefined,
  confirmation: Confirmation | undefined,
) {
  const isRanked = self?.starDelta !== undefined || self?.lpDelta !== undefined;
  const bravePoints = victory ? (self?.isMvp ? 25 : 15) : self?.isSvp ? 20 : 10;
  const isUndecided = confirmation === 'pending' || confirmation === 'kept';
  return {
    payout,
    /** Until the server has decided, a gain of 0 would be a wrong answer. */
    gainText: (gain: number) => (isUndecided && gain === 0 ? '…' : `+${gain}`),
    spiritStonePayout: payout?.gold ?? self?.goldEarned ?? 0,
    jadePayout: payout?.jade ?? 0,
    masteryGain: self?.masteryDelta ?? 0,
    bravePointsGain: isRanked ? (self.courageDelta ?? bravePoints) : 0,
  };
}

export function earnedSums({ gold, jade }: Pick<MatchPayout, 'gold' | 'jade'>): string[] {
  const sums = [];
  if (gold > 0) sums.push(`+${gold} ${say('金币', 'Gold')}`);
  if (jade > 0) sums.push(`+${jade} ${say('钻石', 'Diamonds')}`);
  return sums;
}

/** What the player got for a match, or why there was nothing. */
export function payNote({ payout, unpaidFor }: Pick<MatchPlayerStat, 'payout' | 'unpaidFor'>) {
  return payout ? earnedSums(payout).join(say('，', ', ')) : unpaidNote(unpaidFor);
}

/** What the server has decided about a match against bots, if it paid nothing so far. */
export function confirmationNote(confirmation: Confirmation | undefined): string | undefined {
  switch (confirmation) {
    case 'pending':
      return say('奖励确认中…', 'Rewards are being confirmed…');
    case 'kept':
      return say('奖励确认中，联网后入账', 'Rewards are being confirmed and arrive once you are online');
    case 'refused':
      return say('本局未通过确认，没有奖励', "This match couldn't be confirmed: no rewards");
    case 'outdated':
      return say(
        '游戏已更新，对战没有奖励，请重新加载页面',
        'The game was updated: no rewards for the match. Please reload the page',
      );
    default:
      return undefined;
  }
}

export function unpaidNote(unpaidFor: MatchPlayerStat['unpaidFor']): string | undefined {
  if (unpaidFor === 'custom_room')
    return say('自定义房间没有奖励，不计任务', 'custom room: no rewards or task progress');
  if (unpaidFor === 'absence') return say('挂机或离场过久，没有奖励', 'idle or away too long for rewards');
  return unpaidFor === 'shortness' ? say('对局过短，没有奖励', 'too short for rewards') : undefined;
}
