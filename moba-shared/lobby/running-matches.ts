import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** A battle that the account has left and may rejoin. */
export interface ActiveBattleMatch {
  matchId: string;
  mapMode: string;
  ruleset: string;
  heroId: string;
  wsPath: string;
}

/** A match on the server that may be watched. */
export interface LiveMatch {
  matchId: string;
  mapMode?: string;
  ruleset?: string;
  roster?: LiveMatchSeat[];
  blueTeamName?: string;
  redTeamName?: string;
  showcaseTierKey?: string;
  showcaseTitle?: string;
  showcaseBadge?: string;
  showcaseOrder?: number;
  avgMmr?: number;
  startedAt?: number;
  elapsedSec?: number;
  spectateDelaySec?: number;
  spectatorCount?: number;
  /** The viewer's friends who play in it. */
  friends?: { roleId: string; name: string; avatarHeroId: string }[];
}

export interface LiveMatchSeat {
  playerId?: string;
  name: string;
  heroId: string;
  team: PlayTeam;
  lane: SeatRole;
  rankRealm: string;
  rankLabel: string;
  mmr: number;
}
