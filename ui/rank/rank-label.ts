import { seasonIdAt } from '#shared/matchmaking/ranked-config';
import { formatRankLabel, type ShownRank } from '#shared/ranks/rank-labels';
import { i18n, say } from '#ui/language/i18n';

/** The name of a rank in the selected language. `compact` is for narrow places. */
export function rankLabel(rank: ShownRank | null | undefined, { compact = false } = {}): string {
  return formatRankLabel(rank, { compact, locale: i18n.getLocale() });
}

/** The name of a season; without an id, of the one that is running. */
export function seasonLabel(seasonId = seasonIdAt(Date.now())): string {
  const season = seasonId.toUpperCase();
  return season === 'S1'
    ? say('S1 月照穹沙', 'S1 Moonlit Sands')
    : say(`${season} 仙界赛季`, `Season ${season.slice(1)}`);
}
