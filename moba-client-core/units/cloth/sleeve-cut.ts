/*
 * Finds the cloth below a left arm by position alone and fits a grid of three rows and five
 * columns to it. Measuring works on skinned vertices in the model's space, so world matrices must
 * be current. Reskinning then uses the same grid to share each sleeve vertex between one limb bone
 * and the grid's bones, which it expects at the end of the skeleton in the order of the rest
 * points.
 */
import {
  type Bone,
  Box3,
  BufferAttribute,
  type BufferGeometry,
  MathUtils,
  type Object3D,
  type SkinnedMesh,
  Vector3,
} from 'three';
import { CLOTH_COLUMNS } from '#client/units/cloth/cloth-grid';

const { clamp, lerp, smoothstep } = MathUtils;

export const SLEEVE_ROWS = 3;
const FEWEST_VERTICES = 35;

/** The cloth that hangs from a model's left arm, relative to the model. */
export interface Sleeve {
  arm: Bone;
  forearm: Bone;
  /** The model's height. */
  unit: number;
  elbowX: number;
  /** Height at which the cloth leaves the arm. */
  seamY: number;
  width: number;
  vertices: { index: number; point: Vector3 }[];
  /** Length of each column of cloth. */
  drops: number[];
  restPoints: Vector3[];
}

/** Null if there is too little cloth. */
export function measureSleeve(
  model: Object3D,
  mesh: SkinnedMesh,
  { arm, forearm }: Pick<Sleeve, 'arm' | 'forearm'>,
): Sleeve | null {
  const toModel = model.matrixWorld.clone().invert();
  const meshToModel = toModel.clone().multiply(mesh.matrixWorld);
  const points = Array.from({ length: mesh.geometry.getAttribute('position').count }, (_, index) =>
    mesh.getVertexPosition(index, new Vector3()).applyMatrix4(meshToModel),
  );
  const { min, max } = new Box3().setFromPoints(points);
  const unit = Math.max(0.5, max.y - min.y);
  const shoulder = arm.getWorldPosition(new Vector3()).applyMatrix4(toModel);
  const elbowX = forearm.getWorldPosition(new Vector3()).applyMatrix4(toModel).x;
  const seamY = shoulder.y - 0.028 * unit;
  // With a height of 2, feet at 0 and the shoulder at 1.6, this keeps x from 0.256 to 0.69 and y
  // from 1.12 to 1.544.
  const vertices = points
    .map((point, index) => ({ index, point }))
    .filter(({ point: { x } }) => x >= 0.128 * unit && x <= 0.345 * unit)
    .filter(({ point: { y } }) => y >= min.y + 0.56 * unit && y <= seamY);
  if (vertices.length < FEWEST_VERTICES) return null;

  const cloth = vertices.map(({ point }) => point);
  const region = new Box3().setFromPoints(cloth);
  const top = region.max.y;
  const width = Math.max(0.15 * unit, region.max.x - region.min.x);
  const columns = Array.from({ length: CLOTH_COLUMNS }, (_, column) => {
    const x = region.min.x + (column / 4) * width;
    // The reach exceeds half the column spacing, so neighbouring columns overlap. If the width was
    // raised to its minimum, an outer column may find no points; it then takes the shoulder's
    // depth and the shortest drop.
    const near = cloth.filter((point) => Math.abs(point.x - x) <= (0.65 * width) / 4);
    const z = near.length > 0 ? near.reduce((sum, point) => sum + point.z, 0) / near.length : shoulder.z;
    return { x, z, drop: near.reduce((drop, point) => Math.max(drop, top - point.y), 0.075 * unit) };
  });
  const restPoints = [0, 1, 2].flatMap((row) =>
    columns.map(({ x, z, drop }) => new Vector3(x, top - (row / 2) * drop, z)),
  );
  const drops = columns.map(({ drop }) => drop);
  return { arm, forearm, unit, elbowX, seamY, width, vertices, drops, restPoints };
}

/** Returns a copy of the mesh's geometry in which the sleeve follows new bones at the end of the skeleton. */
export function reskinSleeve({ geometry, skeleton }: SkinnedMesh, sleeve: Sleeve): BufferGeometry {
  const { unit, width, drops, seamY, elbowX } = sleeve;
  const { x: left, y: top } = sleeve.restPoints[0]!;
  const oldJoints = geometry.getAttribute('skinIndex');
  const first = skeleton.bones.length;
  // A byte cannot hold a bone index above 255.
  const isWide = first + sleeve.restPoints.length > 255 || oldJoints.array instanceof Uint16Array;
  const joints = new (isWide ? Uint16Array : Uint8Array)(4 * oldJoints.count);
  const weights = new Float32Array(joints.length);
  const weigh = (index: number, bones: number[], shares: number[]): void => {
    const sum = shares.reduce((total, share) => total + share);
    joints.set(bones.map(Math.round), 4 * index);
    weights.set(sum > 1e-6 ? shares.map((share) => share / sum) : shares, 4 * index);
  };
  // All vertices keep their old bones at first, with weights scaled to a sum of 1. The sleeve's
  // entries are overwritten afterwards, so the two loops cannot be swapped.
  for (let index = 0; index < oldJoints.count; index += 1) {
    const read = (name: string) =>
      [0, 1, 2, 3].map((k) => geometry.getAttribute(name).getComponent(index, k));
    weigh(index, read('skinIndex'), read('skinWeight'));
  }
  for (const { index, point } of sleeve.vertices) {
    const fx = clamp((point.x - left) / width, 0, 1) * 4;
    // The cap keeps the next column inside the grid. At the far edge fx is 4, which gives column 3
    // and an across of 1.
    const column = Math.min(3, Math.floor(fx));
    const across = fx - column;
    const drop = Math.max(0.05 * unit, lerp(drops[column]!, drops[column + 1]!, across));
    const fy = clamp((top - point.y) / drop, 0, 1) * 2;
    const row = Math.min(1, Math.floor(fy));
    const lower = 0.65 * (fy - row);
    // At the seam the cloth's share is 0, so the sleeve stays joined to the arm; it grows to at
    // most 0.72 further down.
    const hanging = 1 - smoothstep(point.y, seamY - 0.032 * unit, seamY);
    const share = hanging * smoothstep(point.x, 0.128 * unit, 0.17 * unit) * 0.72;
    const limb = skeleton.bones.indexOf(point.x >= elbowX - 0.02 * unit ? sleeve.forearm : sleeve.arm);
    const corner = first + row * CLOTH_COLUMNS + column;
    // A vertex has room for four bones, so the lower row is represented by its nearer column
    // alone. With a share of 0.72, across 2/3 and lower 0.65, the weights are 0.28, 0.084, 0.168
    // and 0.468.
    weigh(
      index,
      [limb, corner, corner + 1, corner + CLOTH_COLUMNS + (across < 0.5 ? 0 : 1)],
      [1 - share, share * (1 - across) * (1 - lower), share * across * (1 - lower), share * lower],
    );
  }
  return geometry
    .clone()
    .setAttribute('skinIndex', new BufferAttribute(joints, 4))
    .setAttribute('skinWeight', new BufferAttribute(weights, 4));
}
