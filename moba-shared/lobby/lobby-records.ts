import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { RankMove, RankRecord } from '#shared/matchmaking/rank-record';

/*
 * Records sent by the lobby server. Times are epoch milliseconds; role ids of human players consist of
 * digits.
 */

export interface LobbyWelcome {
  roleId: string;
  accountId: string;
  name: string;
  /** Of the clock for waiting times and deadlines, which runs steadily. */
  serverTime: number;
  /** The server's date. Older servers don't send it. */
  now?: number;
}

export interface PartyState {
  partyId: string;
  /** Entered by others to join. */
  code: string;
  /** A queue mode, such as "match_5v5". */
  modeId: string;
  maxSize: number;
  leaderRoleId: string;
  /** The difficulty of the bots, in modes against them. */
  aiTier?: string;
  /** For recruiting players; may be empty. */
  title: string;
  members: PartyMember[];
}

export interface PartyMember {
  roleId: string;
  name: string;
  avatarHeroId: string;
  isLeader: boolean;
  ready: boolean;
  status: PresenceStatus;
  /** At most two, in order of preference. */
  lanes: SeatRole[];
  rank?: RankRecord | null;
  level?: number;
  /** The member's special relationship with the viewer. */
  relationType?: string;
  intimacy?: number;
  sectName?: string;
}

export interface PartyInvite {
  partyId: string;
  fromRoleId: string;
  fromName: string;
  fromAvatarHeroId: string;
  modeId: string;
  memberCount: number;
  maxSize: number;
  expiresAt: number;
}

/** A friend wants to play the next match together. */
export interface PartyReservation {
  fromRoleId: string;
  fromName: string;
  partyId: string;
  modeId: string;
  /** Time of arrival on the client's clock. */
  at: number;
}

export interface QueueStatus {
  modeId: string;
  since: number;
  estimatedWaitSec?: number;
  serverTime: number;
}

/** A match was found and all players must accept. Matches against bots create this record themselves. */
export interface ReadyCheck {
  proposalId: string;
  /** The queue mode. */
  modeId: string;
  deadline: number;
  /** Absent if the deadline is one of this device's clock. */
  serverTime?: number;
  total: number;
  accepted: number;
  meAccepted: boolean;
  seats: ReadyCheckSeat[];
}

export interface ReadyCheckSeat {
  name: string;
  avatarHeroId: string;
  side: PlayTeam;
  isBot: boolean;
  accepted: boolean;
  rank?: RankRecord | null;
}

export interface DraftSeatMeta {
  playerId: string;
  name: string;
  side: PlayTeam;
  lane?: SeatRole;
  isBot: boolean;
  rank: RankRecord | null;
  avatarHeroId: string;
}

/** A custom room as stored by the server. */
export interface LobbyRoom {
  roomId: string;
  code: string;
  ownerRoleId: string;
  mapMode: string;
  ruleset: string;
  blue: LobbyRoomSlot[];
  red: LobbyRoomSlot[];
  /** The heroes that the receiver can choose; all if absent. */
  heroPool?: readonly string[];
  /** The lanes that the receiver prefers. Older servers don't tell them. */
  lanes?: readonly SeatRole[];
}

export interface LobbyRoomSlot {
  /** "player" or "empty"; anything else is not a player either. */
  kind: string;
  roleId?: string;
  name?: string;
  heroId?: string;
  avatarHeroId?: string;
  skinId?: string;
  ready?: boolean;
  /** Whether the player is elsewhere, so that the match would begin without him. Older servers don't tell it. */
  away?: boolean;
  /** What he is doing. Older servers don't tell it. */
  status?: PresenceStatus;
  /** Whether he would change places with somebody of the other team. Older servers know no such wishes. */
  wantsSwap?: boolean;
}

/** The same room as screens show it. */
export interface CustomRoomView {
  roomId: string;
  roomCode: string;
  hostId: string;
  mapMode: string;
  ruleset: string;
  status: 'lobby';
  /** Blue team first. */
  members: CustomRoomMember[];
  /** The heroes that the player can choose; all if absent. */
  heroPool?: readonly string[];
  /** The lanes that the player prefers. */
  lanes?: readonly SeatRole[];
}

export interface CustomRoomMember {
  playerId: string;
  name: string;
  heroId: string;
  skinId: string;
  team: PlayTeam;
  ready: boolean;
  away?: boolean;
  status?: PresenceStatus;
  wantsSwap?: boolean;
}

export interface MatchStartInfo {
  matchId: string;
  /** The receiver's own id in the roster. */
  playerId: string;
  mapMode: string;
  ruleset: string;
  aiTier?: string;
  /** Address of the battle socket: complete, or a path on the page's host. */
  wsPath: string;
  spectate?: boolean;
  roster: MatchRosterEntry[];
}

export interface MatchRosterEntry {
  playerId: string;
  name: string;
  heroId?: string;
  skinId?: string;
  team: PlayTeam;
  lane?: SeatRole;
  spells?: string[];
  rank?: RankRecord | null;
  isBot: boolean;
}

/** Rewards of a finished match for all players. All fields are optional. */
export interface MatchSettlementSummary {
  durationSec?: number;
  players?: Partial<SettledPlayer>[];
}

export interface SettledPlayer {
  team: PlayTeam;
  heroId: string;
  isBot: boolean;
  /** For human players "r_" followed by the role id. */
  playerId: string;
  kills: number;
  deaths: number;
  assists: number;
  rating: number;
  mvp: 'mvp' | 'loser_mvp' | null;
  accolades: string[];
  starDelta: number;
  lpDelta: number;
  goldEarned: number;
  masteryDelta: number;
  /** Why the match has paid nothing. Absent if it has, or if only the daily limit was reached. */
  unpaidFor?: 'absence' | 'shortness' | 'custom_room';
  /** Whether the match couldn't change the rank: too many quick wins over newcomers, or duels against bots, today. */
  givesNoPoints?: boolean;
  /** Only for ranked matches. Some servers don't tell it. */
  rankMove?: RankMove;
}

export type LobbyChatChannel =
  'world' | 'recruit' | 'sect' | 'party' | 'draft' | 'custom' | 'private' | 'system';

export interface LobbyChatLine {
  id?: string;
  channel: LobbyChatChannel;
  /** "system" marks system messages, "recruit" recruiting cards, "horn" highlighted messages. */
  kind?: string;
  fromRoleId: string;
  fromName: string;
  fromAvatarHeroId?: string;
  sectName?: string;
  /** Recipient of a private message. */
  toRoleId?: string;
  text: string;
  at: number;
  recruit?: RecruitCard;
}

export interface RecruitCard {
  modeId: string;
  memberCount: number;
  maxSize: number;
  title: string;
  lanesNeeded: SeatRole[];
  code: string;
}

/** What a player can play alone on his device: a match against bots, or a trial or the open world. */
export type SoloGame = 'bots' | 'adventure';

export type PresenceStatus = 'online' | 'in_party' | 'in_queue' | 'in_draft' | 'in_match' | 'offline';

export interface RelationRequest {
  fromRoleId: string;
  fromName: string;
  relationType: string;
}

export interface NewMailNotice {
  mailId: string;
  title: string;
  category: string;
}

export interface TribunalVerdictNotice {
  caseNo: string;
  /** "reporter", "victim" or "appellant"; anything else means that the player was judged. */
  role: string;
  category: string;
  status: string;
  summary: string;
  punishment?: string;
}
