import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';

/** A player's rank as shown on screens. */
export interface RankInfo {
  tierId?: string;
  tierIndex: number;
  tierName: string;
  /** Counts down to 1; absent or 0 for ranks without divisions. */
  division?: number;
  stars?: number;
  starsMax: number;
  points?: number;
  lp?: number;
  /** Both mean that placement games are not finished. */
  placement: boolean;
  provisional: boolean;
  placementLeft: number;
  courage: number;
  courageCap: number;
  promo: { active: boolean; wins?: number; losses: number; helperReady: boolean; demotionWarning?: boolean };
  isMajorPromo: boolean;
  promoProtect: number;
  demotionWarning: boolean;
  decayTier: boolean;
}

/** The same data as sent by servers; all fields are optional. */
export type RankRecord = Partial<RankInfo> & { placementGames?: number };

/** What a ranked match has done to a player's rank, beside its points. */
export interface RankMove {
  /** The rank after the match. The account may be loaded earlier or later. */
  rank: RankRecord;
  /** Absent if the points say it all. Some of these are reasons why a defeat took none. */
  event?:
    | 'placed'
    | 'promoted'
    | 'demoted'
    | 'series_lost'
    | 'protected'
    | 'brave_points'
    | 'protect_card'
    | 'lowest_rank'
    | 'deserted_by_mate'
    | 'absent'
    | 'not_counted';
}

export function normalizeRankInfo(record: RankRecord | null | undefined): RankInfo | null {
  if (!record) return null;
  const { tiers, placementGames, courage } = RANKED_CONFIG;
  const { tierId, division, stars, points, demotionWarning } = record;
  const tierIndex = Math.max(0, record.tierIndex ?? tiers.findIndex(({ id }) => id === tierId));
  return {
    tierId,
    tierIndex,
    tierName: record.tierName ?? (tiers[tierIndex] ?? tiers[0]!).name,
    division,
    stars,
    starsMax: record.starsMax ?? 2,
    points,
    lp: record.lp ?? points,
    placement: record.placement ?? record.provisional ?? false,
    provisional: record.provisional ?? record.placement ?? false,
    placementLeft: record.placementLeft ?? Math.max(0, placementGames - (record.placementGames ?? 0)),
    courage: record.courage ?? 0,
    courageCap: record.courageCap ?? courage.cap,
    promo: record.promo ?? { active: false, wins: stars, losses: 0, helperReady: false, demotionWarning },
    isMajorPromo: Boolean(record.isMajorPromo),
    promoProtect: record.promoProtect ?? 0,
    demotionWarning: Boolean(demotionWarning ?? record.promo?.demotionWarning),
    decayTier: Boolean(record.decayTier),
  };
}
