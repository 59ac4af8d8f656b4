const SAMPLE_MS = 1000;

/** Measures bytes per second in both directions. The values are only updated when data is transferred. */
export class BandwidthMeter {
  downBytesPerSec = 0;
  upBytesPerSec = 0;
  private downBytesWindow = 0;
  private upBytesWindow = 0;
  private lastSampleMs: number;

  constructor(nowMs: number) {
    this.lastSampleMs = nowMs;
  }

  record(down: number, up: number, nowMs: number): void {
    this.downBytesWindow += down;
    this.upBytesWindow += up;
    const elapsed = nowMs - this.lastSampleMs;
    if (elapsed < SAMPLE_MS) return;
    this.downBytesPerSec = Math.round((this.downBytesWindow * 1000) / elapsed);
    this.upBytesPerSec = Math.round((this.upBytesWindow * 1000) / elapsed);
    this.downBytesWindow = 0;
    this.upBytesWindow = 0;
    this.lastSampleMs = nowMs;
  }
}
