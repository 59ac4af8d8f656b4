import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { easeToward } from '#client/platform/easing';
import { bonesOf } from '#client/units/animation/foot-grounding';
import { meanWorldScale } from '#client/units/cloth/cloth-grid';
import type { HandFrame } from '#client/units/weapons/hand-frame';
import type { WeaponMount } from '#client/units/weapons/weapon-mount';

export interface Arm {
  upper?: Object3D;
  fore?: Object3D;
  hand?: Object3D;
  frame: HandFrame | null;
  mount?: WeaponMount;
}

/**
 * A limb is not turned toward a direction that is almost opposite to its own (by the dot product), because it
 * would flip.
 */
const OPPOSITE = -0.95;

const FROM = new Vector3();
const TO = new Vector3();
const LINE = new Vector3();
const UNUSED = new Vector3();
const TURN = new Quaternion();
const PART = new Quaternion();
const WORLD = new Quaternion();
const PARENT = new Quaternion();
const BASIS = new Matrix4();

/**
 * The arms and head of a hero, for code that adjusts the pose written by the clips. It uses the world
 * matrices from the last `refresh` and updates them with its own changes. Allocates nothing.
 */
export class PosedBody {
  readonly right: Arm;
  readonly left: Arm;
  readonly neck: Object3D | undefined;
  readonly head: Object3D | undefined;
  /** The model's rotation, axes and scale in world space. */
  readonly rotation = new Quaternion();
  readonly side = new Vector3();
  readonly up = new Vector3();
  readonly forward = new Vector3();
  scale = 1;

  constructor(
    readonly model: Object3D,
    hands: Record<'right' | 'left', Pick<Arm, 'frame' | 'mount'>>,
  ) {
    const bones = bonesOf(model);
    const find = (bone: string) =>
      bones.find(({ name }) => new RegExp(`^(mixamorig:?)?${bone}$`, 'i').test(name));
    const armOf = (side: string) => ({
      upper: find(`${side}Arm`),
      fore: find(`${side}ForeArm`),
      hand: find(`${side}Hand`),
    });
    this.right = { ...armOf('Right'), ...hands.right };
    this.left = { ...armOf('Left'), ...hands.left };
    this.neck = find('Neck');
    this.head = find('Head');
  }

  refresh(): void {
    const { right, left } = this;
    (right.mount?.gripPivot ?? right.hand ?? this.model).updateWorldMatrix(true, false);
    (left.mount?.gripPivot ?? left.hand)?.updateWorldMatrix(true, false);
    this.scale = meanWorldScale(this.model);
    rotationOf(this.model, this.rotation);
    this.side.set(1, 0, 0).applyQuaternion(this.rotation);
    this.up.set(0, 1, 0).applyQuaternion(this.rotation);
    this.forward.set(0, 0, 1).applyQuaternion(this.rotation);
  }

  /** The vector between two nodes, in the model's space and units. */
  offset(from: Object3D, to: Object3D, out: Vector3): Vector3 {
    return between(from, to, out)
      .applyQuaternion(WORLD.copy(this.rotation).invert())
      .divideScalar(this.scale);
  }

  /** Rotates the limb from `bone` to `end` toward a direction in the model's space. */
  aimLimb(bone: Object3D, end: Object3D, modelDir: Vector3, weight: number): void {
    turnToward(
      bone,
      between(bone, end, FROM).normalize(),
      TO.copy(modelDir).applyQuaternion(this.rotation),
      weight,
    );
  }

  aimBoneLocalAxis(bone: Object3D, localAxis: Vector3, modelDir: Vector3, weight: number): void {
    if (weight < 0.001) return;
    FROM.copy(localAxis).transformDirection(bone.matrixWorld);
    TO.copy(modelDir).applyQuaternion(this.rotation);
    if (FROM.dot(TO) < -0.99) TURN.setFromAxisAngle(this.side, Math.PI);
    else TURN.setFromUnitVectors(FROM, TO);
    turnInWorld(bone, PART.identity().slerp(TURN, weight));
  }

  /** The forearm takes slightly more than half of the twist, the wrist the rest. */
  aimHandThumb({ hand, frame, fore }: Arm, modelDir: Vector3, weight: number): void {
    if (!hand || !frame || weight < 0.001) return;
    if (fore) {
      between(fore, hand, LINE).normalize();
      FROM.copy(frame.uThumb).transformDirection(hand.matrixWorld);
      const angle = angleAbout(LINE, FROM, TO.copy(modelDir).applyQuaternion(this.rotation));
      rotateBoneAboutWorldAxis(fore, LINE, 0.55 * angle * weight);
    }
    this.aimBoneLocalAxis(hand, frame.uThumb, modelDir, weight);
  }
}

export function rotateBoneAboutWorldAxis(
  bone: Object3D | undefined,
  worldAxis: Vector3,
  angle: number,
): void {
  if (bone && Math.abs(angle) >= 1e-4) turnInWorld(bone, TURN.setFromAxisAngle(worldAxis, angle));
}

/** Rotates by a share of the shortest arc between two world directions. */
export function turnToward(bone: Object3D, from: Vector3, to: Vector3, weight: number): void {
  if (from.dot(to) > OPPOSITE)
    turnInWorld(bone, PART.identity().slerp(TURN.setFromUnitVectors(from, to), weight));
}

/** Blends a node's rotation toward one in world space. */
export function blendToWorld(node: Object3D, rotation: Quaternion, weight: number): void {
  if (!node.parent) return;
  node.quaternion.slerp(rotationOf(node.parent, PARENT).invert().multiply(rotation), weight);
  node.updateMatrixWorld(true);
}

/**
 * The signed angle between two directions about an axis; 0 if either is parallel to it. Changes both vectors.
 */
export function angleAbout(axis: Vector3, from: Vector3, to: Vector3): number {
  if (flatten(from, axis).lengthSq() <= 1e-4 || flatten(to, axis).lengthSq() <= 1e-4) return 0;
  const angle = Math.atan2(UNUSED.crossVectors(from, to).dot(axis), from.dot(to));
  return Math.abs(angle) > 0.001 ? angle : 0;
}

/** Removes the component along a unit axis. */
export function flatten(direction: Vector3, axis: Vector3): Vector3 {
  return direction.addScaledVector(axis, -direction.dot(axis));
}

export function between(from: Object3D, to: Object3D, out: Vector3): Vector3 {
  return out.setFromMatrixPosition(to.matrixWorld).sub(UNUSED.setFromMatrixPosition(from.matrixWorld));
}

/** Returns a shared object, so use the result at once. */
export function basisRotation(x: Vector3, y: Vector3, z: Vector3): Quaternion {
  return WORLD.setFromRotationMatrix(BASIS.makeBasis(x, y, z));
}

/** Moves a weight toward its goal. A time step of 0 sets it to the goal. */
export function fade(weight: number, goal: number, rate: number, dtSec: number): number {
  return dtSec > 0 ? easeToward(weight, goal, rate, dtSec) : goal;
}

function rotationOf(node: Object3D, out: Quaternion): Quaternion {
  return out.setFromRotationMatrix(BASIS.extractRotation(node.matrixWorld)).normalize();
}

function turnInWorld(bone: Object3D, turn: Quaternion): void {
  blendToWorld(bone, rotationOf(bone, WORLD).premultiply(turn), 1);
}
