import { type Camera, Frustum, type InstancedMesh, Matrix4, Sphere, Vector3 } from 'three';

/** How far the camera may move, and by how much turn, before it counts as another view. */
const STRIDE_M = 0.6;
const LEAST_ALIGNMENT = Math.cos(Math.PI / 180);
/** So far beyond the view's edges things may come into sight until then. */
const MARGIN_M = 1.2;
/** From farther away a shadow may fall into it. */
const SHADOW_MARGIN_M = 4;
/** What is smaller in sight, as a share of its distance, would hardly fill a pixel. */
const LEAST_SIGHT = 0.0012;
/** From here on the simpler shape is as good. */
const AFAR_M = 65;

/** What the camera sees, give or take a few metres. */
export class WideView {
  /** Changes with the view. */
  revision = 0;
  private readonly frustum = new Frustum();
  private readonly matrix = new Matrix4();
  private readonly projection = new Matrix4();
  private readonly eye = new Vector3();
  private readonly look = new Vector3();
  private readonly eyeNow = new Vector3();
  private readonly lookNow = new Vector3();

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

  /** Widens the ball by what may come into sight before the next look. */
  sees(ball: Sphere, castsShadow: boolean): boolean {
    if (ball.radius < LEAST_SIGHT * this.distanceTo(ball)) return false;
    ball.radius += castsShadow && this.hasShadows ? SHADOW_MARGIN_M : MARGIN_M;
    return this.frustum.intersectsSphere(ball);
  }
}

const BALL = new Sphere();

/** Many instances of one mesh in one draw, which takes only those in sight. Without a view it takes all. */
export class CrowdInView {
  /** Matrices of all, in their order. */
  readonly places: Float32Array;
  private readonly tints: Float32Array | null;
  /** So many of the first may be shown. */
  private limit: number;
  private shownRevision = -1;

  constructor(
    readonly mesh: InstancedMesh,
    /** Where in the index the shape begins that stands in for the first one from afar. */
    private readonly afarFrom?: number,
    /** Nobody misses it from farther away. */
    private readonly farthestM = Infinity,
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

  /** Call it after a change of `places`, too. */
  refresh(limit = this.limit): void {
    this.limit = limit;
    this.shownRevision = -1;
    this.choose(null);
  }

  /** Every frame; works only when the view has changed. */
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
      if (view && view.distanceTo(BALL) > this.farthestM) continue;
      isNear ||= view!.distanceTo(BALL) < AFAR_M;
      for (let n = 0; n < 16; n += 1) instanceMatrix.array[16 * count + n] = places[16 * k + n]!;
      if (tints && instanceColor)
        for (let n = 0; n < 3; n += 1) instanceColor.array[3 * count + n] = tints[3 * k + n]!;
      count += 1;
    }
    mesh.count = count;
    if (this.afarFrom !== undefined)
      mesh.geometry.setDrawRange(isNear ? 0 : this.afarFrom, isNear ? this.afarFrom : Infinity);
    for (const attribute of [instanceMatrix, instanceColor]) {
      if (!attribute) continue;
      attribute.clearUpdateRanges();
      attribute.addUpdateRange(0, count * attribute.itemSize);
      attribute.needsUpdate = true;
    }
  }

  private ballAround(at: number): Sphere {
    const { places, mesh } = this;
    const { center, radius } = mesh.geometry.boundingSphere!;
    const across = Math.sqrt(places[at]! ** 2 + places[at + 2]! ** 2);
    const up = places[at + 5]!;
    BALL.center.set(places[at + 12]!, places[at + 13]! + up * center.y, places[at + 14]!);
    // Plants turn about their foot, and their middle may lie beside it.
    BALL.radius = Math.max(across, up) * (radius + Math.abs(center.x) + Math.abs(center.z));
    return BALL;
  }
}
