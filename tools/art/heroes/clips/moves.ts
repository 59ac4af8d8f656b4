/*
 * Holds the body language of fights as data: partial poses for the legs, and moves that combine
 * them with arms, body and head. A gesture names only what it changes; the performer fills in the
 * rest from the hero's stance. The gestures are merged by spreading, so the order matters: a later
 * spread or field replaces the whole tuple of an earlier one and never adds to it. A few functions
 * at the end of a group build moves from an angle or convert an existing move. Many moves borrow
 * poses from each other, so changing one number can alter several clips.
 */
import type { Gesture } from './pose';

/**
 * An attack or a spell in three poses: the windup, the moment of the hit, and the end of the swing (just past
 * the hit when absent).
 */
export interface Move {
  /**
   * Reached shortly before the hit, and in long casts held until then.
   */
  gather: Gesture;
  hit: Gesture;
  /**
   * Where it turns the body, the angles count from the start of the move, not from the hit.
   */
  follow?: Gesture;
}

// Footwork.
export const LUNGE: Gesture = { shift: [0, -0.17, 0.16], leftFoot: [0.07, 0, 0.48, 0], cloth: [12, 4] };
/**
 * Names no feet, so they stay where the stance has them while the hips sink and draw back.
 */
export const COILED: Gesture = { shift: [0, -0.09, -0.07] };
const CROUCH: Gesture = { shift: [0, -0.3, 0.04], cloth: [0, 12] };
/**
 * The feet have heights of their own and must be raised along with the hips.
 */
export const LEAP: Gesture = {
  shift: [0, 0.42, 0.05],
  leftFoot: [0.03, 0.72, 0.2, 35],
  rightFoot: [0.04, 0.55, -0.28, 55],
  cloth: [10, 16],
};
/**
 * One foot hangs higher than the other, and both point down steeply.
 */
export const HOVER: Gesture = {
  shift: [0, 0.24, 0],
  leftFoot: [-0.02, 0.34, -0.06, 60],
  rightFoot: [-0.02, 0.17, 0.02, 55],
  cloth: [4, 14],
};
export const FLYING: Gesture = {
  shift: [0, -0.12, 0.1],
  body: [48, 0, 0],
  head: [8, 0, 0],
  leftFoot: [0, 0.16, 0.22, 25],
  rightFoot: [0.02, 0.2, -0.62, 70],
  cloth: [48, 0],
};

// ---------------------------------------------------------------- with a weapon in the right hand

export const SLASH: Move = {
  gather: { ...COILED, body: [-4, -55, 0], right: [105, 22, 0.8, 150, 35], free: [-10, -5, 0.8, 0, 80] },
  hit: { ...LUNGE, body: [16, 12, 0], right: [5, -12, 1, 8, -2], free: [90, -35, 0.85, 40, 30] },
  follow: { ...LUNGE, body: [20, 52, 0], right: [-62, -28, 0.95, -105, -14], free: [140, -25, 0.95, 90, 20] },
};

/**
 * The mirror of the slash: the yaw of the weapon arm runs from -70 through 5 to 88, where the
 * slash runs from 105 through 5 to -62. The body twists against it.
 */
export const BACKSLASH: Move = {
  gather: { ...COILED, body: [12, 50, 0], right: [-70, -25, 0.7, -135, -8], free: [120, -45, 0.9, 60, 10] },
  hit: { ...LUNGE, body: [10, 0, 0], right: [5, -5, 1, -5, 8], free: [90, -35, 0.9, 40, 20] },
  follow: { ...LUNGE, body: [2, -42, 0], right: [88, 18, 1, 115, 26], free: [60, -20, 0.95, 20, 50] },
};

/**
 * The follow-through sets `shift` again after the lunge, so the hips sink from -0.17 at the hit to
 * -0.25 while the left foot stays in the lunge.
 */
export const CHOP: Move = {
  gather: {
    ...COILED,
    body: [-16, -22, 0],
    head: [-8, 0, 0],
    right: [12, 78, 0.8, 0, 165],
    free: [15, 15, 0.9, 0, 80],
  },
  hit: { ...LUNGE, body: [26, 14, 0], right: [-10, -14, 1, -6, 4], free: [110, -45, 0.9, 40, 10] },
  follow: {
    ...LUNGE,
    shift: [0, -0.25, 0.18],
    body: [36, 18, 0],
    head: [14, 0, 0],
    right: [-12, -42, 1, -6, -18],
    free: [140, -30, 0.95, 60, 10],
  },
};

