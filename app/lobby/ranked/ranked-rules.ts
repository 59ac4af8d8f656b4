/*
 * Holds the rules of the ranked screens as plain functions without state of their own: they turn
 * records and configuration into figures, texts and decisions. The components load the data and
 * call these while rendering or on a tap. Missing fields are expected, as records arrive late or
 * in part, so each figure has a default and those for bars and stars are kept within the range
 * that is drawn.
 */
import type { ServerModeStatus } from '#shared/account-api/lobby';
import { getGameMode } from '#shared/matchmaking/game-modes';
import { RANK_MILESTONES, type RankMilestone } from '#shared/matchmaking/rank-milestones';
import type { RankRecord } from '#shared/matchmaking/rank-record';
import { RANKED_CONFIG, type RankTier } from '#shared/matchmaking/ranked-config';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

/**
 * From this tier index on, a full bar takes 500 points instead of 100.
 */
const APEX = { tierIndex: 7, fullPoints: 500 };
const POINTS_PER_STAR = 20;

/** The player's rank with the numbers of the current season. */
export interface RankDetail extends RankRecord {
  seasonId?: string;
  /**
   * Undefined until the season has been loaded, which differs from 0 games played.
   */
  games?: number;
  wins?: number;
}

export const RANKED_QUEUES = [
  { value: 'ranked_5v5', label: '5v5' },
  { value: 'ranked_3v3', label: '3v3' },
  { value: 'ranked_1v1', label: '1v1' },
];

/** Shown to whoever isn't signed in. */
export const GUEST_MILESTONES: readonly RankMilestone[] = RANK_MILESTONES.map((milestone) => ({
  ...milestone,
  reached: false,
  claimed: false,
}));

export function winRate({ games = 0, wins = 0 }): number {
  // A player without games gets 0, as 0 / 0 would be NaN. 1 win in 3 games gives 33.
  return games > 0 ? Math.round((wins / games) * 100) : 0;
}

/** The numbers on the player's rank card. */
export function standingOf(rank: RankRecord | null, detail: RankDetail) {
  // Where both have a field, the rank wins over the season's numbers.
  const known = { ...detail, ...rank };
  const { courage = 0, courageCap = 100, promoProtect = 0 } = known;
  const { points = 0, tierIndex = 0 } = rank ?? {};
  // 250 points fill half the bar in tier 7 (250 / 500), whereas in a lower tier the points are the
  // percentage itself and are cut off at 100.
  const share = tierIndex >= APEX.tierIndex ? (points / APEX.fullPoints) * 100 : points;
  // Kept between 3 and 5, with 5 if unknown. The stars are capped by this result, so there are
  // never more of them than places.
  const starsMax = Math.min(5, Math.max(3, detail.starsMax ?? 5));
  return {
    ...known,
    points,
    promoProtect,
    progressPct: Math.min(100, Math.max(0, Math.round(share))),
    starsMax,
    stars: Math.min(starsMax, detail.stars ?? Math.floor(points / POINTS_PER_STAR)),
    couragePct: Math.min(100, Math.round((courage / Math.max(1, courageCap)) * 100)),
  };
}

/**
 * Returns the reason why the player cannot join a ranked queue, or undefined. The level is unknown until the
 * account has been loaded; `isReading` while the server has yet to answer.
 */
export function entryRefusal(
  modeId: string,
  status: ServerModeStatus | undefined,
  { level, isReading }: { level: number | undefined; isReading: boolean },
): string | undefined {
  // The server's level counts first, even if it is 0, which turns the check of the level off. The
  // shared mode and the general admission rule are used only if it names none.
  const needed = status?.minLevel ?? getGameMode(modeId)?.minLevel ?? RANKED_CONFIG.admission.minLevel;
  // The server's verdict is enough even if the level is unknown here, and the text then says level
  // 1. An unknown level alone is no reason to refuse.
  if (needed > 0 && (status?.ineligibleReason === 'LEVEL_TOO_LOW' || (level !== undefined && level < needed)))
    return say(
      `排位赛需达到 ${needed} 级解锁（当前 ${level ?? 1} 级），可点击右上「前往普通匹配升级」`,
      `Ranked play opens at level ${needed}; you are level ${level ?? 1}`,
    );
  if (status?.ineligibleReason === 'ANTI_ADDICTION_BLOCKED')
    return say('当前处于未成年人防沉迷受限时段，暂无法进入排位', "Minors can't play ranked at this hour");
  if (status?.open === false || status?.disabled) return say('该排位模式暂未开放', 'This queue is closed');
  // Comes last, so that a reason already known isn't hidden behind a request to wait. Once nothing
  // is being read, an unknown level no longer holds the player back.
  if (level === undefined && isReading)
    return say('正在同步账号等级与排位资格，请稍候', 'Still reading your level. One moment, please.');
  return undefined;
}

export function isClaimable({ reached, claimed, gamesRequired }: RankMilestone, games: number): boolean {
  // Either the server's mark or the count of games will do, so a chest for 10 games opens at the
  // tenth even if the list was loaded before it.
  return (reached || games >= gamesRequired) && !claimed;
}

export function realmTerms({ id, divisions, baseMmr }: RankTier): string {
  const { xianzunTopN, xianzunMinLp, dachengTopN, dachengMinLp } = RANKED_CONFIG.highTierCutoff;
  const top = (places: number, points: number) =>
    say(`前${places}名 · ≥${points}LP`, `Top ${formatNumber(places)} · ${points}+ LP`);
  // Tiers with divisions are told by their base rating. Of those without, two have a limited
  // number of places and a minimum of points, and the rest start at 0.
  if (divisions > 0) return say(`IV–I · 基准${baseMmr}`, `IV–I · MMR ${formatNumber(baseMmr)}`);
  if (id === 'xianzun') return top(xianzunTopN, xianzunMinLp);
  return id === 'dacheng' ? top(dachengTopN, dachengMinLp) : say('无小段 · 0+ LP', 'No divisions · 0+ LP');
}

export function seasonPrize({ id }: RankTier): number | undefined {
  // Undefined if the tier has no entry or its rewards contain no currency. Only the first reward
  // of that type counts.
  const rewards = RANKED_CONFIG.seasonRewards.find(({ minTier }) => minTier === id)?.rewards;
  return rewards?.find((reward) => reward.type === 'currency')?.amount;
}
