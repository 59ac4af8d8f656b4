import { type Camera, Frustum, type InstancedMesh, Matrix4, Sphere, Vector3 } from 'three';

/** How far the camera may move, and by how much turn, before the choice is made anew. */
const STRIDE_M = 1.5;
const LEAST_ALIGNMENT = Math.cos(Math.PI / 90);
/** What stands so far beyond the view's edges is drawn as well: until the next choice it may come into sight. */
const MARGIN_M = 4;

/** What the camera sees, give or take a few metres. */
export class WideView {
  private readonly frustum = new Frustum();
  private readonly matrix = new Matrix4();
  private readonly projection = new Matrix4();
  private readonly eye = new Vector3(Infinity, Infinity, Infinity);
  private readonly look = new Vector3();
  private readonly eyeNow = new Vector3();
  private readonly lookNow = new Vector3();

  /** Every frame; answers whether it has become another view. Allocates nothing. */
  follow(camera: Camera): boolean {
    this.eyeNow.setFromMatrixPosition(camera.matrixWorld);
    this.lookNow.setFromMatrixColumn(camera.matrixWorld, 2);
    const isSame =
      this.eyeNow.distanceToSquared(this.eye) < STRIDE_M * STRIDE_M &&
      this.lookNow.dot(this.look) > LEAST_ALIGNMENT &&
      this.projection.equals(camera.projectionMatrix);
    if (isSame) return false;
    this.eye.copy(this.eyeNow);
    this.look.copy(this.lookNow);
    this.projection.copy(camera.projectionMatrix);
    this.matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    this.frustum.setFromProjectionMatrix(this.matrix);
    return true;
  }

  /** The next camera is another view, wherever it stands. */
  forget(): void {
    this.eye.setScalar(Infinity);
  }

  sees(ball: Sphere): boolean {
    return this.frustum.intersectsSphere(ball);
  }
}

const BALL = new Sphere();

/** Many instances of one mesh, of which only those in sight are drawn. */
export class CrowdInView {
  /** Matrices of all, in their order. Call `choose` after a change. */
  readonly places: Float32Array;
  private readonly tints: Float32Array | null;

  constructor(
    readonly mesh: InstancedMesh,
    /** So many of the first may be shown. */
    public limit = mesh.count,
  ) {
    mesh.geometry.computeBoundingSphere();
    this.places = Float32Array.from(mesh.instanceMatrix.array);
    this.tints = mesh.instanceColor && Float32Array.from(mesh.instanceColor.array);
  }

  /** Without a view all are drawn. */
  choose(view: WideView | null): void {
    const { mesh, places, tints, limit } = this;
    const { instanceMatrix, instanceColor } = mesh;
    const { center, radius } = mesh.geometry.boundingSphere!;
    let count = 0;
    for (let k = 0; k < limit; k += 1) {
      const at = 16 * k;
      if (view) {
        const scale = Math.max(Math.hypot(places[at]!, places[at + 2]!), places[at + 5]!);
        BALL.center.set(places[at + 12]!, places[at + 13]! + scale * center.y, places[at + 14]!);
        BALL.radius = scale * (radius + Math.hypot(center.x, center.z)) + MARGIN_M;
        if (!view.sees(BALL)) continue;
      }
      for (let n = 0; n < 16; n += 1) instanceMatrix.array[16 * count + n] = places[at + n]!;
      if (tints && instanceColor)
        for (let n = 0; n < 3; n += 1) instanceColor.array[3 * count + n] = tints[3 * k + n]!;
      count += 1;
    }
    mesh.count = count;
    for (const attribute of [instanceMatrix, instanceColor]) {
      if (!attribute) continue;
      attribute.clearUpdateRanges();
      attribute.addUpdateRange(0, count * attribute.itemSize);
      attribute.needsUpdate = true;
    }
  }
}
