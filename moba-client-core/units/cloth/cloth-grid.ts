import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three';

export const CLOTH_COLUMNS = 5;
export const GRAVITY = -9.8;

const LONGEST_STEP_SEC = 0.04;
const SETTLE_STEP_SEC = 1 / 60;
const STIFFNESS = { down: 1, across: 0.82, diagonal: 0.45 };

/** The space around a limb, between two bones, that cloth may not enter. */
export interface Capsule {
  boneA: Object3D;
  boneB: Object3D;
  /** As a share of the model's height. */
  radiusNorm: number;
}

export interface ClothCut {
  /** Points of the cloth at rest, row by row, relative to the model. */
  restPoints: readonly Vector3[];
  /** The model's height. All distances are given as shares of it. */
  unit: number;
  capsules: readonly Capsule[];
  /** If an anchor moves further than this in one frame, the unit was teleported. */
  jumpNorm: number;
  /** The longest distance that a particle may move in one substep. */
  speedNorm: number;
  settling: { substeps: number; damping: number };
}

const A = new Vector3();
const B = new Vector3();
const ACROSS = new Vector3();
const UP = new Vector3();
const NORMAL = new Vector3();
const MATRIX = new Matrix4();

/**
 * A grid of particles in world space that hang from their first row and keep their distances. Allocates
 * nothing after construction.
 */
export class ClothGrid {
  readonly rows: number;
  readonly points: Vector3[];
  /** Positions of the first row. The rig writes them before it calls `beginFrame`. */
  readonly anchors = Array.from({ length: CLOTH_COLUMNS }, () => new Vector3());
  /** The model's scale in the world, and its height there. */
  scale = 1;
  size = 1;
  substeps = 0;
  private stepSec = 0;
  private damping = 1;
  private laidOutScale = 0;
  private readonly previous: Vector3[];
  private readonly local: Vector3[];
  private readonly links: { a: Vector3; b: Vector3; shareA: number; restLen: number; stiffness: number }[] =
    [];
  private readonly limbs;

  constructor(private readonly cut: ClothCut) {
    this.rows = cut.restPoints.length / CLOTH_COLUMNS;
    this.points = cut.restPoints.map((point) => point.clone());
    this.previous = cut.restPoints.map((point) => point.clone());
    this.local = cut.restPoints.map((point) => point.clone());
    this.limbs = cut.capsules.map((capsule) => ({ ...capsule, from: new Vector3(), axis: new Vector3() }));
    for (let at = 0; at < this.points.length; at += 1) {
      const below = at + CLOTH_COLUMNS;
      this.link(at, below, STIFFNESS.down);
      if (at % CLOTH_COLUMNS === CLOTH_COLUMNS - 1) continue;
      this.link(at, at + 1, STIFFNESS.across);
      this.link(at, below + 1, STIFFNESS.diagonal);
      this.link(at + 1, below, STIFFNESS.diagonal);
    }
  }

  /**
   * Fixes the first row at the anchors. After a teleport or a change of size, `layOut` resets the other
   * particles.
   */
  beginFrame(model: Object3D, layOut: (point: Vector3, index: number) => void): void {
    const { points, previous, anchors, cut } = this;
    this.scale = Math.max(0.05, meanWorldScale(model));
    this.size = cut.unit * this.scale;
    const isResized = Math.abs(this.scale - this.laidOutScale) > 0.12 * this.laidOutScale;
    if (isResized || points[2]!.distanceTo(anchors[2]!) > cut.jumpNorm * this.size) {
      this.laidOutScale = this.scale;
      for (let at = CLOTH_COLUMNS; at < points.length; at += 1) {
        layOut(points[at]!, at);
        previous[at]!.copy(points[at]!);
      }
    }
    for (let column = 0; column < CLOTH_COLUMNS; column += 1) points[column]!.copy(anchors[column]!);
    for (const { boneA, boneB, from, axis } of this.limbs) {
      from.setFromMatrixPosition(boneA.matrixWorld);
      axis.setFromMatrixPosition(boneB.matrixWorld).sub(from);
    }
  }

