/*
 * Measures a hand of a skinned model in its bind pose, to tell where and at what angle a weapon
 * sits in it, and can bend its vertices into a fist. The vertices that follow the hand bone are
 * moved into bone space, where height bands along y give the wrist, fingers and palm. The frame
 * and the fist are both derived from these measurements, so they agree on the axis of the grip.
 * Measuring needs an open hand, because closing the fist overwrites the vertex positions that a
 * later call would read.
 */
import { MathUtils, Matrix4, type Object3D, Quaternion, type SkinnedMesh, Vector3 } from 'three';

const { clamp, lerp, smoothstep } = MathUtils;

export type HandSide = 'r' | 'l';

/** Position and rotation of a hand relative to its bone. The fingers point along +y. */
export interface HandFrame {
  /**
   * In bone space of the bind pose, like the two unit vectors below.
   */
  gripCenterBoneLocal: Vector3;
  /** The y axis points along the thumb, the z axis along the fingers. */
  handBasisQuat: Quaternion;
  uThumb: Vector3;
  uPalm: Vector3;
  handLen: number;
}

/**
 * The patterns cover the whole name, so finger bones such as RightHandIndex1 do not match.
 */
export const HAND_BONE = {
  r: /^((mixamorig:?)?RightHand|hand_r)$/i,
  l: /^((mixamorig:?)?LeftHand|hand_l)$/i,
} as const;

/**
 * Shared by importers. Clone it before calling a Vector3 method that changes its vector.
 */
export const ALONG_FINGERS: Readonly<Vector3> = new Vector3(0, 1, 0);

/**
 * Measures a hand from the mesh, and closes it into a fist if requested. Null if the mesh has no usable hand.
 */
export function analyzeHandFrame(
  modelRoot: Object3D,
  side: HandSide,
  curlFingers: boolean,
): HandFrame | null {
  const hand = findHand(modelRoot, side);
  // Only vertices that mostly follow the hand are measured. Those between 0.35 and 0.5 still take
  // part in closing the fist, so that it blends into the wrist.
  const points = hand?.vertices.filter(({ weight }) => weight > 0.5).map(({ point }) => point) ?? [];
  if (!hand || points.length < 16) return null;
  const heights = points.map(({ y }) => y);
  const wrist = Math.min(...heights);
  const length = Math.max(...heights) - wrist;
  const between = (from: number, to: number) =>
    points.filter(({ y }) => y >= wrist + from * length && y <= wrist + to * length);
  const fingers = between(0.65, 0.94);
  if (length < 1e-4 || fingers.length < 6) return null;

  const uThumb = widestAxisOf(fingers);
  // The spread gives a line without a direction. The sign assumes that the thumb points towards
  // the mesh's +z in the bind pose.
  if (uThumb.dot(new Vector3(0, 0, 1).transformDirection(hand.toBone)) < 0) uThumb.negate();
  const across = new Vector3().crossVectors(uThumb, ALONG_FINGERS);
  const uPalm = across.clone().multiplyScalar(side === 'r' ? 1 : -1);
  const [low, high] = extentAlong(uThumb, between(0.68, 2), 0.04);
  const mid = (low + high) / 2;
  // Keeps to the width of the fingers, so that the thumb does not distort the thickness of the
  // palm.
  const palm = between(0.58, 0.92).filter((p) => Math.abs(p.dot(uThumb) - mid) <= high - mid + 0.02 * length);
  const [back, inner] = extentAlong(uPalm, palm, 0.1);
  const thickness = clamp(inner - back, 0.06 * length, 0.18 * length);
  const gripRadius = 0.095 * length;
  // The radius at which the middle layer of the fingers runs around the grip. A hand of length 0.2
  // with thickness 0.03 gives 0.019 + 0.015 = 0.034.
  const curlRadius = gripRadius + thickness / 2;
  const centre = (back + inner) / 2;
  const knuckles = wrist + 0.52 * length;
  if (curlFingers) {
    const size = { wrist, length, high, mid, inner, centre, thickness, gripRadius, curlRadius, knuckles };
    closeFist(hand, side, { ...size, uThumb, uPalm });
  }
  // With a fist, the centre lies on the axis around which the fingers were bent, apart from a
  // small shift along y. With an open hand, the weapon rests in front of the palm instead.
  const gripCenterBoneLocal = new Vector3(0, knuckles + (curlFingers ? 0.08 : -0.35) * gripRadius, 0)
    .addScaledVector(uPalm, curlFingers ? centre + curlRadius : inner + 0.72 * gripRadius)
    .addScaledVector(uThumb, mid);
  // Uses `across` and not `uPalm`, which is flipped for the left hand. That would turn the basis
  // into a mirror image, which a quaternion cannot express.
  const handBasisQuat = new Quaternion().setFromRotationMatrix(
    new Matrix4().makeBasis(across, uThumb, ALONG_FINGERS),
  );
  return { gripCenterBoneLocal, handBasisQuat, uThumb, uPalm, handLen: length };
}

