import { ApiError } from '#app/account/api-error';
import type { AccountClient } from '#app/account/client/account-client';
import { deliverPush } from '#app/online/link/lobby-pushes';
import { PendingRequests, unlessHeard } from '#app/online/link/pending-requests';
import type { LobbyCallbacks } from '#shared/lobby/lobby-callbacks';
import {
  LOBBY_WS_PATH,
  type LobbyPush,
  type LobbyRequest,
  type VoicePush,
} from '#shared/lobby/lobby-messages';
import type { LobbyRoom, LobbyWelcome } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

const HANDSHAKE_MS = 6000;
const HEARTBEAT_MS = 20_000;
/** How long the server may take to answer a ping or to send its next pulse. */
const SILENCE_MS = 5000;
const MAX_RECONNECT_ATTEMPTS = 15;

/** What a second press in the draft would take back, or carry a step further. */
const NEVER_TWICE: readonly LobbyRequest['t'][] = ['draft.swap', 'draft.orderSwap', 'draft.ready'];

const FAILURES = {
  signedOut: ['请先登录后再连接实时大厅服务', 'Sign in to connect to the lobby'],
  cancelled: ['大厅连接已取消', 'The lobby connection was cancelled'],
  noToken: ['登录会话已失效，请重新登录', 'Your session has ended. Sign in again.'],
  noWelcome: ['连接大厅服务超时', "The lobby didn't answer in time"],
  otherAccount: ['大厅账号已切换，请重新进入', 'The account was switched. Enter again.'],
  unreachable: ['无法连接到实时大厅服务', "The lobby can't be reached"],
  lost: ['大厅实时连接已断开', 'The lobby connection was lost'],
  closedByClient: ['客户端主动断开', 'The connection was closed'],
  notReady: ['大厅连接尚未就绪', "The lobby connection isn't ready"],
} satisfies Record<string, TextPair>;

type Failure = keyof typeof FAILURES;

/** One attempt to connect and, if it succeeds, the connection. Messages from earlier lines are ignored. */
interface Line {
  accountId: string | undefined;
  regionId: string;
  socket?: WebSocket;
  /** Empty until the server has accepted the connection. */
  roleId: string;
  welcomed: Promise<void>;
  resolve(): void;
  reject(error: Error): void;
  /** First the time limit for connecting, then the heartbeat. */
  timer?: ReturnType<typeof setTimeout>;
  /** Called when the server is heard, which shows that the connection still works. */
  endSilence?: () => void;
  /** Servers that send pulses are never silent for long. */
  hasPulse?: boolean;
}

/** The socket to the lobby server, with handshake, heartbeat, replies and automatic reconnection. */
export class LobbyConnection {
  /** Duration of the latest round trip. */
  rttMs: number | null = null;
  protected latestRoom: LobbyRoom | null = null;
  private line: Line | undefined;
  private callbacks: LobbyCallbacks = {};
  private rid = 1;
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  private reconnectAttempts = 0;
  private manualDisconnect = false;
  /** The time of the last welcome, unless somebody has asked for a new connection since the old one was lost. */
  private returnsTo: number | undefined;
  private readonly pending = new PendingRequests();
  /** The latest request that must not be made twice, until it is answered or could not be sent. */
  private inDoubt: LobbyRequest['t'] | undefined;
  private readonly welcomeListeners = new Set<() => void>();
  private readonly voiceListeners = new Set<(push: VoicePush) => void>();

  constructor(
    private readonly account: AccountClient,
    private readonly selectedRegionId: () => string,
  ) {}

  get currentRoleId(): string {
    return this.line?.roleId ?? '';
  }

  get isReady(): boolean {
    return this.currentRoleId !== '' && this.openSocket !== undefined;
  }

  /** Replaces all callbacks, including those that are not given. */
  setCallbacks(callbacks: LobbyCallbacks): void {
    this.callbacks = callbacks;
  }

  subscribeVoice(listener: (push: VoicePush) => void): () => void {
    this.voiceListeners.add(listener);
    return () => void this.voiceListeners.delete(listener);
  }

  /**
   * Calls the listener after every (re)connection, for state that the server forgets when the socket closes.
   */
  subscribeWelcome(listener: () => void): void {
    this.welcomeListeners.add(listener);
  }

