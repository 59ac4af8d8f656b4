import { smoothShare } from '#core/kernel/geometry';

/**
 * The pose of a sculpted figure: how far the weapon arm is raised, and how the whole figure leans, turns and
 * moves relative to its position. Angles are in radians; distances are in metres for a hero of normal height.
 */
export class BodyPose {
  /**
   * Angle of the weapon arm: 0 hangs down, 1.5 points forward, 2.6 is above the head. Negative values draw it
   * back.
   */
  raise = 0;
  /**
   * Angle of the weapon in the hand: 0 is upright, 1.5 points forward. Negative values lay it over the
   * shoulder.
   */
  tip = 0;
  /** Positive values lean forward. */
  pitch = 0;
  /** Positive values turn to the left. */
  twist = 0;
  roll = 0;
  forward = 0;
  lift = 0;

  reset(): void {
    this.raise = 0;
    this.tip = 0;
    this.pitch = 0;
    this.twist = 0;
    this.roll = 0;
    this.forward = 0;
    this.lift = 0;
  }
}

/** `at` is the time as a share of the action. The hit happens at `HIT_AT`. */
type PoseKey = readonly [
  at: number,
  raise: number,
  tip: number,
  pitch: number,
  twist: number,
  roll: number,
  forward: number,
  lift: number,
];

/** One movement that starts and ends in the resting pose. */
export type PoseTrack = readonly PoseKey[];

const HIT_AT = 0.4;

const REST: PoseKey = [1, 0, 0, 0, 0, 0, 0, 0];

