import type { PlayTeam } from '#core/model/basics';
import type { CurrencyBalances } from '#shared/economy/currencies';
import type { SettledPlayer } from '#shared/lobby/lobby-records';
import type { ActiveBattleMatch, LiveMatch } from '#shared/lobby/running-matches';
import type { RankMilestone } from '#shared/matchmaking/rank-milestones';
import type { RankRecord } from '#shared/matchmaking/rank-record';
import { DEVICE_MATCH_LIMITS, type DeviceMatch } from './device-matches';
import { allow, bulky, get, inRegion, post, settledOnce } from './operation';

/** The data about a finished match that all lists contain. */
export interface MatchHeading {
  matchId: string;
  /** The queue mode, or "custom". */
  modeId: string;
  mapMode: string;
  ruleset: string;
  durationSec: number;
  createdAt: number;
  winner: PlayTeam;
  reason: string;
  /** A match against bots played on the player's device and verified by the server. */
  onDevice?: true;
}

export interface MatchDetail extends MatchHeading {
  players: MatchPlayerStat[];
}

/** What a match has added to an account's wallet. */
export interface MatchPayout {
  gold: number;
  jade: number;
  /** Whether it included the bonus for the day's first win, and one for the best player. */
  firstWinTriggered: boolean;
  mvpTriggered: boolean;
}

type Earnings = 'starDelta' | 'lpDelta' | 'goldEarned' | 'masteryDelta';

/** Only human players earn rewards, and only ranked matches change a rank. */
export interface MatchPlayerStat
  extends Omit<SettledPlayer, Earnings | 'accolades'>,
    Partial<Pick<SettledPlayer, Earnings | 'accolades'>> {
  isMe: boolean;
  /** By the viewer, who can report each player of a match once. */
  isReported?: boolean;
  roleId?: string;
  playerName: string;
  lane: string;
  level: number;
  cs: number;
  gold: number;
  /** Six slots; empty ones are "". */
  items: string[];
  /** The rating, under a name that older clients use. */
  score: number;
  heroDamage: number;
  damageTaken: number;
  buildingDamage: number;
  /** How many seconds a bot replaced the player. */
  absentSec: number;
  likes: number;
  payout?: MatchPayout;
  /** Change of the courage meter by a ranked match. Some servers don't tell it. */
  courageDelta?: number;
}

export interface MatchHistoryItem
  extends MatchHeading,
    Pick<MatchPlayerStat, 'heroId' | 'mvp' | 'kills' | 'deaths' | 'assists' | 'score'> {
  win: boolean;
  rankDelta: number | null;
}

/** Win rates are percentages; the most played heroes come first. */
export interface MatchHistoryStats {
  games: number;
  wins: number;
  mvp: number;
  winRate: number;
  heroes: { heroId: string; games: number; winRate: number }[];
}

export interface CloudReplay extends MatchHistoryItem {
  /** Id for requesting `replayBytes`. */
  replayId: string;
  sizeBytes: number;
}

export const REPORT_CATEGORIES = ['afk', 'feeding', 'abuse', 'cheating', 'other'] as const;
export const REPORT_TEXT_MAX_LENGTH = 200;

export interface MatchReport {
  targetRoleId: string;
  matchId: string;
  category: (typeof REPORT_CATEGORIES)[number];
  text?: string;
}

export interface MatchReportReceipt {
  caseNo?: string;
  status: string;
  verdictSummary: string;
  punishmentSummary?: string;
  autoResolved: boolean;
}

/** Some servers send the fields of the rank by themselves, in place of a record. */
export interface RankingEntry extends Pick<RankRecord, 'tierId' | 'division' | 'stars' | 'points'> {
  pos: number;
  roleId: string;
  name: string;
  avatarHeroId: string;
  games: number;
  wins: number;
  rank?: RankRecord | null;
  isMe: boolean;
  lane?: string;
  lanePower?: number;
  heroPower?: number;
}

export interface Ranking {
  entries: RankingEntry[];
  /** The next friend above the player in the ranking. */
  nextTarget?: { roleId: string; name: string; lpGap: number } | null;
}

export const MATCH_OPERATIONS = {
  matchDetail: get('/matches/:matchId', (matchId: string) => ({ matchId })).answers<{ match: MatchDetail }>(),
  /** Newest first; `before` is the time of the previous page's last item. */
  history: get('/history', (before?: number, limit?: number) => ({ before, limit })).answers<{
    items: MatchHistoryItem[];
  }>(),
  historyStats: get('/history/stats').answers<{ stats: MatchHistoryStats }>(),
  replays: get('/replays', (limit?: number) => ({ limit })).answers<{ replays: CloudReplay[] }>(),
  /** Replies once the server has replayed the match. Sending the same match again gives the same reply. */
  confirmDeviceMatch: bulky(
    DEVICE_MATCH_LIMITS.textLength / 1000,
    post('/matches/on-device', (match: DeviceMatch) => match).answers<{
      match: MatchDetail;
      balances: CurrencyBalances;
    }>(),
  ),
  likePlayer: post('/matches/:matchId/likes', (matchId: string, targetId: string) => ({
    matchId,
    targetId,
  })).answers(),
  report: settledOnce(
    post('/reports', (regionId: string, report: MatchReport) => ({
      regionId,
      ...report,
    })).answers<MatchReportReceipt>(),
  ),

  rankMe: get('/rank/me', inRegion).answers<{
    rank: RankRecord;
    seasonId: string;
    games: number;
    wins: number;
  }>(),
  leaderboard: allow(
    'optional',
    get('/rank/all', (regionId: string, offset: number, limit: number) => ({
      regionId,
      offset,
      limit,
    })).answers<Ranking>(),
  ),
  rankFriendsLeaderboard: get('/rank/friends', inRegion).answers<Ranking>(),
  rankHeroPowerLeaderboard: allow(
    'optional',
    get('/rank/heroes', (regionId: string, limit: number) => ({ regionId, limit })).answers<Ranking>(),
  ),
  rankLaneLeaderboard: allow(
    'optional',
    get('/rank/lanes', (regionId: string, lane: string, limit: number) => ({
      regionId,
      lane,
      limit,
    })).answers<Ranking>(),
  ),
  rankMilestones: get('/rank/milestones', inRegion).answers<{ milestones: RankMilestone[] }>(),
  claimRankMilestone: settledOnce(
    post('/rank/milestones/:id/claim', (regionId: string, id: string) => ({
      regionId,
      id,
    })).answers<{ balances: CurrencyBalances }>(),
  ),
};

/** Operations for matches in progress. */
export const BATTLE_OPERATIONS = {
  activeBattle: get('/battles/mine').answers<{ match: ActiveBattleMatch | null }>(),
  liveSpectate: get('/battles/live', inRegion).answers<{ matches: LiveMatch[] }>(),
};
