import type { RankMove, RankRecord } from '#shared/matchmaking/rank-record';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';

const { tiers, elo, lpSystem, promoSeries, demotionProtection, courage, placementGames } = RANKED_CONFIG;
const { lpPerDivision } = lpSystem;

/** All divisions, lowest first. Above them is the highest rank, in which only points count. */
const RUNGS = tiers.flatMap(({ id, divisions }, tierIndex) =>
  Array.from({ length: divisions }, (_, step) => ({ id, tierIndex, division: divisions - step })),
);
const APEX = RUNGS.length;

/** The ranked results of a role in one season. */
export interface Standing {
  mmr: number;
  games: number;
  wins: number;
  streak: number;
  placementLeft: number;
  rung: number;
  lp: number;
  courage: number;
  /** Number of games in which the player cannot be demoted. */
  protectedGames: number;
  /** The current promotion series. */
  series?: { wins: number; losses: number };
}

export interface RankedGame {
  won: boolean;
  opponentMmr: number;
  rating: number;
  /** Whether the player was the best of the team. */
  isBest: boolean;
  deserted: boolean;
  /** Whether the game counts without changing the player's rank. */
  givesNoPoints?: boolean;
}

const FRESH_SEASON = { games: 0, wins: 0, streak: 0, lp: 0, courage: 0, protectedGames: 0 };

/**
 * A new season starts some divisions below the end of the last one, with a rating closer to the average. Fewer are lost
 * if the player would otherwise stand below newcomers of that rating. Its division is protected like any other that was
 * just reached.
 */
export function openSeason(last?: Standing): Standing {
  if (!last) return { ...FRESH_SEASON, mmr: elo.initialMmr, placementLeft: placementGames, rung: 0 };
  const { softReset, inheritDrop } = RANKED_CONFIG;
  const mmr = Math.round(last.mmr + (softReset.anchor - last.mmr) * softReset.factor);
  return {
    ...FRESH_SEASON,
    mmr,
    placementLeft: last.placementLeft,
    protectedGames: last.placementLeft > 0 ? 0 : demotionProtection.divisionGames,
    rung: Math.max(last.rung - inheritDrop, Math.min(last.rung, rungOf(mmr))),
  };
}

/** A number by which the players of a season are sorted. */
export function ladderPoints({ rung, lp }: Standing): number {
  return rung * lpPerDivision + lp;
}

export function playRankedGame(before: Standing, game: RankedGame): Standing {
  const { won } = game;
  const after: Standing = {
    ...before,
    games: before.games + 1,
    wins: before.wins + Number(won),
    streak: won ? before.streak + 1 : 0,
    protectedGames: Math.max(0, before.protectedGames - 1),
  };
  if (game.givesNoPoints) return { ...after, protectedGames: before.protectedGames };
  after.mmr += mmrChange(after, game);
  if (before.placementLeft > 0) return place(after);
  if (game.rating >= courage.scoreMin)
    after.courage = Math.min(courage.cap, after.courage + (won ? courage.gain : courage.lossGain));
  if (after.series) return playSeries(after, after.series, won);
  const gap = Math.round(game.opponentMmr - before.mmr);
  const { lpModifiers } = RANKED_CONFIG;
  const { winLp, lossLp } = lpModifiers.find(({ minGap }) => gap >= minGap) ?? lpModifiers.at(-1)!;
  if (won) return gain({ ...after, lp: after.lp + winLp });
  if (tierIndexOf(before) < RANKED_CONFIG.noLossTierIndexBelow) return after;
  if (before.protectedGames > 0 && before.lp === 0) return after;
  if (before.courage >= courage.cap && !game.deserted) return { ...after, courage: 0 };
  const isShielded = before.protectedGames > 0 || before.lp > 0;
  if (isShielded) return { ...after, lp: Math.max(0, after.lp - lossLp) };
  return { ...after, rung: after.rung - 1, lp: lpSystem.demoteLandingLp };
}

