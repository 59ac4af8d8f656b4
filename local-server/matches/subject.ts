/*
 * Wires the match operations to the functions that answer them and adds two things that are not
 * plain operations: the download of a replay and the lobby's view of a role's standing. A handler
 * pairs the shape of its input with an answer, which mostly passes the fields on and wraps the
 * result in a named property. What these functions share lives in the database, in tables that the
 * migrations create and then adjust in order. The same standing feeds both the rank shown to a
 * player and the values given to the lobby.
 */
import type { HttpBindings } from '@hono/node-server';
import * as v from 'valibot';
import {
  type MATCH_OPERATIONS,
  REPORT_CATEGORIES,
  REPORT_TEXT_MAX_LENGTH,
} from '#shared/account-api/matches';
import { API_BASE_PATH } from '#shared/account-api/operation';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import { ID, NOTHING, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { serveLobby } from '../lobby/neighbours';
import { ownRole } from '../roles/roles';
import { callerOf } from '../routes/api-routes';
import { fileReport, likePlayer } from './conduct';
import { confirmDeviceMatch, DEVICE_MATCH, DEVICE_MATCH_TABLES } from './device-matches';
import { FORGETTING_TABLES, listHistory, readHistoryStats, readMatchDetail } from './history';
import { ladderPoints, rankRecordOf } from './ladder';
import { rankByHero, rankByLane, rankEverybody, rankFriends } from './rankings';
import { admitDownload, listReplays, openReplay } from './replay-store';
import {
  claimMilestone,
  currentSeasonId,
  listMilestones,
  readStanding,
  rewardEndedSeason,
} from './standings';

/**
 * The primary keys and the unique constraint carry rules: a role has one seat per match, an
 * account can like a player once per match and report a role once per match. The `record` of a
 * match is JSON, as a later migration reads `mapMode` out of it, while seats hold values in
 * columns of their own so that they can be indexed. `points` in standings may be null.
 */
const TABLES = `
  CREATE TABLE matches (id TEXT PRIMARY KEY, created_at INTEGER NOT NULL, record TEXT NOT NULL);
  CREATE TABLE match_seats (
    match_id TEXT NOT NULL, role_id TEXT NOT NULL, account_id TEXT NOT NULL, created_at INTEGER NOT NULL,
    hero_id TEXT NOT NULL, lane TEXT NOT NULL, won INTEGER NOT NULL, mvp INTEGER NOT NULL,
    gold INTEGER NOT NULL, mastery INTEGER NOT NULL,
    PRIMARY KEY (role_id, match_id)
  );
  CREATE INDEX match_seats_of_account ON match_seats (account_id, created_at);
  CREATE TABLE match_likes (
    match_id TEXT NOT NULL, account_id TEXT NOT NULL, player_id TEXT NOT NULL,
    PRIMARY KEY (match_id, account_id, player_id)
  );
  CREATE TABLE match_reports (
    id INTEGER PRIMARY KEY, match_id TEXT NOT NULL, account_id TEXT NOT NULL, target_role_id TEXT NOT NULL,
    category TEXT NOT NULL, text TEXT NOT NULL, status TEXT NOT NULL, created_at INTEGER NOT NULL,
    UNIQUE (match_id, target_role_id, account_id)
  );
  CREATE TABLE standings (role_id TEXT PRIMARY KEY, season_id TEXT NOT NULL, points INTEGER, record TEXT NOT NULL);
`;

/**
 * SQLite adds a NOT NULL column only with a default that isn't null. Standings that exist already
 * get 0, so they start out as not yet rewarded.
 */
const SEASON_REWARDS_SENT = 'ALTER TABLE standings ADD COLUMN rewarded INTEGER NOT NULL DEFAULT 0;';

/** The leaderboards of heroes and lanes add up the mastery of all matches, while running ones wait. */
const MASTERY_BY_ROLE = `
  CREATE INDEX match_seats_by_hero ON match_seats (role_id, hero_id, mastery);
  CREATE INDEX match_seats_by_lane ON match_seats (role_id, lane, mastery);`;

/** Every list of friends asks with whom the player has fought. */
const PLAYERS_BY_MATCH = 'CREATE INDEX match_seats_by_match ON match_seats (match_id, role_id, created_at);';

/** Matches on the bridge and in the shrinking ring used to count for a lane. */
const NO_LANE_ON_BRIDGE_OR_IN_RING = `
  UPDATE match_seats SET lane = ''
  WHERE match_id IN (SELECT id FROM matches WHERE record ->> 'mapMode' IN ('aram', 'royale'));`;

/**
 * One page limit serves the leaderboards, the match history and the list of replays, so a change
 * to the ranked configuration affects them all. It is optional for history and replays but
 * required for leaderboards.
 */
const LIMIT = wholeNumber(1, RANKED_CONFIG.leaderboardPageMax);
const REGION = v.object({ regionId: ID });

const handlers: Handlers<typeof MATCH_OPERATIONS> = {
  matchDetail: {
    shape: v.object({ matchId: ID }),
    answer: (call, { matchId }) => ({ match: readMatchDetail(call, matchId) }),
  },
  history: {
    shape: v.object({ before: v.optional(wholeNumber()), limit: v.optional(LIMIT) }),
    answer: (call, page) => ({ items: listHistory(call, page) }),
  },
  historyStats: { shape: NOTHING, answer: (call) => ({ stats: readHistoryStats(call) }) },
  replays: {
    shape: v.object({ limit: v.optional(LIMIT) }),
    answer: (call, { limit }) => ({ replays: listReplays(call, limit) }),
  },
  confirmDeviceMatch: { shape: DEVICE_MATCH, answer: confirmDeviceMatch },
  likePlayer: {
    shape: v.object({ matchId: ID, targetId: ID }),
    answer: (call, { matchId, targetId }) => likePlayer(call, matchId, targetId),
  },
  report: {
    shape: v.object({
      regionId: ID,
      matchId: ID,
      targetRoleId: ID,
      category: v.picklist(REPORT_CATEGORIES),
      text: v.optional(text(REPORT_TEXT_MAX_LENGTH)),
    }),
    answer: fileReport,
  },
  rankMe: {
    shape: REGION,
    answer(call, { regionId }) {
      const { roleId } = ownRole(call, regionId);
      // This comes before the standing is read, so that the answer reflects whatever dealing with
      // an ended season has changed. In the other order, the player could see the state from
      // before it.
      rewardEndedSeason(call.server, roleId);
      const standing = readStanding(call.server, roleId);
      const { games, wins } = standing;
      return { rank: rankRecordOf(standing), seasonId: currentSeasonId(call.server), games, wins };
    },
  },
  leaderboard: {
    shape: v.object({ regionId: ID, offset: wholeNumber(), limit: LIMIT }),
    answer: rankEverybody,
  },
  rankFriendsLeaderboard: { shape: REGION, answer: (call, { regionId }) => rankFriends(call, regionId) },
  rankHeroPowerLeaderboard: { shape: v.object({ regionId: ID, limit: LIMIT }), answer: rankByHero },
  rankLaneLeaderboard: { shape: v.object({ regionId: ID, lane: ID, limit: LIMIT }), answer: rankByLane },
  rankMilestones: {
    shape: REGION,
    answer: (call, { regionId }) => ({ milestones: listMilestones(call, regionId) }),
  },
  claimRankMilestone: {
    shape: v.object({ regionId: ID, id: ID }),
    answer: (call, { regionId, id }) => ({ balances: claimMilestone(call, regionId, id) }),
  },
};

/**
 * The order of the migrations matters: `TABLES` creates `standings`, `match_seats` and `matches`,
 * which later entries alter, index or update. The indexes and the lane correction would fail on a
 * database where it had not run first.
 */
export const MATCHES = {
  name: 'matches',
  migrations: [
    TABLES,
    FORGETTING_TABLES,
    DEVICE_MATCH_TABLES,
    SEASON_REWARDS_SENT,
    MASTERY_BY_ROLE,
    PLAYERS_BY_MATCH,
    NO_LANE_ON_BRIDGE_OR_IN_RING,
  ],
  handlers,
  // Replays are binary and streamed, so they have a route of their own instead of a handler that
  // returns an object.
  routes(app, server) {
    app.get(`${API_BASE_PATH}/replays/:id`, async (context) => {
      const { accountId } = callerOf(server, context, 'session')!;
      const { size, stream } = await openReplay(server, context.req.param('id'));
      // Reached only once the replay has been opened, so an id that fails to open doesn't get this
      // far. It takes Node's own response object, which Hono passes along in `env`.
      admitDownload(server, accountId, (context.env as HttpBindings).outgoing);
      return context.body(stream, 200, {
        'content-type': 'application/octet-stream',
        'content-length': String(size),
      });
    });
  },
  // The lobby gets a function rather than a value, so each call reads the standing anew. Rank, mmr
  // and points come from a single read and therefore belong to the same state.
  start(server) {
    serveLobby(server, {
      standingOf(roleId) {
        const standing = readStanding(server, roleId);
        return { rank: rankRecordOf(standing), mmr: standing.mmr, points: ladderPoints(standing) };
      },
    });
  },
} satisfies Subject;
