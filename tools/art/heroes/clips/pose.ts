import { MathUtils } from 'three';

/**
 * Position of a hand relative to its shoulder, and the direction of the held weapon or, without one, of the
 * thumb. Yaw is in degrees outwards from straight ahead, pitch in degrees upwards (beyond 90 over the head
 * and back); the reach is a share of the arm's length.
 */
export type ArmPose = readonly [yaw: number, pitch: number, reach: number, aimYaw: number, aimPitch: number];
/** Position relative to the hip in metres, and the angle by which the toes point down, in degrees. */
export type FootPose = readonly [out: number, up: number, forward: number, tip: number];
/** In degrees: forwards, to the left, and sideways to the right. */
export type Bend = readonly [lean: number, twist: number, tilt: number];

export interface Pose {
  /** Offset of the hips in metres: to the left, upwards and forwards. */
  shift: readonly [number, number, number];
  body: Bend;
  /** Relative to the hero's facing, not to the body, so that the eyes stay on the enemy. */
  head: Bend;
  right: ArmPose;
  left: ArmPose;
  rightFoot: FootPose;
  leftFoot: FootPose;
  /** Rotation of the whole body in degrees: to the left, and head over heels. */
  turn: readonly [spin: number, flip: number];
  /** Angles by which skirts and hair are blown backwards and spread outwards, in degrees. */
  cloth: readonly [wind: number, flare: number];
  /** How close the left hand is to the weapon in the right one: 1 when both hold it. */
  hold: readonly [number];
}

/** Differences from the hero's stance. `free` applies to a left hand that has no task except balance. */
export type Gesture = Partial<Pose> & { free?: ArmPose };

export type Key = readonly [sec: number, pose: Pose];

/** Calculates each number of a pose from the same number of the given poses. */
export function combine(poses: readonly Pose[], make: (values: number[]) => number): Pose {
  const channels = Object.entries(poses[0]!).map(([name, values]: [string, number[]]) => [
    name,
    values.map((_, k) => make(poses.map((pose) => pose[name as keyof Pose][k]!))),
  ]);
  return Object.fromEntries(channels);
}

export function blend(from: Pose, to: Pose, share: number): Pose {
  return combine([from, to], ([a, b]) => MathUtils.lerp(a!, b!, share));
}

/** Interpolates smoothly between the keys without overshooting; at rest at the first and the last key. */
export function poseAt(keys: readonly Key[], sec: number): Pose {
  const k = MathUtils.clamp(
    keys.findLastIndex(([at]) => at <= sec),
    0,
    keys.length - 2,
  );
  const near = [keys[k - 1] ?? keys[k]!, keys[k]!, keys[k + 1]!, keys[k + 2] ?? keys[k + 1]!];
  const spans = [0, 1, 2].map((n) => near[n + 1]![0] - near[n]![0] || 1);
  const t = MathUtils.clamp((sec - near[1]![0]) / spans[1]!, 0, 1);
  return combine(
    near.map(([, pose]) => pose),
    (values) => {
      const slopes = spans.map((span, n) => (values[n + 1]! - values[n]!) / span);
      const [leave, arrive] = [0, 1].map((n) => {
        const [before, after] = [slopes[n]!, slopes[n + 1]!];
        return before * after > 0 ? (2 * before * after * spans[1]!) / (before + after) : 0;
      });
      return (
        MathUtils.lerp(values[1]!, values[2]!, t * t * (3 - 2 * t)) +
        t * (1 - t) * (leave! * (1 - t) - arrive! * t)
      );
    },
  );
}
