type Score = Partial<Record<'kills' | 'deaths' | 'assists' | 'cs', number>>;

/**
 * Rates a player's performance from 3 upwards, with one decimal. Good players of the winning team reach the
 * gold badge.
 */
export function estimateMatchRating(
  { kills = 0, deaths = 0, assists = 0, cs = 0 }: Score,
  won: boolean,
): number {
  const rating = 5 + 0.45 * kills + 0.25 * assists - 0.35 * deaths + cs / 80 + (won ? 1 : 0);
  return Math.round(Math.max(3, rating) * 10) / 10;
}

/** The first one in a tie. */
export function bestRated<Row extends { rating: number }>(rows: readonly Row[]): Row | undefined {
  return rows.reduce<Row | undefined>(
    (best, row) => (best && best.rating >= row.rating ? best : row),
    undefined,
  );
}
