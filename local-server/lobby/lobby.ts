import { randomInt } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { DraftState } from '#shared/draft/draft-state';
import type { LobbyPush } from '#shared/lobby/lobby-messages';
import type { DraftSeatMeta, MatchStartInfo, PresenceStatus, SoloGame } from '#shared/lobby/lobby-records';
import { GAME_MODE_OPTIONS, type GameModeDef } from '#shared/matchmaking/game-modes';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { type LobbyNeighbours, neighboursOf } from './neighbours';

/**
 * The players who are online and their groups. Nothing is stored; after a restart everyone is alone again.
 */
export interface Lobby {
  server: Server;
  neighbours: LobbyNeighbours;
  /** The keys are role ids. */
  players: Map<string, Player>;
  /** The keys are the codes of parties and rooms. */
  parties: Map<string, Party>;
  rooms: Map<string, CustomRoom>;
}

export interface Player {
  lobby: Lobby;
  roleId: string;
  accountId: string;
  /** The network address of the latest connection. */
  address: string;
  regionId: string;
  /** Absent while the player is away, since `awaySince`. */
  line?: { socket: WebSocket; since: number; send(push: LobbyPush): void; kick(reason: string): void };
  awaySince: number;
  invisible: boolean;
  /** Only his page knows. So if his line is lost, this holds until he is back. */
  playing?: SoloGame;
  /** The last status sent to friends. Unset by a reconnect, because they may have loaded another in between. */
  toldStatus?: PresenceStatus;
  /** The last status sent to the party or room. */
  partyStatus?: PresenceStatus;
  /** Only one of the two can be set. */
  party?: Party;
  room?: CustomRoom;
  /** Whether the player is ready in the party or room. */
  ready: boolean;
  lanes: readonly SeatRole[];
  stage?: Stage;
  /** What others have asked the player, by their role ids, for a page that is loaded again. */
  questions: Map<string, Question>;
  voice?: { scope: string; roomId: string; name: string; muted: boolean; speaking: boolean };
}

export interface Question {
  push: LobbyPush & { t: 'party.invited' | 'party.reserved' };
  /** The date. */
  askedAt: number;
}

export interface Party {
  partyId: string;
  code: string;
  mode: GameModeDef;
  aiTier?: BotTierId;
  title: string;
  leader: Player;
  members: Player[];
  invitations: Invitations;
  isRecruiting: boolean;
}

/** By the role id of the guest. Each belongs to the member who made it. */
export type Invitations = Map<string, { host: Player; until: number }>;

export interface CustomRoom {
  roomId: string;
  code: string;
  /** The queue mode of its map, under the id "custom" and with the chosen ruleset. */
  mode: GameModeDef;
  aiTier: BotTierId;
  owner: Player;
  /** The role ids of owners who were cut off for too long. Each owns the room again when he is back. */
  lostOwnerIds: string[];
  slots: Record<PlayTeam, (RoomSeat | null)[]>;
  invitations: Invitations;
  changedAt: number;
}

export interface RoomSeat {
  player: Player;
  heroId: string;
  skinId?: string;
  /** Whether he waits for somebody of the other side, which was full, to change places with him. */
  wantsSwap: boolean;
}

/** The stages on the way to a match. Players who share a stage hold the same record. */
export type Stage = Ticket | Proposal | HostedDraft | RunningMatch;

/** A party in the queue. */
export interface Ticket {
  kind: 'queue';
  party: Party;
  since: number;
  mmr: number;
  /** Whether the party was told that it has to wait for the end of another match. */
  knowsOfFullServer?: boolean;
}

export interface Proposal {
  kind: 'ready';
  found: FoundMatch;
  deadline: number;
  accepted: Set<Player>;
}

export interface HostedDraft {
  kind: 'draft';
  found: FoundMatch;
  state: DraftState;
  /** The view that each player was last sent. */
  shown: Map<Player, string>;
}

export interface RunningMatch {
  kind: 'match';
  found: FoundMatch;
  start: Omit<MatchStartInfo, 'playerId'>;
  /**
   * Players who have not joined the battle yet. They are informed again after a reconnect, because the first
   * message may have been lost.
   */
  awaited: Set<Player>;
}

/** The teams of a match. Matches of custom rooms have no tickets. */
export interface FoundMatch {
  id: string;
  mode: GameModeDef;
  aiTier: BotTierId;
  tickets: Ticket[];
  seats: Seat[];
}

export interface Seat extends Required<DraftSeatMeta> {
  player?: Player;
}

const createLobby = (server: Server): Lobby => ({
  server,
  neighbours: neighboursOf(server),
  players: new Map(),
  parties: new Map(),
  rooms: new Map(),
});

export function lobbyOf(server: Server): Lobby {
  return server.state(createLobby);
}

const STATUS_OF_STAGE = {
  queue: 'in_queue',
  ready: 'in_queue',
  draft: 'in_draft',
  match: 'in_match',
} as const;

/** What the player is doing. Friends are told that invisible players are offline. */
export function statusOf(player: Player): PresenceStatus {
  const { line, stage, playing, ready, party, room } = player;
  if (!line) return 'offline';
  if (stage) return STATUS_OF_STAGE[stage.kind];
  // Whoever is ready for his leader's search leaves a match against bots for what it finds, so he counts as present.
  const isOnCall = ready && party && party.leader !== player;
  if (playing === 'bots' && !isOnCall) return 'in_match';
  return (party ?? room) ? 'in_party' : 'online';
}

/** Refuses players who would have to leave their own queue or match first. */
export function requireFree({ stage }: Player): void {
  if (stage) refuse(stage.kind === 'match' ? 'PLAYER_BUSY' : 'ALREADY_IN_QUEUE');
}

/** Whether the account is on the way to a match or in one, in any region. */
export function isBusy({ lobby, accountId }: Player): boolean {
  return [...lobby.players.values()].some((own) => own.accountId === accountId && own.stage !== undefined);
}

/** Whether the match of the player's room would have to begin without him. */
export function isElsewhere(player: Player): boolean {
  return player.playing !== undefined || isBusy(player);
}

/** The time used for waiting times and deadlines of the lobby. */
export function nowOf({ lobby }: Player): number {
  return lobby.server.clock.steady();
}

export function tell(players: Player | readonly Player[], push: LobbyPush): void {
  for (const { line } of [players].flat()) line?.send(push);
}

export function playersOf({ seats }: FoundMatch): Player[] {
  return seats.flatMap(({ player }) => player ?? []);
}

export function seatOf({ seats }: FoundMatch, player: Player): Seat {
  return seats.find((seat) => seat.player === player)!;
}

export function seatsOfRoom({ slots }: Pick<CustomRoom, 'slots'>): RoomSeat[] {
  return [...slots.blue, ...slots.red].filter((seat) => seat !== null);
}

/** Without duplicates. */
export function stagesOf<Kind extends Stage['kind']>(
  { players }: Lobby,
  kind: Kind,
): (Stage & { kind: Kind })[] {
  const stages = new Set([...players.values()].map(({ stage }) => stage));
  return [...stages].filter((stage): stage is Stage & { kind: Kind } => stage?.kind === kind);
}

/** Returns a code that is not used by any party or room. */
export function drawCode({ parties, rooms }: Lobby): string {
  const lowest = 10 ** (GAME_MODE_OPTIONS.custom.codeDigits - 1);
  for (;;) {
    const code = String(randomInt(lowest, lowest * 10));
    if (!parties.has(code) && !rooms.has(code)) return code;
  }
}
