/*
 * Connects the page to a local match through the same interface as an online one. Orders go out
 * through tellMatch, which posts them to the worker or hands them to a host on the page; reports
 * from either come back through one set of callbacks, most of them after the simulated one-way
 * delay. The module also keeps at most one worker standing by, which may already be replaying an
 * interrupted match, and connecting takes it over. Settings made before a match starts are
 * remembered and applied once it does, and after disconnect nothing late gets through.
 */
import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import type { LocalCoreHost } from '#battle/host/local-core-host';
import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import { type LocalCoreConfig, resolveSimulatedRttMs } from '#battle/launch-config';
import type { TrainingActionRequest } from '#battle/training-actions';
import { controlHost } from '#battle/worker/control-host';
import {
  LOCAL_MATCH_FAILED,
  type LocalCoreInMessage,
  type LocalCoreOutMessage,
} from '#battle/worker/protocol';
import { SilenceWatch } from '#battle/worker/silence-watch';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand } from '#core/model/doctrine';
import type { TrainingStatus } from '#core/sessions/training-records';
import { BandwidthMeter } from '#shared/transport/bandwidth-meter';
import {
  type BattleTransport,
  type ChatMessage,
  type CombatDebugSubscription,
  type ConnectionState,
  type DoctrineStateCallback,
  type FogViewMode,
  MAX_CHAT_LENGTH,
  type TransportMode,
  type TransportStats,
} from '#shared/transport/battle-transport';
import { TransportCallbacks } from '#shared/transport/transport-callbacks';
import { ChatChannel } from '#shared/wire/wire-enums';

/** Starts the script that runs local matches; nothing where there are no workers. */
export type StartLocalCoreWorker = (config: LocalCoreConfig) => Worker | undefined;

const startLocalCoreWorker: StartLocalCoreWorker = ({ unfinished }) => {
  // The worker standing by is kept only if it has replayed the same past as this match needs, or
  // if neither has one. A replay of another match would be of no use here.
  if (pastId(replayed) !== pastId(unfinished)) dismissLocalCoreWorker();
  const worker = standingBy ?? openLocalCoreWorker();
  // From here on the worker belongs to the caller. Forgetting it keeps a later
  // dismissLocalCoreWorker from terminating a running match.
  replayed = undefined;
  standingBy = undefined;
  return worker;
};

let standingBy: Worker | undefined;
/** The past of the match that the worker standing by already replays. */
let replayed: LocalCoreConfig['unfinished'];

/** Loads the script for the next local match in advance. */
export function readyLocalCoreWorker(): void {
  standingBy ??= openLocalCoreWorker();
}

/** Replays the match to which the player may return, unless that is already being done. */
export function replayInAdvance(config: LocalCoreConfig): void {
  if (replayed && pastId(replayed) === pastId(config.unfinished)) return;
  // The old worker must go first, because readyLocalCoreWorker keeps one that is already there.
  dismissLocalCoreWorker();
  readyLocalCoreWorker();
  standingBy?.postMessage({ t: 'replay', config } satisfies LocalCoreInMessage);
  replayed = config.unfinished;
}

/**
 * Identifies a past by its last entry: seed 7 with 900 ticks gives "7 900". A missing or empty
 * list gives undefined, so the two count as equal.
 */
function pastId(past: LocalCoreConfig['unfinished']): string | undefined {
  const last = past?.at(-1);
  return last && `${last.seed} ${last.ticks}`;
}

/** Frees the memory of a worker that no match needs. */
export function dismissLocalCoreWorker(): void {
  standingBy?.terminate();
  standingBy = undefined;
  replayed = undefined;
}

function openLocalCoreWorker(): Worker | undefined {
  if (typeof Worker === 'undefined') return undefined;
  const worker = new Worker(new URL('./local-core-worker.ts', import.meta.url), { type: 'module' });
  // Matters while the worker stands by: a broken one is dropped, so the next start opens another.
  // A transport that takes the worker over replaces this handler.
  worker.onerror = () => {
    if (standingBy === worker) dismissLocalCoreWorker();
  };
  return worker;
}

/**
 * The transport of a local match. It runs in a worker or, if none can be started, on the page's thread.
 * With a simulated delay it behaves like an online match, for testing the prediction without a server.
 */
