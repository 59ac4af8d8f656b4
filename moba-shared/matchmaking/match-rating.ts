type Score = Partial<Record<'kills' | 'deaths' | 'assists' | 'cs', number>>;

/**
 * Rates a player's performance from 3 upwards, with one decimal. Good players of the winning team reach the
 * gold badge. An assist counts nearly as much as a kill, so that supports can be the best, too.
 */
export function estimateMatchRating(
  { kills = 0, deaths = 0, assists = 0, cs = 0 }: Score,
  won: boolean,
): number {
  const rating = 5 + 0.4 * kills + 0.35 * (assists - deaths) + cs / 100 + (won ? 1 : 0);
  return Math.round(Math.max(3, rating) * 10) / 10;
}

/** The first one in a tie. */
export function bestRated<Row extends { rating: number }>(rows: readonly Row[]): Row | undefined {
  return rows.reduce<Row | undefined>(
    (best, row) => (best && best.rating >= row.rating ? best : row),
    undefined,
  );
}
