/** Additional rewards of a match. Limits apply per economy day. */
export const MATCH_BONUS_CONFIG = {
  firstWinGold: 200,
  firstWinJade: 20,
  /** For the best player of the winning team. */
  mvpJade: 15,
  /** For the best player of the losing team. */
  svpJade: 8,
  /** Limit for both bonuses for best players together. */
  mvpDailyLimit: 3,
} as const;
