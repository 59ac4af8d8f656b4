/*
 * Runs a match ahead of what the spectator sees, and hands each recorded tick to the callbacks
 * once the display time has reached it. `open` sends the first picture; after that, `step`
 * simulates towards display time plus delay, queues neutral frames, and encodes those that are due
 * for the view selected at that moment. Raw events go to the beat collector as soon as their tick
 * is simulated, so the commentary is ahead of the picture. View, baseline and playback rate are
 * shared with the host, which is why frames are encoded in the order in which they are sent.
 */
import { doctrineChat, doctrineNoticesFor } from '#battle/host/frame-encoder';
import type { LocalCoreHost } from '#battle/host/local-core-host';
import { LookaheadBeatCollector } from '#battle/host/lookahead-collector';
import { captureNeutralDelayedFrame, type NeutralDelayedFrame } from '#battle/host/neutral-frames';
import type { MatchEvent } from '#core/model/match-events';
import { createFogGrid } from '#shared/wire/fog-codec';
import { encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { teamToWire } from '#shared/wire/wire-teams';

/**
 * Before the first picture, the simulation may use more time per frame, because nothing is displayed yet.
 */
const PREROLL_LIMITS = { ticks: 48, ms: 26 };
const LIVE_LIMIT_MS = 12;
const MIN_LIVE_TICKS = 6;
/**
 * Sets the tick limit of a live step: at rate 1 the minimum of 6 applies, at rate 8 it is 32.
 */
const LIVE_TICKS_PER_RATE = 4;
const PREROLL_TOLERANCE_SEC = 0.05;
/**
 * After a long gap between two steps the picture moves by at most this much: 0.1 s at rate 8 would
 * be 0.8 s, and becomes 0.25 s.
 */
const MAX_DISPLAY_STEP_SEC = 0.25;
const TIME_TOLERANCE_SEC = 0.000001;
const SHOWN_FRAMES_KEPT = 256;

/**
 * Shows a match with a delay, so that its commentary knows what will happen. Each tick is recorded once for
 * all views, and encoded for the selected view when it is due.
 */
export class DelayedBroadcast {
  private prerollDone = false;
  private displayTimeSec = 0;
  /** The simulated match has ended; the remaining recorded ticks are still shown. */
  private simFinished = false;
  private forceNextFullSnapshot = false;
  private queue: NeutralDelayedFrame[] = [];
  /** First frame of the queue that was not shown yet. */
  private head = 0;
  /**
   * Kept so that a change of view can encode the same moment again, even after the queue has
   * dropped the frame.
   */
  private lastDisplayed: NeutralDelayedFrame | undefined;
  private readonly allVisibleFog = createFogGrid().fill(255);
  private readonly lookahead = new LookaheadBeatCollector();
  private readonly host: LocalCoreHost;

  constructor(host: LocalCoreHost) {
    this.host = host;
  }

  private get delaySec(): number {
    return this.host.config.broadcastDelaySec;
  }

  /** The first frame is shown until the simulation is far enough ahead. */
  open(): void {
    const { host } = this;
    const { rawEvents, frame } = captureNeutralDelayedFrame(host.world, host.frames, { tickMs: 0 });
    this.lastDisplayed = frame;
    this.show(frame, true, false);
    this.lookahead.reset(host.matchId);
    this.tellAhead(rawEvents);
  }

  step(dtSec: number): void {
    this.runAhead();
    const { host } = this;
    const { timeSec } = host.world;
    if (!this.prerollDone) {
      // With a delay of 2 s, the display starts once 1.95 s are simulated. A match that ends
      // sooner must start it too, because no further ticks would come.
      if (!this.simFinished && timeSec < this.delaySec - PREROLL_TOLERANCE_SEC) return;
      this.prerollDone = true;
      host.callbacks.onNotice?.('spectate_vision', host.frames.view);
    }
    const stepSec = Math.min(MAX_DISPLAY_STEP_SEC, dtSec * host.playbackRate);
    // If the device is too slow for the chosen speed, the time left behind isn't caught up at a lower one.
    this.displayTimeSec = Math.min(timeSec, this.displayTimeSec + stepSec);
    this.showDueFrames();
  }

  /** Shows the last frame again, in the view that the spectator has asked for. */
  showView(hasChanged: boolean): void {
    const { callbacks, frames } = this.host;
    this.forceNextFullSnapshot ||= hasChanged;
    if (this.lastDisplayed) {
      this.show(this.lastDisplayed, true, false);
      this.forceNextFullSnapshot = false;
    }
    callbacks.onNotice?.('spectate_vision', frames.view);
    callbacks.onNotice?.('spectate_delay', JSON.stringify(this.describeDelay()));
  }

  private describeDelay() {
    const { host, delaySec, prerollDone } = this;
    const { timeSec } = host.world;
    return {
      delaySec,
      vision: host.frames.view,
      epoch: this.host.viewEpoch,
      bufferingSec: prerollDone ? 0 : Math.max(0, Math.ceil(delaySec - timeSec)),
      mode: 'live',
      playheadSec: toTenths(this.displayTimeSec),
      liveEdgeSec: toTenths(Math.max(0, timeSec - delaySec)),
      matchSec: toTenths(timeSec),
      playbackRate: host.playbackRate,
      paused: host.paused,
      canStartFromBeginning: false,
      viewPrecision: 'exact_visibility',
    };
  }

  private runAhead(): void {
    const { host, prerollDone } = this;
    const { world, clock } = host;
    // At a display time of 10 s and a delay of 30 s, ticks run until the world reaches 40 s.
    const targetSec = this.displayTimeSec + this.delaySec;
    const maxTicks = prerollDone
      ? Math.max(MIN_LIVE_TICKS, Math.ceil(host.playbackRate * LIVE_TICKS_PER_RATE))
      : PREROLL_LIMITS.ticks;
    const budgetMs = prerollDone ? LIVE_LIMIT_MS : PREROLL_LIMITS.ms;
    const startedAt = clock.monotonicMs();
    let tickStartedAt = startedAt;
    for (let ticks = 0; ticks < maxTicks && !this.simFinished && world.timeSec < targetSec; ticks++) {
      world.stepTick();
      const now = clock.monotonicMs();
      host.lastTickMs = now - tickStartedAt;
      // Set before the capture, which attaches the end report to the frame of the winning tick.
      this.simFinished = world.winner !== null;
      this.capture();
      tickStartedAt = clock.monotonicMs();
      // The time is checked after a tick, so even a device that needs longer than the limit for
      // one still gains a tick per step.
      if (tickStartedAt - startedAt >= budgetMs) break;
    }
    host.coach?.maybePoll();
  }

  private capture(): void {
    const { host, queue } = this;
    const { rawEvents, frame } = captureNeutralDelayedFrame(host.world, host.frames, {
      tickMs: host.lastTickMs,
      over: this.simFinished ? host.describeEnd() : undefined,
      earlier: queue.at(-1),
    });
    frame.chats = doctrineNoticesFor(host.config.localTeam, rawEvents).map(({ summary }) => summary);
    this.tellAhead(rawEvents);
    queue.push(frame);
  }

  /** For a team's view, the commentary only receives what that team knows. */
  private tellAhead(rawEvents: readonly MatchEvent[]): void {
    const { host, displayTimeSec, delaySec, prerollDone } = this;
    // The collector is fed whatever the view is; only the delivery of the beat depends on it.
    const beat = this.lookahead.ingestTick(host.world, rawEvents, {
      displayTimeSec,
      delaySec,
      prerollDone,
      roleResolver: (unitId) => host.heroRoleMap.get(unitId),
    });
    if (beat && host.frames.view === 'all') host.callbacks.onLookaheadBeat?.(beat);
  }

  private showDueFrames(): void {
    const { host, queue } = this;
    const { callbacks, config } = host;
    for (let frame = queue[this.head]; frame; frame = queue[this.head]) {
      // Ticks and display steps add up different fractions; without the tolerance, a rounding
      // error could hold back a due frame until the next step.
      if (frame.simTimeSec > this.displayTimeSec + TIME_TOLERANCE_SEC) break;
      this.head++;
      // The last frame is full as well, so the report of the end follows a complete picture.
      const isFull = this.forceNextFullSnapshot || frame.over !== undefined;
      this.forceNextFullSnapshot = false;
      this.lastDisplayed = frame;
      this.show(frame, isFull, true);
      const { view } = host.frames;
      if (view === 'all' || view === config.localTeam) {
        for (const text of frame.chats) callbacks.onChat?.(doctrineChat(text));
      }
      if (frame.over && !host.overEmitted) {
        host.overEmitted = true;
        callbacks.onOver(frame.over);
        return;
      }
    }
    // Shown frames are cut off in batches of at least 256, so that the queue isn't copied for each
    // frame. `head` has to go back to 0 with it, since it is an index into the new array.
    if (this.head >= SHOWN_FRAMES_KEPT) {
      this.queue = queue.slice(this.head);
      this.head = 0;
    }
  }

  /**
   * A frame that is shown again passes false for `withEvents`, so its events aren't played twice.
   */
  private show(frame: NeutralDelayedFrame, forceFull: boolean, withEvents: boolean): void {
    const { callbacks, frames } = this.host;
    const { view } = frames;
    const isNeutral = view === 'all';
    const snapshotBytes = encodeSnapshotFrame(
      {
        serverTick: frame.serverTick,
        forceFull,
        ackCmdSeq: frames.lastAckSeq,
        matchTimeDeci: frame.matchTimeDeci,
        entities: frame.entities,
        visibleIds: isNeutral ? undefined : frame.visibleIds[view],
        viewerTeam: isNeutral ? undefined : teamToWire(view),
        fogGrid: isNeutral ? this.allVisibleFog : frame.fog[view],
        globalStats: frame.globalStats,
      },
      frames.baseline,
    );
    callbacks.onFrame(snapshotBytes, withEvents ? frame.events[view] : null, frame.tickMs);
  }
}

function toTenths(seconds: number): number {
  return Math.round(seconds * 10) / 10;
}
