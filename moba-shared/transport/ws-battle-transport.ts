/*
 * Turns the client's calls into encoded messages for the server, and hands decoded server messages
 * to the callback registered for their type. The connect options and the spectator's choices are
 * shared state: setters and incoming messages update them, and the next hello is built from them,
 * so a reconnect asks for the same view again. A welcome marks the connection as established and
 * ends the pending attempt through `settle`; an error message settles it with a text. The end of
 * the match and final errors set `manualClosed` before callbacks run.
 */
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand } from '#core/model/doctrine';
import {
  type ClientMessage,
  decodeServerMessage,
  encodeClientMessage,
  type HelloMessage,
  type ServerMessage,
} from '#shared/transport/battle-messages';
import { BattleSocket, type Settle } from '#shared/transport/battle-socket';
import type {
  BattleTransport,
  ChatMessage,
  CombatDebugSubscription,
  DoctrineStateCallback,
  FogViewMode,
  SpectateStart,
  TransportStats,
} from '#shared/transport/battle-transport';
import { isFinalError } from '#shared/transport/reconnect-rules';
import { clampPlaybackRate, SpectatorChoices, SpectatorCommand } from '#shared/transport/spectator-choices';
import { SnapshotBaselineMismatchError } from '#shared/wire/snapshot-codec';
import { ChatChannel, HELLO_VERSION } from '#shared/wire/wire-enums';

const RESYNC_SPACING_MS = 250;
const CHAT_MAX_UNITS = 200;
/**
 * Lies further back than the resync spacing, so the first request passes even if the clock starts
 * at 0: 0 - (-1000) = 1000, which is not below 250.
 */
const LONG_AGO_MS = -1000;

/**
 * The connection to the game server for playing and watching online matches. Reconnects after network
 * failures with increasing delays. Stops permanently after the end of the match, on `disconnect` and after
 * final errors of the server.
 */
export class WsBattleTransport extends BattleSocket implements BattleTransport {
  readonly mode = 'online';

  private lastResyncSentMs = LONG_AGO_MS;
  /**
   * Highest percentage reported so far. It outlives a lost connection so that the next welcome can
   * repeat it.
   */
  private lastLoadProgress = 0;
  private readonly spectator = new SpectatorChoices();

  private chatCallback?: (message: ChatMessage) => void;
  private doctrineCallback?: DoctrineStateCallback;
  private combatDebugCallback?: (payload: CombatDebugPayload) => void;

  // ---------------------------------------------------------------- first message

  protected override startAnew(): void {
    this.spectator.forgetPlace();
    this.lastLoadProgress = 0;
  }

  protected override encodeHello(isReconnect: boolean): Uint8Array<ArrayBuffer> {
    const { lastConnectOpts, spectator } = this;
    const { token = '', matchId = '', spectate, spectateStart, returnsTo } = lastConnectOpts;
    // A view chosen during the session wins over the one given at connect. The result is written
    // back to both places so that they can't disagree at the next reconnect.
    const fogView = spectator.desiredFogView ?? lastConnectOpts.initialFogView;
    spectator.desiredFogView = fogView;
    lastConnectOpts.initialFogView = fogView;
    // The order of the fields is fixed; those that do not apply are omitted.
    const hello: HelloMessage = { version: HELLO_VERSION, token, matchId };
    if (spectate) {
      hello.spectate = true;
      if (spectateStart) hello.spectateStart = spectateStart;
      if (fogView) hello.spectateVision = fogView;
      if (isReconnect) hello.spectateResume = spectator.resume();
    }
    if (isReconnect) hello.reconnect = true;
    // Compared with undefined rather than by truthiness, so an epoch of 0 would still be sent.
    if (returnsTo !== undefined) hello.returnsTo = returnsTo;
    return encodeClientMessage({ t: 'hello', hello });
  }

  // ---------------------------------------------------------------- receiving

  protected override handleMessage(bytes: Uint8Array, settle: Settle): void {
    // The try block also covers the callbacks, because `dispatch` runs them synchronously. That is
    // how a baseline mismatch raised while a frame is being decoded gets here and leads to a
    // resync request.
    try {
      this.dispatch(decodeServerMessage(bytes), settle);
    } catch (error) {
      // Frames are decoded by the client during the callback. All other errors only drop the message.
      if (error instanceof SnapshotBaselineMismatchError) this.sendResync();
    }
  }

  private dispatch(message: ServerMessage, settle: Settle): void {
    const { spectate } = this.lastConnectOpts;
    switch (message.t) {
      case 'welcome':
        this.handleWelcome(message, settle);
        return;
      case 'frame':
        // The tick occupies the first four bytes. A shorter snapshot leaves the remembered tick
        // unchanged but still reaches the callback.
        if (spectate && message.snapshot.length >= 4) {
          this.spectator.lastSpectateTick = tickOfFrame(message.snapshot);
        }
        this.frameCallback?.(message.snapshot, message.events);
        return;
      case 'cmd_ack':
        this.cmdAckCallback?.(message.ack);
        return;
      case 'pong':
        this.pongCallback?.(message.clientTimeMs, message.serverTimeMs);
        return;
      case 'notice': {
        const { code, detail } = message;
        if (spectate && code === 'spectate_delay') {
          // Keeps the previous start if the notice yields no new one; the next hello sends this
          // value.
          this.lastConnectOpts.spectateStart =
            this.spectator.noteDelay(detail) ?? this.lastConnectOpts.spectateStart;
        }
        this.noticeCallback?.(code, detail);
        return;
      }
      case 'chat': {
        const { channel, senderId, senderName, text } = message;
        this.chatCallback?.({ channel: channelName(channel), senderId, senderName, text });
        return;
      }
      case 'over':
        this.manualClosed = true;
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
        // Set before the callback, so that an exception there can't leave a final error open to
        // reconnection.
        if (isFinalError(message.code)) this.manualClosed = true;
        try {
          this.noticeCallback?.(message.code, message.message);
        } finally {
          settle(message.message || message.code);
        }
    }
  }