/** Attacks by weapon type. Most have two variants that alternate. */
export const ATTACK_TRACKS = {
  /** A cut down over the shoulder, then a horizontal one. */
  blade: [
    [
      [0, 0.3, -0.2, 0, 0, 0, 0, 0],
      [0.25, 2.5, -1.0, -0.22, -0.5, 0, -0.12, 0.03],
      [HIT_AT, 1.3, 1.5, 0.28, 0.3, 0, 0.36, 0],
      [0.5, 0.6, 2.2, 0.34, 0.45, 0, 0.36, 0],
      [0.74, 0.2, 1.1, 0.12, 0.2, 0, 0.14, 0],
      REST,
    ],
    [
      [0, 0.3, 0.3, 0, 0, 0, 0, 0],
      [0.25, 1.0, 1.25, 0, -1.25, -0.14, -0.08, 0],
      [HIT_AT, 1.3, 1.5, 0.16, 0.35, 0.08, 0.32, 0],
      [0.5, 1.2, 1.5, 0.16, 1.15, 0.1, 0.32, 0],
      [0.74, 0.5, 0.8, 0.06, 0.5, 0, 0.12, 0],
      REST,
    ],
  ],
  /** A long wind-up and a powerful swing. */
  heavy: [
    [
      [0, 0.4, -0.2, 0, 0, 0, 0, 0],
      [0.29, 2.8, -1.3, -0.32, -0.35, 0, -0.16, 0.1],
      [HIT_AT, 1.1, 1.7, 0.4, 0.2, 0, 0.36, 0],
      [0.54, 0.6, 2.2, 0.46, 0.25, 0, 0.38, -0.03],
      [0.8, 0.3, 1.2, 0.16, 0.1, 0, 0.14, 0],
      REST,
    ],
    [
      [0, 0.3, 0.3, 0, 0, 0, 0, 0],
      [0.28, 0.9, 1.5, 0.04, -1.45, -0.16, -0.1, 0],
      [HIT_AT, 1.2, 1.6, 0.2, 0.3, 0.1, 0.32, 0],
      [0.54, 1.1, 1.6, 0.2, 1.25, 0.12, 0.32, 0],
      [0.8, 0.4, 0.8, 0.08, 0.5, 0, 0.1, 0],
      REST,
    ],
  ],
  /** A thrust, then an upward sweep. */
  pole: [
    [
      [0, 0.3, 0.6, 0, 0, 0, 0, 0],
      [0.27, 0.1, 1.45, -0.1, -0.85, 0, -0.22, 0],
      [HIT_AT, 1.3, 1.55, 0.28, 0.35, 0, 0.55, 0],
      [0.52, 1.25, 1.55, 0.26, 0.35, 0, 0.48, 0],
      [0.76, 0.5, 0.8, 0.1, 0.1, 0, 0.14, 0],
      REST,
    ],
    [
      [0, 0, 0.6, 0, 0, 0, 0, 0],
      [0.27, -0.4, 2.5, 0.14, -0.75, 0.1, -0.08, 0],
      [HIT_AT, 1.3, 1.2, 0.04, 0.45, -0.1, 0.34, 0.05],
      [0.54, 2.4, -0.5, -0.1, 0.85, -0.1, 0.3, 0.06],
      [0.78, 1.0, -0.2, 0, 0.35, 0, 0.1, 0],
      REST,
    ],
  ],
  /** A straight punch, then both fists downward. */
  fists: [
    [
      [0, 0, 0, 0, 0, 0, 0, 0],
      [0.25, -0.6, 0, -0.1, -0.7, 0, -0.12, 0],
      [HIT_AT, 1.65, 0, 0.26, 0.65, 0, 0.45, 0],
      [0.52, 1.55, 0, 0.24, 0.65, 0, 0.42, 0],
      REST,
    ],
    [
      [0, 0.4, 0, 0, 0, 0, 0, 0],
      [0.3, 2.7, 0, -0.24, 0, 0, -0.08, 0.16],
      [HIT_AT, 0.7, 0, 0.42, 0, 0, 0.34, 0],
      [0.56, 0.4, 0, 0.42, 0, 0, 0.34, -0.04],
      REST,
    ],
  ],
  /** Draws and releases; the bow springs forward. */
  bow: [
    [
      [0, 0.4, 0, 0, -0.2, 0, 0, 0],
      [0.22, 1.25, 0.02, -0.06, -0.55, 0, -0.02, 0],
      [0.38, 1.35, 0, -0.1, -0.62, 0, -0.05, 0],
      [0.45, 1.45, 0.5, 0, -0.4, 0, -0.12, 0],
      [0.7, 0.7, 0.2, 0, -0.25, 0, -0.04, 0],
      REST,
    ],
  ],
  /** Aims; the shot pushes the arm back. */
  gun: [
    [
      [0, 0.6, 0.6, 0, 0, 0, 0, 0],
      [0.2, 1.15, 1.5, 0.02, -0.15, 0, 0.02, 0],
      [0.39, 1.15, 1.54, 0.04, -0.15, 0, 0.03, 0],
      [0.45, 1.35, 0.85, -0.14, -0.1, 0, -0.18, 0],
      [0.62, 1.15, 1.35, -0.02, -0.05, 0, -0.06, 0],
      [0.8, 0.7, 0.7, 0, 0, 0, 0, 0],
      REST,
    ],
  ],
  /** Raises an orb, then throws its light forward. */
  orb: [
    [
      [0, 0.3, 0, 0, 0, 0, 0, 0],
      [0.26, 2.3, 0, -0.15, -0.4, 0, -0.08, 0.05],
      [HIT_AT, 1.5, 0, 0.2, 0.25, 0, 0.18, 0],
      [0.54, 1.2, 0, 0.16, 0.3, 0, 0.16, 0],
      REST,
    ],
    [
      [0, 0.3, 0, 0, 0, 0, 0, 0],
      [0.26, 0.7, 0, 0, -0.95, 0, -0.06, 0],
      [HIT_AT, 1.65, 0, 0.12, 0.45, 0, 0.16, 0],
      [0.54, 1.5, 0, 0.1, 0.75, 0, 0.14, 0],
      REST,
    ],
  ],
  /** Raises a staff and swings its head toward the target. */
  staff: [
    [
      [0, 0.3, 0, 0, 0, 0, 0, 0],
      [0.26, 1.9, -0.55, -0.16, -0.3, 0, -0.1, 0.05],
      [HIT_AT, 1.3, 1.15, 0.2, 0.2, 0, 0.2, 0],
      [0.54, 1.1, 1.25, 0.16, 0.25, 0, 0.18, 0],
      [0.78, 0.4, 0.4, 0.04, 0.1, 0, 0.05, 0],
      REST,
    ],
    [
      [0, 0.3, 0.2, 0, 0, 0, 0, 0],
      [0.26, 0.8, 0.3, 0, -0.95, 0, -0.06, 0],
      [HIT_AT, 1.2, 1.0, 0.12, 0.4, 0, 0.16, 0],
      [0.54, 1.1, 1.0, 0.1, 0.7, 0, 0.14, 0],
      [0.78, 0.4, 0.3, 0.04, 0.3, 0, 0.05, 0],
      REST,
    ],
  ],
  /** For minions whose weapon is part of the arm. */
  lunge: [
    [
      [0, 0.2, 0, 0, 0, 0, 0, 0],
      [0.24, 1.5, 0, -0.26, -0.3, 0, -0.16, 0.04],
      [HIT_AT, -0.9, 0, 0.36, 0.2, 0, 0.32, 0],
      [0.56, -1.1, 0, 0.3, 0.2, 0, 0.26, 0],
      REST,
    ],
    [
      [0, 0.2, 0, 0, 0, 0, 0, 0],
      [0.24, -0.4, 0, -0.08, -0.9, 0, -0.1, 0],
      [HIT_AT, -1.0, 0, 0.22, 0.5, 0, 0.3, 0],
      [0.56, -1.0, 0, 0.18, 0.8, 0, 0.24, 0],
      REST,
    ],
  ],
  /** For minions that throw magic. */
  charm: [
    [
      [0, 0.2, 0, 0, 0, 0, 0, 0],
      [0.26, 0.7, 0, -0.2, -0.3, 0, -0.08, 0.06],
      [HIT_AT, -0.6, 0, 0.24, 0.2, 0, 0.16, 0],
      [0.56, -0.5, 0, 0.2, 0.2, 0, 0.14, 0],
      REST,
    ],
  ],
  /** The recoil of a cannon. */
  cannon: [
    [
      [0, 0, 0, 0, 0, 0, 0, 0],
      [0.36, 0, 0, 0.05, 0, 0, 0.04, 0],
      [0.45, 0, 0, -0.2, 0, 0, -0.32, 0.05],
      [0.7, 0, 0, 0.03, 0, 0, -0.1, 0],
      REST,
    ],
  ],
  /** Rears up and pounces. */
  bite: [
    [
      [0, 0, 0, 0, 0, 0, 0, 0],
      [0.24, 0.4, 0, -0.3, 0, 0, -0.2, 0.06],
      [HIT_AT, 0.9, 0, 0.24, 0.1, 0, 0.42, 0.02],
      [0.56, 0.4, 0, 0.16, 0.1, 0, 0.3, 0],
      REST,
    ],
    [
      [0, 0, 0, 0, 0, 0, 0, 0],
      [0.24, 0.4, 0, -0.12, -0.5, 0.1, -0.1, 0.04],
      [HIT_AT, 0.9, 0, 0.2, 0.45, -0.1, 0.36, 0],
      [0.56, 0.4, 0, 0.12, 0.5, 0, 0.26, 0],
      REST,
    ],
  ],
} as const satisfies Readonly<Record<string, readonly PoseTrack[]>>;

