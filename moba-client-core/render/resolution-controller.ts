import type { RenderQualityPreset } from '#client/render/quality-presets';

const SHORTEST_UPSCALE_WAIT_SEC = 4.5;
const LONGEST_UPSCALE_WAIT_SEC = 40;
const STEP = { down: 0.08, up: 0.05 };
/** Frames must be slow for this long before the scale falls. */
const SLOW_SEC = 1.2;
const REST_SEC = 2;
const SUSTAINED_SEC = 10;
/** A display that is reported to be slower by this factor has changed, or was not known before. */
const SLOWER_DISPLAY = 0.75;
const DEFAULT_FPS = 60;

/** What the controller needs to know about a frame. */
export interface ResolutionFrame {
  preset: RenderQualityPreset;
  hasBloom: boolean;
  exportCapture: boolean;
  /** Below this render scale the picture would stay the same, and only take longer to become sharp again. */
  leastScale?: number;
}

/**
 * Watches the frame rate and adjusts the render scale: down as far as slow frames require, and up slowly, even
 * more slowly if a recent rise soon proved too much. It also switches the glow off while frames are slow.
 */
export class ResolutionController {
  dynamicScale: number;
  /** The last scale that the device sustained for a while. */
  sustainedScale: number | undefined;
  emaFps = DEFAULT_FPS;
  lastFrameMs = 1000 / DEFAULT_FPS;
  /** The display's refresh rate, 0 while unknown. */
  frameRateCeiling = 0;
  bloomBypassed = false;
  upscaleWaitSec = SHORTEST_UPSCALE_WAIT_SEC;
  private belowTargetSec = 0;
  private aboveTargetSec = 0;
  private resizeCooldownSec = 0;
  private sinceUpscaleSec = Number.POSITIVE_INFINITY;
  private sinceResizeSec = 0;
  /** The scale before the last reduction, which may take several steps, until the device sustains one. */
  private fellFrom: number | null = null;
  private hasFallen = false;
  /** Returns to this scale if the frames were slow only because the display shows fewer than expected. */
  private fellInVainFrom: number | null = null;
  private bloomLowFpsSec = 0;
  private bloomHighFpsSec = 0;

  constructor(renderScale: number) {
    this.dynamicScale = renderScale;
  }

  /** Starts again with a new preset's scale, but keeps the average frame rate. */
  restart(renderScale: number): void {
    this.dynamicScale = renderScale;
    this.sustainedScale = undefined;
    this.fellFrom = null;
    this.fellInVainFrom = null;
    this.sinceResizeSec = 0;
    this.belowTargetSec = 0;
    this.aboveTargetSec = 0;
    this.upscaleWaitSec = SHORTEST_UPSCALE_WAIT_SEC;
    this.sinceUpscaleSec = Number.POSITIVE_INFINITY;
  }

  restoreBloom(): void {
    this.bloomBypassed = false;
    this.bloomLowFpsSec = 0;
    this.bloomHighFpsSec = 0;
  }

  resetSmoothing(): void {
    this.emaFps = DEFAULT_FPS;
    this.lastFrameMs = 16.67;
    this.bloomLowFpsSec = 0;
    this.bloomHighFpsSec = 0;
    this.belowTargetSec = 0;
    this.aboveTargetSec = 0;
    this.sinceResizeSec = 0;
  }

  setFrameRateCeiling(fps: number): void {
    const ceiling = Number.isFinite(fps) && fps > 0 ? Math.min(360, Math.max(15, fps)) : 0;
    // A busy device also seems to have a slower display, but never one that is slower than usual.
    const known = Math.min(DEFAULT_FPS, this.frameRateCeiling);
    if (ceiling > 0 && ceiling < SLOWER_DISPLAY * known) this.fellInVainFrom = this.fellFrom;
    this.frameRateCeiling = ceiling;
  }

  /** Takes the duration of a frame. Returns true when `dynamicScale` has changed. */
  step(dt: number, frame: ResolutionFrame): boolean {
    if (!Number.isFinite(dt) || dt <= 0) return false;
    const instantFps = Math.min(240, 1 / Math.max(0.001, dt));
    this.emaFps += (instantFps - this.emaFps) * (1 - Math.exp(-6 * dt));
    this.lastFrameMs = dt * 1000;
    const ceiling = this.frameRateCeiling > 0 ? this.frameRateCeiling : DEFAULT_FPS;
    if (frame.hasBloom) this.stepBloomBypass(dt, ceiling, frame.exportCapture);
    if (frame.exportCapture || !frame.preset.dynamicResolution) return false;
    return this.stepScale(dt, instantFps, ceiling, frame);
  }

