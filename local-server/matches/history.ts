/*
 * Reads finished matches back from the database, as a single record, a paged list or statistics
 * per hero. The full match is stored as JSON in matches, while match_seats links it to accounts
 * and roles and holds the columns that are counted. Whatever depends on the viewer or changes
 * later, such as likes and reports, is added on reading and not kept in the record. Resetting a
 * hero only stores a time, which the statistics respect and the list ignores.
 */
import type { MatchDetail, MatchHistoryItem, MatchHistoryStats } from '#shared/account-api/matches';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';

export const FORGETTING_TABLES = `
  CREATE TABLE forgotten_heroes (
    account_id TEXT NOT NULL, hero_id TEXT NOT NULL, forgotten_at INTEGER NOT NULL, PRIMARY KEY (account_id, hero_id)
  );
`;

type Viewer = Pick<Call, 'server' | 'accountId'>;

/**
 * Parses the record anew on each call, so callers may change the result without touching what is
 * stored. An unknown id gives undefined, which confirmDeviceMatch uses to tell whether a match was
 * already settled.
 */
export function findMatch({ db }: Server, matchId: string): MatchDetail | undefined {
  const row = db.get<{ record: string }>('SELECT record FROM matches WHERE id = ?', matchId);
  return row && JSON.parse(row.record);
}

/** Returns the role with which the account played this match, if any. */
export function roleInMatch({ server, accountId }: Viewer, matchId: string): string | undefined {
  const sql = 'SELECT role_id FROM match_seats WHERE match_id = ? AND account_id = ?';
  return server.db.get<{ role_id: string }>(sql, matchId, accountId)?.role_id;
}

/** Finished matches are visible to everyone, including their spectators. */
export function readMatchDetail(viewer: Viewer, matchId: string): MatchDetail {
  const { server } = viewer;
  const match = findMatch(server, matchId) ?? refuse('MATCH_NOT_FOUND');
  const ownRoleId = roleInMatch(viewer, matchId);
  const likes = server.db.all<{ player_id: string }>(
    'SELECT player_id FROM match_likes WHERE match_id = ?',
    matchId,
  );
  const reported = server.db.all<{ id: string }>(
    'SELECT target_role_id AS id FROM match_reports WHERE match_id = ? AND account_id = ?',
    ...[matchId, viewer.accountId],
  );
  // Overwrites these three fields for the present viewer.
  for (const player of match.players) {
    player.isReported = reported.some(({ id }) => id === player.roleId);
    // Without the first check, a viewer who did not play would match every player that has no
    // roleId.
    player.isMe = ownRoleId !== undefined && player.roleId === ownRoleId;
    player.likes = likes.filter((like) => like.player_id === player.playerId).length;
  }
  return match;
}

/**
 * Newest first. To get the next page, pass the time of the last item as before; the comparison is
 * strict, so that item is not repeated.
 */
export function listHistory(
  { server, accountId }: Viewer,
  { before = Number.MAX_SAFE_INTEGER, limit = 20 }: { before?: number; limit?: number },
): MatchHistoryItem[] {
  const rows = server.db.all<{ role_id: string; record: string }>(
    `SELECT role_id, record FROM match_seats AS seat JOIN matches ON id = match_id
     WHERE account_id = ? AND seat.created_at < ? ORDER BY seat.created_at DESC LIMIT ?`,
    ...[accountId, before, limit],
  );
  return rows.map((row) => {
    const { players, ...heading }: MatchDetail = JSON.parse(row.record);
    // Looks for the role that held the seat, which need not be the one the account uses now.
    const { team, heroId, mvp, kills, deaths, assists, score, lpDelta } = players.find(
      ({ roleId }) => roleId === row.role_id,
    )!;
    return {
      ...heading,
      heroId,
      mvp,
      kills,
      deaths,
      assists,
      score,
      win: team === heading.winner,
      rankDelta: lpDelta ?? null,
    };
  });
}

/** Resets the hero's statistics. The matches are kept, because they also belong to other players. */
export function forgetHero({ server, accountId }: Viewer, heroId: string): void {
  // Resetting the same hero again replaces the earlier time.
  server.db.run(
    'INSERT OR REPLACE INTO forgotten_heroes VALUES (?, ?, ?)',
    accountId,
    heroId,
    server.clock.now(),
  );
}

export function readHistoryStats({ server, accountId }: Viewer): MatchHistoryStats {
  // The left join keeps heroes that were never reset; their missing time counts as 0, so all their
  // matches are included.
  const heroes = server.db.all<{ heroId: string; games: number; wins: number; mvp: number }>(
    `SELECT hero_id AS heroId, COUNT(*) AS games, SUM(won) AS wins, SUM(mvp) AS mvp
     FROM match_seats LEFT JOIN forgotten_heroes USING (account_id, hero_id)
     WHERE account_id = ? AND created_at > IFNULL(forgotten_at, 0) GROUP BY heroId ORDER BY games DESC, heroId`,
    accountId,
  );
  // Totals are added up from the heroes, so a reset hero's old matches disappear from them as
  // well.
  const sum = (figure: 'games' | 'wins' | 'mvp') => heroes.reduce((total, hero) => total + hero[figure], 0);
  // Whole percent: 2 wins in 3 games give 67. Dividing by at least 1 gives 0 instead of NaN when
  // there are no games.
  const winRate = (wins: number, games: number) => Math.round((100 * wins) / Math.max(1, games));
  return {
    games: sum('games'),
    wins: sum('wins'),
    mvp: sum('mvp'),
    winRate: winRate(sum('wins'), sum('games')),
    heroes: heroes.map(({ heroId, games, wins }) => ({ heroId, games, winRate: winRate(wins, games) })),
  };
}
