import { describedTable } from '#core/model/described-table';
import { DAY_MS } from '#shared/economy/economy-day';
import { coupons, gold, item, jade, type RewardGrant } from '#shared/economy/reward-grants';

export type RankTierId =
  | 'fanchen'
  | 'lianqi'
  | 'zhuji'
  | 'jindan'
  | 'yuanying'
  | 'huashen'
  | 'lianxu'
  | 'dujie'
  | 'dacheng'
  | 'xianzun';

/** A rank. Divisions count down from IV, the lowest, to I. The highest ranks have none. */
export interface RankTier {
  readonly id: RankTierId;
  readonly name: string;
  readonly divisions: number;
  readonly stars: number;
  readonly baseMmr: number;
  /** Rating added per division, starting at `baseMmr`. */
  readonly divMmrStep?: number;
  readonly lpPerDivision?: number;
}

export interface PlacementRow {
  readonly rating: number;
  readonly tier: RankTierId;
  readonly division: number;
}

export interface SeasonReward {
  readonly minTier: RankTierId;
  readonly rewards: readonly RewardGrant[];
}

const DIVIDED = { divisions: 4, stars: 4, divMmrStep: 50, lpPerDivision: 100 };
const APEX = { divisions: 0, stars: 0 };

const TIERS: readonly RankTier[] = [
  { id: 'fanchen', name: '凡尘', baseMmr: 800, ...DIVIDED },
  { id: 'lianqi', name: '炼气', baseMmr: 1000, ...DIVIDED },
  { id: 'zhuji', name: '筑基', baseMmr: 1200, ...DIVIDED },
  { id: 'jindan', name: '金丹', baseMmr: 1400, ...DIVIDED },
  { id: 'yuanying', name: '元婴', baseMmr: 1600, ...DIVIDED },
  { id: 'huashen', name: '化神', baseMmr: 1800, ...DIVIDED },
  { id: 'lianxu', name: '炼虚', baseMmr: 2000, ...DIVIDED },
  { id: 'dujie', name: '渡劫', baseMmr: 2200, ...APEX },
  { id: 'dacheng', name: '大乘', baseMmr: 2350, ...APEX },
  { id: 'xianzun', name: '仙尊', baseMmr: 2550, ...APEX },
];

const SEASON_REWARDS: readonly SeasonReward[] = [
  { minTier: 'lianqi', rewards: [gold(600), jade(300)] },
  { minTier: 'zhuji', rewards: [gold(1100), jade(500)] },
  { minTier: 'jindan', rewards: [gold(1800), jade(800), item('frame_season_gold', 1)] },
  { minTier: 'yuanying', rewards: [gold(2600), jade(1200), item('frame_season_gold', 1)] },
  { minTier: 'huashen', rewards: [gold(3500), jade(1600), item('frame_season_star', 1)] },
  { minTier: 'lianxu', rewards: [gold(4600), jade(2000), item('frame_season_star', 1)] },
  { minTier: 'dujie', rewards: [gold(6000), jade(2500), coupons(60), item('frame_season_dujie', 1)] },
  { minTier: 'dacheng', rewards: [gold(8000), jade(3000), coupons(120), item('frame_season_dujie', 1)] },
  { minTier: 'xianzun', rewards: [gold(12000), jade(4000), coupons(200), item('frame_season_dujie', 1)] },
];

const PLACEMENT_CAP = { tier: 'lianxu', division: 4 } as const;

/** The numbers that the ladder and the ranked screens use. */
const rules = {
  /** Lowest first; a rank's index is its tier index. */
  tiers: TIERS,
  glicko: { rating: 1200 },
  placementGames: 5,
  /** Highest first: players are placed in the first row whose rating they reach. */
  placementMap: listPlacements(),
  /** A game rated `scoreMin` or higher adds `gain` to the meter, a lost one `lossGain`. */
  courage: { scoreMin: 8, gain: 25, lossGain: 40, cap: 100 },
  noLossTierIndexBelow: 1,
  partyMaxTierGap: 1,
  duoOnlyFromTierIndex: 7,
  soloOnlyFromTierIndex: 8,
  apexDuoMaxLpGap: 200,
  /** The first seasons; the others follow without a break. The names are keys of the dictionary. */
  seasons: [
    {
      id: 's1',
      name: 'season.s1',
      startsAt: '2026-09-01T05:00:00+08:00',
      endsAt: '2026-12-01T05:00:00+08:00',
    },
    {
      id: 's2',
      name: 'season.s2',
      startsAt: '2026-12-01T05:00:00+08:00',
      endsAt: '2027-03-01T05:00:00+08:00',
    },
  ],
  /** Number of divisions lost at most at the start of a new season. */
  inheritDrop: 4,
  seasonRewards: SEASON_REWARDS,
  leaderboardPageMax: 100,
  lpSystem: { lpPerDivision: 100, demoteLandingLp: 75 },
  elo: {
    initialMmr: 1200,
    kPlacement: 40,
    kNormal: 24,
    kHigh: 16,
    highMmrThreshold: 2200,
    mvpBonus: 2,
    svpBonus: 2,
    afkPenalty: -4,
    streak3Mult: 1.15,
    streak5Mult: 1.25,
  },
  /** Opponents' rating minus the player's; both limits are inclusive. */
  lpModifiers: [
    { minGap: 200, maxGap: 2000, winLp: 30, lossLp: 12 },
    { minGap: 100, maxGap: 199, winLp: 25, lossLp: 15 },
    { minGap: -99, maxGap: 99, winLp: 20, lossLp: 18 },
    { minGap: -199, maxGap: -100, winLp: 16, lossLp: 22 },
    { minGap: -2000, maxGap: -200, winLp: 12, lossLp: 26 },
  ],
  promoSeries: { bo: 3, winsRequired: 2, failedLandingLp: 75 },
  demotionProtection: { divisionGames: 3, tierGames: 5 },
  /** At the start of a season, ratings move this share of the way towards the anchor. */
  softReset: { anchor: 1200, factor: 0.5, seasonDays: 90 },
  highTierCutoff: { dachengMinLp: 200, dachengTopN: 1500, xianzunMinLp: 500, xianzunTopN: 500 },
  admission: { minLevel: 15, minCreditScore: 80, forbidPartySizes: [4] },
} as const;

