/** Rewards for the number of ranked games in a season. */
export const RANK_MILESTONES = [
  { id: 'games_5', gamesRequired: 5, labelZh: '初试锋芒', rewardSpiritStones: 600, rewardJade: 100 },
  { id: 'games_15', gamesRequired: 15, labelZh: '百折不挠', rewardSpiritStones: 1200, rewardJade: 200 },
  { id: 'games_30', gamesRequired: 30, labelZh: '问道不息', rewardSpiritStones: 2400, rewardJade: 400 },
];

export type RankMilestone = (typeof RANK_MILESTONES)[number] & { reached: boolean; claimed: boolean };
