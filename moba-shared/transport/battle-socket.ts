import type { PlatformAdapter, PlatformSocket, PlatformTimer } from '#shared/platform/platform-adapter';
import { BandwidthMeter } from '#shared/transport/bandwidth-meter';
import type { ConnectionState, FogViewMode, SpectateStart } from '#shared/transport/battle-transport';
import {
  ATTEMPTS_AFTER_WAKE_UP,
  isFinalCloseCode,
  MAX_RECONNECT_ATTEMPTS,
  reconnectDelayMs,
} from '#shared/transport/reconnect-rules';
import { TransportCallbacks } from '#shared/transport/transport-callbacks';
import { pageWakeSource, type WakeSource } from '#shared/transport/wake-events';

/** Maximum time to wait for the server's welcome, and before that for a new token. */
const WELCOME_TIMEOUT_MS = 10000;
const STALE_AFTER_MS = 6500;
/** For a connection not heard since the network came back: it may have been that of another network. */
const STALE_AFTER_CHANGE_MS = 2500;
/**
 * After such a pause between two checks, the page was frozen and has not yet read the messages that arrived
 * meanwhile.
 */
const FROZEN_MS = 1000;
/** Time to read them. */
const CATCH_UP_MS = 500;
const SOCKET_OPEN = 1;

const CANCELLED = '战斗连接已取消';

export interface WsConnectOptions {
  wsUrl: string;
  token?: string;
  /** Called before every reconnect; without it, the old token is used. */
  refreshToken?: () => Promise<string | null | undefined>;
  matchId?: string;
  spectate?: boolean;
  spectateStart?: SpectateStart;
  initialFogView?: FogViewMode;
  /** Set for automatic reconnects and when rejoining a running match. */
  reconnect?: boolean;
  /** The epoch of a player's last welcome. Later connections are the transport's doing, not the player's. */
  returnsTo?: number;
}

export type SocketPlatform = Pick<PlatformAdapter, 'now' | 'setTimeout' | 'clearTimeout' | 'createWebSocket'>;

/** Ends a connection attempt; without a reason it was successful. Only the first call has an effect. */
export type Settle = (reason?: string) => void;

/**
 * A session that survives lost connections. Opens sockets, waits for the server's welcome, detects silent
 * connections and reconnects with increasing delays until the session ends. Messages are handled by the
 * derived class.
 */
export abstract class BattleSocket extends TransportCallbacks {
  protected lastConnectOpts: Partial<WsConnectOptions> = {};
  /** Whether the session has ended, so that no reconnect follows. */
  protected manualClosed = false;
  /** Whether the current socket has received its welcome. */
  protected hasWelcomed = false;
  protected reconnectAttempts = 0;
  protected readonly platform: SocketPlatform;
  protected readonly bandwidth: BandwidthMeter;

  private state: ConnectionState = 'closed';
  /** Events from any other socket are ignored. */
  private ws: PlatformSocket | null = null;
  /**
   * Increased by every connect and disconnect, so that unfinished asynchronous steps can detect that they
   * are outdated.
   */
  private connectionEpoch = 0;
  private reconnectTimer: PlatformTimer | null = null;
  private welcomeTimer: PlatformTimer | null = null;
  private cancelHandshake: Settle | null = null;
  private stopWakeEvents: (() => void) | null = null;
  private lastInboundMs = -1;
  private networkBackMs = -1;
  private lastCheckMs = -1;
  private catchesUpUntilMs = -1;
  private readonly wakeSource: WakeSource;

  constructor(platform: SocketPlatform, wakeSource: WakeSource = pageWakeSource) {
    super();
    this.platform = platform;
    this.wakeSource = wakeSource;
    this.bandwidth = new BandwidthMeter(platform.now());
  }

  /** Clears the data of the previous session. */
  protected abstract startAnew(): void;
  protected abstract encodeHello(isReconnect: boolean): Uint8Array<ArrayBuffer>;
  /** Handles one message; a welcome completes the connection attempt. */
  protected abstract handleMessage(bytes: Uint8Array, settle: Settle): void;

  // ---------------------------------------------------------------- connecting

