import { formatRankLabel, type ShownRank } from '#shared/ranks/rank-labels';
import { i18n } from '#ui/language/i18n';

/** The name of a rank in the selected language. `compact` is for narrow places. */
export function rankLabel(rank: ShownRank | null | undefined, { compact = false } = {}): string {
  return formatRankLabel(rank, { compact, locale: i18n.getLocale() });
}