interface Hand {
  mesh: SkinnedMesh;
  toBone: Matrix4;
  /** Vertices that follow the bone with more than a third of their weight, relative to the bone. */
  vertices: { index: number; weight: number; point: Vector3 }[];
}

function findHand(model: Object3D, side: HandSide): Hand | null {
  for (const mesh of model.getObjectsByProperty('isSkinnedMesh', true) as SkinnedMesh[]) {
    const bone = mesh.skeleton?.bones.findIndex(({ name }) => HAND_BONE[side].test(name)) ?? -1;
    if (bone < 0) continue;
    // The inverse bind matrix leads from the mesh to the bone, so the current animation has no
    // influence on the result.
    const toBone = mesh.skeleton.boneInverses[bone];
    const { position, skinIndex, skinWeight } = mesh.geometry.attributes;
    if (!toBone || !position || !skinIndex || !skinWeight) return null;
    const vertices: Hand['vertices'] = [];
    for (let index = 0; index < position.count; index += 1) {
      let weight = 0;
      for (let k = 0; k < 4; k += 1) {
        // The same bone may fill several of the four slots, so its weights are added up.
        if (skinIndex.getComponent(index, k) === bone) weight += skinWeight.getComponent(index, k);
      }
      // Matches the lower end of the smoothstep in closeFist. Vertices below it would not move
      // anyway.
      if (weight <= 0.35) continue;
      vertices.push({
        index,
        weight,
        point: new Vector3().fromBufferAttribute(position, index).applyMatrix4(toBone),
      });
    }
    return { mesh, toBone, vertices };
  }
  return null;
}

/** The horizontal direction in which the points spread furthest. */
function widestAxisOf(points: readonly Vector3[]): Vector3 {
  const centre = points.reduce((sum, point) => sum.add(point), new Vector3()).divideScalar(points.length);
  let difference = 0;
  let product = 0;
  for (const point of points) {
    const { x, z } = point.clone().sub(centre);
    difference += x * x - z * z;
    product += x * z;
  }
  // The main axis of the spread in x and z. Points at (1, 1) and (-1, -1) give difference 0 and
  // product 2, hence 45 degrees. Points without a preferred direction give the x axis.
  const angle = 0.5 * Math.atan2(2 * product, difference);
  return new Vector3(Math.cos(angle), 0, Math.sin(angle));
}

/** Ignores the outermost `share` of the points at either end. */
function extentAlong(axis: Vector3, points: readonly Vector3[], share: number): [number, number] {
  const sorted = points.map((point) => point.dot(axis)).sort((a, b) => a - b);
  // With 101 points and a share of 0.04, these are the entries 4 and 96. An empty list yields 0 at
  // both ends.
  const at = (quantile: number) => sorted[Math.round(quantile * (sorted.length - 1))] ?? 0;
  return [at(share), at(1 - share)];
}

/**
 * `wrist` and `knuckles` are positions along the fingers, `mid` and `high` along the thumb, `centre` and
 * `inner` along the palm.
 */
type FistSize = Pick<HandFrame, 'uThumb' | 'uPalm'> &
  Record<
    | 'wrist'
    | 'length'
    | 'knuckles'
    | 'mid'
    | 'high'
    | 'centre'
    | 'inner'
    | 'thickness'
    | 'gripRadius'
    | 'curlRadius',
    number
  >;

/**
 * Called once for each hand. It changes a copy of the geometry, because other models of the same file keep
 * their hands open.
 */
