import { type Camera, Frustum, Matrix4, Sphere, Vector3 } from 'three';
import type { Cover } from '#client/map/cover';
import type { ScenePoint } from '#client/platform/scene-coordinates';

/** A unit counts as visible when a sphere of this size above its feet touches the view. */
const BODY = { radiusM: 2.6, heightM: 1.1 };
/** From a unit's feet to the end of its figure, its effects and its shadow, also for the tallest tower. */
const REACH_M = 12;
/**
 * Distance along the ground from the viewer's position. Without a camera, units within it count as visible.
 */
const NEAR_M = 26;
const FAR_M = 52;
const DETAIL_CHANGES_PER_FRAME = 4;
/** Half the width of a hero's shoulders. */
const SHOULDER_M = 0.5;

/** How precisely a unit must be animated: it is on the screen, outside the view, or far away. */
export type Attention = 'shown' | 'hidden' | 'far';

/** What the viewer can see in this frame, so that the rest needs little work. */
export class ViewerSight {
  cover: Cover | null = null;
  private hasActiveFrustum = false;
  /** The viewer's position, or null if unknown. */
  private focus: ScenePoint | null = null;
  private readonly frustum = new Frustum();
  private readonly viewMatrix = new Matrix4();
  private readonly body = new Sphere(new Vector3(), BODY.radiusM);
  private readonly reach = new Sphere(new Vector3(), REACH_M);
  private readonly eye = new Vector3();
  private detailChangesLeft = 0;

  beginFrame(focus: ScenePoint | null, camera: Camera | undefined): void {
    this.focus = focus;
    this.detailChangesLeft = DETAIL_CHANGES_PER_FRAME;
    this.hasActiveFrustum = camera !== undefined;
    if (!camera) return;
    camera.updateMatrixWorld();
    this.eye.setFromMatrixPosition(camera.matrixWorld);
    this.viewMatrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    this.frustum.setFromProjectionMatrix(this.viewMatrix);
  }

  attentionAt(feet: Vector3): Attention {
    const { focus, body, hasActiveFrustum } = this;
    if (hasActiveFrustum) {
      body.center.set(feet.x, feet.y + BODY.heightM, feet.z);
      if (this.frustum.intersectsSphere(body)) return 'shown';
      if (!focus) return 'hidden';
    } else if (!focus || (focus.x === 0 && focus.z === 0)) return 'shown';
    const dx = feet.x - focus.x;
    const dz = feet.z - focus.z;
    const squared = dx * dx + dz * dz;
    if (squared > FAR_M * FAR_M) return 'far';
    return !hasActiveFrustum && squared <= NEAR_M * NEAR_M ? 'shown' : 'hidden';
  }

  /** Whether nothing of a unit can be in the picture, not even its shadow. False without a camera. */
  misses(feet: Vector3): boolean {
    this.reach.center.copy(feet);
    return this.hasActiveFrustum && !this.frustum.intersectsSphere(this.reach);
  }

  /** Whether an upright object between the viewer and a body hides at least part of it. */
  isHiddenBy(
    feet: Vector3,
    thing: Vector3,
    { radiusM, heightM }: { radiusM: number; heightM: number },
  ): boolean {
    const { eye } = this;
    const dx = feet.x - eye.x;
    const dz = feet.z - eye.z;
    const share = ((thing.x - eye.x) * dx + (thing.z - eye.z) * dz) / (dx * dx + dz * dz);
    if (!this.hasActiveFrustum || !(share > 0 && share < 1)) return false;
    const x = eye.x + share * dx - thing.x;
    const z = eye.z + share * dz - thing.z;
    const y = eye.y + share * (feet.y + BODY.heightM - eye.y) - thing.y;
    return Math.hypot(x, z) < radiusM + SHOULDER_M && y < heightM;
  }

  /** Whether the scenery hides most of a body that would be in the picture. */
  isBehindScenery(feet: Vector3): boolean {
    const { cover, eye, hasActiveFrustum } = this;
    return !!cover && hasActiveFrustum && this.attentionAt(feet) === 'shown' && cover.hides(feet, eye);
  }

  /** Always false without a camera. */
  isFartherThan(distanceM: number, point: Vector3): boolean {
    return this.hasActiveFrustum && this.eye.distanceToSquared(point) > distanceM * distanceM;
  }

  /**
   * Whether one more figure may change its level of detail in this frame. When a spectator zooms out, all of
   * them would change at once.
   */
  mayChangeDetail(): boolean {
    this.detailChangesLeft -= 1;
    return this.detailChangesLeft >= 0;
  }
}
