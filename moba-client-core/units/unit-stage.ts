import { type Camera, Frustum, Group, Matrix4, Sphere, type Texture, Vector3 } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { UnitExtras } from '#client/units/unit-extras';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { PlayTeam } from '#core/model/basics';

const SIGHT_RADIUS_M = 2.6;
const SIGHT_HEIGHT_M = 1.1;
const FAR_M = 52;
const NEAR_M = 26;
const RESHAPES_PER_FRAME = 4;

/** How closely a unit's animation has to be followed. */
export type Attention = 'shown' | 'hidden' | 'far';

/** What all unit visuals of one view share: who watches, from where, since when. */
export class UnitStage {
  readonly root = new Group();
  readonly records = new Map<number, UnitVisualRecord>();

  viewerTeam: PlayTeam = 'blue';
  localHeroId = 0;
  selectedUnitId: number | null = null;
  hoveredUnitId: number | null = null;
  isColorblind = false;
  isMobileReadable = false;

  elapsedSec = 0;
  frameCounter = 0;
  hasActiveFrustum = false;
  /** Stands for the viewer; null when nobody knows. */
  focus: ScenePoint | null = null;
  private readonly frustum = new Frustum();
  private readonly viewMatrix = new Matrix4();
  private readonly sphere = new Sphere();
  private readonly eye = new Vector3();
  private reshapesLeft = 0;

  constructor(
    readonly assets: AssetManager,
    readonly envMap: Texture | null,
    readonly shadowsEnabled: boolean,
    readonly dressHero: UnitExtras['dressHero'],
  ) {
    this.root.name = 'UnitVisualRoot';
  }

  beginFrame(dtSec: number, camera: Camera | undefined): void {
    this.elapsedSec += dtSec;
    this.frameCounter += 1;
    this.reshapesLeft = RESHAPES_PER_FRAME;
    this.hasActiveFrustum = camera !== undefined;
    if (!camera) return;
    camera.updateMatrixWorld();
    this.eye.setFromMatrixPosition(camera.matrixWorld);
    this.viewMatrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    this.frustum.setFromProjectionMatrix(this.viewMatrix);
  }

  /** Whoever the player acts with or on always moves. */
  isFocusUnit(id: number): boolean {
    return id === this.localHeroId || id === this.selectedUnitId || id === this.hoveredUnitId;
  }

  attentionTo({ id, root: { position } }: UnitVisualRecord): Attention {
    if (this.isFocusUnit(id)) return 'shown';
    const { focus, sphere } = this;
    if (this.hasActiveFrustum) {
      sphere.center.set(position.x, position.y + SIGHT_HEIGHT_M, position.z);
      sphere.radius = SIGHT_RADIUS_M;
      if (this.frustum.intersectsSphere(sphere)) return 'shown';
      return focus && this.distanceTo(position) > FAR_M ? 'far' : 'hidden';
    }
    if (!focus || (focus.x === 0 && focus.z === 0)) return 'shown';
    const distance = this.distanceTo(position);
    if (distance <= NEAR_M) return 'shown';
    return distance > FAR_M ? 'far' : 'hidden';
  }

  /** In metres; 0 without a camera. */
  distanceToCamera(point: Vector3): number {
    return this.hasActiveFrustum ? this.eye.distanceTo(point) : 0;
  }

  /** Whether one more figure may change its detail in this frame. */
  mayReshape(): boolean {
    this.reshapesLeft -= 1;
    return this.reshapesLeft >= 0;
  }

  private distanceTo({ x, z }: ScenePoint): number {
    const dx = x - this.focus!.x;
    const dz = z - this.focus!.z;
    return Math.sqrt(dx * dx + dz * dz);
  }
}