export type AttackStyle = keyof typeof ATTACK_TRACKS;

/** Critical hits come out of a jump. */
export const CRIT_TRACK: PoseTrack = [
  [0, 0.4, -0.3, 0, 0, 0, 0, 0],
  [0.27, 2.9, -1.3, -0.28, -0.6, 0, 0.1, 0.55],
  [HIT_AT, 1.2, 1.7, 0.42, 0.4, 0, 0.48, 0],
  [0.56, 0.5, 2.4, 0.44, 0.6, 0, 0.46, -0.04],
  [0.8, 0.2, 1.2, 0.16, 0.2, 0, 0.2, 0],
  REST,
];

/** Short casts, and casts that hit the ground. */
export const CAST_TRACKS: Readonly<Record<string, PoseTrack>> = {
  cast1: [
    [0, 0.3, 0, 0, 0, 0, 0, 0],
    [0.2, 1.7, -0.3, -0.18, -0.55, 0, -0.14, 0.04],
    [HIT_AT, 1.5, 1.3, 0.22, 0.35, 0, 0.28, 0.03],
    [0.64, 1.35, 1.35, 0.18, 0.3, 0, 0.24, 0],
    [0.84, 0.4, 0.5, 0.04, 0.1, 0, 0.06, 0],
    REST,
  ],
  cast2: [
    [0, 0.3, 0, 0.1, 0, 0, 0, 0],
    [0.14, 0.6, 0.9, 0.26, 0, 0, -0.1, -0.05],
    [HIT_AT, 2.8, 0, -0.2, 0, 0, 0.08, 0.55],
    [0.6, 2.7, 0, -0.12, 0, 0, 0.14, 0.42],
    [0.76, 0.9, 1.5, 0.34, 0, 0, 0.2, 0],
    REST,
  ],
};