/**
 * The reach grows from 0.6 to 1 while the body twists from -60 to 50 degrees, so shoulder and arm
 * push together. Without a follow-through, the clip overshoots the hit a little instead.
 */
export const THRUST: Move = {
  gather: { ...COILED, body: [0, -60, 0], right: [120, -35, 0.6, -5, 6], free: [-5, -2, 0.95, 0, 80] },
  hit: {
    ...LUNGE,
    shift: [0, -0.21, 0.24],
    body: [18, 50, 0],
    right: [-2, 0, 1, 0, 2],
    free: [150, -5, 1, 90, 40],
  },
};

/**
 * The pitch of the arm climbs from -55 through 15 to 72. The hit leaves the feet to the stance,
 * and only the follow-through lifts them off the ground.
 */
export const RISING_CUT: Move = {
  gather: { ...CROUCH, body: [26, -45, 0], right: [110, -55, 0.95, 140, -15], free: [0, -20, 0.8, 0, 70] },
  hit: {
    shift: [0, -0.03, 0.1],
    body: [-4, 20, 0],
    right: [0, 15, 1, 0, 30],
    free: [100, -40, 0.95, 40, 10],
    cloth: [0, 10],
  },
  follow: {
    ...HOVER,
    body: [-16, 35, 0],
    head: [-20, 0, 0],
    right: [-10, 72, 1, -10, 100],
    free: [120, -45, 1, 40, 0],
  },
};

/**
 * Has no `turn`, so that the whirl can use it at two different angles.
 */
export const SPREAD_BLADE: Gesture = {
  shift: [0, -0.12, 0],
  body: [8, 0, 0],
  right: [70, -8, 1, 85, 2],
  free: [85, -5, 1, 0, 20],
  cloth: [0, 34],
};

/**
 * The angles of `turn` add up over the move: 25 degrees back, 130 at the hit, then 360. As that is
 * a whole turn, the hero can return to its stance without unwinding.
 */
export const WHIRL: Move = {
  gather: {
    ...CROUCH,
    body: [14, -60, 0],
    right: [110, -15, 0.9, 150, 5],
    free: [-30, -15, 0.7, 0, 70],
    turn: [-25, 0],
  },
  hit: { ...SPREAD_BLADE, turn: [130, 0] },
  follow: { ...SPREAD_BLADE, body: [12, 30, 0], right: [10, -15, 1, -20, -5], turn: [360, 0] },
};

/**
 * The leap comes after the chop's windup and replaces its hips, while arms and head remain. The
 * hit starts from the chop's follow-through, as the blade must already be low on landing.
 */
export const LEAP_CHOP: Move = {
  gather: { ...CHOP.gather, ...LEAP, body: [-20, -12, 0] },
  hit: { ...CHOP.follow, shift: [0, -0.34, 0.16], cloth: [0, 30] },
  follow: { ...CHOP.follow, shift: [0, -0.38, 0.16], body: [42, 14, 0] },
};

/**
 * Flies at the hit and lands in a lunge. The yaw of the weapon arm runs from -60 through 30 to
 * 115.
 */
export const DASH_CUT: Move = {
  gather: { ...CROUCH, body: [30, 45, 0], right: [-60, -40, 0.7, -150, -12], free: [30, -60, 0.6, 0, 30] },
  hit: { ...FLYING, right: [30, -10, 1, 20, 0], free: [150, -20, 1, 60, 0] },
  follow: {
    ...LUNGE,
    shift: [0, -0.28, 0.2],
    body: [32, -35, 0],
    right: [115, -2, 1, 135, 6],
    free: [120, -20, 1, 60, 0],
    cloth: [30, 6],
  },
};

const TUCKED: Gesture = {
  shift: [0, 0.42, 0],
  body: [40, 0, 0],
  head: [40, 0, 0],
  leftFoot: [0.03, 0.92, 0.12, 40],
  rightFoot: [0.03, 0.88, 0.06, 40],
};