export class WorkerBattleTransport extends TransportCallbacks implements BattleTransport {
  readonly mode: TransportMode;
  private readonly config: LocalCoreConfig;
  private readonly useWorker: boolean;
  private readonly oneWayMs: number;
  private readonly simulatedRttMs: number;
  private readonly startWorker: StartLocalCoreWorker;

  private connected = false;
  private worker: Worker | undefined;
  private silenceWatch: SilenceWatch | undefined;
  private host: LocalCoreHost | undefined;
  /**
   * Holds back step() for a host on the page until the client reports that it has loaded.
   */
  private awaitingClientReady = false;
  /**
   * Timers of delayed messages in both directions, kept so that leaving the match can cancel them.
   */
  private readonly pendingDeliveries = new Set<ReturnType<typeof setTimeout>>();
  /** Rejects a connection attempt that was cancelled before its welcome. */
  private giveUpConnect: ((reason: Error) => void) | undefined;

  // Can be requested at any time; applied whenever a match starts.
  private wantedDebug: CombatDebugSubscription | undefined;
  private wantedFogView: FogViewMode | undefined;
  private wantedPaused: boolean | undefined;
  private wantedRate: number | undefined;

  private lastTickMs = 0;
  private bandwidth = new BandwidthMeter(performance.now());
  private trainingStatus: TrainingStatus | undefined;
  private readonly trainingListeners = new Set<() => void>();

  private chatCallback?: (message: ChatMessage) => void;
  private combatDebugCallback?: (payload: CombatDebugPayload) => void;
  private doctrineCallback?: DoctrineStateCallback;
  private lookaheadCallback?: (beat: LookaheadBeat) => void;
  private trainingSpellsCallback?: (spells: [string, string]) => void;

  /**
   * The worker and delay options are taken out of the configuration, as they concern this class
   * and not the match. A resolved delay of 75 ms gives 38 ms each way, since 37.5 is rounded, and
   * the mode 'online'.
   */
  constructor(config: LocalCoreConfig, startWorker: StartLocalCoreWorker = startLocalCoreWorker) {
    super();
    const { useWorker = true, simulatedRttMs: _, ...hostConfig } = config;
    this.config = hostConfig;
    this.useWorker = useWorker;
    this.startWorker = startWorker;
    this.simulatedRttMs = resolveSimulatedRttMs(config);
    this.oneWayMs = Math.round(this.simulatedRttMs / 2);
    this.mode = this.simulatedRttMs > 0 ? 'online' : 'offline_core';
  }

  // ---------------------------------------------------------------- connection

  connect(): Promise<void> {
    if (this.connected) return Promise.resolve();
    // Set before anything has started, so that disconnect() also works while the worker or the
    // simulation is still loading. A further connect() then resolves at once.
    this.connected = true;
    this.awaitingClientReady = this.config.waitForLoadReady === true;
    this.setState('connecting');
    const worker = this.useWorker ? this.tryStartWorker() : undefined;
    return worker ? this.connectTo(worker) : this.startOnPage();
  }

  /**
   * Clears the flag and the fields before it stops anything, so messages already on their way find
   * no match and are ignored. Calling it again does nothing, and a connection still waiting for
   * its welcome is rejected.
   */
  disconnect(): void {
    if (!this.connected) return;
    this.connected = false;
    for (const timer of this.pendingDeliveries) clearTimeout(timer);
    this.pendingDeliveries.clear();
    this.silenceWatch?.stop();
    const { worker, host } = this;
    this.worker = undefined;
    this.host = undefined;
    worker?.postMessage({ t: 'stop' } satisfies LocalCoreInMessage);
    worker?.terminate();
    host?.disposeTraining();
    this.giveUpConnect?.(new Error('the match was left before it began'));
    this.giveUpConnect = undefined;
    this.setTrainingStatus(undefined);
    this.setState('closed');
  }

  /** In the worker, the match advances by itself. */
  step(dtSec: number): void {
    // Has an effect only for a host on the page.
    if (!this.awaitingClientReady) this.host?.stepRealTime(dtSec);
  }

  /**
   * No worker support and a failure to create one lead to the same result: connect() goes on to
   * the page.
   */
  private tryStartWorker(): Worker | undefined {
    try {
      return this.startWorker(this.config);
    } catch (error) {
      console.warn('The match runs on the page: no worker could be made.', error);
      return undefined;
    }
  }

