/*
 * Runs a local match inside a worker by turning page messages into calls on a host and the host's
 * callbacks into messages to the page. A start message replaces the current host, using the result
 * of an earlier replay message if there is one. From then on an interval advances the host by the
 * real time that has passed. Whatever may change whether time should run goes through keepTime, so
 * at most one interval exists.
 */
import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { type HostClock, type LocalCoreHost, systemClock } from '#battle/host/local-core-host';
import { enterMatch, type ReplayedPast, replayPast } from '#battle/host/replay-match';
import type { LocalCoreConfig } from '#battle/launch-config';
import { controlHost } from '#battle/worker/control-host';
import type { LocalCoreInMessage, LocalCoreOutMessage } from '#battle/worker/protocol';

export type PostToPage = (message: LocalCoreOutMessage, transfer?: Transferable[]) => void;

const STEP_INTERVAL_MS = 8;
const MIN_STEP_SEC = 0.001;
/**
 * A step after a stall of 250 ms counts as 0.1 s and the rest is dropped, so the match falls
 * behind instead of jumping. Two steps within the same millisecond still advance by 0.001 s.
 */
const MAX_STEP_SEC = 0.1;

/** The worker's part of a local match: at most one host, advanced by a timer. */
export class WorkerMatch {
  private host: LocalCoreHost | undefined;
  /**
   * Kept from a replay message until the next start, which uses it up. Stopping does not clear it.
   */
  private past: ReplayedPast | undefined;
  private timer: ReturnType<typeof setInterval> | undefined;
  private lastStepMs = 0;
  /** The match is paused while the client is loading. */
  private waitsForClient = false;
  private readonly report: LocalCoreCallbacks;
  private readonly post: PostToPage;
  private readonly clock: HostClock;

  constructor(post: PostToPage, clock: HostClock = systemClock) {
    this.post = post;
    this.report = reportTo(post);
    this.clock = clock;
  }

  /**
   * Pings are answered even without a match. Other messages except start and replay are dropped
   * while there is no host.
   */
  receive(message: LocalCoreInMessage): void {
    if (message.t === 'start') this.start(message.config);
    else if (message.t === 'replay') this.past = replayPast(message.config, this.report.onNotice, this.clock);
    else if (message.t === 'ping') {
      this.post({
        t: 'pong',
        clientTimeMs: message.clientTimeMs,
        serverTimeMs: this.clock.monotonicMs(),
      });
    } else if (this.host) this.control(this.host, message);
  }

  stop(): void {
    this.host?.disposeTraining();
    this.host = undefined;
    this.keepTime();
  }

  private start(config: LocalCoreConfig): void {
    this.stop();
    this.host = enterMatch(config, this.report, this.clock, this.past);
    this.past = undefined;
    this.waitsForClient = config.waitForLoadReady === true;
    this.keepTime();
  }

  /** A match that stands still needs no timer, which would wake the processor for nothing. */
  private keepTime(): void {
    // Clearing first makes repeated calls harmless, because an interval that already runs is
    // replaced and not doubled.
    clearInterval(this.timer);
    const { host } = this;
    if (!host || host.paused || this.waitsForClient) return;
    // Without this reset, the first step after a pause would count the pause as playing time, up
    // to the maximum step.
    this.lastStepMs = this.clock.monotonicMs();
    this.timer = setInterval(() => this.step(host), STEP_INTERVAL_MS);
  }

  private step(host: LocalCoreHost): void {
    const now = this.clock.monotonicMs();
    const dtSec = Math.min(MAX_STEP_SEC, Math.max(MIN_STEP_SEC, (now - this.lastStepMs) / 1000));
    this.lastStepMs = now;
    host.stepRealTime(dtSec);
    if (host.overEmitted) clearInterval(this.timer);
  }

  private control(host: LocalCoreHost, message: LocalCoreInMessage): void {
    // Must come before keepTime, which reads the paused state that this call changes.
    controlHost(host, message);
    if (message.t === 'stop') this.stop();
    else if (message.t === 'pause') this.keepTime();
    else if (message.t === 'load_progress' && this.waitsForClient && message.pct >= 100) {
      this.waitsForClient = false;
      this.keepTime();
    }
  }
}

function reportTo(post: PostToPage): LocalCoreCallbacks {
  return {
    onWelcome: (payload) => post({ t: 'welcome', payload }),
    onFrame: (snapshot, events, tickMs = 0) => {
      // Transferred buffers are moved to the receiver and become unusable here, so the host must
      // not touch these arrays again after the callback.
      const transfer = events ? [snapshot.buffer, events.buffer] : [snapshot.buffer];
      post({ t: 'frame', snapshot, events, tickMs }, transfer as ArrayBuffer[]);
    },
    onCmdAck: (ack) => post({ t: 'cmd_ack', ack }),
    onOver: (over) => post({ t: 'over', over }),
    onNotice: (code, detail) => post({ t: 'notice', code, detail }),
    onChat: (msg) => post({ t: 'chat', msg }),
    onMinionDoctrineState: (state, notice) => post({ t: 'minion_doctrine_state', state, notice }),
    onTrainingStatus: (status) => post({ t: 'training_status', status }),
    onCombatDebug: (payload) => post({ t: 'combat_debug', payload }),
    onLookaheadBeat: (beat) => post({ t: 'lookahead_beat', beat }),
  };
}
