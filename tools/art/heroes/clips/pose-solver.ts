import { Euler, MathUtils, Quaternion, Vector3 } from 'three';
import type { Joint } from '../../files/glb-writer';
import { frameOf } from '../../modelling/sculpt';
import { cos, range, sin, vector } from '../../modelling/shapes';
import { BODY, SKIRT_BONES } from '../figure';
import type { ArmPose, Bend, FootPose, Pose } from './pose';

/**
 * How a hand is rotated: along its forearm, around a weapon with a tilted grip, or behind a shield or gun
 * that stays level.
 */
export interface Grip {
  kind: 'open' | 'weapon' | 'level';
  tilt: number;
}

export interface Rig {
  joints: readonly Joint[];
  hem: number;
  grips: Record<Side, Grip>;
  /** Distance along the weapon from the right hand to the left, in metres. */
  secondGrip: number;
}

type Side = 'Left' | 'Right';

const SIGN = { Left: 1, Right: -1 } as const;
const FORWARD = new Vector3(0, 0, 1);
const UP = new Vector3(0, 1, 0);
const WRIST_TO_GRIP = 0.1;
const LEG_RADIUS = 0.115;
/** The skirt's own distance from the legs, as an angle in radians. */
const SKIRT_SLACK = 0.17;

/** Converts a pose into the position of the hips and the rotation of each bone relative to its parent. */
export function solvePose(rig: Rig, pose: Pose): { hips: Vector3; rotations: Map<string, Quaternion> } {
  const body = new PosedSkeleton(rig, pose);
  const [spin, flip] = pose.turn;
  const rotations = new Map<string, Quaternion>();
  for (const name of body.turns.keys()) {
    const { parent } = body.joint(name);
    const above = parent ? body.rotationOf(parent).invert() : bent([flip, spin, 0]);
    rotations.set(name, above.multiply(body.rotationOf(name)));
  }
  return { hips: body.placeOf('Hips'), rotations };
}

class PosedSkeleton {
  /** Rotations relative to the rest pose, in the model's frame. */
  readonly turns = new Map<string, Quaternion>();

  constructor(
    private readonly rig: Rig,
    private readonly pose: Pose,
  ) {
    const { body, head } = pose;
    this.turns.set('Hips', bent(body, 0.45)).set('Spine', bent(body, 0.75)).set('Spine2', bent(body));
    this.turns.set('Neck', bent(body).slerp(bent(head), 0.5)).set('Head', bent(head));
    this.placeLeg('Left', pose.leftFoot);
    this.placeLeg('Right', pose.rightFoot);
    const right = this.placeArm('Right', pose.right);
    this.placeArm('Left', pose.left, right);
    this.spreadSkirt();
    this.hangHair();
  }

  joint(name: string): Joint {
    return this.rig.joints.find((joint) => joint.name === name)!;
  }

  rotationOf(name: string): Quaternion {
    return this.turns.get(name)!.clone().multiply(this.joint(name).rotation);
  }

  placeOf(name: string): Vector3 {
    const { position, parent } = this.joint(name);
    if (!parent) return position.clone().add(vector(this.pose.shift));
    return position
      .clone()
      .sub(this.joint(parent).position)
      .applyQuaternion(this.turns.get(parent)!)
      .add(this.placeOf(parent));
  }

  private placeLeg(side: Side, [out, up, forward, tip]: FootPose): void {
    const { x, y } = this.joint(`${side}Foot`).position;
    // A tilted foot stands on its toes.
    const ankle = new Vector3(
      x + SIGN[side] * out,
      y + up + 0.12 * Math.abs(sin(Math.min(60, tip))),
      forward,
    );
    const splay = SIGN[side] * Math.min(28, 6 + 130 * Math.max(0, out)) + 0.25 * this.pose.body[1];
    this.bendLimb(
      [`${side}UpLeg`, `${side}Leg`, `${side}Foot`],
      ankle,
      new Vector3(sin(splay), 0.25, cos(splay)),
      FORWARD,
    );
    this.turns.set(`${side}Foot`, bent([tip, splay, 0]));
  }

  /** Returns the position of the grip and the direction of the weapon. */
  private placeArm(
    side: Side,
    [yaw, pitch, reach, aimYaw, aimPitch]: ArmPose,
    weapon?: { grip: Vector3; aim: Vector3 },
  ) {
    const sign = SIGN[side];
    const shoulder = this.placeOf(`${side}Arm`);
    const wrist = heading(sign * yaw, pitch)
      .multiplyScalar(reach * (BODY.upperArm + BODY.forearm))
      .add(shoulder);
    const aim = heading(sign * aimYaw, aimPitch);
    const hold = weapon ? this.pose.hold[0] : 0;
    if (weapon) {
      const shaft = weapon.grip.clone().addScaledVector(weapon.aim, this.rig.secondGrip);
      wrist.lerp(shaft.addScaledVector(shaft.clone().sub(shoulder).normalize(), -WRIST_TO_GRIP), hold);
      aim.lerp(weapon.aim, hold).normalize();
    }
    const elbow = heading(sign * yaw, pitch - 90).lerp(new Vector3(0, -1, -0.3), hold);
    elbow.add(new Vector3(0.65 * sign, -0.15, -0.2).applyQuaternion(this.turns.get('Spine2')!));
    const forearm = this.bendLimb(
      [`${side}Arm`, `${side}ForeArm`, `${side}Hand`],
      wrist,
      elbow,
      FORWARD.clone().negate(),
    );

    const { kind, tilt } = this.rig.grips[side];
    const knuckles = heading(sign * aimYaw, aimPitch - 90).multiplyScalar(0.5);
    if (kind !== 'level') knuckles.add(forearm);
    knuckles.projectOnPlane(aim).normalize();
    const fingers =
      kind === 'open'
        ? forearm.clone().lerp(knuckles, 0.25 + 0.5 * hold)
        : knuckles.clone().multiplyScalar(Math.cos(tilt)).addScaledVector(aim, Math.sin(tilt));
    const thumb = aim.clone().multiplyScalar(Math.cos(tilt)).addScaledVector(knuckles, -Math.sin(tilt));
    this.turns.set(
      `${side}Hand`,
      frameOf(fingers, thumb).multiply(this.joint(`${side}Hand`).rotation.clone().invert()),
    );
    return { grip: this.placeOf(`${side}Hand`).addScaledVector(fingers, WRIST_TO_GRIP), aim };
  }