  /** Resolves when the welcome is received. Ends a session that is already running. */
  async connect(options: Partial<WsConnectOptions> = {}): Promise<void> {
    this.cancelHandshake?.(CANCELLED);
    const epoch = ++this.connectionEpoch;
    this.manualClosed = false;
    // Otherwise a timer or socket of the previous session would close the new one.
    this.disarmReconnect();
    this.dropSocket(4009, 'manual_reconnect');
    if (!options.reconnect) this.startAnew();
    this.lastConnectOpts = { ...options };
    this.stopWakeEvents ??= this.wakeSource.subscribe(
      () => this.wakeAfterNetworkLoss(),
      () => this.wakeAfterPageHidden(),
    );
    if (!options.wsUrl) {
      this.setState('closed');
      throw new Error('WsBattleTransport.connect requires wsUrl');
    }

    if (options.reconnect && options.refreshToken) {
      const fresh = await this.waitForToken(options.refreshToken);
      if (this.manualClosed || epoch !== this.connectionEpoch) return;
      if (fresh) this.lastConnectOpts.token = fresh;
    }
    await this.openSocket(options.wsUrl, !!options.reconnect);
  }

  /** Undefined if the refresh fails or takes too long; the old token is then used. */
  private waitForToken(
    refresh: () => Promise<string | null | undefined>,
  ): Promise<string | null | undefined> {
    return new Promise((resolve) => {
      const timer = this.platform.setTimeout(() => resolve(null), WELCOME_TIMEOUT_MS);
      const finish = (token?: string | null) => {
        this.platform.clearTimeout(timer);
        resolve(token);
      };
      Promise.resolve()
        .then(refresh)
        .then(finish, () => finish());
    });
  }

  private async openSocket(url: string, isReconnect: boolean): Promise<void> {
    const epoch = this.connectionEpoch;
    this.lastInboundMs = this.platform.now();
    this.setState(isReconnect ? 'reconnecting' : 'connecting');
    if (epoch !== this.connectionEpoch) throw new Error(CANCELLED);
    let ws: PlatformSocket;
    try {
      ws = this.platform.createWebSocket(url);
    } catch (error) {
      this.giveUpAttempt(isReconnect);
      throw error;
    }
    ws.binaryType = 'arraybuffer';
    this.ws = ws;

    return new Promise((resolve, reject) => {
      const settle: Settle = (reason) => {
        if (this.cancelHandshake === settle) this.cancelHandshake = null;
        if (reason === undefined) resolve();
        else reject(new Error(reason));
      };
      const abandon = (reason: string, closeReason: string) => {
        if (this.ws !== ws || this.hasWelcomed) return;
        settle(reason);
        this.dropSocket(4008, closeReason);
        this.giveUpAttempt(isReconnect);
      };
      this.cancelHandshake = settle;
      this.welcomeTimer = this.platform.setTimeout(
        () => abandon('战斗服握手超时', 'welcome_timeout'),
        WELCOME_TIMEOUT_MS,
      );

      ws.onopen = () => {
        if (this.ws !== ws) return;
        this.lastInboundMs = this.platform.now();
        this.sendRaw(this.encodeHello(isReconnect), true);
      };
      ws.onmessage = ({ data }: { data: unknown }) => {
        if (this.ws === ws) this.receive(data, settle);
      };
      ws.onerror = () => {
        // After a refusal, the close event decides whether to reconnect.
        if (this.cancelHandshake === settle) abandon('无法连接到战斗服务器', 'handshake_failed');
      };
      ws.onclose = (event?: { code?: number; reason?: string }) => {
        if (this.ws === ws) this.handleClose(event?.code, event?.reason, settle);
      };
    });
  }

  private handleClose(code: number | undefined, reason: string | undefined, settle: Settle): void {
    const epoch = this.connectionEpoch;
    this.forgetSocket();
    if (isFinalCloseCode(code)) {
      this.manualClosed = true;
      if (reason) this.noticeCallback?.(reason, reason);
    }
    settle('战斗服连接已断开');
    // The callback may have started another session.
    if (epoch === this.connectionEpoch) this.giveUpAttempt(true);
  }

  private giveUpAttempt(mayReconnect: boolean): void {
    if (mayReconnect && !this.manualClosed) this.scheduleReconnect();
    else this.setState('closed');
  }