function closeFist({ mesh, toBone, vertices }: Hand, side: HandSide, size: FistSize): void {
  const flag = side === 'r' ? '__fistCurledR' : '__fistCurledL';
  if (mesh.userData[flag]) return;
  // Both hands may belong to one mesh, so the second one continues on the same copy. The
  // attributes must be read after this step, or the shared geometry would be changed.
  if (!mesh.userData.__fistGeometryCloned) mesh.geometry = mesh.geometry.clone();
  Object.assign(mesh.userData, { [flag]: true, __fistGeometryCloned: true });
  const { position, normal } = mesh.geometry.attributes;
  // In this space, x points out of the palm, y along the fingers and z along the thumb.
  const handToBone = new Matrix4().makeBasis(size.uPalm, ALONG_FINGERS, size.uThumb);
  const boneToHand = handToBone.clone().invert();
  // toBone belongs to the skeleton and invert() works in place, hence the clone; without it the
  // skinning would break.
  const handToMesh = toBone.clone().invert().multiply(handToBone);
  const meshToHand = handToMesh.clone().invert();
  for (const { index, weight, point } of vertices) {
    const open = point.clone().applyMatrix4(boneToHand);
    const closed = open.clone();
    // A weight of 0.5 gives a share of about 0.26, so vertices near the wrist move only part of
    // the way.
    const share = smoothstep(weight, 0.35, 0.8);
    const bend = curlFinger(closed, share, size);
    foldThumb(closed, open, share, size);
    position!.setXYZ(index, ...closed.applyMatrix4(handToMesh).toArray());
    if (!normal || bend <= 1e-4) continue;
    // The bend leads from the fingers (y) towards the palm (x), which is a negative angle around
    // z. In these coordinates that holds for both hands.
    const facing = new Vector3().fromBufferAttribute(normal, index).transformDirection(meshToHand);
    facing.applyAxisAngle(new Vector3(0, 0, 1), -bend).transformDirection(handToMesh);
    normal.setXYZ(index, ...facing.toArray());
  }
  position!.needsUpdate = true;
  if (normal) normal.needsUpdate = true;
}

/** Bends everything beyond the knuckles around the grip, and returns the angle. */
function curlFinger(point: Vector3, share: number, size: FistSize): number {
  const { wrist, length, knuckles, mid, high, centre, inner, thickness, gripRadius, curlRadius } = size;
  const rise = point.y - knuckles;
  if (rise <= 0) return 0;
  const nearPalm = 1 - smoothstep(point.y, wrist + 0.62 * length, wrist + 0.74 * length);
  const ofThumb = smoothstep(point.z, high + 0.025 * length, high + 0.12 * length);
  const ofHeel = smoothstep(point.x, inner + 0.05 * length, inner + 0.15 * length);
  // Thumb and heel of the hand stay out of the curl, but only near the palm. Beyond 74 percent of
  // the length everything bends.
  const amount = (1 - Math.max(ofThumb, ofHeel) * nearPalm) * share;
  const offset = centre - point.x;
  const kept = clamp(offset, -0.85 * thickness, 0.85 * thickness);
  // The height above the knuckles becomes arc length, limited to 207 degrees. At radius 0.034, a
  // fingertip 0.096 above the knuckles turns by about 2.8 radians.
  const angle = Math.min(1.15 * Math.PI, rise / Math.max(1e-4, curlRadius));
  const radius = Math.max(0.25 * gripRadius, curlRadius + kept);
  // At angle 0 this yields the point itself, so no step appears at the knuckles. Layers on the
  // back of the hand get a larger radius than those on the inside.
  const curled = new Vector3(
    centre + curlRadius - radius * Math.cos(angle) - (offset - kept),
    knuckles + radius * Math.sin(angle),
    mid + (point.z - mid) * (1 - 0.12 * smoothstep(rise, 0, 0.45 * length)),
  );
  point.lerp(curled, amount);
  // Reduced by the same amount as the movement, so that the normals turn along with the surface.
  return angle * amount;
}

function foldThumb(point: Vector3, open: Vector3, share: number, size: FistSize): void {
  const { wrist, length, knuckles, high, centre, gripRadius, curlRadius } = size;
  const root = high + 0.02 * length;
  const along = (open.y - wrist) / length;
  const inReach = smoothstep(along, 0.16, 0.34) * (1 - smoothstep(along, 0.6, 0.74));
  // Uses the open position, because the curl may already have moved the point.
  const amount = smoothstep(open.z, root, root + 0.12 * length) * inReach * share;
  // The maximum keeps the thumb from being pushed back towards the hand if it already reaches
  // further out.
  point.x = lerp(point.x, Math.max(open.x, centre + curlRadius + 0.55 * gripRadius), 0.75 * amount);
  point.z = lerp(point.z, root + 0.45 * (open.z - root), 0.75 * amount);
  point.y = lerp(point.y, lerp(open.y, knuckles + 0.35 * curlRadius, 0.35), 0.6 * amount);
}
