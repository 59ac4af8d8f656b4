/*
 * Builds the leaderboards: everybody in a region by ladder points, a player's circle of friends,
 * and two lists by mastery. Each query settles the order, and entryOf then turns a role id and its
 * zero-based place into the row that is shown. The region list reads the points stored with each
 * standing, whereas the friends' list computes them from the standings on the spot. The mastery
 * lists share one query over the recorded match seats.
 */
import type { Ranking, RankingEntry } from '#shared/account-api/matches';
import { seasonNumber } from '#shared/matchmaking/ranked-config';
import type { Call } from '../frame/subject';
import { neighboursOf } from '../lobby/neighbours';
import { findRole, ownRole } from '../roles/roles';
import { ladderPoints, rankRecordOf } from './ladder';
import { currentSeasonId, readStanding } from './standings';

type Viewer = Call<'optional'>;

interface Page {
  regionId: string;
  offset?: number;
  limit: number;
}

/** All players with a rank in this season. */
export function rankEverybody(viewer: Viewer, { regionId, offset = 0, limit }: Page): Ranking {
  // Season ids are compared as numbers because, as text, "s10" would come before "s2". The >=
  // keeps roles whose stored season is ahead of the clock, which writeStanding allows. The id
  // breaks ties, so that equal points don't shuffle players between pages.
  const rows = viewer.server.db.all<{ id: string }>(
    `SELECT id FROM standings JOIN roles ON id = role_id
     WHERE region_id = ? AND CAST(SUBSTR(season_id, 2) AS INTEGER) >= ? AND points IS NOT NULL
     ORDER BY points DESC, id LIMIT ? OFFSET ?`,
    ...[regionId, seasonNumber(currentSeasonId(viewer.server)), limit, offset],
  );
  // Places continue across pages: with an offset of 20, the first row gets position 21.
  return { entries: rows.map(({ id }, index) => entryOf(viewer, id, offset + index)) };
}

export function rankFriends(call: Call, regionId: string): Ranking {
  const { server } = call;
  const { roleId } = ownRole(call, regionId);
  const circle = [roleId, ...neighboursOf(server).friendsOf(roleId)]
    .map((id) => ({ id, points: ladderPoints(readStanding(server, id)) }))
    .sort((a, b) => b.points - a.points);
  const entries = circle.map(({ id }, index) => entryOf(call, id, index));
  // The own role is in the circle, so the search finds it. It also enters the stable sort first
  // and stays ahead of friends with equal points, so whoever stands above it has strictly more.
  const own = circle.findIndex(({ id }) => id === roleId);
  // Nobody gains points during placement.
  const ahead = entries[own]!.rank?.placement ? undefined : entries[own - 1];
  if (!ahead) return { entries, nextTarget: null };
  const lpGap = circle[own - 1]!.points - circle[own]!.points;
  return { entries, nextTarget: { roleId: ahead.roleId, name: ahead.name, lpGap } };
}

/** Sorted by the mastery of each player's best hero, which is also shown. */
export function rankByHero(viewer: Viewer, page: Page): Ranking {
  // The spread order matters: the games and wins with the best hero replace those of the season
  // that entryOf fills in.
  const entries = bestMastery(viewer, { ...page, by: 'hero_id', only: 'all' }).map(
    ({ id, best, power, ...record }, index) => ({
      ...entryOf(viewer, id, index),
      ...record,
      avatarHeroId: best,
      heroPower: power,
    }),
  );
  return { entries };
}

/** Sorted by the mastery earned in a lane. With "all", each player's best lane counts. */
export function rankByLane(viewer: Viewer, page: Page & { lane: string }): Ranking {
  const entries = bestMastery(viewer, { ...page, by: 'lane', only: page.lane }).map(
    ({ id, best, power, ...record }, index) => ({
      ...entryOf(viewer, id, index),
      ...record,
      lane: best,
      lanePower: power,
    }),
  );
  return { entries };
}

function bestMastery(
  { server }: Viewer,
  { regionId, limit, by, only }: Page & { by: 'hero_id' | 'lane'; only: string },
) {
  // The innermost query sums mastery per role and hero or lane, the middle one keeps each role's
  // highest sum, and the join counts games and wins with that choice alone. With 30 points in one
  // lane and 50 in another, "all" yields the second with a power of 50. A column name can't be
  // bound as a parameter, so "by" is put into the text and must stay one of its two literals.
  return server.db.all<{ id: string; best: string; power: number; games: number; wins: number }>(
    `SELECT id, best, power, COUNT(*) AS games, SUM(won) AS wins FROM (
       SELECT id, best, MAX(earned) AS power FROM (
         SELECT role_id AS id, ${by} AS best, SUM(mastery) AS earned FROM match_seats
         WHERE role_id IN (SELECT id FROM roles WHERE region_id = ?) AND ? IN ('all', ${by}) GROUP BY role_id, best
       ) WHERE earned > 0 AND best <> '' GROUP BY id ORDER BY power DESC, id LIMIT ?
     ) JOIN match_seats ON role_id = id AND ${by} = best GROUP BY id ORDER BY power DESC, id`,
    ...[regionId, only, limit],
  );
}

function entryOf({ server, accountId }: Viewer, roleId: string, index: number): RankingEntry {
  const owner = findRole(server, roleId)!;
  const { name, avatarHeroId } = owner.role;
  const standing = readStanding(server, roleId);
  const { games, wins } = standing;
  const isMe = owner.accountId === accountId;
  return { pos: index + 1, roleId, name, avatarHeroId, games, wins, rank: rankRecordOf(standing), isMe };
}
