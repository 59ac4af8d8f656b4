import { type Camera, Matrix4 } from 'three';

/** After this time, health bars have stopped moving, numbers have faded and a loaded picture is in use. */
const SETTLING_SEC = 1.5;
/** Nobody sees a smaller move, in metres or of the camera's axes. The director's camera takes very long to stop fully. */
const LEAST_CAMERA_MOVE = 1e-4;

/** Detects when nothing moves any more in a paused game, so that its last frame can stay on the screen. */
export class StillPicture {
  private restingSec = 0;
  private seenAtSec = 0;
  private readonly seenFrom = new Matrix4();

  /** Whether this frame would look the same as the previous one. */
  rests(camera: Camera, match: { pace: number; timeSec: number }, dtSec: number): boolean {
    camera.updateMatrixWorld();
    const seen = this.seenFrom.elements;
    const isSame =
      match.pace === 0 &&
      match.timeSec === this.seenAtSec &&
      camera.matrixWorld.elements.every((value, at) => Math.abs(value - seen[at]!) < LEAST_CAMERA_MOVE);
    if (!isSame) this.seenFrom.copy(camera.matrixWorld);
    this.seenAtSec = match.timeSec;
    this.restingSec = isSame ? this.restingSec + dtSec : 0;
    return this.restingSec > SETTLING_SEC;
  }

  /** Draws anew after each press, when a file has loaded, and when the player or a lost graphics context returns. */
  watchPage(signal: AbortSignal): void {
    for (const type of ['pointerdown', 'pointerup', 'keydown', 'visibilitychange', 'webglcontextrestored'])
      document.addEventListener(type, () => this.disturb(), { signal, capture: true });
    const arrivals = new PerformanceObserver((files) => {
      if (files.getEntries().some(({ name }) => name.includes('/assets/'))) this.disturb();
    });
    arrivals.observe({ entryTypes: ['resource'] });
    signal.addEventListener('abort', () => arrivals.disconnect());
  }

  /** Called whenever the picture may change though nothing moves: by a press, a new size, a restored or copied view. */
  disturb(): void {
    this.restingSec = 0;
  }
}