  /** Resolves when the signed-in account is connected to the selected region. Can be called at any time. */
  connect(): Promise<void> {
    // Whoever asks is at this device, and takes over from any other.
    if (!this.isReady) this.returnsTo = undefined;
    return this.open();
  }

  private open(): Promise<void> {
    const { accountId, loggedIn } = this.account;
    const regionId = this.selectedRegionId();
    if (this.line && (this.line.accountId !== accountId || this.line.regionId !== regionId))
      this.disconnect();
    this.manualDisconnect = false;
    this.cancelReconnect();
    globalThis.addEventListener?.('online', this.onNetworkBack);
    if (this.line) return this.line.welcomed;
    if (!loggedIn) return Promise.reject(failure('signedOut'));
    const line = { accountId, regionId, roleId: '' } as Line;
    line.welcomed = new Promise((resolve, reject) => Object.assign(line, { resolve, reject }));
    this.line = line;
    this.openLine(line).catch(() => this.lose(line, 'unreachable'));
    return line.welcomed;
  }

  /** Disconnects, and does not reconnect until `connect` is called. */
  disconnect(): void {
    this.manualDisconnect = true;
    this.returnsTo = undefined;
    this.cancelReconnect();
    globalThis.removeEventListener?.('online', this.onNetworkBack);
    this.closeLine('cancelled', 'closedByClient');
  }

  /** Connects if necessary and waits for the reply. Rejects with a message that can be shown. */
  async call(message: LobbyRequest): Promise<void> {
    const { t } = message;
    // It still waits for the new connection, or may have arrived just before the old one was lost.
    if (t === this.inDoubt && !this.isReady) throw failure('notReady');
    if (NEVER_TWICE.includes(t)) this.inDoubt = t;
    let isUnanswered = false;
    try {
      await this.connect();
      const reply = this.pending.replyTo(this.write(message));
      isUnanswered = true;
      await reply;
      isUnanswered = false;
    } catch (error) {
      isUnanswered &&= !(error instanceof ApiError);
      throw error;
    } finally {
      if (t === this.inDoubt && !isUnanswered) this.inDoubt = undefined;
    }
  }

  /**
   * Returns the `rid` of the message, or -1 if there is no open socket. If the server refuses it, `onError`
   * is called.
   */
  rawSend(message: LobbyRequest): number {
    const socket = this.openSocket;
    if (!socket) return -1;
    socket.send(JSON.stringify({ ...message, rid: this.rid }));
    return this.rid++;
  }

  /** Like `rawSend`, but throws if there is no open socket. */
  protected write(message: LobbyRequest): number {
    const rid = this.rawSend(message);
    if (rid === -1) throw failure('notReady');
    return rid;
  }

  private get openSocket(): WebSocket | undefined {
    const socket = this.line?.socket;
    return socket && socket.readyState === socket.OPEN ? socket : undefined;
  }

  private async openLine(line: Line): Promise<void> {
    const token = await this.account.ensureFreshAccessToken();
    if (this.line !== line) return;
    // A token that can't be renewed although the session goes on means that the server can't be reached.
    if (!token && this.account.loggedIn) return this.lose(line, 'unreachable');
    if (!token || this.account.accountId !== line.accountId) return this.lose(line, 'noToken');
    const origin = this.account.device.origin || location.origin;
    const socket = new WebSocket(origin.replace(/^http/, 'ws') + LOBBY_WS_PATH);
    line.socket = socket;
    line.timer = setTimeout(() => this.lose(line, 'noWelcome'), HANDSHAKE_MS);
    socket.onopen = () => {
      const { returnsTo } = this;
      if (this.line === line) this.rawSend({ t: 'hello', token, regionId: line.regionId, returnsTo });
    };
    socket.onerror = () => this.lose(line, 'unreachable');
    socket.onclose = () => this.lose(line, 'cancelled');
    socket.onmessage = ({ data }) => {
      const push = readPush(data);
      if (push && this.line === line && this.account.accountId === line.accountId) this.receive(line, push);
    };
  }