  /**
   * Resolves after the first welcome. If the worker dies earlier, the promise follows the fallback
   * on the page or is rejected.
   */
  private connectTo(worker: Worker): Promise<void> {
    this.worker = worker;
    return new Promise((resolve, reject) => {
      this.giveUpConnect = reject;
      const settle = (): void => {
        this.giveUpConnect = undefined;
        resolve();
      };
      let isWelcomed = false;
      // True after any message, even a pong, which proves that the worker's script has loaded and
      // runs.
      let hasReported = false;
      let isStumbling = false;
      // Comparing the worker makes this run once per worker, and not at all after disconnect().
      // After the welcome the player gets a notice; before it, a worker that never spoke is
      // replaced by a match on the page, and one that did speak makes the connection fail.
      const bury = (cause: string): void => {
        if (this.worker !== worker) return;
        console.warn('The worker of the local match failed.', cause);
        this.silenceWatch?.stop();
        worker.terminate();
        this.worker = undefined;
        if (isWelcomed) this.noticeCallback?.(LOCAL_MATCH_FAILED);
        // While it was replaying an interrupted match. The page would stand still for as long, and then fail as well.
        else if (hasReported) reject(new Error(cause));
        else this.startOnPage().then(settle, reject);
      };
      // Its pings take the delayed path like others, and the pongs are heard in onmessage below.
      this.silenceWatch = new SilenceWatch({
        ask: () => this.sendPing(performance.now()),
        giveUp: () => bury('no answer'),
      });
      worker.onmessage = ({ data }: MessageEvent<LocalCoreOutMessage>) => {
        // Messages queued before the worker was terminated may still arrive; they must not reach a
        // match that has replaced it.
        if (this.worker !== worker) return;
        hasReported = true;
        // A frame shows that steps succeed again, so pongs count as signs of life once more.
        if (data.t === 'frame') isStumbling = false;
        // Pings are still answered if every step of the match fails.
        if (data.t !== 'pong' || !isStumbling || this.isPaused()) this.silenceWatch?.hear();
        // The state changes before the welcome is passed on, and connect() resolves after it, so
        // listeners see these in a fixed order.
        if (data.t === 'welcome' && !isWelcomed) {
          isWelcomed = true;
          this.setState('connected');
          this.receive(data);
          settle();
        } else this.receive(data);
      };
      worker.onerror = ({ message }) => {
        if (!isWelcomed) {
          bury(message);
          return;
        }
        // An order or tick failed; the worker continues with the next one.
        console.warn('The local match stumbled.', message);
        // From now on pongs alone do not keep the worker alive. If no other report arrives, the
        // watch gives up on it. A paused match is excepted, as it has no steps to show.
        isStumbling = true;
      };
      // The start must be posted before the wishes, because messages arrive in order and the
      // wishes concern the match it creates.
      this.tellMatch({ t: 'start', config: this.startConfig() });
      this.applyWishes();
    });
  }

  /** The simulation is only loaded on the page if there is no worker. */
  private async startOnPage(): Promise<void> {
    const { enterMatch } = await import('#battle/host/replay-match');
    // The player may have left while the import was loading; without this check a host would be
    // created that nobody stops.
    if (!this.connected) throw new Error('the match was left before it began');
    this.setState('connected');
    this.host = enterMatch(this.startConfig(), this.hostCallbacks());
    this.applyWishes();
  }

  private startConfig(): LocalCoreConfig {
    // The wanted fog view travels with the start, which is why applyWishes() does not send it.
    return { ...this.config, initialFogView: this.wantedFogView ?? this.config.initialFogView };
  }

  private applyWishes(): void {
    if (this.wantedDebug) this.tellMatch({ t: 'combat_debug_sub', sub: this.wantedDebug });
    if (this.wantedPaused !== undefined) this.tellMatch({ t: 'pause', paused: this.wantedPaused });
    if (this.wantedRate !== undefined) this.tellMatch({ t: 'rate', rate: this.wantedRate });
  }

  /**
   * With neither worker nor host the message is dropped. Debug, fog, pause and rate survive this
   * because their setters also remember the value.
   */
  private tellMatch(message: LocalCoreInMessage, transfer: Transferable[] = []): void {
    if (this.worker) this.worker.postMessage(message, transfer);
    else if (this.host) controlHost(this.host, message);
  }

  // ---------------------------------------------------------------- from the match

