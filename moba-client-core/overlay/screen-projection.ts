import { type Camera, Matrix4, Vector3 } from 'three';

/** Objects anchored this far outside the view may still be partly visible. */
const SIDE_MARGIN_PX = 200;
const EDGE_MARGIN_PX = 120;

/** Layout pixels from the top left, and the distance from the camera. */
export interface ScreenPoint {
  x: number;
  y: number;
  distanceM: number;
}

/**
 * Converts map positions into pixels of the overlay. It returns one shared point, which the next call
 * overwrites.
 */
export class ScreenProjection {
  width = 1;
  height = 1;
  private readonly sceneToDevice = new Matrix4();
  private readonly eye = new Vector3();
  private readonly place = new Vector3();
  private readonly point: ScreenPoint = { x: 0, y: 0, distanceM: 0 };

  begin(camera: Camera, width: number, height: number): void {
    camera.updateMatrixWorld();
    this.sceneToDevice.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    this.eye.setFromMatrixPosition(camera.matrixWorld);
    this.width = width;
    this.height = height;
  }

  /**
   * Returns null for points behind the camera or far outside the view. `heightM` is a height in the scene.
   */
  projectToScreen(
    coreX: number,
    coreY: number,
    heightM: number,
    edgeMarginPx = EDGE_MARGIN_PX,
  ): Readonly<ScreenPoint> | null {
    const { place, point, width, height } = this;
    point.distanceM = place.set(coreX / 100, heightM, -coreY / 100).distanceTo(this.eye);
    place.applyMatrix4(this.sceneToDevice);
    point.x = (place.x / 2 + 0.5) * width;
    point.y = (0.5 - place.y / 2) * height;
    const isNear =
      Math.abs(place.z) <= 1 &&
      Math.abs(point.x - width / 2) <= width / 2 + SIDE_MARGIN_PX &&
      Math.abs(point.y - height / 2) <= height / 2 + edgeMarginPx;
    return isNear ? point : null;
  }
}