  /**
   * State is updated before the callback, which may therefore already send or query the transport.
   * `settle` sits in `finally` so that the connection attempt ends even if the callback throws.
   */
  private handleWelcome(
    { t: _, ...welcome }: Extract<ServerMessage, { t: 'welcome' }>,
    settle: Settle,
  ): void {
    this.hasWelcomed = true;
    // Remembers the session for players only; a later hello returns it to the server.
    if (!this.lastConnectOpts.spectate) this.lastConnectOpts.returnsTo = welcome.sessionEpoch;
    // A new connection may request a resync at once, whatever was sent on the old one.
    this.lastResyncSentMs = LONG_AGO_MS;
    this.reconnectAttempts = 0;
    this.setState('connected');
    try {
      this.welcomeCallback?.(welcome);
      // Passing 0 repeats the stored maximum: after 60 was reported, 60 is sent again.
      if (!this.lastConnectOpts.spectate && this.lastLoadProgress > 0) this.sendLoadProgress(0);
    } finally {
      settle();
    }
  }

  // ---------------------------------------------------------------- sending

  private send(message: ClientMessage): void {
    this.sendRaw(encodeClientMessage(message));
  }

  sendCmdBatch(bytes: Uint8Array): void {
    this.send({ t: 'cmd', batch: bytes });
  }

  /** Reported values never decrease. */
  sendLoadProgress(percent: number): void {
    if (this.lastConnectOpts.spectate) return;
    // Rounds and limits to 0 to 100; NaN becomes 0. After 42.6 the stored value is 43, and a later
    // 30 sends 43 again.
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
    // Every channel other than All, including System, is sent to the team.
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
    // Requests that come too early are dropped, not queued, and don't extend the wait: after one
    // at 1000 ms, 1100 is ignored and 1250 passes.
    if (now - this.lastResyncSentMs < RESYNC_SPACING_MS) return;
    this.lastResyncSentMs = now;
    this.send({ t: 'resync' });
  }

  // ---------------------------------------------------------------- spectating

  setFogViewMode(view: FogViewMode): void {
    // Stored even when not spectating, although the command is then not sent.
    this.spectator.desiredFogView = view;
    this.lastConnectOpts.initialFogView = view;
    this.sendSpectatorCommand(SpectatorCommand.vision(view));
  }

  setSpectateMode(mode: SpectateStart): void {
    if (!this.lastConnectOpts.spectate) return;
    this.lastConnectOpts.spectateStart = mode;
    this.spectator.forgetPlace();
    this.sendSpectatorCommand(SpectatorCommand.start(mode));
  }

  setPaused(paused: boolean): void {
    this.spectator.desiredPaused = paused;
    this.sendSpectatorCommand(SpectatorCommand.pause(paused));
  }

  /** Only a broadcast can be paused. */
  isPaused(): boolean {
    return this.lastConnectOpts.spectate === true && this.spectator.desiredPaused === true;
  }

  setPlaybackRate(rate: number): void {
    // The limited rate is both remembered and sent, so the two always agree.
    const allowed = clampPlaybackRate(rate);
    this.spectator.desiredPlaybackRate = allowed;
    this.sendSpectatorCommand(SpectatorCommand.rate(allowed));
  }

  /**
   * Converts match time to ticks: 2000 ms gives twice `TICKS_PER_SECOND`. Later frames overwrite
   * the value.
   */
  seek(timeMs: number): void {
    // If the command is lost with the connection, the next one begins there.
    this.spectator.lastSpectateTick = Math.round((timeMs * TICKS_PER_SECOND) / 1000);
    this.sendSpectatorCommand(SpectatorCommand.seek(timeMs));
  }

  /**
   * Spectator commands travel as team chat text. They bypass `sendChat`, so its length limit
   * doesn't cut them; for players nothing is sent.
   */
  private sendSpectatorCommand(text: string): void {
    if (this.lastConnectOpts.spectate) this.send({ t: 'chat', channel: ChatChannel.Team, text });
  }

  // ---------------------------------------------------------------- statistics and callbacks

  /** The round-trip time is measured by the battle client. */
  getStats(): TransportStats {
    const { downBytesPerSec, upBytesPerSec } = this.bandwidth;
    return { mode: this.mode, rttMs: 0, downBytesPerSec, upBytesPerSec, tickMs: 0 };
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
}

function tickOfFrame(snapshot: Uint8Array): number {
  // The snapshot may be a view into a larger buffer, hence the offset. The number is
  // little-endian: bytes 44, 1, 0, 0 give 44 + 256 = 300.
  return new DataView(snapshot.buffer, snapshot.byteOffset).getUint32(0, true);
}

/**
 * Unknown channel numbers are shown as team chat.
 */
function channelName(channel: number): ChatMessage['channel'] {
  if (channel === ChatChannel.All) return 'all';
  return channel === ChatChannel.System ? 'system' : 'team';
}
