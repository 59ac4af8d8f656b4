import { type Camera, Matrix4 } from 'three';

/** By then bars have settled and the last textures have come. */
const SETTLING_SEC = 1;

/** Tells when a paused battle has come to rest: its last picture then stands, and nothing is recalculated. */
export class StillPicture {
  private restingSec = 0;
  private seenAtSec = 0;
  private readonly seenFrom = new Matrix4();

  /** Whether this frame would look like the one before. */
  rests(camera: Camera, match: { pace: number; timeSec: number }, dtSec: number): boolean {
    camera.updateMatrixWorld();
    const isSame =
      match.pace === 0 && match.timeSec === this.seenAtSec && camera.matrixWorld.equals(this.seenFrom);
    this.seenFrom.copy(camera.matrixWorld);
    this.seenAtSec = match.timeSec;
    this.restingSec = isSame ? this.restingSec + dtSec : 0;
    return this.restingSec > SETTLING_SEC;
  }

  /** The view has another size, or somebody has pressed something. */
  disturb(): void {
    this.restingSec = 0;
  }
}