/** Emotes. The dance is not listed, because it is computed. */
export const EMOTE_TRACKS: Readonly<Record<string, PoseTrack>> = {
  taunt: [
    [0, 0, 0, 0, 0, 0, 0, 0],
    [0.12, 1.3, 1.4, -0.08, 0.2, 0, 0, 0],
    [0.3, 1.5, 1.3, 0.1, 0.1, 0, 0.1, 0],
    [0.48, 1.3, 1.5, -0.06, 0.2, 0, 0, 0],
    [0.66, 1.5, 1.3, 0.1, 0.1, 0, 0.1, 0],
    [0.84, 2.2, 0, -0.1, 0.2, 0, 0, 0],
    REST,
  ],
  cheer: [
    [0, 0, 0, 0, 0, 0, 0, 0],
    [0.12, 2.4, 0, 0.08, 0, 0, 0, -0.05],
    [0.25, 2.8, 0.1, -0.1, 0, 0, 0, 0.42],
    [0.38, 2.4, 0, 0.08, 0, 0, 0, -0.05],
    [0.51, 2.8, -0.1, -0.1, 0, 0, 0, 0.42],
    [0.64, 2.4, 0, 0.08, 0, 0, 0, -0.05],
    [0.77, 2.8, 0.1, -0.1, 0, 0, 0, 0.34],
    REST,
  ],
  salute: [
    [0, 0, 0, 0, 0, 0, 0, 0],
    [0.2, 1.25, 0, 0.1, 0, 0, 0, 0],
    [0.36, 1.35, 0.2, 0.5, 0, 0, 0, -0.03],
    [0.66, 1.35, 0.2, 0.5, 0, 0, 0, -0.03],
    [0.84, 0.7, 0, 0.06, 0, 0, 0, 0],
    REST,
  ],
  /** Looks around. */
  idle_break_1: [
    [0, 0, 0, 0, 0, 0, 0, 0],
    [0.2, 0.1, 0.1, 0, 0.6, 0, 0, 0],
    [0.42, 0.1, 0.1, 0, 0.6, 0, 0, 0],
    [0.62, 0.1, 0.1, 0, -0.55, 0, 0, 0],
    [0.82, 0.1, 0.1, 0, -0.5, 0, 0, 0],
    REST,
  ],
  /** Tries the weight of the weapon. */
  idle_break_2: [
    [0, 0, 0, 0, 0, 0, 0, 0],
    [0.22, 1.1, 0.9, -0.04, 0.15, 0, 0, 0],
    [0.42, 1.2, 1.5, -0.02, 0.3, 0, 0, 0],
    [0.6, 1.2, 1.3, 0, -0.2, 0, 0, 0],
    [0.8, 0.8, 0.4, 0, 0, 0, 0, 0],
    REST,
  ],
};

/** Writes the pose at `share` of the action into `into`. Called in every frame for every unit in action. */
export function samplePose(track: PoseTrack, share: number, into: BodyPose): void {
  let next = 1;
  while (next < track.length - 1 && track[next]![0] < share) next += 1;
  const from = track[next - 1]!;
  const to = track[next]!;
  const k = smoothShare((share - from[0]) / (to[0] - from[0]));
  into.raise = from[1] + (to[1] - from[1]) * k;
  into.tip = from[2] + (to[2] - from[2]) * k;
  into.pitch = from[3] + (to[3] - from[3]) * k;
  into.twist = from[4] + (to[4] - from[4]) * k;
  into.roll = from[5] + (to[5] - from[5]) * k;
  into.forward = from[6] + (to[6] - from[6]) * k;
  into.lift = from[7] + (to[7] - from[7]) * k;
}

/** Distorts the progress of an action so that its hit happens at `hitShare` of its duration. */
export function alignHit(hitShare: number, progress: number): number {
  if (progress < hitShare) return (HIT_AT * progress) / hitShare;
  return HIT_AT + ((1 - HIT_AT) * (progress - hitShare)) / Math.max(0.001, 1 - hitShare);
}
