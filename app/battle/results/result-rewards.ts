import type { MatchResultRow } from '#app/battle/results/match-rows';
import type { LocalMatchPayout } from '#app/economy/local-match-payout';

/** Nothing is shown that nobody has credited: mastery and brave points come from a server alone. */
export function rewardFigures(self: MatchResultRow | undefined, victory: boolean, payout?: LocalMatchPayout) {
  const isRanked = self?.starDelta !== undefined || self?.lpDelta !== undefined;
  const bravePoints = victory ? (self?.isMvp ? 25 : 15) : self?.isSvp ? 20 : 10;
  return {
    spiritStonePayout: self?.goldEarned ?? payout?.gold ?? 0,
    jadePayout: payout?.jade ?? 0,
    masteryGain: self?.masteryDelta ?? 0,
    bravePointsGain: isRanked ? bravePoints : 0,
  };
}