/**
 * Uses the second angle of `turn`, which tips the body over, where the whirl uses the first. It
 * passes 140 degrees at the hit and ends at 360, upright again in the landing of the leaping chop.
 */
export const SOMERSAULT: Move = {
  gather: { ...CROUCH, body: [28, 0, 0] },
  hit: { ...TUCKED, turn: [0, 140] },
  follow: { ...LEAP_CHOP.hit, turn: [0, 360] },
};

/** Holds the blade upright in front of the face. */
export const WARD: Move = {
  gather: { ...COILED, body: [10, -20, 0], right: [50, -45, 0.8, 40, 40] },
  hit: {
    shift: [0, -0.14, 0],
    body: [4, 12, 0],
    head: [8, 0, 0],
    right: [-28, -22, 0.66, 0, 90],
    free: [-35, 5, 0.6, -90, 40],
    cloth: [0, 18],
  },
};

/**
 * The cheer and the jump in the performances use these poses too, so a change here shows there as
 * well.
 */
export const RAISE: Move = {
  gather: {
    ...CROUCH,
    shift: [0, -0.16, 0],
    body: [18, -15, 0],
    head: [15, 0, 0],
    right: [10, -45, 0.7, 0, 70],
    free: [-20, -40, 0.6, 0, 60],
  },
  hit: {
    shift: [0, 0, 0.02],
    body: [-12, 15, -4],
    head: [-22, 0, 0],
    right: [30, 72, 1, 10, 88],
    free: [85, -35, 1, 60, 30],
    cloth: [0, 16],
  },
};

/**
 * Sets `left` and not `free`: a free arm is ignored when the hero's left hand is busy, but `left`
 * is obeyed regardless.
 */
export const ROAR: Move = {
  gather: {
    ...CROUCH,
    body: [32, 0, 0],
    head: [25, 0, 0],
    right: [-25, -40, 0.65, -30, 50],
    left: [-15, -40, 0.65, -10, 85],
  },
  hit: {
    shift: [0, -0.08, 0],
    body: [-20, 0, 0],
    head: [-28, 0, 0],
    right: [88, 18, 0.85, 80, 65],
    left: [88, 8, 0.85, 75, 88],
    cloth: [0, 22],
  },
};

// ---------------------------------------------------------------- spells

export const POINT: Move = {
  gather: { ...COILED, body: [-8, -38, 0], right: [75, 18, 0.65, 10, 115], free: [5, -12, 0.85, 70, 40] },
  hit: {
    ...LUNGE,
    shift: [0, -0.1, 0.12],
    body: [12, 30, 0],
    right: [0, -2, 1, 0, 28],
    free: [115, -40, 0.9, 80, 10],
  },
};

/**
 * The left hand throws, even if the style calls it busy. The right arm is not named and keeps the
 * pose of the stance.
 */
export const FLING: Move = {
  gather: { ...COILED, body: [-4, 45, 0], left: [110, 5, 0.6, 90, 40] },
  hit: { ...LUNGE, shift: [0, -0.1, 0.12], body: [12, -42, 0], left: [-2, 4, 1, -40, 60] },
};

export const SWEEP: Move = {
  gather: { ...COILED, body: [8, -42, 0], left: [-65, -5, 0.65, -60, 60] },
  hit: { shift: [0, -0.08, 0.08], body: [4, -5, 0], left: [5, 4, 1, 20, 70], cloth: [6, 8] },
  follow: { shift: [0, -0.08, 0.06], body: [-2, 30, 0], left: [85, 12, 1, 120, 50], cloth: [0, 12] },
};

/** Drives the foot of the staff into the ground. */
export const PLANT: Move = {
  gather: {
    shift: [0, 0.02, 0],
    body: [-12, -10, 0],
    head: [-12, 0, 0],
    right: [10, 50, 0.9, 0, 92],
    free: [70, 30, 0.9, 90, 60],
  },
  hit: {
    ...CROUCH,
    shift: [0, -0.2, 0.06],
    body: [20, 12, 0],
    head: [14, 0, 0],
    right: [0, -14, 0.9, 0, 86],
    free: [95, -25, 1, 0, 0],
    cloth: [0, 24],
  },
};