  /** Splits a frame into `substeps`. If no time has passed, it prepares steps that let the cloth settle. */
  divide(dtSec: number, damping: number): void {
    const { settling } = this.cut;
    this.substeps = dtSec > 0 ? 2 : settling.substeps;
    this.stepSec = dtSec > 0 ? Math.min(LONGEST_STEP_SEC, dtSec) / 2 : SETTLE_STEP_SEC;
    this.damping = dtSec > 0 ? Math.sqrt(damping) : settling.damping;
  }

  accelerate(index: number, acceleration: Vector3): void {
    const point = this.points[index]!;
    const previous = this.previous[index]!;
    A.subVectors(point, previous).multiplyScalar(this.damping);
    const fastest = this.cut.speedNorm * this.size;
    if (A.lengthSq() > fastest * fastest) A.setLength(fastest);
    previous.copy(point);
    point.add(A).addScaledVector(acceleration, this.stepSec * this.stepSec);
  }

  /** One pass that corrects all distances between particles, and then moves them out of the limbs. */
  relax(): void {
    const { points, scale } = this;
    for (const { a, b, shareA, restLen, stiffness } of this.links) {
      const length = A.subVectors(b, a).length();
      if (length < 1e-6) continue;
      const pull = ((length - restLen * scale) / length) * stiffness;
      a.addScaledVector(A, pull * shareA);
      b.addScaledVector(A, pull * (shareA - 1));
    }
    for (const { from, axis, radiusNorm } of this.limbs) {
      const radius = radiusNorm * this.size;
      const perLength = 1 / Math.max(1e-8, axis.lengthSq());
      for (let at = CLOTH_COLUMNS; at < points.length; at += 1) {
        A.subVectors(points[at]!, from);
        A.addScaledVector(axis, -Math.max(0, Math.min(1, A.dot(axis) * perLength)));
        const squared = A.lengthSq();
        if (squared >= radius * radius || squared < 1e-12) continue;
        points[at]!.addScaledVector(A, radius / Math.sqrt(squared) - 1);
      }
    }
  }

  /** Places one bone at each particle. `parent` is the common parent of the bones. */
  pose(bones: readonly Object3D[], parent: Object3D): void {
    const { local, points } = this;
    MATRIX.copy(parent.matrixWorld).invert();
    for (let at = 0; at < points.length; at += 1) local[at]!.copy(points[at]!).applyMatrix4(MATRIX);
    for (let at = 0; at < points.length; at += 1) {
      bones[at]!.position.copy(local[at]!);
      gridOrientation(local, at, bones[at]!.quaternion);
    }
  }

  private link(from: number, to: number, stiffness: number): void {
    const [a, b] = [this.points[from], this.points[to]];
    if (!a || !b || to < CLOTH_COLUMNS) return;
    const restLen = a.distanceTo(b);
    if (restLen > 1e-4) this.links.push({ a, b, shareA: from < CLOTH_COLUMNS ? 0 : 0.5, restLen, stiffness });
  }
}

/** Rotation of a bone at a point of the grid: x points across the cloth, y up toward the fixed row. */
export function gridOrientation(
  points: readonly Vector3[],
  index: number,
  out = new Quaternion(),
): Quaternion {
  const upper = index + CLOTH_COLUMNS < points.length ? index : index - CLOTH_COLUMNS;
  const column = index % CLOTH_COLUMNS;
  const right = column < CLOTH_COLUMNS - 1 ? index + 1 : index;
  normalizeOr(UP.subVectors(points[upper]!, points[upper + CLOTH_COLUMNS]!), 1);
  normalizeOr(ACROSS.subVectors(points[right]!, points[column > 0 ? index - 1 : index]!), 0);
  normalizeOr(NORMAL.crossVectors(ACROSS, UP), 2);
  return out.setFromRotationMatrix(MATRIX.makeBasis(ACROSS.crossVectors(UP, NORMAL), UP, NORMAL));
}

/** Uses the world matrix as it was last updated. */
export function meanWorldScale(node: Object3D): number {
  B.setFromMatrixScale(node.matrixWorld);
  return (B.x + B.y + B.z) / 3;
}

function normalizeOr(direction: Vector3, axis: number): void {
  const length = direction.length();
  if (length < 1e-4) direction.set(0, 0, 0).setComponent(axis, 1);
  else direction.divideScalar(length);
}
