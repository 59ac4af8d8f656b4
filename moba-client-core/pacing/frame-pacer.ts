/** The range of plausible intervals for the display's refresh rate. */
const MIN_DISPLAY_INTERVAL_MS = 2;
const MAX_DISPLAY_INTERVAL_MS = 40;
const USUAL_DISPLAY_INTERVAL_MS = 1000 / 60;
const CEILING_REPORT_FRAMES = 120;
/**
 * A busy device gets fewer callbacks than the display could show, but some still follow each other at the
 * usual interval. If there are none in this many reports, the display itself is slower.
 */
const SLOW_DISPLAY_REPORTS = 2;
const USUAL_TOLERANCE = 1.25;

/** Frames within this range are smoothed. Others are pauses or jumps. */
const MIN_SMOOTHED_MS = 4;
const MAX_SMOOTHED_MS = 45;
/** A frame that differs more than this from the usual length is not smoothed. */
const SMOOTHED_SHARE = 0.25;
const MAX_OWED_MS = 12;
const MAX_PAYBACK_MS = 0.5;
const MIN_STEP_SEC = 0.001;
const MAX_STEP_SEC = 0.1;
const MAX_STEP_IN_TIME_SEC = 0.5;

/**
 * Converts the display's callbacks into time steps: smooths irregular intervals without losing time, and
 * skips callbacks if the player has limited the frame rate.
 */
export class FramePacer {
  /**
   * Keeps the steps in time with the clock on a slow device, too: it leaves out pictures, where it would
   * otherwise show everything more slowly.
   */
  keepsTime = false;
  private fpsCap = 0;
  private lastFrameMs = 0;
  private lastCallbackMs = 0;
  private usualFrameMs = 0;
  private owedMs = 0;
  private displayIntervalMs = 0;
  private callbacks = 0;
  private hasUsualInterval = false;
  private slowReports = 0;
  private nextFrameDueMs = 0;
  private readonly onDisplayRate: (framesPerSec: number) => void;

  constructor(onDisplayRate: (framesPerSec: number) => void = () => {}) {
    this.onDisplayRate = onDisplayRate;
  }

  /** The player's limit in frames per second, or 0 for none. */
  setFpsCap(fps: number): void {
    const fpsCap = Math.max(0, fps);
    if (fpsCap === this.fpsCap) return;
    this.fpsCap = fpsCap;
    this.reportDisplayRate();
  }

  restart(nowMs: number): void {
    this.lastFrameMs = nowMs;
    this.usualFrameMs = 0;
    this.owedMs = 0;
    this.nextFrameDueMs = 0;
    this.lastCallbackMs = 0;
  }

  /** The time step for this callback in seconds, or null if it is skipped. */
  next(nowMs: number): number | null {
    this.noteDisplay(nowMs);
    if (this.fpsCap > 0 && !this.isDue(nowMs)) return null;
    const stepMs = this.smooth(nowMs - this.lastFrameMs);
    this.lastFrameMs = nowMs;
    const longestSec = this.keepsTime ? MAX_STEP_IN_TIME_SEC : MAX_STEP_SEC;
    return Math.min(longestSec, Math.max(MIN_STEP_SEC, stepMs / 1000));
  }

  private noteDisplay(nowMs: number): void {
    if (this.lastCallbackMs > 0) {
      const interval = nowMs - this.lastCallbackMs;
      if (interval >= MIN_DISPLAY_INTERVAL_MS && interval <= MAX_DISPLAY_INTERVAL_MS) {
        const usual = this.displayIntervalMs;
        this.displayIntervalMs = usual === 0 ? interval : 0.95 * usual + 0.05 * interval;
        if (interval < USUAL_TOLERANCE * USUAL_DISPLAY_INTERVAL_MS) this.hasUsualInterval = true;
      }
      this.callbacks++;
      if (this.callbacks >= CEILING_REPORT_FRAMES) {
        this.callbacks = 0;
        this.slowReports = this.hasUsualInterval ? 0 : this.slowReports + 1;
        this.hasUsualInterval = false;
        this.reportDisplayRate();
      }
    }
    this.lastCallbackMs = nowMs;
  }

  private reportDisplayRate(): void {
    const isSlow = this.slowReports >= SLOW_DISPLAY_REPORTS;
    const interval = this.displayIntervalMs || USUAL_DISPLAY_INTERVAL_MS;
    const displayRate = 1000 / (isSlow ? interval : Math.min(interval, USUAL_DISPLAY_INTERVAL_MS));
    this.onDisplayRate(Math.round(this.fpsCap > 0 ? Math.min(this.fpsCap, displayRate) : displayRate));
  }

  private isDue(nowMs: number): boolean {
    const period = 1000 / this.fpsCap;
    const slack = Math.min(4, Math.max(1, (this.displayIntervalMs || USUAL_DISPLAY_INTERVAL_MS) * 0.5));
    if (this.nextFrameDueMs <= 0) this.nextFrameDueMs = nowMs;
    if (nowMs < this.nextFrameDueMs - slack) return false;
    const isLate = nowMs - this.nextFrameDueMs > period;
    this.nextFrameDueMs = (isLate ? nowMs : this.nextFrameDueMs) + period;
    return true;
  }

  private smooth(elapsedMs: number): number {
    const isRegular = elapsedMs >= MIN_SMOOTHED_MS && elapsedMs <= MAX_SMOOTHED_MS;
    const usual = this.usualFrameMs;
    if (!isRegular || usual === 0 || Math.abs(elapsedMs - usual) > SMOOTHED_SHARE * usual) {
      this.owedMs = 0;
      if (isRegular) this.usualFrameMs = elapsedMs;
      return elapsedMs;
    }
    this.usualFrameMs = 0.92 * usual + 0.08 * elapsedMs;
    const payback = clamp(this.owedMs, MAX_PAYBACK_MS);
    const usedMs = Math.max(1, this.usualFrameMs + payback);
    this.owedMs = clamp(this.owedMs + elapsedMs - usedMs, MAX_OWED_MS);
    return usedMs;
  }
}

function clamp(value: number, limit: number): number {
  return Math.min(limit, Math.max(-limit, value));
}
