const STRONGEST_M = 0.85;
const RAD_PER_SEC = 52;

/** A shake that fades out. If several overlap, the strongest and the longest of them count. */
export class ScreenShake {
  isEnabled = true;
  phase = 0;
  private intensityM = 0;
  private durationSec = 0;
  private leftSec = 0;

  /** How far the view is currently displaced. */
  get amplitudeM(): number {
    if (this.leftSec <= 0) return 0;
    const left = this.leftSec / this.durationSec;
    return this.intensityM * left * left;
  }

  add(intensityM: number, durationSec: number): void {
    if (!this.isEnabled) return;
    this.intensityM = Math.max(this.intensityM, Math.min(STRONGEST_M, intensityM));
    this.durationSec = Math.max(this.durationSec, durationSec);
    this.leftSec = Math.max(this.leftSec, durationSec);
  }

  step(dt: number, radPerSec = RAD_PER_SEC): void {
    if (this.leftSec <= 0) return;
    this.leftSec -= dt;
    this.phase += radPerSec * dt;
    if (this.leftSec <= 0) this.stop();
  }

  stop(): void {
    this.intensityM = 0;
    this.durationSec = 0;
    this.leftSec = 0;
  }
}
