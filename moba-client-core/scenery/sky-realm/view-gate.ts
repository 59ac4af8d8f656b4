import { type Camera, Group, LOD, Vector3 } from 'three';
import type { MapLayout } from '#core/model/map-layout';

/** The forest around the single lane is at least this wide. Elsewhere, the island ends shortly after the map. */
const FOREST_M = 11;
/** The corners without a base are cut off, from this far along each side. */
const CUT_CORNER_M = 15;

/**
 * Shows everything around the battlefield only to cameras that can see it. During normal play the ground
 * fills the whole view, but the hidden sky would cost as much as a visible one.
 */
export class ViewGate extends LOD {
  readonly inside = new Group();

  constructor(private readonly map: Pick<MapLayout, 'variant' | 'width' | 'height'>) {
    super();
    this.add(this.inside);
  }

  /** Called by the 3D library before each drawing. */
  override update(camera: Camera): void {
    this.inside.visible = this.seesBeyondBattlefield(camera);
  }

  private seesBeyondBattlefield(camera: Camera): boolean {
    eye.setFromMatrixPosition(camera.matrixWorld);
    if (!this.isOverBattlefield(eye)) return true;
    return VIEW_CORNERS.some(([x, y]) => {
      corner.set(x, y, 0.5).unproject(camera).sub(eye);
      if (corner.y >= 0) return true;
      return !this.isOverBattlefield(corner.multiplyScalar(-eye.y / corner.y).add(eye));
    });
  }

  private isOverBattlefield({ x, z }: Vector3): boolean {
    const isSingleLane = this.map.variant === 'aram';
    const width = this.map.width / 100;
    const height = this.map.height / 100;
    const beyond = isSingleLane ? FOREST_M : 0;
    if (x < -beyond || x > width + beyond || z > beyond || z < -height - beyond) return false;
    return isSingleLane || Math.abs(x + z) < width - CUT_CORNER_M;
  }
}

const VIEW_CORNERS = [
  [-1, -1],
  [1, -1],
  [-1, 1],
  [1, 1],
] as const;
const eye = new Vector3();
const corner = new Vector3();