  private receive(message: LocalCoreOutMessage): void {
    // Worker messages go through the same callbacks that a host on the page calls directly, so
    // both routes behave alike from here.
    const report = this.hostCallbacks();
    switch (message.t) {
      case 'welcome':
        report.onWelcome(message.payload);
        return;
      case 'frame':
        report.onFrame(message.snapshot, message.events, message.tickMs);
        return;
      case 'cmd_ack':
        report.onCmdAck(message.ack);
        return;
      case 'notice':
        report.onNotice(message.code, message.detail);
        return;
      case 'chat':
        report.onChat(message.msg);
        return;
      case 'minion_doctrine_state':
        report.onMinionDoctrineState(message.state, message.notice);
        return;
      case 'training_status':
        report.onTrainingStatus(message.status);
        return;
      case 'combat_debug':
        report.onCombatDebug(message.payload);
        return;
      case 'lookahead_beat':
        report.onLookaheadBeat(message.beat);
        return;
      case 'over':
        report.onOver(message.over);
        return;
      case 'pong':
        // The way back of a ping. The host callbacks have no entry for it, since the worker
        // answers pings in its own right.
        this.deliver(() => this.pongCallback?.(message.clientTimeMs, message.serverTimeMs));
    }
  }

  /**
   * Built once and reused. Each entry looks up its listener when it runs, so a listener registered
   * after the start is still reached.
   */
  private hostCallbacks(): Required<LocalCoreCallbacks> {
    this.reports ??= {
      // Not delayed: connectTo() resolves right after this call, and the welcome must be out by
      // then.
      onWelcome: (welcome) => this.welcomeCallback?.(welcome),
      onFrame: (snapshot, events, tickMs = 0) => {
        this.lastTickMs = tickMs;
        // Counted on arrival, before the delay: a snapshot of 900 bytes with 100 bytes of events
        // adds 1000.
        this.bandwidth.record(snapshot.length + (events?.length ?? 0), 0, performance.now());
        this.deliver(() => this.frameCallback?.(snapshot, events));
      },
      onCmdAck: (ack) => this.deliver(() => this.cmdAckCallback?.(ack)),
      onOver: (over) => this.deliver(() => this.overCallback?.(over)),
      onNotice: (code, detail) => this.deliver(() => this.noticeCallback?.(code, detail)),
      onChat: (message) => this.deliver(() => this.chatCallback?.(message)),
      onMinionDoctrineState: (state, notice) => this.deliver(() => this.doctrineCallback?.(state, notice)),
      onTrainingStatus: (status) => this.setTrainingStatus(status),
      onCombatDebug: (payload) => this.combatDebugCallback?.(payload),
      onLookaheadBeat: (beat) => this.deliver(() => this.lookaheadCallback?.(beat)),
    };
    return this.reports;
  }
  private reports: Required<LocalCoreCallbacks> | undefined;

  /** Runs after the simulated delay, unless the match has been left. */
  private deliver(action: () => void): void {
    // Without a delay the action runs within the call, so the caller sees its effects on return.
    if (this.oneWayMs === 0) {
      action();
      return;
    }
    const timer = setTimeout(() => {
      this.pendingDeliveries.delete(timer);
      if (this.connected) action();
    }, this.oneWayMs);
    this.pendingDeliveries.add(timer);
  }

  private setState(state: ConnectionState): void {
    this.stateCallback?.(state);
  }

  // ---------------------------------------------------------------- to the match

  sendCmdBatch(bytes: Uint8Array): void {
    // The buffer is transferred to the worker, which would leave the caller's array empty, and the
    // caller may reuse that array during the delay.
    const copy = bytes.slice();
    this.deliver(() => this.tellMatch({ t: 'cmd', bytes: copy }, [copy.buffer]));
  }

  sendLoadProgress(pct: number): void {
    // Releases step() on the page. controlHost() has no case for the progress message, so there
    // this flag is all that counts.
    if (pct >= 100) this.awaitingClientReady = false;
    this.tellMatch({ t: 'load_progress', pct });
  }

  /** A local match knows what has arrived. */
  sendAck(): void {}

