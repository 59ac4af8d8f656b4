import { type Camera, Frustum, type InstancedMesh, Matrix4, Sphere, Vector3 } from 'three';

/** The camera may move or turn by this much before visibility is checked again. */
const STRIDE_M = 0.6;
const LEAST_ALIGNMENT = Math.cos(Math.PI / 180);
/**
 * Objects this far outside the view count as visible, since they may come into sight before the next check.
 */
const MARGIN_M = 1.2;
/** Objects that cast shadows count as visible from further away. */
const SHADOW_MARGIN_M = 4;
/** Objects smaller than this share of their distance would hardly fill a pixel. */
const SMALLEST_SIZE_SHARE = 0.0012;
/** Beyond this distance the simplified shape is drawn. */
const SIMPLE_SHAPE_M = 65;

/** The area that the camera sees, widened by a few metres. */
export class WideView {
  /** Increases whenever the view changes. */
  revision = 0;
  private readonly frustum = new Frustum();
  private readonly matrix = new Matrix4();
  private readonly projection = new Matrix4();
  private readonly eye = new Vector3();
  private readonly look = new Vector3();
  private readonly eyeNow = new Vector3();
  private readonly lookNow = new Vector3();
  private readonly widened = new Sphere();

  constructor(private readonly hasShadows = true) {}

  /** Every frame; allocates nothing. */
  follow({ matrixWorld, matrixWorldInverse, projectionMatrix }: Camera): void {
    this.eyeNow.setFromMatrixPosition(matrixWorld);
    this.lookNow.setFromMatrixColumn(matrixWorld, 2);
    const isSame =
      this.eyeNow.distanceToSquared(this.eye) < STRIDE_M * STRIDE_M &&
      this.lookNow.dot(this.look) > LEAST_ALIGNMENT &&
      this.projection.equals(projectionMatrix);
    if (isSame) return;
    this.revision += 1;
    this.eye.copy(this.eyeNow);
    this.look.copy(this.lookNow);
    this.projection.copy(projectionMatrix);
    this.matrix.multiplyMatrices(projectionMatrix, matrixWorldInverse);
    this.frustum.setFromProjectionMatrix(this.matrix);
  }

  distanceTo({ center }: Sphere): number {
    return this.eye.distanceTo(center);
  }

  /** Whether the sphere is visible, or may become visible before the next check. */
  sees(ball: Sphere, castsShadow: boolean): boolean {
    if (ball.radius < SMALLEST_SIZE_SHARE * this.distanceTo(ball)) return false;
    const marginM = castsShadow && this.hasShadows ? SHADOW_MARGIN_M : MARGIN_M;
    this.widened.set(ball.center, ball.radius + marginM);
    return this.frustum.intersectsSphere(this.widened);
  }
}

/** Draws only what is in view. */
export interface ViewedPart {
  /** Called every frame; does something only when the view has changed. Allocates nothing. */
  show(view: WideView): void;
}

const BALL = new Sphere();
const FOOT = new Sphere();

/**
 * Many instances of one mesh in a single draw call that contains only the visible ones. Without a view it
 * contains all.
 */
export class VisibleInstances implements ViewedPart {
  /** The matrices of all instances, in their original order. */
  readonly places: Float32Array;
  private readonly tints: Float32Array | null;
  /** Only the first `limit` instances may be shown. */
  private limit: number;
  private shownRevision = -1;

  constructor(
    readonly mesh: InstancedMesh,
    /** Index at which the simplified shape for large distances begins. */
    private readonly simpleShapeFrom?: number,
    /** Only instances whose foot is at this distance are drawn. */
    private readonly span: readonly [fromM: number, toM: number] = [0, Infinity],
  ) {
    this.limit = mesh.count;
    mesh.frustumCulled = false;
    mesh.geometry.computeBoundingSphere();
    this.places = Float32Array.from(mesh.instanceMatrix.array);
    this.tints = mesh.instanceColor && Float32Array.from(mesh.instanceColor.array);
  }

  get shownAtMost(): number {
    return this.limit;
  }

  /** Must also be called after `places` has changed. */
  refresh(limit = this.limit): void {
    this.limit = limit;
    this.shownRevision = -1;
    this.choose(null);
  }

  show(view: WideView): void {
    if (view.revision === this.shownRevision) return;
    this.shownRevision = view.revision;
    this.choose(view);
  }

  private choose(view: WideView | null): void {
    const { mesh, places, tints, limit } = this;
    const { instanceMatrix, instanceColor } = mesh;
    let count = 0;
    let isNear = view === null;
    for (let k = 0; k < limit; k += 1) {
      if (view && !view.sees(this.ballAround(16 * k), mesh.castShadow)) continue;
      if (view && !this.isDue(view, 16 * k)) continue;
      isNear ||= view!.distanceTo(BALL) < SIMPLE_SHAPE_M;
      for (let n = 0; n < 16; n += 1) instanceMatrix.array[16 * count + n] = places[16 * k + n]!;
      if (tints && instanceColor)
        for (let n = 0; n < 3; n += 1) instanceColor.array[3 * count + n] = tints[3 * k + n]!;
      count += 1;
    }
    mesh.count = count;
    if (this.simpleShapeFrom !== undefined)
      mesh.geometry.setDrawRange(isNear ? 0 : this.simpleShapeFrom, isNear ? this.simpleShapeFrom : Infinity);
    for (const attribute of [instanceMatrix, instanceColor]) {
      if (!attribute) continue;
      attribute.clearUpdateRanges();
      attribute.addUpdateRange(0, count * attribute.itemSize);
      attribute.needsUpdate = true;
    }
  }

  private isDue(view: WideView, at: number): boolean {
    const [fromM, toM] = this.span;
    FOOT.center.fromArray(this.places, at + 12);
    const distance = view.distanceTo(FOOT);
    return distance >= fromM && distance < toM;
  }

  private ballAround(at: number): Sphere {
    const { places, mesh } = this;
    const { center, radius } = mesh.geometry.boundingSphere!;
    const across = Math.sqrt(places[at]! ** 2 + places[at + 2]! ** 2);
    const up = places[at + 5]!;
    BALL.center.set(places[at + 12]!, places[at + 13]! + up * center.y, places[at + 14]!);
    // Plants turn about their base, which may lie beside the centre of the sphere.
    BALL.radius = Math.max(across, up) * (radius + Math.abs(center.x) + Math.abs(center.z));
    return BALL;
  }
}