/** Descriptions only, of ladders of other servers: changing a number here changes nothing. */
const description = {
  dujieTopN: 500,
  dujieMinPoints: 500,
  pointsWin: 20,
  pointsLoss: 18,
  glicko: { rd: 250, vol: 0.06, tau: 0.5, minRd: 30, maxRd: 350 },
  placementCap: PLACEMENT_CAP,
  bonusStarScore: 13,
  promoProtectGames: 5,
  minCreditScore: 80,
  lpSystem: { baseWinLp: 20, baseLossLp: 18, minWinLp: 12, maxWinLp: 34, minLossLp: 10, maxLossLp: 30 },
  promoSeries: {
    /** Promotion series are only played between ranks, not divisions. */
    majorOnly: true,
    overflowDivisionLp: true,
    helperMaxTierIndex: 3,
    skipPromoMmrGap: 200,
    doubleJumpMmrGap: 250,
  },
  demotionProtection: { zeroLpShield: true },
  /** Points lost through inactivity in the highest ranks; each game adds days without loss. */
  decay: {
    fromTierIndex: 7,
    inactiveDays: 14,
    lpPerDay: 25,
    maxBankDays: 14,
    bankPerGameDays: 1,
    minTierId: 'lianxu',
  },
  highTierCutoff: { refreshHourUtc8: 0 },
  admission: { minHeroes: 1, openTestMode: false },
};

export const RANKED_CONFIG = describedTable(rules, description);

/** The rank that somebody without one is taken for when a party wants to play ranked. */
export const UNRANKED_TIER_INDEX = 2;

/**
 * Of matches that end early, only so many count per day: those against the same opponent, and wins over newcomers
 * in a mode. Enough for some quick duels between friends, but not for rising in the ranks with a second account.
 */
export const QUICK_MATCHES_PER_DAY = 3;

/**
 * Once a rank is found, only so many ranked duels against bots a day change it, however long they take. They are won
 * too quickly and too surely to be a way up.
 */
export const BOT_DUELS_PER_DAY = 3;

export function seasonIdAt(now: number): string {
  const { seasons, softReset } = RANKED_CONFIG;
  const sinceTable = now - Date.parse(seasons.at(-1)!.endsAt);
  if (sinceTable >= 0)
    return `s${seasons.length + 1 + Math.floor(sinceTable / (softReset.seasonDays * DAY_MS))}`;
  return (seasons.findLast(({ startsAt }) => Date.parse(startsAt) <= now) ?? seasons[0]).id;
}

/** The end of the season that is running. */
export function seasonEndAt(now: number): number {
  const { seasons, softReset } = RANKED_CONFIG;
  const ends = seasons.map(({ endsAt }) => Date.parse(endsAt));
  const lengthMs = softReset.seasonDays * DAY_MS;
  const tableEnd = ends.at(-1)!;
  return ends.find((end) => end > now) ?? now + lengthMs - ((now - tableEnd) % lengthMs);
}

/** 3 for "s3". */
export function seasonNumber(seasonId: string): number {
  return Number(seasonId.slice(1));
}

/** One row for each division up to the limit; the lowest one includes all lower ratings. */
function listPlacements(): readonly PlacementRow[] {
  const rows = TIERS.flatMap(({ id, baseMmr, divisions, divMmrStep = 0 }) =>
    Array.from({ length: divisions }, (_, step) => ({
      rating: baseMmr + step * divMmrStep,
      tier: id,
      division: divisions - step,
    })),
  );
  const cap = rows.findIndex(
    ({ tier, division }) => tier === PLACEMENT_CAP.tier && division === PLACEMENT_CAP.division,
  );
  return [{ ...rows[0]!, rating: 0 }, ...rows.slice(1, cap + 1)].reverse();
}
