import type { PlayTeam } from '#core/model/basics';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineNotice, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { PlayedMatch } from '#shared/account-api/device-matches';
import type { RecordedPast } from '#shared/replay/replay-recorder';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { CmdAck } from '#shared/wire/command-record';

/**
 * The interface between the battle client and any source of a match: the game server's socket, a local
 * match host or a replay. Each callback can be set once; a new one replaces the old. The welcome comes
 * before the first frame, and a full frame follows every welcome and timeline reset. Optional members may
 * be missing.
 */
export interface BattleTransport {
  /** May change while connected, so do not store it. */
  readonly mode: TransportMode;

  /** Resolves when the source has sent its welcome; rejects if it fails. */
  connect(options?: object): Promise<void>;
  /** Afterwards, only a final state "closed" is reported. */
  disconnect(): void;
  /**
   * Called in every display frame. Hosts in the page and replays advance here and deliver frames during the
   * call.
   */
  step?(dtSec: number): void;

  /** The bytes of an encoded `CommandBatch`. */
  sendCmdBatch(bytes: Uint8Array): void;
  sendLoadProgress(percent: number): void;
  /** Confirms all events up to this number. */
  sendAck(eventSeq: number): void;
  /** Answered by `onPong` with the same time; local hosts may do so during the call. */
  sendPing(clientTimeMs: number): void;
  sendVote(voteKind: number): void;
  /** Channel 1 = all, anything else = team. */
  sendChat?(channel: number, text: string): void;
  sendMinionDoctrine?(action: DoctrineCommand): void;
  setCombatDebugSubscription?(subscription: CombatDebugSubscription): void;
  /** Requests a full frame after the baseline was lost. */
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
  /** The fog to display instead of that in the frames, or null for none. */
  onFogOverride?(callback: (fogGrid: Uint8Array | null) => void): void;
}

export type TransportMode = 'online' | 'offline_core' | 'replay';
export type ConnectionState = 'closed' | 'connecting' | 'connected' | 'reconnecting';
export type FogViewMode = 'all' | PlayTeam;
export const FOG_VIEW_MODES: readonly FogViewMode[] = ['all', 'blue', 'red'];
/** Whether to watch a match from its beginning, or at the current position of its delayed broadcast. */
export type SpectateStart = 'start' | 'live';

/** The recorded time is only given by replays. */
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
  /** Must be included in all command batches of the session. */
  sessionEpoch: number;
  matchMeta?: MatchMeta;
  /** For players: what their team knows of its enemies at this moment. */
  knownHeroes?: KnownHero[];
  /** Only of a match on this device: what its player has seen before he was interrupted. */
  recorded?: RecordedPast;
}

export interface KnownHero {
  entityId: number;
  tick: number;
  /** Match time of the death, if the hero is dead. */
  fellAtSec?: number;
  /** The score at that tick, which both teams know, and the rest as the team has last seen it. */
  shown: Pick<InterpolatedUnit, 'kills' | 'deaths' | 'assists'> & Partial<HeroSighting>;
}

export type HeroSighting = Pick<InterpolatedUnit, 'level' | 'cs' | 'items'>;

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
  /** Whether the match does not count. */
  invalid: boolean;
  /** Such as "surrender", "nexus_destroyed" or "replay_end". */
  reason: string;
  durationSec: number;
  mvpPlayerId: string | null;
  /** Only from matches on the device; online matches have their own detail page. */
  scores?: HeroScore[];
  /** For a match played on the device: the server replays it before it pays the rewards. */
  played?: PlayedMatch;
}

export interface HeroScore {
  unitId: number;
  level: number;
  kills: number;
  deaths: number;
  assists: number;
  cs: number;
  /** Total gold earned. */
  gold: number;
  /** Up to six, without gaps. */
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
  /** Duration of a local host's last tick. */
  tickMs: number;
}

/** Seconds until each objective spawns; absent if unknown. */
export interface ObjectiveRespawnTimes {
  dragonSec?: number;
  baronSec?: number;
}

/** A request of the combat analysis panel to a match host. */
export interface CombatDebugSubscription {
  enabled?: boolean;
  paused?: boolean;
  clearHistory?: boolean;
  requestFullSync?: boolean;
  inspectUnitIds?: number[];
}