  /**
   * Moves the end of a limb of two bones to a goal and bends its joint towards `pole`, which at rest is
   * `restPole`. Returns the direction of the lower bone.
   */
  private bendLimb(
    names: readonly [string, string, string],
    goal: Vector3,
    pole: Vector3,
    restPole: Vector3,
  ): Vector3 {
    const [root, middle, end] = names.map((name) => this.joint(name).position) as [Vector3, Vector3, Vector3];
    const [upper, lower] = [root.distanceTo(middle), middle.distanceTo(end)];
    const line = goal.clone().sub(this.placeOf(names[0]));
    const span = MathUtils.clamp(line.length(), 0.12, 0.998 * (upper + lower));
    const along = (upper * upper - lower * lower + span * span) / (2 * span);
    const aside = pole.clone().projectOnPlane(line.normalize()).normalize();
    const joint = line
      .clone()
      .multiplyScalar(along)
      .addScaledVector(aside, Math.sqrt(Math.max(0, upper * upper - along * along)));
    const rest = middle.clone().sub(root);
    const fromRest = frameOf(rest, rest.clone().cross(restPole)).invert();
    const hinge = line.clone().cross(aside);
    const lowerLine = line.multiplyScalar(span).sub(joint).normalize();
    this.turns.set(names[0], frameOf(joint, hinge).multiply(fromRest));
    this.turns.set(names[1], frameOf(lowerLine, hinge).multiply(fromRest));
    return lowerLine;
  }

  /** Each link hangs straight down unless a knee or heel pushes it outwards or the wind lifts it. */
  private spreadSkirt(): void {
    const {
      cloth: [wind, flare],
      body,
      turn,
    } = this.pose;
    const level = bent([0, body[1], 0], 0.45);
    const knees = [this.placeOf('LeftLeg'), this.placeOf('RightLeg')];
    const covered = MathUtils.clamp((BODY.knee - this.rig.hem) / 0.5, 0, 1);
    const shins = ['LeftFoot', 'RightFoot'].map((foot, k) =>
      knees[k]!.clone().lerp(this.placeOf(foot), covered),
    );
    for (const k of range(SKIRT_BONES)) {
      const out = heading((360 * k) / SKIRT_BONES, 0).applyQuaternion(level);
      const hinge = out.clone().cross(UP);
      const swing = (bone: string, legs: Vector3[], least: (height: number) => number) => {
        const root = this.placeOf(bone);
        const pushes = legs.map((point) => {
          const way = point.clone().sub(root);
          const angle = Math.atan2(way.dot(out) + LEG_RADIUS, Math.max(0.12, -way.y)) - SKIRT_SLACK;
          return angle > 0 ? angle * Math.exp(-((way.dot(hinge) / 0.33) ** 2)) : -1;
        });
        const angle = Math.max(least(root.y), ...pushes);
        this.turns.set(bone, new Quaternion().setFromAxisAngle(hinge, angle).multiply(level));
      };
      const blown = (share: number) =>
        MathUtils.degToRad(share * (flare - wind * out.z * (out.z < 0 ? 1 : 0.7)));
      // A long hem spreads over the ground instead of sinking into it.
      const length = Math.max(0.01, BODY.knee - this.rig.hem);
      const grounded = (height: number) =>
        turn[1] === 0 && height < length - 0.06 ? Math.acos(Math.max(0, height) / length) - SKIRT_SLACK : -1;
      // Wind does not lift the skirt of a hero who lies on the ground.
      const slump = Math.abs(turn[1] + 88) < 20 ? -0.2 * out.z * out.z : 0;
      swing(`Skirt${k}`, knees, () => blown(0.55) + slump);
      swing(`Hem${k}`, shins, (height) => Math.max(blown(1.2) + slump, grounded(height)));
    }
  }

  /** Hair and ribbons lie along the back, however the head moves. */
  private hangHair(): void {
    const {
      cloth: [wind, flare],
      body: [lean, twist],
    } = this.pose;
    for (const { name } of this.rig.joints) {
      if (/^Scarf_.*_1$/.test(name))
        this.turns.set(name, bent([Math.max(0.8 * lean, 0) + 0.6 * (wind + flare), 0.7 * twist, 0]));
    }
  }
}

function bent([lean, twist, tilt]: Bend, share = 1): Quaternion {
  const radians = share * MathUtils.DEG2RAD;
  return new Quaternion().setFromEuler(new Euler(lean * radians, twist * radians, tilt * radians, 'YXZ'));
}

function heading(yaw: number, pitch: number): Vector3 {
  return new Vector3(sin(yaw) * cos(pitch), sin(pitch), cos(yaw) * cos(pitch));
}
