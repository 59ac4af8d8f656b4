import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** A running battle that the account has left and may rejoin. */
export interface ActiveBattleMatch {
  matchId: string;
  mapMode: string;
  ruleset: string;
  heroId: string;
  /** Not every server tells it. */
  lane?: SeatRole;
  wsPath: string;
}

/** How late spectators see a match, unless its server tells another delay. */
export const SPECTATE_DELAY_SEC = 30;

/** A match on the server that can be watched. */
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
  /** Friends of the viewer who are playing. */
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
