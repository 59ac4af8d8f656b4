import type { RenderQualityPreset } from '#client/render/quality-presets';

const SHORTEST_UPSCALE_WAIT_SEC = 4.5;
const LONGEST_UPSCALE_WAIT_SEC = 40;
const STEP = { down: 0.08, up: 0.05 };
/** Frames must be slow for this long before the scale falls. */
const SLOW_SEC = 1.2;
const REST_SEC = 2;
const SUSTAINED_SEC = 10;
const DEFAULT_FPS = 60;

/** What the controller needs to know about a frame. */
export interface ResolutionFrame {
  preset: RenderQualityPreset;
  hasBloom: boolean;
  exportCapture: boolean;
}

/**
 * Watches the frame rate and adjusts the render scale: down quickly, and up slowly, even more slowly if a recent
 * rise soon proved too much. It also switches the glow off while frames are slow.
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
  private bloomLowFpsSec = 0;
  private bloomHighFpsSec = 0;

  constructor(renderScale: number) {
    this.dynamicScale = renderScale;
  }

  /** Starts again with a new preset's scale, but keeps the average frame rate. */
  restart(renderScale: number): void {
    this.dynamicScale = renderScale;
    this.sustainedScale = undefined;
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
  }

  setFrameRateCeiling(fps: number): void {
    this.frameRateCeiling = Number.isFinite(fps) && fps > 0 ? Math.min(360, Math.max(15, fps)) : 0;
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
    return this.stepScale(dt, instantFps, ceiling, frame.preset);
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

  private stepScale(dt: number, instantFps: number, ceiling: number, preset: RenderQualityPreset): boolean {
    this.sinceResizeSec += dt;
    if (this.sinceResizeSec >= SUSTAINED_SEC) this.sustainedScale = this.dynamicScale;
    this.resizeCooldownSec = Math.max(0, this.resizeCooldownSec - dt);
    this.sinceUpscaleSec += dt;
    const hasRested = this.resizeCooldownSec === 0;
    const target = Math.min(preset.dynamicResTargetFps, 0.9 * ceiling);
    if (this.emaFps < target * preset.dynamicResDownThreshold) {
      this.belowTargetSec = hasRested && instantFps < target ? this.belowTargetSec + dt : 0;
      this.aboveTargetSec = 0;
      return this.belowTargetSec >= SLOW_SEC && this.scaleDown(preset.minDynamicScale);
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

  private scaleDown(lowest: number): boolean {
    this.belowTargetSec = 0;
    const { dynamicScale: from } = this;
    const scale = Math.max(lowest, roundToHundredths(from - STEP.down));
    if (scale === from) return false;
    if (this.sinceUpscaleSec < 6) {
      this.upscaleWaitSec = Math.min(LONGEST_UPSCALE_WAIT_SEC, this.upscaleWaitSec * 2);
    }
    this.resizeTo(scale);
    return true;
  }

  private scaleUp(highest: number): boolean {
    this.aboveTargetSec = 0;
    const { dynamicScale: from } = this;
    const scale = Math.min(highest, roundToHundredths(from + STEP.up));
    if (scale === from) {
      this.upscaleWaitSec = Math.max(SHORTEST_UPSCALE_WAIT_SEC, this.upscaleWaitSec * 0.75);
      return false;
    }
    this.sinceUpscaleSec = 0;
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
