import { MathUtils } from 'three';

/**
 * Where a hand is as seen from its shoulder, and where what it holds points, or else its thumb. Yaws are degrees
 * outward from straight ahead, pitches degrees up, and beyond 90 over the head and back; the reach is a share of the arm.
 */
export type ArmPose = readonly [yaw: number, pitch: number, reach: number, aimYaw: number, aimPitch: number];
/** Metres outward from under its hip, up and forward, and degrees by which the toes point down. */
export type FootPose = readonly [out: number, up: number, forward: number, tip: number];
/** Degrees forward, to the left, and sideways to the right. */
export type Bend = readonly [lean: number, twist: number, tilt: number];

export interface Pose {
  /** Of the hips, in metres to the left, up and forward. */
  shift: readonly [number, number, number];
  body: Bend;
  /** Against the hero's facing, not against the body: eyes stay on the foe. */
  head: Bend;
  right: ArmPose;
  left: ArmPose;
  rightFoot: FootPose;
  leftFoot: FootPose;
  /** Degrees by which everything turns to the left, and head over heels. */
  turn: readonly [spin: number, flip: number];
  /** Degrees by which skirts and hair are blown back, and flung out. */
  cloth: readonly [wind: number, flare: number];
  /** How far the left hand has joined the right one on the weapon, from 0 to 1. */
  hold: readonly [number];
}

/** What differs from the hero's stance. `free` is for a left hand that has nothing better to do than to keep the balance. */
export type Gesture = Partial<Pose> & { free?: ArmPose };

export type Key = readonly [sec: number, pose: Pose];

/** Makes every number of a pose from the same number of other poses. */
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

/** Flows through the keys without overshooting any, and rests at the first and the last. */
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