  private receive(line: Line, push: LobbyPush): void {
    const { callbacks } = this;
    line.endSilence?.();
    line.hasPulse ||= push.t === 'pulse';
    if (line.hasPulse) this.awaitLifeSign(line);
    switch (push.t) {
      case 'pulse':
        break;
      case 'welcome':
        this.welcome(line, push);
        break;
      case 'pong':
        this.rttMs = Math.min(999, Math.max(1, Math.round(Date.now() - push.at)));
        callbacks.onRtt?.(this.rttMs);
        break;
      case 'reply':
        // The login may have ended while there was no connection. Any call of the account learns it, and signs out.
        if (!push.ok && !line.roleId) void this.account.me().catch(() => {});
        this.pending.settle(push, callbacks.onError);
        break;
      case 'kicked':
        this.manualDisconnect = true;
        (callbacks.onKicked ?? callbacks.onError)?.(push.reason);
        // The server closes it only a moment later, and whoever asks for a new connection until then would wait for it.
        this.lose(line, 'cancelled');
        break;
      case 'voice.roster':
      case 'voice.peer':
      case 'voice.signal':
        for (const listener of this.voiceListeners) listener(push);
        break;
      default:
        if (push.t === 'custom') this.latestRoom = push.room;
        deliverPush(callbacks, push);
    }
  }

  private welcome(line: Line, { roleId, accountId, name, serverTime, now }: LobbyWelcome): void {
    if (String(accountId) !== line.accountId) {
      line.reject(failure('otherAccount'));
      this.disconnect();
      return;
    }
    const ping = () => {
      this.rawSend({ t: 'ping', at: Date.now() });
      this.awaitLifeSign(line);
    };
    clearTimeout(line.timer);
    line.roleId = roleId;
    line.timer = setInterval(ping, HEARTBEAT_MS);
    this.reconnectAttempts = 0;
    this.returnsTo = serverTime;
    ping();
    line.resolve();
    this.callbacks.onWelcome?.({ roleId, accountId, name, serverTime, now });
    for (const listener of this.welcomeListeners) listener();
  }

  /** A broken connection is often not closed, but only silent. */
  private awaitLifeSign(line: Line): void {
    line.endSilence?.();
    line.endSilence = unlessHeard(SILENCE_MS, () => this.lose(line, 'lost'));
  }

  /** Handles a connection that ended unexpectedly. */
  private lose(line: Line, why: Failure): void {
    if (this.line !== line) return;
    this.closeLine(why, 'lost');
    // After the last attempt, nobody must be told that another one is being made.
    if (line.socket || this.reconnectAttempts >= MAX_RECONNECT_ATTEMPTS) this.callbacks.onDisconnected?.();
    if (!this.manualDisconnect && this.account.loggedIn) this.scheduleReconnect();
  }

  private closeLine(ofHandshake: Failure, ofRequests: Failure): void {
    const { line } = this;
    if (!line) return;
    this.line = undefined;
    this.latestRoom = null;
    clearTimeout(line.timer);
    line.endSilence?.();
    line.reject(failure(ofHandshake));
    this.pending.failAll(failure(ofRequests));
    line.socket?.close(1000, 'client_disconnect');
  }

  private scheduleReconnect(): void {
    if (this.reconnectTimer || this.reconnectAttempts >= MAX_RECONNECT_ATTEMPTS) return;
    const delay = Math.min(8000, 800 * 1.6 ** Math.min(5, this.reconnectAttempts++));
    // Random delays keep all clients from reconnecting at the same moment after a server restart.
    this.reconnectTimer = setTimeout(
      () => this.reconnect(),
      Math.round(delay * (0.85 + 0.3 * Math.random())),
    );
    this.callbacks.onReconnecting?.(this.reconnectAttempts);
  }

  private cancelReconnect(): void {
    clearTimeout(this.reconnectTimer);
    this.reconnectTimer = undefined;
  }

  private reconnect(): void {
    this.cancelReconnect();
    if (!this.manualDisconnect && this.account.loggedIn) this.open().catch(() => {});
  }

  private readonly onNetworkBack = (): void => {
    if (this.isReady) return;
    this.reconnectAttempts = 0;
    this.reconnect();
  };
}

function failure(name: Failure): Error {
  const [zh, en] = FAILURES[name];
  return new Error(say(zh, en));
}

function readPush(data: unknown): LobbyPush | undefined {
  try {
    return JSON.parse(String(data)) ?? undefined;
  } catch {
    return undefined;
  }
}
