/*
 * Turns a player's rank into what screens show: a label in Chinese or English, a card border, and
 * one rank for a whole team. Labels and borders find their realm through `resolveRankTier`, which
 * copes with missing and unknown ranks as long as the list of realms is not empty.
 */
import { RANK_REALM_STYLES, type RankRealmStyle } from '#shared/ranks/rank-realms';
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';

/** The fields of a rank used by screens. */
export interface ShownRank {
  readonly tierId?: string;
  readonly tierIndex?: number;
  /** 1 to 5; 0 for ranks without divisions. */
  readonly division?: number;
  readonly placement?: boolean;
  readonly placementLeft?: number;
  readonly points?: number;
  readonly stars?: number;
  readonly starsMax?: number;
}

export const ROMAN_DIVISIONS: readonly string[] = ['', 'I', 'II', 'III', 'IV', 'V'];

/** Used for players whose rank is unknown. */
const UNKNOWN_RANK: ShownRank = { tierId: 'zhuji', division: 4 };

export function resolveRankTier(rank: ShownRank | null | undefined): RankRealmStyle {
  const { tierId, tierIndex } = rank ?? UNKNOWN_RANK;
  // Only a fallback for when tierId names no realm. It is cut to the list's range: 4.7 becomes 4,
  // -3 becomes 0, and a missing index or NaN also becomes 0.
  const index = Math.min(RANK_REALM_STYLES.length - 1, Math.max(0, Math.trunc(tierIndex || 0)));
  return RANK_REALM_STYLES.find((realm) => realm.id === tierId) ?? RANK_REALM_STYLES[index]!;
}

export function formatRankLabel(
  rank: ShownRank | null | undefined,
  { compact = false, includePoints = false, locale = DEFAULT_LOCALE } = {},
): string {
  // Only the locale is passed on, so that no "0 LP" is added to a rank nobody knows.
  if (!rank) return formatRankLabel(UNKNOWN_RANK, { locale });
  const zh = locale === 'zh-CN';
  const { placement, placementLeft: left = 0, division, points = 0 } = rank;
  // Placement is handled before the realm, so a tierId on such a rank is not shown. The compact
  // form must come first, as the next line returns for every rank in placement.
  if (placement && compact) return zh ? `定级(${left})` : `Placement (${left})`;
  if (placement) return zh ? `定级赛 · 余${left}场` : `Placement · ${left} to go`;
  const { name, english } = resolveRankTier(rank);
  // Without a division the numeral is empty, and `trimEnd` removes the space left behind the name.
  const label = `${zh ? name : titleCase(english)} ${divisionNumeral(division)}`.trimEnd();
  if (!includePoints) return label;
  return `${label} · ${points}${zh ? '胜点' : ' LP'}`;
}

/** Empty for ranks without divisions. */
export function divisionNumeral(division: number | undefined): string {
  // Divisions beyond the table are written in digits: 4 gives IV, 7 gives 7.
  return division && division > 0 ? (ROMAN_DIVISIONS[division] ?? String(division)) : '';
}

function titleCase(capitals: string): string {
  // `\B` spares the first letter of each word: "QI CONDENSATION" becomes "Qi Condensation".
  return capitals.replace(/\B\w+/g, (letters) => letters.toLowerCase());
}

/** The border of a player's card. */
export function rankBorderGradient(rank: ShownRank | null | undefined): string {
  const { borderVia, borderFrom, borderTo } = resolveRankTier(rank);
  return `linear-gradient(155deg, ${borderVia} 0%, ${borderFrom} 42%, ${borderTo} 100%)`;
}

/**
 * A team's displayed rank: that of its first member who has finished placement, otherwise of the first with
 * any rank.
 */
export function summarizeTeamRank(
  members: readonly { readonly rank?: ShownRank | null }[],
  { defaultStars, locale = DEFAULT_LOCALE }: { defaultStars: number; locale?: Locale },
): { label: string; stars: number } {
  // Members without a rank yield an empty array, which `flatMap` drops.
  const ranks = members.flatMap((member) => member.rank ?? []);
  const rank = ranks.find(({ placement }) => !placement) ?? ranks[0];
  if (!rank) return { label: locale === 'zh-CN' ? '定级中' : 'Placement', stars: 0 };
  const label = formatRankLabel(rank, { compact: true, locale });
  // The default replaces only missing stars; a 0 stays 0.
  return { label, stars: Math.max(0, rank.stars ?? defaultStars) };
}