  disconnect(): void {
    this.manualClosed = true;
    this.connectionEpoch++;
    this.cancelHandshake?.(CANCELLED);
    this.stopWakeEvents?.();
    this.stopWakeEvents = null;
    this.disarmReconnect();
    this.dropSocket(1000, 'client_disconnect');
    this.setState('closed');
  }

  /** Clears the reference first, so that the socket's close event is ignored. */
  private dropSocket(code: number, reason: string): void {
    const { ws } = this;
    this.forgetSocket();
    try {
      ws?.close(code, reason);
    } catch {
      // The socket is unusable in any case.
    }
  }

  private forgetSocket(): void {
    this.ws = null;
    this.hasWelcomed = false;
    this.platform.clearTimeout(this.welcomeTimer);
    this.welcomeTimer = null;
  }

  protected setState(state: ConnectionState): void {
    if (state === this.state) return;
    this.state = state;
    this.stateCallback?.(state);
  }

  // ---------------------------------------------------------------- reconnecting

  scheduleReconnect(fast = false): void {
    if (this.reconnectTimer !== null) return;
    if (this.reconnectAttempts >= MAX_RECONNECT_ATTEMPTS) {
      this.setState('closed');
      return;
    }
    const delayMs = reconnectDelayMs(this.reconnectAttempts++, fast);
    this.reconnectTimer = this.platform.setTimeout(() => {
      this.reconnectTimer = null;
      this.reconnect();
    }, delayMs);
    this.setState('reconnecting');
  }

  reconnectNow(): void {
    if (this.manualClosed || !this.lastConnectOpts.wsUrl) return;
    this.reconnectAttempts = Math.min(ATTEMPTS_AFTER_WAKE_UP, this.reconnectAttempts);
    this.reconnect();
  }

  /** A failed attempt has already scheduled the next one. */
  private reconnect(): void {
    this.connect({ ...this.lastConnectOpts, reconnect: true }).catch(() => {});
  }

  private disarmReconnect(): void {
    if (this.reconnectTimer !== null) this.platform.clearTimeout(this.reconnectTimer);
    this.reconnectTimer = null;
  }

  /**
   * Closes a connection that has been silent for too long; a working one replies to a ping every second.
   */
  checkStale(nowMs: number): void {
    if (nowMs - this.lastCheckMs > FROZEN_MS) this.catchesUpUntilMs = nowMs + CATCH_UP_MS;
    this.lastCheckMs = nowMs;
    if (this.manualClosed || !this.hasWelcomed || this.state !== 'connected') return;
    if (nowMs < this.catchesUpUntilMs) return;
    const staleMs = this.lastInboundMs < this.networkBackMs ? STALE_AFTER_CHANGE_MS : STALE_AFTER_MS;
    if (this.lastInboundMs < 0 || nowMs - this.lastInboundMs < staleMs) return;
    this.dropSocket(4008, 'client_stale_timeout');
    this.scheduleReconnect(true);
  }

  private wakeAfterNetworkLoss(): void {
    this.networkBackMs = this.platform.now();
    if (this.state === 'reconnecting' || this.state === 'closed') this.reconnectNow();
  }

  private wakeAfterPageHidden(): void {
    if (this.state === 'connected') this.checkStale(this.platform.now());
    else if (this.state !== 'connecting') this.reconnectNow();
  }

  getReconnectAttempt(): number {
    return this.reconnectAttempts;
  }

  // ---------------------------------------------------------------- traffic

  private receive(data: unknown, settle: Settle): void {
    const now = this.platform.now();
    this.lastInboundMs = now;
    const bytes = toBytes(data);
    if (!bytes) return;
    this.bandwidth.record(bytes.length, 0, now);
    this.handleMessage(bytes, settle);
  }

  /**
   * All data is sent through this function. Data that cannot be sent now is dropped; only the first message
   * may be sent before the welcome.
   */
  sendRaw(bytes: Uint8Array<ArrayBuffer>, force = false): void {
    if (this.ws?.readyState !== SOCKET_OPEN || !(this.hasWelcomed || force)) return;
    this.ws.send(bytes);
    this.bandwidth.record(0, bytes.length, this.platform.now());
  }
}

function toBytes(data: unknown): Uint8Array | undefined {
  if (data instanceof ArrayBuffer) return new Uint8Array(data);
  if (ArrayBuffer.isView(data)) return new Uint8Array(data.buffer, data.byteOffset, data.byteLength);
  return undefined;
}
