import { type Camera, Vector3 } from 'three';

const SIDE_MARGIN_PX = 200;
const EDGE_MARGIN_PX = 120;

/** Turns places of the scene into pixels of the overlay. The answer is one point, which the next call overwrites. */
export class ScreenProjection {
  width = 1;
  height = 1;
  private camera: Camera | null = null;
  private readonly vector = new Vector3();
  private readonly point = { x: 0, y: 0 };

  begin(camera: Camera, width: number, height: number): void {
    camera.updateMatrixWorld();
    this.camera = camera;
    this.width = width;
    this.height = height;
  }

  /** Scene metres in; null for what lies behind the camera or far outside the view. */
  projectToScreen(x: number, y: number, z: number): Readonly<{ x: number; y: number }> | null {
    const { vector, point, width, height, camera } = this;
    if (!camera) return null;
    vector.set(x, y, z).project(camera);
    if (!(vector.z >= -1 && vector.z <= 1)) return null;
    point.x = (vector.x / 2 + 0.5) * width;
    point.y = (0.5 - vector.y / 2) * height;
    const isNear =
      point.x >= -SIDE_MARGIN_PX &&
      point.x <= width + SIDE_MARGIN_PX &&
      point.y >= -EDGE_MARGIN_PX &&
      point.y <= height + EDGE_MARGIN_PX;
    return isNear ? point : null;
  }

  distanceTo(x: number, y: number, z: number): number {
    return this.camera
      ? this.vector.setFromMatrixPosition(this.camera.matrixWorld).distanceTo(AT.set(x, y, z))
      : 0;
  }
}

const AT = new Vector3();

/** What every part of the overlay draws with. */
export interface OverlayCanvas {
  ctx: CanvasRenderingContext2D;
  view: ScreenProjection;
}
