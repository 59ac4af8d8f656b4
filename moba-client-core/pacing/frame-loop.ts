import { FramePacer } from '#client/pacing/frame-pacer';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

/** Everything that moves on the screen is driven by such a loop, so the player's frame rate limit always holds. */
export class FrameLoop {
  private readonly pacer: FramePacer;
  private request: number | null = null;

  constructor(
    private readonly platform: Pick<
      PlatformAdapter,
      'now' | 'requestAnimationFrame' | 'cancelAnimationFrame'
    >,
    private readonly step: (dtSec: number) => void,
    onDisplayRate?: (framesPerSec: number) => void,
  ) {
    this.pacer = new FramePacer(onDisplayRate);
  }

  get isRunning(): boolean {
    return this.request !== null;
  }

  /** The most frames per second, or 0 for no limit. */
  setFpsCap(fps: number): void {
    this.pacer.setFpsCap(fps);
  }

  /** Whether a slow device leaves out pictures, instead of showing everything more slowly. */
  keepTime(keepsTime: boolean): void {
    this.pacer.keepsTime = keepsTime;
  }

  start(): void {
    if (this.isRunning) return;
    this.pacer.restart(this.platform.now());
    this.request = this.platform.requestAnimationFrame(this.onCallback);
  }

  stop(): void {
    if (this.request !== null) this.platform.cancelAnimationFrame(this.request);
    this.request = null;
  }

  private readonly onCallback = (nowMs: number): void => {
    if (!this.isRunning) return;
    this.request = this.platform.requestAnimationFrame(this.onCallback);
    const dtSec = this.pacer.next(nowMs);
    if (dtSec !== null) this.step(dtSec);
  };
}
