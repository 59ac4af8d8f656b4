import type { Confirmation } from '#app/battle/results/match-confirmation';
import type { MatchResultRow } from '#app/battle/results/match-rows';
import type { MatchPayout } from '#shared/account-api/matches';
import type { SettledPlayer } from '#shared/lobby/lobby-records';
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

/** Explains why a match has paid nothing (yet), or less than usual. */
export function rewardsNote(match: {
  isTraining: boolean;
  isWatched?: boolean;
  /** Undefined until the rewards have been decided. */
  earned: number | undefined;
  isGoldCapped?: boolean;
  unpaidFor?: SettledPlayer['unpaidFor'];
  confirmation?: Confirmation;
}): string | undefined {
  const { isTraining, isWatched, earned, isGoldCapped, unpaidFor, confirmation } = match;
  if (isWatched) return say('观战没有奖励', 'Watching earns no rewards');
  if (isTraining) return say('训练没有奖励', 'Training earns no rewards');
  if (isGoldCapped) return cappedNote();
  if (earned) return undefined;
  switch (unpaidFor) {
    case 'absence':
      return say('离场过久，本局没有奖励', 'You were away for too long: no rewards');
    case 'shortness':
      return say('对局过短，没有奖励', 'The match was too short for rewards');
    case 'custom_room':
      return say('自定义房间没有奖励', 'Custom rooms pay no rewards');
  }
  switch (confirmation) {
    case 'pending':
      return say('奖励确认中…', 'Rewards are being confirmed…');
    case 'kept':
      return say('奖励确认中，联网后入账', 'Rewards are being confirmed and arrive once you are online');
    case 'refused':
      return say('本局未通过确认，没有奖励', "This match couldn't be confirmed: no rewards");
    default:
      return earned === undefined ? undefined : cappedNote();
  }
}

function cappedNote(): string {
  return say('今日对局金币已达上限', "You have reached today's limit of gold from matches");
}