  private stepBloomBypass(dt: number, ceiling: number, exportCapture: boolean): void {
    const lowLine = Math.min(exportCapture ? 36 : 48, 0.8 * ceiling);
    const highLine = Math.min(57, 0.95 * ceiling);
    if (!this.bloomBypassed && this.emaFps < lowLine) {
      this.bloomLowFpsSec += dt;
      this.bloomHighFpsSec = 0;
      if (this.bloomLowFpsSec < (exportCapture ? 0.5 : 0.85)) return;
      this.bloomBypassed = true;
      this.bloomLowFpsSec = 0;
    } else if (this.bloomBypassed && this.emaFps > highLine) {
      this.bloomHighFpsSec += dt;
      this.bloomLowFpsSec = 0;
      if (this.bloomHighFpsSec < 5) return;
      this.bloomBypassed = false;
      this.bloomHighFpsSec = 0;
    } else {
      this.bloomLowFpsSec = Math.max(0, this.bloomLowFpsSec - 0.5 * dt);
      this.bloomHighFpsSec = Math.max(0, this.bloomHighFpsSec - 0.5 * dt);
    }
  }

  private stepScale(
    dt: number,
    instantFps: number,
    ceiling: number,
    { preset, leastScale = 0 }: ResolutionFrame,
  ): boolean {
    this.sinceResizeSec += dt;
    if (this.sinceResizeSec >= SUSTAINED_SEC) {
      this.sustainedScale = this.dynamicScale;
      this.fellFrom = null;
    }
    this.resizeCooldownSec = Math.max(0, this.resizeCooldownSec - dt);
    this.sinceUpscaleSec += dt;
    if (this.fellInVainFrom !== null) {
      this.resizeTo(this.fellInVainFrom);
      this.fellInVainFrom = null;
      this.fellFrom = null;
      return true;
    }
    const hasRested = this.resizeCooldownSec === 0;
    const target = Math.min(preset.dynamicResTargetFps, 0.9 * ceiling);
    if (this.emaFps < target * preset.dynamicResDownThreshold) {
      // On many devices every second frame of a slow picture is on time, so a good one only makes up for itself.
      const slowSec = instantFps < target ? dt : -dt;
      this.belowTargetSec = hasRested ? Math.max(0, this.belowTargetSec + slowSec) : 0;
      this.aboveTargetSec = 0;
      if (this.belowTargetSec < SLOW_SEC) return false;
      return this.scaleDown(this.emaFps / target, Math.max(preset.minDynamicScale, leastScale));
    }
    if (this.emaFps > target * preset.dynamicResUpThreshold) {
      this.aboveTargetSec += dt;
      this.belowTargetSec = 0;
      return this.aboveTargetSec >= this.upscaleWaitSec && hasRested && this.scaleUp(preset.maxDynamicScale);
    }
    this.belowTargetSec = Math.max(0, this.belowTargetSec - 0.5 * dt);
    this.aboveTargetSec = Math.max(0, this.aboveTargetSec - 0.5 * dt);
    return false;
  }

  /** A frame that just misses its beat waits for the next one, so the scale falls well below what the rate asks for. */
  private scaleDown(shareOfTarget: number, lowest: number): boolean {
    this.belowTargetSec = 0;
    const { dynamicScale: from } = this;
    const wanted = Math.min(from - STEP.down, from * Math.max(0.5, shareOfTarget));
    const scale = Math.max(lowest, roundToHundredths(wanted));
    if (scale >= from) return false;
    if (this.sinceUpscaleSec < 6) {
      this.upscaleWaitSec = Math.min(LONGEST_UPSCALE_WAIT_SEC, this.upscaleWaitSec * 2);
    }
    this.fellFrom ??= from;
    this.hasFallen = true;
    this.resizeTo(scale);
    return true;
  }

  /**
   * After a short hitch the first rise leads all the way back. A device that was slow in its last battle may have
   * recovered since, so until it proves slow again, each rise goes half the way up.
   */
  private scaleUp(highest: number): boolean {
    this.aboveTargetSec = 0;
    const { dynamicScale: from } = this;
    const step = this.hasFallen ? STEP.up : Math.max(STEP.up, (highest - from) / 2);
    const scale = Math.min(highest, Math.max(this.fellFrom ?? 0, roundToHundredths(from + step)));
    if (scale === from) {
      this.upscaleWaitSec = Math.max(SHORTEST_UPSCALE_WAIT_SEC, this.upscaleWaitSec * 0.75);
      return false;
    }
    this.sinceUpscaleSec = 0;
    this.fellFrom = null;
    this.resizeTo(scale);
    return true;
  }

  private resizeTo(scale: number): void {
    this.dynamicScale = scale;
    this.sinceResizeSec = 0;
    this.resizeCooldownSec = REST_SEC;
  }
}

export function roundToHundredths(value: number): number {
  return Math.round(value * 100) / 100;
}
