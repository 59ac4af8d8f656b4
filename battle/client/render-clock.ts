import type { SnapshotBuffer } from '#battle/client/snapshot-buffer';
import { clamp } from '#core/kernel/geometry';
import { TICK_DT } from '#core/model/basics';
import type { TransportMode } from '#shared/transport/battle-transport';

export const TICK_MS = TICK_DT * 1000;

export const INTERP_DELAY_INITIAL_MS = 100;
export const INTERP_DELAY_MIN_MS = 70;
const INTERP_DELAY_MAX_MS = 200;
export const OFFLINE_INTERP_DELAY_MS = 55;

/** How quickly the view's delay may change, in milliseconds per second. */
const DELAY_SLEW_PER_SEC = 30;
const ANCHOR_SHARE = 0.02;
/** The first frame after a stall comes latest of all. For this long, each that is less late sets the clock. */
const CATCH_UP_MS = 1000;
/** Frames that are later than this on average come from a server that has too little time for the match. */
const FALLING_BEHIND_MS = 40;
const CORRECTION_DEADBAND_MS = 16;
const SPEED_PER_MS = 0.0018;
const MAX_SPEED_CHANGE = 0.04;

interface LiveClockRules {
  /** A frame that deviates by more than this starts a new timeline. */
  anchorJumpMs: number;
  /** How far the clock may run ahead of the newest frame, before the delay is subtracted. */
  leadMs: number;
  /** Larger errors are corrected immediately. */
  jumpMs: number;
}

const ONLINE: LiveClockRules = { anchorJumpMs: 260, leadMs: 120, jumpMs: 200 };
const LOCAL: LiveClockRules = { anchorJumpMs: 220, leadMs: 65, jumpMs: 95 };

/** What the replay clock reads of the replay that it follows. */
export interface ReplayPlayhead {
  getPlayheadMs(): number;
  getDurationMs(): number;
  getPlaybackRate(): number;
  isPaused(): boolean;
}

/**
 * Determines which moment of the buffered frames is displayed. Live matches are shown slightly behind the
 * newest frame, replays at their playback position. The clock runs smoothly although frames arrive
 * irregularly.
 */
export class RenderClock {
  adaptiveInterpDelayMs = INTERP_DELAY_INITIAL_MS;

  smoothRenderTimeMs = 0;
  hasSmoothRenderClock = false;

  replayRenderTimeMs = 0;
  hasReplayRenderClock = false;
  private replayLastPlayheadMs = -1;

  /** Whether the latest frame has set the clock anew, after a stall of the line or the page. */
  isCatchingUp = false;

  /** Match time per real time: of a local host, or of a delayed broadcast. */
  spectatePlaybackRate = 1;
  // Real time adjusted by the playback speed; continuous when the speed changes.
  private paceFromMs = 0;
  private paceAtMs = 0;

  /** Tick time of the newest frame minus adjusted real time, averaged over many frames. */
  private anchorMs = 0;
  private hasAnchor = false;
  /** How much earlier than expected the latest frames were on average; negative if later. */
  private earlinessMs = 0;
  private stallEndMs = Number.NEGATIVE_INFINITY;

  setSpectatePlaybackRate(rate: unknown, nowMs: number): void {
    const wanted = Number(rate);
    this.paceAtMs = this.pacedTime(nowMs);
    this.paceFromMs = nowMs;
    this.spectatePlaybackRate = Number.isNaN(wanted) ? 1 : clamp(wanted, 0.25, 8);
  }

  /** The time that a live frame gets on the scale of its ticks. */
  noteLiveFrame(serverTick: number, mode: TransportMode, nowMs: number): number {
    const tickMs = serverTick * TICK_MS;
    const anchor = tickMs - this.pacedTime(nowMs);
    const error = anchor - this.anchorMs;
    const { anchorJumpMs } = mode === 'online' ? ONLINE : LOCAL;
    const isFarOff = this.hasAnchor && Math.abs(error) > anchorJumpMs * this.stretch;
    if (isFarOff) this.stallEndMs = nowMs;
    this.isCatchingUp = error > TICK_MS * this.stretch && nowMs - this.stallEndMs < CATCH_UP_MS;
    if (!this.hasAnchor || isFarOff || this.isCatchingUp) this.anchorMs = anchor;
    else {
      this.anchorMs += error * ANCHOR_SHARE;
      this.earlinessMs += (error - this.earlinessMs) / 10;
    }
    this.hasAnchor = true;
    return tickMs;
  }

  /** The current time of the match as estimated by the client; undefined before the first frame. */
  liveEdgeMs(nowMs: number): number | undefined {
    return this.hasAnchor ? this.pacedTime(nowMs) + this.anchorMs : undefined;
  }

  /** Increases the delay for slow or unstable connections, so gradually that it is not noticeable. */
  adaptDelay(rttMs: number, jitterMs: number, dtSec: number): void {
    const farAway = rttMs > 180 ? 35 : rttMs > 120 ? 15 : 0;
    const wanted = INTERP_DELAY_MIN_MS + 1.9 * jitterMs + farAway;
    const target = clamp(wanted, INTERP_DELAY_MIN_MS, INTERP_DELAY_MAX_MS);
    const step = Math.max(0.5, DELAY_SLEW_PER_SEC * dtSec);
    this.adaptiveInterpDelayMs += clamp(target - this.adaptiveInterpDelayMs, -step, step);
  }

