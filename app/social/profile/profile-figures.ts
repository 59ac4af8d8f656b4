/*
 * Derives the numbers shown in the profile from whatever has been loaded so far. Server statistics
 * come first, then the ranked detail or the match history, then fixed defaults, so the functions
 * give usable values even when parts are missing. `heroListOf` picks and orders the heroes, then
 * works out a standing for each of them, borrowing the overall win rate from `totalsOf` where
 * there are no statistics.
 */
import { apiClient } from '#app/account/api-client';
import { getUiHero, resolveUiHeroId, UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { clamp } from '#core/kernel/geometry';
import type { RankRecord } from '#shared/matchmaking/rank-record';
import { seasonLabel } from '#ui/rank/rank-label';
import type { Tone } from '#ui/theme/tone';
import type { ProfileState } from './profile-model';

/* Calculates the values shown in the profile. */

export interface HeroStanding {
  hero: UiHeroRecord;
  level: number;
  games: number;
  winRate: number;
}

export const MAX_CREDIT_STARS = 5;
/**
 * Each threshold reached adds a star to the first one: a credit of 85 reaches three steps and
 * gives 4 stars. The number of steps must stay one below `MAX_CREDIT_STARS`.
 */
const CREDIT_STEPS = [50, 70, 85, 95];
const MOST_PLAYED = 6;

/** Starts with level 1. */
const MASTERY_BADGES: readonly (readonly [zh: string, en: string, tone: Tone])[] = [
  ['见习', 'Novice', 'jade'],
  ['资深', 'Skilled', 'azure'],
  ['精通', 'Adept', 'violet'],
  ['大成', 'Grand', 'gold'],
  ['宗师', 'Master', 'cinnabar'],
];

/**
 * Levels outside the table take the nearest badge, so level 0 reads as the first and level 9 as
 * the last. The clamp is what makes the assertion hold.
 */
export function masteryBadgeFor(level: number) {
  return MASTERY_BADGES[clamp(level, 1, MASTERY_BADGES.length) - 1]!;
}

/**
 * Without server statistics or ranked detail, games and wins are counted from the loaded history,
 * which covers just the recent matches.
 */
export function totalsOf({ role, stats, rankDetail, history = [], card, liked }: ProfileState) {
  const games = stats?.games ?? rankDetail?.games ?? history.length;
  const wins = stats?.wins ?? rankDetail?.wins ?? history.filter(({ win }) => win).length;
  const credit = role?.creditScore ?? 100;
  // The server's win rate is used only if it counted games. Otherwise it is computed, with at
  // least 1 as divisor: 7 wins in 12 games give 58, no games give 0. Local likes are added just
  // for players without an account.
  return {
    games,
    winRate: Math.round(stats?.games ? stats.winRate : (100 * wins) / Math.max(1, games)),
    mvps: stats?.mvp ?? history.filter(({ mvp }) => mvp === 'mvp').length,
    credit,
    creditStars: 1 + CREDIT_STEPS.filter((step) => credit >= step).length,
    likes: (role?.likesReceived ?? 0) + (apiClient.loggedIn ? 0 : card.likesLocalBoost + Number(liked)),
  };
}

/**
 * Without a star count, 20 rank points make one star, so 65 points give 3. The star count is held
 * to a maximum between 3 and 5, and the courage cap is at least 1, so the progress bar never gets
 * a maximum of zero.
 */
export function seasonOf(rank: RankRecord | null, detail: ProfileState['rankDetail']) {
  const maxStars = clamp(detail?.starsMax ?? 5, 3, 5);
  return {
    maxStars,
    stars: Math.min(maxStars, detail?.stars ?? Math.floor((rank?.points ?? 0) / 20)),
    courage: rank?.courage ?? detail?.courage ?? 0,
    courageCap: Math.max(1, rank?.courageCap ?? detail?.courageCap ?? 100),
    label: seasonLabel(detail?.seasonId),
  };
}

/** Lists the most played heroes, then heroes with mastery points, then others until `length` is reached. */
export function heroListOf(profile: ProfileState, showcasedId: string, length: number): HeroStanding[] {
  const played = profile.stats?.heroes ?? [];
  const mastered = profile.role?.masterySummary?.topHeroes ?? [];
  const figured = [...played.slice(0, MOST_PLAYED), ...mastered].map(({ heroId }) => heroId);
  // The showcased hero leads the fillers, then come owned heroes, then the whole catalog.
  const others = [showcasedId, ...profile.ownedHeroes, ...UI_HEROES.map(({ id }) => id)];
  // Ids are resolved before they are compared, so an older and a current id of one hero merge. A
  // `Set` keeps the first position, which preserves the priority order.
  const idsOf = (heroIds: readonly string[]) => new Set(heroIds.map(resolveUiHeroId));
  // `length` is a minimum for heroes with figures: with a length of 4 and 8 distinct played or
  // mastered heroes, all 8 are listed.
  const listed = Math.max(length, idsOf(figured).size);
  return [...idsOf([...figured, ...others])].slice(0, listed).map((heroId) => standingOf(profile, heroId));
}

/** Estimates only what the server does not tell. */
function standingOf(profile: ProfileState, heroId: string): HeroStanding {
  const { role, stats } = profile;
  // `heroId` is already resolved by the caller, so the entry's id has to be resolved as well to
  // match.
  const isHero = (entry: { heroId: string }) => resolveUiHeroId(entry.heroId) === heroId;
  const mastery = role?.masterySummary?.topHeroes.find(isHero);
  let { games, winRate } = stats?.heroes.find(isHero) ?? { games: 0, winRate: 0 };
  // With mastery but no statistics, games are estimated at 180 points each: 900 points give 5
  // games, and few points still give 1.
  if (mastery && !stats) {
    games = Math.max(1, Math.round(mastery.masteryPoints / 180));
    winRate = totalsOf(profile).winRate;
  }
  // Matches against bots count as games, but give no mastery.
  const estimatedLevel = role ? 1 : clamp(Math.ceil(games / 3), 1, 5);
  // A known mastery level wins. Without a role the estimate is one level per three games, so 7
  // games give level 3; with a role but no mastery entry the level is 1.
  return {
    hero: getUiHero(heroId),
    level: mastery?.level ?? estimatedLevel,
    games,
    winRate: Math.round(winRate),
  };
}