  /**
   * Each direction is delayed once: with 40 ms one way, the pong arrives about 80 ms later. On the
   * page the reply is made here, stamped after the first half.
   */
  sendPing(clientTimeMs: number): void {
    this.deliver(() => {
      if (this.worker) {
        this.tellMatch({ t: 'ping', clientTimeMs });
        return;
      }
      const serverTimeMs = performance.now();
      this.deliver(() => this.pongCallback?.(clientTimeMs, serverTimeMs));
    });
  }

  sendVote(voteKind: number): void {
    this.tellMatch({ t: 'vote', voteKind });
  }

  /** Bots do not chat, so only the player's own message is shown. */
  sendChat(channel: number, text: string): void {
    // Trimmed before it is cut, so leading spaces do not use up the length. A blank line is not
    // sent.
    const line = text.trim().slice(0, MAX_CHAT_LENGTH);
    if (!line) return;
    const senderName = this.config.playerName || '我';
    const message: ChatMessage = {
      channel: channel === ChatChannel.All ? 'all' : 'team',
      senderId: 0,
      senderName,
      text: line,
    };
    this.deliver(() => this.chatCallback?.(message));
  }

  sendMinionDoctrine(action: DoctrineCommand): void {
    this.tellMatch({ t: 'minion_doctrine', action });
  }

  sendResync(): void {
    this.tellMatch({ t: 'resync' });
  }

  setCombatDebugSubscription(sub: CombatDebugSubscription): void {
    // The remembered copy never asks to clear the history, so applying it again at a start does
    // not repeat a one-time request.
    this.wantedDebug = { ...sub, clearHistory: false };
    this.tellMatch({ t: 'combat_debug_sub', sub });
  }

  setFogViewMode(mode: FogViewMode): void {
    this.wantedFogView = mode;
    this.tellMatch({ t: 'fog', mode });
  }

  setPaused(paused: boolean): void {
    this.wantedPaused = paused;
    this.tellMatch({ t: 'pause', paused });
  }

  /**
   * Tells what was last requested, not what the match has confirmed. connectTo() uses it to excuse
   * a stumbling match that sends no frames.
   */
  isPaused(): boolean {
    return this.wantedPaused === true;
  }

  setPlaybackRate(rate: number): void {
    this.wantedRate = rate;
    this.tellMatch({ t: 'rate', rate });
  }

  /**
   * The delay is the configured one, not a measurement, and upward traffic is reported as 0
   * because it is not counted.
   */
  getStats(): TransportStats {
    const { mode, simulatedRttMs: rttMs, lastTickMs: tickMs } = this;
    return { mode, rttMs, downBytesPerSec: this.bandwidth.downBytesPerSec, upBytesPerSec: 0, tickMs };
  }

  // ---------------------------------------------------------------- training ground

  sendTrainingAction(action: TrainingActionRequest): void {
    // Outside the training ground, and for spectators, the action is dropped without a notice.
    if (!this.connected || this.config.modeId !== 'training' || this.config.spectate) return;
    this.tellMatch({ t: 'training', action });
  }

  /**
   * This and the next member are arrow functions, so they can be passed on without their object.
   * The same status object is returned until a new one is set.
   */
  readonly getTrainingStatus = (): TrainingStatus | undefined => this.trainingStatus;

  readonly subscribeTrainingStatus = (listener: () => void): (() => void) => {
    this.trainingListeners.add(listener);
    return () => this.trainingListeners.delete(listener);
  };

  /**
   * The new status is stored before the listeners run, because they take no argument and have to
   * read it themselves. On disconnect it becomes undefined: listeners are told, but the spells
   * callback is not.
   */
  private setTrainingStatus(status: TrainingStatus | undefined): void {
    if (status === this.trainingStatus) return;
    this.trainingStatus = status;
    if (status?.spells) this.trainingSpellsCallback?.(status.spells);
    for (const listener of this.trainingListeners) listener();
  }

  // ---------------------------------------------------------------- callbacks

  onChat(callback: (message: ChatMessage) => void): void {
    this.chatCallback = callback;
  }

  onCombatDebug(callback: (payload: CombatDebugPayload) => void): void {
    this.combatDebugCallback = callback;
  }

  onMinionDoctrineState(callback: DoctrineStateCallback): void {
    this.doctrineCallback = callback;
  }

  onLookaheadBeat(callback: (beat: LookaheadBeat) => void): void {
    this.lookaheadCallback = callback;
  }

  onTrainingSpells(callback: (spells: [string, string]) => void): void {
    this.trainingSpellsCallback = callback;
  }
}