  stepSmooth(buffer: SnapshotBuffer, mode: TransportMode, nowMs: number, dtSec: number): void {
    if (buffer.length < 2) return;
    const isOnline = mode === 'online';
    const { leadMs, jumpMs } = isOnline ? ONLINE : LOCAL;
    const delayMs = isOnline ? this.adaptiveInterpDelayMs : OFFLINE_INTERP_DELAY_MS;
    const { stretch } = this;
    const newestMs = buffer.newest!.serverTimeMs;
    const edgeMs = Math.min(this.liveEdgeMs(nowMs) ?? newestMs, newestMs + leadMs * stretch);
    const targetMs = edgeMs - delayMs * stretch;

    const errorMs = targetMs - this.smoothRenderTimeMs;
    if (!this.hasSmoothRenderClock || Math.abs(errorMs) > jumpMs * stretch) {
      this.smoothRenderTimeMs = targetMs;
      this.hasSmoothRenderClock = true;
      return;
    }
    const excessMs = Math.sign(errorMs) * Math.max(0, Math.abs(errorMs) - CORRECTION_DEADBAND_MS);
    const speed = 1 + clamp(SPEED_PER_MS * excessMs, -MAX_SPEED_CHANGE, MAX_SPEED_CHANGE);
    this.smoothRenderTimeMs += dtSec * 1000 * speed * this.spectatePlaybackRate;
    // Otherwise units would stand still until the frames have made up for it, and hurry on for a moment.
    if (this.earlinessMs < -FALLING_BEHIND_MS)
      this.smoothRenderTimeMs = Math.min(this.smoothRenderTimeMs, newestMs);
  }

  stepReplay(buffer: SnapshotBuffer, replay: ReplayPlayhead, dtSec: number): void {
    const { oldest, newest } = buffer;
    if (!oldest || !newest) return;
    const playheadMs = replay.getPlayheadMs();
    const nominalMs = dtSec * 1000 * replay.getPlaybackRate();
    const aheadMs = playheadMs - this.replayLastPlayheadMs;
    const hasJumped = aheadMs < -1 || aheadMs > Math.max(500, nominalMs * 5);
    // A replay pauses at its end, while the view is still slightly behind the last frame.
    const isAtEnd = playheadMs >= replay.getDurationMs() - 5;
    if (!this.hasReplayRenderClock || hasJumped) {
      this.replayRenderTimeMs = clamp(playheadMs, oldest.serverTimeMs, newest.serverTimeMs);
      this.hasReplayRenderClock = true;
    } else if ((isAtEnd || !replay.isPaused()) && buffer.length >= 2) {
      const lagMs = isAtEnd ? 0 : clamp(1.18 * frameSpacing(buffer), 55, 180);
      this.creepTowards(playheadMs - lagMs, nominalMs, isAtEnd, buffer);
    }
    this.replayLastPlayheadMs = playheadMs;
  }

  private creepTowards(wantedMs: number, nominalMs: number, isAtEnd: boolean, buffer: SnapshotBuffer): void {
    const firstMs = buffer.oldest!.serverTimeMs;
    const lastMs = buffer.newest!.serverTimeMs;
    const behindMs = Math.max(firstMs, wantedMs) - this.replayRenderTimeMs;
    if (behindMs > 0) {
      const stepMs = isAtEnd ? nominalMs : clamp(behindMs, nominalMs, 1.25 * nominalMs);
      this.replayRenderTimeMs = Math.min(lastMs, this.replayRenderTimeMs + stepMs);
    } else if (this.replayRenderTimeMs < lastMs) {
      this.replayRenderTimeMs = Math.min(lastMs, this.replayRenderTimeMs + 0.6 * nominalMs);
    }
    this.replayRenderTimeMs = Math.max(firstMs, this.replayRenderTimeMs);
  }

  /** Restarts the view with the next frames; the timeline is kept. */
  restart(): void {
    this.hasSmoothRenderClock = false;
    this.hasReplayRenderClock = false;
    this.replayLastPlayheadMs = -1;
  }

  /** For another session or timeline, whose ticks may start at any number. */
  reset(): void {
    this.restart();
    this.hasAnchor = false;
  }

  private pacedTime(nowMs: number): number {
    return this.paceAtMs + (nowMs - this.paceFromMs) * this.spectatePlaybackRate;
  }

  /**
   * At higher playback speed, frames are farther apart in match time, so tolerances are increased
   * accordingly.
   */
  private get stretch(): number {
    return Math.max(1, this.spectatePlaybackRate);
  }
}

function frameSpacing(buffer: SnapshotBuffer): number {
  const back = Math.min(4, buffer.length - 1);
  const earlierMs = buffer.at(buffer.length - 1 - back)!.serverTimeMs;
  return clamp((buffer.newest!.serverTimeMs - earlierMs) / back, 40, 160);
}