/** What the player should hear of a game that has moved the rank by more than points, or of a defeat without a cost. */
export function rankEventOf(before: Standing, after: Standing, won: boolean): RankMove['event'] {
  if (before.placementLeft > 0) return after.placementLeft > 0 ? undefined : 'placed';
  const rise = after.rung - before.rung || tierIndexOf(after) - tierIndexOf(before);
  if (rise !== 0) return rise > 0 ? 'promoted' : 'demoted';
  if (before.series && !after.series) return 'series_lost';
  if (won || after.series || after.lp < before.lp) return undefined;
  if (after.courage < before.courage) return 'brave_points';
  return tierIndexOf(before) < RANKED_CONFIG.noLossTierIndexBelow ? 'lowest_rank' : 'protected';
}

export function rankRecordOf(standing: Standing): RankRecord {
  const { rung, lp, placementLeft, series, protectedGames } = standing;
  const tierIndex = tierIndexOf(standing);
  const { id: tierId, name: tierName, stars: starsMax } = tiers[tierIndex]!;
  const division = RUNGS[rung]?.division ?? 0;
  return {
    // Until placement is over, nobody knows the rank. The lowest one would keep newcomers from playing with friends.
    ...(placementLeft === 0 && { tierId, tierIndex, tierName, division }),
    stars: Math.floor((lp * starsMax) / lpPerDivision),
    starsMax,
    points: lp,
    placement: placementLeft > 0,
    placementLeft,
    courage: standing.courage,
    promo: { active: series !== undefined, wins: 0, losses: 0, helperReady: false, ...series },
    isMajorPromo: series !== undefined,
    promoProtect: protectedGames,
    demotionWarning: placementLeft === 0 && tierIndex > 0 && lp === 0 && protectedGames === 0,
  };
}

function tierIndexOf({ rung, lp }: Standing): number {
  const { dachengMinLp, xianzunMinLp } = RANKED_CONFIG.highTierCutoff;
  const firstApexTier = RUNGS.at(-1)!.tierIndex + 1;
  return RUNGS[rung]?.tierIndex ?? firstApexTier + Number(lp >= dachengMinLp) + Number(lp >= xianzunMinLp);
}

function mmrChange({ mmr, placementLeft, streak }: Standing, game: RankedGame): number {
  const { won, opponentMmr, isBest, deserted } = game;
  const k = placementLeft > 0 ? elo.kPlacement : mmr >= elo.highMmrThreshold ? elo.kHigh : elo.kNormal;
  const expected = 1 / (1 + 10 ** ((opponentMmr - mmr) / 400));
  const run = streak >= 5 ? elo.streak5Mult : streak >= 3 ? elo.streak3Mult : 1;
  const merit = (isBest ? (won ? elo.mvpBonus : elo.svpBonus) : 0) + (deserted ? elo.afkPenalty : 0);
  return Math.round(k * (Number(won) - expected) * run + merit);
}

function place(standing: Standing): Standing {
  const placementLeft = standing.placementLeft - 1;
  if (placementLeft > 0) return { ...standing, placementLeft };
  const protectedGames = demotionProtection.divisionGames;
  return { ...standing, placementLeft, rung: rungOf(standing.mmr), protectedGames };
}

/** The division in which players of this rating are placed. */
function rungOf(mmr: number): number {
  const row = RANKED_CONFIG.placementMap.find(({ rating }) => mmr >= rating);
  const rung = RUNGS.findIndex(({ id, division }) => id === row?.tier && division === row.division);
  return Math.max(0, rung);
}

/**
 * With enough points, the player advances to the next division, or starts a promotion series at the end of a
 * rank.
 */
function gain(standing: Standing): Standing {
  const { rung, lp } = standing;
  if (rung === APEX || lp < lpPerDivision) return standing;
  if (RUNGS[rung]!.division === 1) return { ...standing, lp: lpPerDivision, series: { wins: 0, losses: 0 } };
  return {
    ...standing,
    rung: rung + 1,
    lp: lp - lpPerDivision,
    protectedGames: demotionProtection.divisionGames,
  };
}

function playSeries(standing: Standing, before: NonNullable<Standing['series']>, won: boolean): Standing {
  const series = { wins: before.wins + Number(won), losses: before.losses + Number(!won) };
  const decided = { ...standing, series: undefined };
  if (series.wins >= promoSeries.winsRequired)
    return { ...decided, rung: standing.rung + 1, lp: 0, protectedGames: demotionProtection.tierGames };
  if (series.losses > promoSeries.bo - promoSeries.winsRequired)
    return { ...decided, lp: promoSeries.failedLandingLp };
  return { ...standing, series };
}
