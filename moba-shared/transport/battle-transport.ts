import type { PlayTeam } from '#core/model/basics';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineNotice, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { PlayedMatch } from '#shared/account-api/device-matches';
import type { CmdAck } from '#shared/wire/command-record';

/**
 * The one contract through which the battle client drives every source of a match: the game server's
 * socket, a local match host, a replay. A transport keeps one callback per kind; a new one replaces the
 * old. The welcome comes before the first frame of a session, and a full frame follows every welcome and
 * every timeline reset. Optional members may be missing; callers then skip the call.
 */
export interface BattleTransport {
  /** May change while connected: read it on every use. */
  readonly mode: TransportMode;

  /** Settles when the source has welcomed the client, or failed. */
  connect(options?: object): Promise<void>;
  /** No callback follows but a last state "closed". */
  disconnect(): void;
  /** Called every display frame; in-page hosts and replays advance here and deliver frames from inside. */
  step?(dtSec: number): void;

  /** Bytes of one encoded `CommandBatch`. */
  sendCmdBatch(bytes: Uint8Array): void;
  sendLoadProgress(percent: number): void;
  /** Every event up to this sequence number has arrived. */
  sendAck(eventSeq: number): void;
  /** Answered by `onPong` with the same time; local hosts may answer inside the call. */
  sendPing(clientTimeMs: number): void;
  sendVote(voteKind: number): void;
  /** Channel 1 = all, anything else = team. */
  sendChat?(channel: number, text: string): void;
  sendMinionDoctrine?(action: DoctrineCommand): void;
  setCombatDebugSubscription?(subscription: CombatDebugSubscription): void;
  /** Asks for a full frame after a lost baseline. */
  sendResync?(): void;

  setFogViewMode?(view: FogViewMode): void;
  setSpectateMode?(mode: SpectateStart): void;
  setPaused?(paused: boolean): void;
  isPaused?(): boolean;
  setPlaybackRate?(rate: number): void;
  seek?(timeMs: number): void;

  getStats(): TransportStats;
  reconnectNow?(): void;
  getReconnectAttempt?(): number;
  checkStale?(nowMs: number): void;
  getObjectiveRespawnSec?(): ObjectiveRespawnTimes | null | undefined;

  onWelcome(callback: (welcome: WelcomeMessage) => void): void;
  onFrame(callback: FrameCallback): void;
  onCmdAck(callback: (ack: CmdAck) => void): void;
  onPong(callback: (clientTimeMs: number, serverTimeMs: number) => void): void;
  onNotice(callback: (code: string, detail?: string) => void): void;
  onOver(callback: (over: MatchOverInfo) => void): void;
  onStateChange(callback: (state: ConnectionState) => void): void;
  onChat?(callback: (message: ChatMessage) => void): void;
  onCombatDebug?(callback: (payload: CombatDebugPayload) => void): void;
  onMinionDoctrineState?(callback: DoctrineStateCallback): void;
  onTrainingSpells?(callback: (spells: [string, string]) => void): void;
  /** The fog bitmap to show in place of the frames' own, or null for no fog. */
  onFogOverride?(callback: (fogGrid: Uint8Array | null) => void): void;
}

export type TransportMode = 'online' | 'offline_core' | 'replay';
export type ConnectionState = 'closed' | 'connecting' | 'connected' | 'reconnecting';
export type FogViewMode = 'all' | PlayTeam;
/** Watch a match from its beginning, or at the live edge of its delayed broadcast. */
export type SpectateStart = 'start' | 'live';

/** Only replays give each frame its recorded time. */
export type FrameCallback = (snapshot: Uint8Array, events: Uint8Array | null, timeMs?: number) => void;
export type DoctrineStateCallback = (state: DoctrineTeamSnapshot, notice?: DoctrineNotice) => void;

export interface WelcomeMessage {
  playerId: string;
  /** 0 for a spectator. */
  heroEntityId: number;
  team: PlayTeam;
  phase: string;
  /** Milliseconds. */
  serverTime: number;
  /** Named by every command batch of the session. */
  sessionEpoch: number;
  matchMeta?: MatchMeta;
}

export interface MatchMeta {
  matchId: string;
  mapId: string;
  modeId: string;
  players: MatchPlayerInfo[];
}

export interface MatchPlayerInfo {
  /** Unit id of the player's hero. */
  entityId: number;
  playerId: string;
  name: string;
  heroId: string;
  /** Empty for the default skin. */
  skinId: string;
  team: PlayTeam;
  isBot: boolean;
  /** The two summoner spell ids. */
  spells?: string[];
}

export interface MatchOverInfo {
  winner: PlayTeam | null;
  /** The match does not count. */
  invalid: boolean;
  /** Such as "surrender", "nexus_destroyed" or "replay_end". */
  reason: string;
  durationSec: number;
  mvpPlayerId: string | null;
  /** Told by a match on the device; an online match has its detail. */
  scores?: HeroScore[];
  /** Of a match on the device that a player fought: an account is paid once the server has played it again. */
  played?: PlayedMatch;
}

export interface HeroScore {
  unitId: number;
  level: number;
  kills: number;
  deaths: number;
  assists: number;
  cs: number;
  /** All that was earned. */
  gold: number;
  /** The six slots; an empty one is "". */
  items: string[];
  heroDamage: number;
  damageTaken: number;
  buildingDamage: number;
}

export const MAX_CHAT_LENGTH = 200;

export interface ChatMessage {
  channel: 'all' | 'team' | 'system';
  senderId: number;
  senderName: string;
  text: string;
}

export interface TransportStats {
  mode: TransportMode;
  rttMs: number;
  downBytesPerSec: number;
  upBytesPerSec: number;
  /** What the last tick of a local host took. */
  tickMs: number;
}

/** Seconds until the objectives are next up, each absent while unknown. */
export interface ObjectiveRespawnTimes {
  dragonSec?: number;
  baronSec?: number;
}

/** What the combat analysis panel asks of a match host. */
export interface CombatDebugSubscription {
  enabled?: boolean;
  paused?: boolean;
  clearHistory?: boolean;
  requestFullSync?: boolean;
  inspectUnitIds?: number[];
}
