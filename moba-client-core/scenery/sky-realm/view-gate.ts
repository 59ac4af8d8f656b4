import { type Camera, Group, LOD, Vector3 } from 'three';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';

/**
 * Shows everything around the battlefield only to cameras that can see it. During normal play the ground
 * fills the whole view, but the hidden sky would cost as much as a visible one.
 */
export class ViewGate extends LOD {
  readonly inside = new Group();

  constructor() {
    super();
    this.add(this.inside);
  }

  /** Called by the 3D library before each drawing. */
  override update(camera: Camera): void {
    this.inside.visible = this.seesBeyondBattlefield(camera);
  }

  private seesBeyondBattlefield(camera: Camera): boolean {
    eye.setFromMatrixPosition(camera.matrixWorld);
    this.worldToLocal(eye);
    if (!isOverBattlefield(eye)) return true;
    return VIEW_CORNERS.some(([x, y]) => {
      this.worldToLocal(corner.set(x, y, 0.5).unproject(camera)).sub(eye);
      if (corner.y >= 0) return true;
      return !isOverBattlefield(corner.multiplyScalar(-eye.y / corner.y).add(eye));
    });
  }
}

function isOverBattlefield({ x, z }: Vector3): boolean {
  return x > 0 && x < SCENE_MAP_EXTENT_M && z < 0 && z > -SCENE_MAP_EXTENT_M;
}

const VIEW_CORNERS = [
  [-1, -1],
  [1, -1],
  [-1, 1],
  [1, 1],
] as const;
const eye = new Vector3();
const corner = new Vector3();