/** Curls up, then floats with open arms. */
export const ASCEND: Move = {
  gather: {
    shift: [0, -0.16, 0],
    body: [20, 0, 0],
    head: [25, 0, 0],
    right: [-30, -30, 0.55, 0, 85],
    left: [-40, -20, 0.5, -20, 80],
  },
  hit: {
    ...HOVER,
    body: [-16, 0, 0],
    head: [-20, 0, 0],
    right: [80, 32, 1, 70, 70],
    left: [80, 32, 1, 140, 30],
    cloth: [0, 26],
  },
};

/** Calls something down from the sky onto a place ahead. */
export const SUMMON: Move = {
  gather: {
    ...HOVER,
    body: [-16, -10, 0],
    head: [-28, 0, 0],
    right: [25, 70, 1, 0, 100],
    left: [30, 65, 1, 120, 20],
  },
  hit: {
    ...LUNGE,
    body: [26, 10, 0],
    right: [5, -10, 1, 0, 30],
    left: [15, -18, 1, -80, 10],
    cloth: [16, 14],
  },
};

/**
 * Turns like the whirl, from -20 through 150 to 360 degrees, so it also ends facing the way it
 * began.
 */
export const PIROUETTE: Move = {
  gather: { ...COILED, body: [8, -35, 0], left: [-50, -20, 0.6, 0, 70], turn: [-20, 0] },
  hit: {
    ...HOVER,
    body: [-8, 10, 0],
    left: [70, 55, 0.95, 120, 30],
    right: [80, -20, 1, 70, 60],
    turn: [150, 0],
    cloth: [0, 30],
  },
  follow: {
    shift: [0, -0.08, 0],
    left: [60, 10, 1, 110, 20],
    right: [75, -30, 0.95, 60, 70],
    turn: [360, 0],
    cloth: [0, 18],
  },
};

/**
 * Hovering replaces the hips, feet and cloth of flying, and the fields below replace the body and
 * cloth. Only the head is left from the flying pose.
 */
export const GLIDE: Move = {
  gather: { ...COILED, body: [14, -20, 0], left: [-40, 0, 0.55, 0, 80] },
  hit: {
    ...FLYING,
    ...HOVER,
    body: [34, 0, 0],
    left: [150, -25, 1, 90, 0],
    right: [130, -40, 0.95, 0, 40],
    cloth: [42, 0],
  },
};

// ---------------------------------------------------------------- bow and gun

/** Draws the string to the cheek and shoots, `rise` degrees above the horizontal. */
export function bowShot(rise: number, legs: Gesture = { shift: [0, -0.07, 0] }): Move {
  // Body, head and bow arm share the rise. At 10 degrees the body leans back by 4, the head by 10,
  // and the arm's pitch is 16. `legs` comes first, so it can only decide what the aim leaves open.
  const aimed: Gesture = {
    ...legs,
    body: [-0.4 * rise, -72, 0],
    head: [-rise, -8, 0],
    left: [-6, 6 + rise, 1, 0, 90 + rise],
  };
  // The reach of the right arm shrinks from 0.5 to 0.3, so the string is fully drawn at the moment
  // of the hit. The follow-through then throws that hand back.
  return {
    gather: { ...aimed, right: [-4, 26 + rise, 0.5, 0, 90] },
    hit: { ...aimed, right: [6, 36 + rise, 0.3, 0, 90] },
    follow: { ...aimed, body: [-5 - 0.4 * rise, -80, 0], right: [150, 22, 0.85, 90, 80] },
  };
}

/** Aims and fires; `kick` is the angle of the recoil in degrees. */
export function gunShot(kick: number, legs: Gesture = { shift: [0, -0.08, 0] }): Move {
  const aimed: Gesture = {
    ...legs,
    body: [8, -48, 0],
    head: [6, -6, 8],
    right: [-8, -12, 0.5, 0, 0],
    hold: [1],
  };
  // The recoil starts only after the hit. A kick of 20 degrees moves the body's lean from 8 to -8,
  // the head to -6 and the cloth to 10.
  return {
    gather: { ...aimed, right: [-8, -14, 0.52, 0, 5] },
    hit: aimed,
    follow: {
      ...aimed,
      body: [8 - 0.8 * kick, -56, 0],
      head: [-0.3 * kick, -6, 4],
      right: [0, -6, 0.38, 0, kick],
      cloth: [0.5 * kick, 4],
    },
  };
}

