import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand } from '#core/model/doctrine';
import type { PlatformAdapter, PlatformSocket, PlatformTimer } from '#shared/platform/platform-adapter';
import {
  type ClientMessage,
  decodeServerMessage,
  encodeClientMessage,
  type HelloMessage,
  type ServerMessage,
} from '#shared/transport/battle-messages';
import type {
  BattleTransport,
  ChatMessage,
  CombatDebugSubscription,
  ConnectionState,
  DoctrineStateCallback,
  FogViewMode,
  FrameCallback,
  MatchOverInfo,
  SpectateStart,
  TransportStats,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import { pageWakeSource, type WakeSource } from '#shared/transport/wake-events';
import type { CmdAck } from '#shared/wire/command-record';
import { SnapshotBaselineMismatchError } from '#shared/wire/snapshot-codec';
import { ChatChannel, HELLO_VERSION } from '#shared/wire/wire-enums';

const WELCOME_TIMEOUT_MS = 10000;
const STALE_AFTER_MS = 6500;
const FAST_RECONNECT_MS = 350;
const MAX_ATTEMPTS = 35;
const ATTEMPTS_AFTER_WAKE_UP = 2;
const RESYNC_SPACING_MS = 250;
const BANDWIDTH_SAMPLE_MS = 1000;
const CHAT_MAX_UNITS = 200;
const SOCKET_OPEN = 1;

/** The server ends the session for good with these. */
const FINAL_CLOSE_CODES: ReadonlySet<number | undefined> = new Set([4018, 4019]);
const FINAL_ERRORS: ReadonlySet<string> = new Set([
  'not_in_match',
  'replaced',
  'other_device_login',
  'logout_all',
  'password_changed',
  'reuse_detected',
  'anti_addiction_blocked',
  'tribunal_sanction',
]);

const CANCELLED = '战斗连接已取消';

export interface WsConnectOptions {
  wsUrl: string;
  token?: string;
  /** Asked before every reconnect; nothing keeps the old token. */
  refreshToken?: () => Promise<string | null | undefined>;
  matchId?: string;
  spectate?: boolean;
  spectateStart?: SpectateStart;
  initialFogView?: FogViewMode;
  /** Set by the transport's own reconnects, or by a caller that rejoins a running match. */
  reconnect?: boolean;
}

export type SocketPlatform = Pick<PlatformAdapter, 'now' | 'setTimeout' | 'clearTimeout' | 'createWebSocket'>;

/**
 * The game server's socket for an online match or live spectating. It survives network loss by reconnecting
 * with growing delays and stops for good on game over, on `disconnect` and on the server's final errors.
 */
export class WsBattleTransport implements BattleTransport {
  readonly mode = 'online';

  private state: ConnectionState = 'closed';
  private socket: PlatformSocket | null = null;
  private lastOptions: Partial<WsConnectOptions> = {};
  /** Raised by every connect and by disconnect: an asynchronous step that finds it changed stops. */
  private connectionEpoch = 0;
  /** No further reconnects. */
  private isFinal = false;
  private hasWelcomed = false;
  private reconnectAttempts = 0;
  private reconnectTimer: PlatformTimer | null = null;
  private cancelHandshake: ((reason: string) => void) | null = null;
  private stopWakeEvents: (() => void) | null = null;
  private lastInboundMs = -1;
  private lastResyncSentMs = -1000;
  private lastLoadProgress = 0;

  // What a spectator chose, for the hello after a reconnect.
  private desiredFogView: FogViewMode | undefined;
  private desiredPaused: boolean | undefined;
  private desiredPlaybackRate: number | undefined;
  private lastSpectateTick: number | undefined;

  private downBytesWindow = 0;
  private upBytesWindow = 0;
  private downBytesPerSec = 0;
  private upBytesPerSec = 0;
  private lastBandwidthSampleMs: number;

  private welcomeCallback?: (welcome: WelcomeMessage) => void;
  private frameCallback?: FrameCallback;
  private cmdAckCallback?: (ack: CmdAck) => void;
  private pongCallback?: (clientTimeMs: number, serverTimeMs: number) => void;
  private noticeCallback?: (code: string, detail?: string) => void;
  private chatCallback?: (message: ChatMessage) => void;
  private doctrineCallback?: DoctrineStateCallback;
  private combatDebugCallback?: (payload: CombatDebugPayload) => void;
  private overCallback?: (over: MatchOverInfo) => void;
  private stateCallback?: (state: ConnectionState) => void;

  private readonly platform: SocketPlatform;
  private readonly wakeSource: WakeSource;

  constructor(platform: SocketPlatform, wakeSource: WakeSource = pageWakeSource) {
    this.platform = platform;
    this.wakeSource = wakeSource;
    this.lastBandwidthSampleMs = platform.now();
  }

  // ---------------------------------------------------------------- connecting

  async connect(options: Partial<WsConnectOptions> = {}): Promise<void> {
    this.cancelHandshake?.(CANCELLED);
    const epoch = ++this.connectionEpoch;
    this.isFinal = false;
    // A timer or socket of the session before would tear this one down.
    this.disarmReconnect();
    this.dropSocket(4009, 'manual_reconnect');
    if (!options.reconnect) {
      this.lastSpectateTick = undefined;
      this.desiredPaused = undefined;
      this.desiredPlaybackRate = undefined;
      this.lastLoadProgress = 0;
    }
    this.lastOptions = { ...options };
    this.stopWakeEvents ??= this.wakeSource.subscribe(
      () => this.wakeAfterNetworkLoss(),
      () => this.wakeAfterPageHidden(),
    );
    if (!options.wsUrl) throw new Error('WsBattleTransport.connect requires wsUrl');

    if (options.reconnect && options.refreshToken) {
      const fresh = await options.refreshToken().catch(() => null);
      if (this.isFinal || epoch !== this.connectionEpoch) return;
      if (fresh) this.lastOptions.token = fresh;
    }
    await this.openSocket(options.wsUrl, !!options.reconnect);
  }

  /** Settles with the handshake: fulfilled by the welcome. */
  private openSocket(url: string, isReconnect: boolean): Promise<void> {
    this.hasWelcomed = false;
    this.lastInboundMs = this.platform.now();
    this.setState(isReconnect ? 'reconnecting' : 'connecting');
    let socket: PlatformSocket;
    try {
      socket = this.platform.createWebSocket(url);
    } catch (error) {
      this.giveUpAttempt(isReconnect);
      throw error;
    }
    socket.binaryType = 'arraybuffer';
    this.socket = socket;

    return new Promise((resolve, reject) => {
      const timer = this.platform.setTimeout(
        () => abandon('战斗服握手超时', 'welcome_timeout'),
        WELCOME_TIMEOUT_MS,
      );
      let isPending = true;
      const settle = (reason?: string) => {
        if (!isPending) return;
        isPending = false;
        this.platform.clearTimeout(timer);
        if (this.cancelHandshake === settle) this.cancelHandshake = null;
        if (reason === undefined) resolve();
        else reject(new Error(reason));
      };
      const abandon = (reason: string, closeReason: string) => {
        if (!isPending || this.socket !== socket) return;
        settle(reason);
        this.dropSocket(4008, closeReason);
        this.giveUpAttempt(isReconnect);
      };
      this.cancelHandshake = settle;

      socket.onopen = () => {
        if (this.socket !== socket) return;
        this.lastInboundMs = this.platform.now();
        this.sendHello(isReconnect);
      };
      socket.onmessage = ({ data }: { data: unknown }) => {
        if (this.socket === socket) this.receive(data, settle);
      };
      socket.onerror = () => abandon('无法连接到战斗服务器', 'handshake_failed');
      socket.onclose = (event?: { code?: number; reason?: string }) => {
        if (this.socket === socket) this.handleClose(event?.code, event?.reason, settle);
      };
    });
  }

  private giveUpAttempt(isReconnect: boolean): void {
    if (isReconnect && !this.isFinal) this.scheduleReconnect();
    else this.setState('closed');
  }

  private sendHello(isReconnect: boolean): void {
    const { token, matchId, spectate, spectateStart, initialFogView } = this.lastOptions;
    const hello: HelloMessage = { version: HELLO_VERSION, token: token ?? '', matchId: matchId ?? '' };
    const fogView = this.desiredFogView ?? initialFogView;
    this.desiredFogView = fogView;
    this.lastOptions.initialFogView = fogView;
    if (spectate) {
      hello.spectate = true;
      if (spectateStart) hello.spectateStart = spectateStart;
      if (fogView) hello.spectateVision = fogView;
      if (isReconnect) {
        // Members without a value do not reach the text.
        hello.spectateResume = {
          tick: this.lastSpectateTick,
          paused: this.desiredPaused ?? false,
          rate: this.desiredPlaybackRate ?? 1,
        };
      }
    }
    if (isReconnect) hello.reconnect = true;
    this.sendRaw(encodeClientMessage({ t: 'hello', hello }), true);
  }

  private handleClose(code: number | undefined, reason: string | undefined, settle: Settle): void {
    this.socket = null;
    this.hasWelcomed = false;
    if (FINAL_CLOSE_CODES.has(code)) {
      this.isFinal = true;
      if (reason) this.noticeCallback?.(reason, reason);
    }
    settle('战斗服连接已断开');
    // The notice may have started another session.
    if (this.socket) return;
    if (this.isFinal) this.setState('closed');
    else this.scheduleReconnect();
  }

  // ---------------------------------------------------------------- reconnecting

  scheduleReconnect(fast = false): void {
    if (this.reconnectTimer !== null) return;
    if (this.reconnectAttempts >= MAX_ATTEMPTS) {
      this.setState('closed');
      return;
    }
    this.setState('reconnecting');
    const backOffMs = Math.min(5000, 500 * 1.75 ** Math.min(5, this.reconnectAttempts));
    const delayMs = Math.round((fast ? FAST_RECONNECT_MS : backOffMs) * (0.85 + 0.3 * Math.random()));
    this.reconnectAttempts++;
    this.reconnectTimer = this.platform.setTimeout(() => {
      this.reconnectTimer = null;
      this.reconnect();
    }, delayMs);
  }

  reconnectNow(): void {
    if (this.isFinal || !this.lastOptions.wsUrl) return;
    this.reconnectAttempts = Math.min(ATTEMPTS_AFTER_WAKE_UP, this.reconnectAttempts);
    this.reconnect();
  }

  /** A failure has armed the next attempt already. */
  private reconnect(): void {
    this.connect({ ...this.lastOptions, reconnect: true }).catch(() => {});
  }

  /** Ends a connection that has been silent for too long; a healthy one answers a ping every second. */
  checkStale(nowMs: number): void {
    if (this.isFinal || !this.socket || !this.hasWelcomed || this.state !== 'connected') return;
    if (this.lastInboundMs < 0 || nowMs - this.lastInboundMs < STALE_AFTER_MS) return;
    this.dropSocket(4008, 'client_stale_timeout');
    this.scheduleReconnect(true);
  }

  private wakeAfterNetworkLoss(): void {
    if (this.state === 'reconnecting' || this.state === 'closed') this.reconnectNow();
  }

  private wakeAfterPageHidden(): void {
    if (this.state === 'connected') this.checkStale(this.platform.now());
    else if (this.state !== 'connecting') this.reconnectNow();
  }

  disconnect(): void {
    this.isFinal = true;
    this.connectionEpoch++;
    this.cancelHandshake?.(CANCELLED);
    this.stopWakeEvents?.();
    this.stopWakeEvents = null;
    this.disarmReconnect();
    this.dropSocket(1000, 'client_disconnect');
    this.setState('closed');
  }

  private disarmReconnect(): void {
    if (this.reconnectTimer !== null) this.platform.clearTimeout(this.reconnectTimer);
    this.reconnectTimer = null;
  }

  /** Forgets the socket before it closes, so that its own close event means nothing any more. */
  private dropSocket(code: number, reason: string): void {
    const { socket } = this;
    this.socket = null;
    this.hasWelcomed = false;
    try {
      socket?.close(code, reason);
    } catch {
      // It is gone either way.
    }
  }

  private setState(state: ConnectionState): void {
    if (state === this.state) return;
    this.state = state;
    this.stateCallback?.(state);
  }

  // ---------------------------------------------------------------- receiving

  private receive(data: unknown, settle: Settle): void {
    this.lastInboundMs = this.platform.now();
    const bytes = toBytes(data);
    if (!bytes) return;
    this.recordBandwidth(bytes.length, 0);
    try {
      this.dispatch(decodeServerMessage(bytes), settle);
    } catch (error) {
      // The client decodes frames inside its callback. Any other failure drops the message only.
      if (error instanceof SnapshotBaselineMismatchError) this.sendResync();
    }
  }

  private dispatch(message: ServerMessage, settle: Settle): void {
    switch (message.t) {
      case 'welcome': {
        const { t: _, ...welcome } = message;
        this.hasWelcomed = true;
        this.lastResyncSentMs = -1000;
        this.reconnectAttempts = 0;
        this.setState('connected');
        this.welcomeCallback?.(welcome);
        if (!this.lastOptions.spectate && this.lastLoadProgress > 0) this.sendLoadProgress(0);
        settle();
        return;
      }
      case 'frame':
        if (this.lastOptions.spectate && message.snapshot.length >= 4) {
          this.lastSpectateTick = tickOfFrame(message.snapshot);
        }
        this.frameCallback?.(message.snapshot, message.events);
        return;
      case 'cmd_ack':
        this.cmdAckCallback?.(message.ack);
        return;
      case 'pong':
        this.pongCallback?.(message.clientTimeMs, message.serverTimeMs);
        return;
      case 'notice':
        if (this.lastOptions.spectate && message.code === 'spectate_delay') this.noteDelay(message.detail);
        this.noticeCallback?.(message.code, message.detail);
        return;
      case 'chat': {
        const { channel, senderId, senderName, text } = message;
        this.chatCallback?.({ channel: channelName(channel), senderId, senderName, text });
        return;
      }
      case 'over':
        this.isFinal = true;
        this.overCallback?.(message.over);
        return;
      case 'minion_doctrine_state': {
        const { notice, ...state } = message.state;
        this.doctrineCallback?.(state, notice);
        return;
      }
      case 'dev_combat_debug':
        this.combatDebugCallback?.(message.payload);
        return;
      case 'error':
        if (isFinalError(message.code)) this.isFinal = true;
        try {
          this.noticeCallback?.(message.code, message.message);
        } finally {
          settle(message.message || message.code);
        }
    }
  }

  /** The server tells where a delayed broadcast stands; a reconnect resumes there. */
  private noteDelay(detail: string | undefined): void {
    let delay: { mode?: unknown; paused?: unknown; playbackRate?: unknown } | null;
    try {
      delay = JSON.parse(detail ?? 'null');
    } catch {
      return;
    }
    if (delay?.mode === 'start' || delay?.mode === 'live') this.lastOptions.spectateStart = delay.mode;
    if (typeof delay?.paused === 'boolean') this.desiredPaused = delay.paused;
    if (typeof delay?.playbackRate === 'number' && Number.isFinite(delay.playbackRate)) {
      this.desiredPlaybackRate = delay.playbackRate;
    }
  }

  // ---------------------------------------------------------------- sending

  /** The only way to the socket. What cannot be sent now is dropped; only the hello goes out unwelcomed. */
  sendRaw(bytes: Uint8Array<ArrayBuffer>, force = false): void {
    if (this.socket?.readyState !== SOCKET_OPEN || !(this.hasWelcomed || force)) return;
    this.socket.send(bytes);
    this.recordBandwidth(0, bytes.length);
  }

  private send(message: ClientMessage): void {
    this.sendRaw(encodeClientMessage(message));
  }

  sendCmdBatch(bytes: Uint8Array): void {
    this.send({ t: 'cmd', batch: bytes });
  }

  /** The reported value never falls. */
  sendLoadProgress(percent: number): void {
    if (this.lastOptions.spectate) return;
    const progress = Math.min(100, Math.max(0, Math.round(percent) || 0));
    this.lastLoadProgress = Math.max(this.lastLoadProgress, progress);
    this.send({ t: 'load', progress: this.lastLoadProgress });
  }

  sendAck(eventSeq: number): void {
    this.send({ t: 'ack', eventSeq });
  }

  sendPing(clientTimeMs: number): void {
    this.send({ t: 'ping', clientTimeMs });
  }

  sendVote(voteKind: number): void {
    this.send({ t: 'vote', voteKind });
  }

  sendChat(channel: number, text: string): void {
    const to = channel === ChatChannel.All ? ChatChannel.All : ChatChannel.Team;
    this.send({ t: 'chat', channel: to, text: text.slice(0, CHAT_MAX_UNITS) });
  }

  sendMinionDoctrine(action: DoctrineCommand): void {
    this.send({ t: 'minion_doctrine', action });
  }

  setCombatDebugSubscription(subscription: CombatDebugSubscription): void {
    this.send({ t: 'dev_combat_debug', subscription });
  }

  sendResync(): void {
    const now = this.platform.now();
    if (now - this.lastResyncSentMs < RESYNC_SPACING_MS) return;
    this.lastResyncSentMs = now;
    this.send({ t: 'resync' });
  }

  // ---------------------------------------------------------------- spectating

  setFogViewMode(view: FogViewMode): void {
    this.desiredFogView = view;
    this.lastOptions.initialFogView = view;
    this.sendSpectatorCommand(`/vision ${view}`);
  }

  setSpectateMode(mode: SpectateStart): void {
    if (!this.lastOptions.spectate) return;
    this.lastOptions.spectateStart = mode;
    this.desiredPlaybackRate = 1;
    this.desiredPaused = false;
    this.lastSpectateTick = undefined;
    this.sendSpectatorCommand(`/spectate ${mode}`);
  }

  setPaused(paused: boolean): void {
    this.desiredPaused = paused;
    this.sendSpectatorCommand(`/spectate pause ${paused ? 1 : 0}`);
  }

  setPlaybackRate(rate: number): void {
    const allowed = Math.min(8, Math.max(0.25, Number(rate) || 1));
    this.desiredPlaybackRate = allowed;
    this.sendSpectatorCommand(`/spectate rate ${allowed}`);
  }

  seek(timeMs: number): void {
    this.sendSpectatorCommand(`/spectate seek ${Math.max(0, timeMs / 1000 || 0).toFixed(2)}`);
  }

  /** Spectators steer the server's delayed broadcast with lines of team chat. */
  private sendSpectatorCommand(text: string): void {
    if (this.lastOptions.spectate) this.send({ t: 'chat', channel: ChatChannel.Team, text });
  }

  // ---------------------------------------------------------------- figures

  /** The battle client measures the round trip. */
  getStats(): TransportStats {
    const { mode, downBytesPerSec, upBytesPerSec } = this;
    return { mode, rttMs: 0, downBytesPerSec, upBytesPerSec, tickMs: 0 };
  }

  getReconnectAttempt(): number {
    return this.reconnectAttempts;
  }

  private recordBandwidth(down: number, up: number): void {
    this.downBytesWindow += down;
    this.upBytesWindow += up;
    const now = this.platform.now();
    const elapsed = now - this.lastBandwidthSampleMs;
    if (elapsed < BANDWIDTH_SAMPLE_MS) return;
    this.downBytesPerSec = Math.round((this.downBytesWindow * 1000) / elapsed);
    this.upBytesPerSec = Math.round((this.upBytesWindow * 1000) / elapsed);
    this.downBytesWindow = 0;
    this.upBytesWindow = 0;
    this.lastBandwidthSampleMs = now;
  }

  // ---------------------------------------------------------------- callbacks

  onWelcome(callback: (welcome: WelcomeMessage) => void): void {
    this.welcomeCallback = callback;
  }

  onFrame(callback: FrameCallback): void {
    this.frameCallback = callback;
  }

  onCmdAck(callback: (ack: CmdAck) => void): void {
    this.cmdAckCallback = callback;
  }

  onPong(callback: (clientTimeMs: number, serverTimeMs: number) => void): void {
    this.pongCallback = callback;
  }

  onNotice(callback: (code: string, detail?: string) => void): void {
    this.noticeCallback = callback;
  }

  onChat(callback: (message: ChatMessage) => void): void {
    this.chatCallback = callback;
  }

  onMinionDoctrineState(callback: DoctrineStateCallback): void {
    this.doctrineCallback = callback;
  }

  onCombatDebug(callback: (payload: CombatDebugPayload) => void): void {
    this.combatDebugCallback = callback;
  }

  onOver(callback: (over: MatchOverInfo) => void): void {
    this.overCallback = callback;
  }

  onStateChange(callback: (state: ConnectionState) => void): void {
    this.stateCallback = callback;
  }
}

/** Ends a handshake: without a reason it succeeded. Later calls do nothing. */
type Settle = (reason?: string) => void;

function toBytes(data: unknown): Uint8Array | undefined {
  if (data instanceof ArrayBuffer) return new Uint8Array(data);
  if (ArrayBuffer.isView(data)) return new Uint8Array(data.buffer, data.byteOffset, data.byteLength);
  return undefined;
}

function tickOfFrame(snapshot: Uint8Array): number {
  return new DataView(snapshot.buffer, snapshot.byteOffset).getUint32(0, true);
}

function isFinalError(code: string): boolean {
  return FINAL_ERRORS.has(code) || code.startsWith('anticheat_');
}

function channelName(channel: number): ChatMessage['channel'] {
  if (channel === ChatChannel.All) return 'all';
  return channel === ChatChannel.System ? 'system' : 'team';
}