/**
 * Sets only hips and feet, so it can be passed as `legs` without losing anything to the aim.
 */
export const KNEEL: Gesture = {
  shift: [0, -0.46, -0.04],
  leftFoot: [0.05, 0, 0.36, 0],
  rightFoot: [0.04, 0, -0.42, 65],
};

// ---------------------------------------------------------------- fists and shields

export const RIGHT_PUNCH: Move = {
  gather: { ...COILED, body: [4, -45, 0], right: [130, -30, 0.55, 0, 80], left: [0, -15, 0.75, 0, 90] },
  hit: { ...LUNGE, body: [18, 42, 0], right: [-6, -4, 1, -80, 20], left: [110, -50, 0.6, 0, 60] },
};

/**
 * Swaps the arms without changing signs, because the angles of both arms count outwards from their
 * own side. Only the twist of the body needs the opposite sign; the lunge keeps its left foot
 * forward.
 */
export const LEFT_PUNCH: Move = {
  gather: { ...COILED, body: [4, 45, 0], left: RIGHT_PUNCH.gather.right, right: RIGHT_PUNCH.gather.left },
  hit: { ...LUNGE, body: [18, -42, 0], left: RIGHT_PUNCH.hit.right, right: RIGHT_PUNCH.hit.left },
};

export const GROUND_POUND: Move = {
  gather: {
    shift: [0, 0.02, -0.04],
    body: [-18, 0, 0],
    head: [-15, 0, 0],
    right: [15, 80, 0.95, 0, 170],
    left: [15, 80, 0.95, 0, 170],
  },
  hit: {
    shift: [0, -0.4, 0.04],
    body: [52, 0, 0],
    head: [20, 0, 0],
    right: [0, -58, 1, 0, 30],
    left: [0, -58, 1, 0, 30],
    cloth: [0, 20],
  },
};

/**
 * Has no follow-through; the rush below supplies its own around this hit.
 */
export const BRACE: Move = {
  gather: { ...COILED, body: [0, 20, 0], left: [50, -20, 0.7, 50, 90] },
  hit: {
    shift: [0, -0.22, 0.04],
    body: [20, -32, 0],
    head: [10, 0, 0],
    left: [-22, -12, 0.75, -4, 90],
    right: [110, -40, 0.7, 20, 50],
    cloth: [0, 12],
  },
};

/**
 * At the hit, flying replaces the hips, head and cloth of the brace, and only its right arm
 * remains. The follow-through keeps its body and head as well, since the lunge does not name them.
 */
export const SHIELD_RUSH: Move = {
  gather: { ...BRACE.hit, shift: [0, -0.24, -0.1] },
  hit: { ...BRACE.hit, ...FLYING, body: [34, -38, 0], left: [-18, -2, 0.9, -4, 90] },
  follow: { ...BRACE.hit, ...LUNGE, left: [-10, 5, 1, 4, 96] },
};

/** The same move with both hands on the weapon. */
export function twoHanded({ gather, hit, follow }: Move): Move {
  // Turns the weapon arm inwards and limits its reach to 0.8. The slash's windup goes from a yaw
  // of 105 to 60.75, its hit from 5 to -14.25 with the reach cut from 1 to 0.8.
  const held = (gesture: Gesture): Gesture => {
    // A gesture without a right arm gets this default and not the arm of the stance, so that every
    // phase has both hands on the weapon.
    const [yaw, pitch, reach, ...aim] = gesture.right ?? [0, -40, 0.7, 0, 60];
    return { ...gesture, hold: [1], right: [0.75 * yaw - 18, pitch, Math.min(reach, 0.8), ...aim] };
  };
  // A missing follow-through stays missing, so the overshoot is computed from the converted poses.
  return { gather: held(gather), hit: held(hit), follow: follow && held(follow) };
}
