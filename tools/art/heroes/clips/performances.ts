/*
 * Turns a hero's style into its named clips, each a function from seconds to a complete pose. An
 * actor lays partial gestures over the style's stance, which itself lies over a common resting
 * pose, so whatever a gesture omits falls back to these. Clips arise in two ways: loops compute
 * the pose from a phase in degrees, while played clips blend between poses at set times. Attacks
 * and most spells become played clips through a fixed rhythm of windup, hit and recovery. Nothing
 * here touches bones; the poses are sampled and solved afterwards.
 */
import { MathUtils } from 'three';
import { cos, sin } from '../../modelling/shapes';
import { FLYING, HOVER, LEAP, type Move, RAISE } from './moves';
import { type ArmPose, blend, type FootPose, type Gesture, type Key, type Pose, poseAt } from './pose';
import type { Style } from './styles';

/** A clip before it is converted into rotations of bones. */
export interface Performance {
  duration: number;
  framesPerSec: number;
  /**
   * Is also asked for the very end, so a loop must give the same pose there as at 0.
   */
  at(sec: number): Pose;
}

/** The share of an attack's duration at which it hits. */
export const HIT_TIME = 0.35;
/**
 * With the share above, every attack hits after 0.28 seconds.
 */
const ATTACK_SEC = 0.8;
const RECOVERY_SEC = 0.5;
/** A shorter windup would not be visible. */
const SHORTEST_CAST_SEC = 0.16;

/**
 * Sets every field of a pose, so that a style's stance may be partial. The feet stand a little
 * apart, the left one in front.
 */
const REST: Pose = {
  shift: [0, -0.02, 0],
  body: [0, 0, 0],
  head: [0, 0, 0],
  right: [70, -70, 0.94, 0, 10],
  left: [70, -70, 0.94, 0, 10],
  rightFoot: [0.05, 0, -0.06, 0],
  leftFoot: [0.05, 0, 0.08, 0],
  turn: [0, 0],
  cloth: [0, 0],
  hold: [0],
};

/**
 * `speed` is the walking speed in metres per second at which the game plays the clip at its normal rate;
 * `contact` is the share of a cycle during which a foot is on the ground.
 */
interface Gait {
  speed: number;
  /**
   * Covers two steps, one with each foot.
   */
  cycleSec: number;
  contact: number;
  lean: number;
  /**
   * Scales the bounce, the swing of the arms and the lift of the feet.
   */
  vigour: number;
}

/**
 * A contact below 0.5 leaves moments with both feet in the air: 36 percent of the cycle here, but
 * only 4 percent when walking.
 */
const RUN: Gait = { speed: 3.45, cycleSec: 0.66, contact: 0.32, lean: 21, vigour: 1 };
const WALK: Gait = { speed: 2.1, cycleSec: 0.8, contact: 0.48, lean: 7, vigour: 0.45 };

/**
 * All clips of a hero, in the order of the file. `scale` is its size relative to the common one, `castTimes`
 * those of its skills.
 */
export function performancesOf(
  style: Style,
  castTimes: readonly number[],
  scale: number,
): Map<string, Performance> {
  const actor = new Actor(style);
  const attacks = style.attacks.map((move) => actor.strike(move, HIT_TIME * ATTACK_SEC, ATTACK_SEC));
  const casts = style.casts.map((cast, slot) => {
    // A cast time of 0 still gets 0.16 seconds of windup. A cast without a hit is a plain gesture,
    // which spins in a loop and ignores the cast time.
    const hitSec = Math.max(SHORTEST_CAST_SEC, castTimes[slot]!);
    return 'hit' in cast
      ? actor.strike(cast, hitSec, hitSec + RECOVERY_SEC * (slot === 3 ? 1.3 : 1))
      : actor.spin(cast);
  });
  // The speed is divided because the clip is enlarged with the hero: at a scale of 1.2, running at
  // 2.875 in common units covers 3.45 metres per second. The style must supply four attacks and
  // four casts, as the names are matched by position. `cast1` and `cast2` reuse the first and the
  // last cast.
  return new Map([
    ['idle', actor.idle()],
    ['run', actor.stride({ ...RUN, speed: RUN.speed / scale })],
    ['walk', actor.stride({ ...WALK, speed: WALK.speed / scale })],
    [
      'dash',
      actor.loop(0.42, (turn) => ({
        free: [150, -35, 0.95, 60, 0],
        ...style.carry,
        ...FLYING,
        cloth: [48 + 5 * sin(2 * turn), 0],
      })),
    ],
    ...['attack1', 'attack2', 'attack3', 'attack_crit'].map((name, k) => [name, attacks[k]!] as const),
    ...['cast_q', 'cast_w', 'cast_e', 'cast_r'].map((name, slot) => [name, casts[slot]!] as const),
    ['cast1', casts[0]!],
    ['cast2', casts[3]!],
    ...Object.entries(reactionClips(actor)),
    ...Object.entries(actionClips(actor, style)),
  ]);
}

/** For villagers, who only ever stand. */
export function idling(stance: Gesture): Performance {
  return new Actor({ stance, carry: {} }).idle();
}

function reactionClips(actor: Actor): Record<string, Performance> {
  const limp: Gesture = { right: [60, -78, 0.97, 50, -8], free: [60, -80, 0.97, 0, 0] };
  // Names everything but the cloth, including `left`, so that all heroes lie alike whatever their
  // stance or busy hand.
  const lying: Gesture = {
    shift: [0, -0.85, -0.45],
    turn: [0, -88],
    head: [-4, 35, 0],
    right: [88, -15, 0.95, 88, -35],
    left: [88, -40, 0.95, 0, 88],
    leftFoot: [0.1, -0.8, -0.4, 30],
    rightFoot: [0.06, -0.86, -0.48, 30],
    body: [0, 0, 0],
    hold: [0],
  };
  const struck: Gesture = {
    shift: [0, -0.04, -0.12],
    body: [-26, 14, 0],
    head: [-35, 0, 0],
    right: [70, -10, 0.95, 60, 40],
    free: [60, 0, 0.95, 0, 60],
  };
  const sagging: Gesture = { ...limp, shift: [0, -0.3, -0.2], body: [18, 8, 6], head: [30, 0, 10] };
  const falling: Gesture = {
    ...struck,
    shift: [0, -0.52, -0.36],
    turn: [0, -48],
    body: [14, 0, 0],
    head: [18, 10, 0],
    leftFoot: [0.08, -0.36, -0.16, 10],
    rightFoot: [0.06, -0.4, -0.3, 10],
  };
  // The body lands at 0.9 seconds, rebounds by 5 degrees and settles. Unlike the gestures below,
  // this clip does not return to the stance. When stunned, the head trails the body by 50 degrees
  // of phase, about 0.2 seconds.
  return {
    death: actor.play([
      [0, {}],
      [0.14, struck],
      [0.48, sagging],
      [0.74, falling],
      [0.9, lying],
      [1.02, { ...lying, turn: [0, -83], head: [12, 20, 0] }],
      [1.25, lying],
    ]),
    stun: actor.loop(1.4, (turn) => ({
      ...limp,
      shift: [0.04 * sin(turn), -0.12, 0.03 * cos(turn)],
      body: [20 + 6 * cos(turn), 0, -8 * sin(turn)],
      head: [28 + 10 * cos(turn - 50), 0, -18 * sin(turn - 50)],
    })),
  };
}

function actionClips(
  actor: Actor,
  { flourish, triumph = flourish, attacks }: Style,
): Record<string, Performance> {
  // The outstretched arm is held lower than the bent one, so alternating the reach gives a
  // scooping motion.
  const beckon = (reach: number): Gesture => ({
    body: [-8, -30, 0],
    head: [-10, 0, 8],
    left: [5, reach > 0.8 ? -8 : 8, reach, 90, 20],
  });
  const greeting: Gesture = {
    body: [0, 0, 0],
    right: [-38, -24, 0.66, 20, 86],
    left: [-38, -22, 0.68, -10, 86],
  };
  const bow: Gesture = { ...greeting, body: [26, 0, 0], head: [32, 0, 0], shift: [0, -0.05, -0.06] };
  // Only the cloth remains from the leap; the lines after it set a lower jump.
  const jump: Gesture = {
    ...RAISE.hit,
    ...LEAP,
    shift: [0, 0.3, 0],
    leftFoot: [0.04, 0.45, -0.1, 50],
    rightFoot: [0.04, 0.4, -0.15, 50],
  };
  // The body follows the head by 30 percent: a look of 48 degrees twists it by 14.4, less the
  // constant 10.
  const look = (twist: number): Gesture => ({
    head: [-4, twist, -0.08 * twist],
    body: [-2, 0.3 * twist - 10, 0],
  });
  const [first, , , great] = attacks;
  const ending = (move: Move) => move.follow ?? move.hit;
  // Adds the turn with which the great attack ended. After a whirl, the flourish and the stance
  // stand at 360 degrees; at 0 the hero would spin back on the way there.
  const turned = (gesture: Gesture): Gesture => ({
    ...gesture,
    turn: [(great.follow?.turn?.[0] ?? 0) + (gesture.turn?.[0] ?? 0), 0],
  });
  return {
    recall: actor.loop(2.4, (turn) => ({
      ...greeting,
      ...HOVER,
      shift: [0, 0.22 + 0.03 * sin(turn), 0],
      head: [16, 0, 0],
      cloth: [0, 12 + 4 * sin(2 * turn)],
    })),
    victory: actor.loop(2.4, (turn) => actor.breathing(triumph, turn)),
    taunt: actor.play([
      [0, {}],
      [0.4, beckon(1)],
      [0.7, beckon(0.62)],
      [0.95, beckon(1)],
      [1.2, beckon(0.62)],
      [1.6, beckon(0.9)],
      [2.1, {}],
    ]),
    dance: actor.loop(2.4, (turn) => {
      // Twice the phase gives two sways per loop.
      const sway = sin(2 * turn);
      const arm = (sign: number): ArmPose => [70, 10 + 48 * sign * sway, 0.85, 60, 65];
      // Only the foot on the side of the sway lifts, up to 0.2; the other one gets 0 and stays
      // down.
      const foot = (sign: number): FootPose => [
        0.08,
        0.2 * Math.max(0, sign * sway) ** 2,
        0,
        30 * Math.max(0, sign * sway),
      ];
      // Spins once, in the last 160 degrees of the phase. It ends at 360, which looks like 0, so
      // the loop closes.
      const spin = 360 * MathUtils.smoothstep(turn, 200, 360);
      return {
        shift: [-0.07 * sway, -0.1 + 0.05 * Math.abs(sway), 0],
        body: [0, 22 * sway, -10 * sway],
        head: [-5, 0, 10 * sway],
        right: arm(1),
        left: arm(-1),
        leftFoot: foot(1),
        rightFoot: foot(-1),
        turn: [spin, 0],
        cloth: [0, 6 + 18 * sin(spin / 2)],
      };
    }),
    cheer: actor.play([
      [0, {}],
      [0.25, RAISE.gather],
      [0.55, jump],
      [0.85, RAISE.gather],
      [1.15, jump],
      [1.45, RAISE.hit],
      [1.7, RAISE.hit],
      [2.1, {}],
    ]),
    salute: actor.play([
      [0, {}],
      [0.45, greeting],
      [0.9, bow],
      [1.3, bow],
      [1.7, greeting],
      [2.1, {}],
    ]),
    showcase: actor.play([
      [0, {}],
      [0.3, first.gather],
      [0.44, first.hit],
      [0.66, ending(first)],
      [1.1, great.gather],
      [1.3, great.hit],
      [1.65, ending(great)],
      [2.25, turned(flourish)],
      [3.3, turned(flourish)],
      [3.9, turned({})],
    ]),
    idle_break_1: actor.play(
      [
        [0, {}],
        [0.7, look(48)],
        [1.3, look(44)],
        [2, look(-42)],
        [2.5, look(-46)],
        [3.2, {}],
      ],
      10,
    ),
    idle_break_2: actor.play(
      [
        [0, {}],
        [0.6, { head: [14, -25, -10], shift: [0.03, -0.08, 0] }],
        [1.3, { head: [-14, 10, 14], body: [-10, 12, 0] }],
        [1.8, { head: [-16, 14, 10], body: [-11, 14, 0] }],
        [2.6, {}],
      ],
      10,
    ),
  };
}

class Actor {
  private readonly stance: Pose;

  constructor(private readonly style: Pick<Style, 'stance' | 'carry' | 'isLeftBusy'>) {
    this.stance = { ...REST, ...style.stance };
  }

  idle(): Performance {
    // A loop of this length would get 15 frames per second; slow breathing needs only 8.
    return { ...this.loop(3, (turn) => this.breathing({}, turn)), framesPerSec: 8 };
  }

  /**
   * Lays small waves over any gesture. Arms and head lag behind the chest by 40 and 60 degrees of
   * phase, and the hips only sink below the given height, by at most 0.016.
   */
  breathing(gesture: Gesture, turn: number): Pose {
    const pose = this.pose(gesture);
    const {
      shift: [x, y, z],
      body: [lean, twist, tilt],
      head: [nod, ...gaze],
      cloth: [wind, flare],
    } = pose;
    const heave = ([yaw, pitch, ...rest]: ArmPose): ArmPose => [yaw, pitch + 2 * sin(turn - 40), ...rest];
    return {
      ...pose,
      shift: [x + 0.006 * cos(turn), y + 0.008 * (sin(turn) - 1), z],
      body: [lean - 1.6 * sin(turn), twist + cos(turn), tilt],
      head: [nod - 1.4 * sin(turn - 60), ...gaze],
      right: heave(pose.right),
      left: heave(pose.left),
      cloth: [wind + 3 + 2.5 * sin(turn + 90), flare],
    };
  }

  /** Calls `at` with the phase in degrees. */
  loop(duration: number, at: (turn: number) => Gesture): Performance {
    return {
      duration,
      framesPerSec: duration < 1 ? 36 : 15,
      at: (sec) => this.pose(at((360 * sec) / duration)),
    };
  }

  spin(gesture: Gesture): Performance {
    // Replaces any turn in the gesture itself.
    return this.loop(0.42, (turn) => ({ ...gesture, turn: [turn, 0] }));
  }

  play(gestures: readonly (readonly [sec: number, gesture: Gesture])[], framesPerSec = 20): Performance {
    // Every gesture is completed before blending, so a part that the next one omits moves back to
    // the stance. The last key sets the duration, so there must be at least one.
    const keys = gestures.map(([sec, gesture]): Key => [sec, this.pose(gesture)]);
    return { duration: keys.at(-1)![0], framesPerSec, at: (sec) => stepping(keys, sec) };
  }

  /** Winds up slowly, hits within a few frames, holds the follow-through and returns. */
  strike({ gather, hit, follow }: Move, hitSec: number, duration: number): Performance {
    // Without a follow-through, the swing goes 7 percent beyond the hit. The feet are taken from
    // the hit itself, or they would slide past their places.
    const [gathered, struck] = [this.pose(gather), this.pose(hit)];
    const past = follow
      ? this.pose(follow)
      : { ...blend(gathered, struck, 1.07), leftFoot: struck.leftFoot, rightFoot: struck.rightFoot };
    // Rounds to full turns: 360 stays 360, while 130 becomes 0. The hero thus returns to its
    // stance by the shortest way and does not unwind a spin.
    const whole = (degrees: number) => 360 * Math.round(degrees / 360);
    const home: Pose = { ...this.stance, turn: [whole(past.turn[0]), whole(past.turn[1])] };
    const after = (share: number) => hitSec + share * (duration - hitSec);
    // The windup ends 0.11 seconds before the hit, or at 62 percent of the time for hits before
    // about 0.29 seconds. An attack with its hit at 0.28 has its windup at 0.174.
    const gatherSec = Math.max(0.62 * hitSec, hitSec - 0.11);
    // A slow spell reaches its windup pose quickly and holds it while the spell grows.
    const gathering: [number, Gesture][] =
      gatherSec > 0.34
        ? [
            [0.26, blend(this.stance, gathered, 0.94)],
            [gatherSec, gathered],
          ]
        : [[gatherSec, gathered]];
    // A spin needs more time after the hit: half of the recovery instead of a fifth.
    const isTurning = home.turn.some(Boolean);
    const keys: [number, Gesture][] = [
      [0, {}],
      ...gathering,
      [hitSec, struck],
      [after(isTurning ? 0.5 : 0.2), past],
      [after(isTurning ? 0.62 : 0.45), blend(past, home, 0.08)],
      [duration, home],
    ];
    return this.play(keys, 36);
  }

  /** A foot on the ground moves backwards exactly as fast as the hero moves forwards. */
  stride({ speed, cycleSec, contact, lean, vigour }: Gait): Performance {
    // The distance covered while one foot is down: 3.45 * 0.66 * 0.32, or about 0.73 metres for a
    // run.
    const sweep = speed * cycleSec * contact;
    const foot = (turn: number): FootPose => {
      // The right foot is asked half a cycle ahead, up to 540 degrees, hence the remainder.
      const phase = (turn / 360) % 1;
      if (phase < contact)
        return [
          -0.01,
          0,
          sweep * (0.45 - phase / contact),
          38 * MathUtils.smoothstep(phase / contact, 0.55, 1),
        ];
      // In the air, the foot returns from -0.55 to 0.45 of the sweep. Height, position and tip
      // match the values on the ground at both ends, so the foot does not jump.
      const swing = (phase - contact) / (1 - contact);
      const forward = sweep * (MathUtils.smoothstep(swing, 0, 1) - 0.55) - 0.17 * vigour * sin(360 * swing);
      return [
        -0.01,
        0.3 * vigour * sin(180 * swing ** 0.75),
        forward,
        38 * (1 - swing) + 45 * vigour * sin(180 * swing) * (1 - swing),
      ];
    };
    const { carry } = this.style;
    return this.loop(cycleSec, (turn) => {
      // Lowest in the middle of each foot's contact, hence twice per cycle.
      const bounce = -cos(2 * turn - 360 * contact);
      // An arm that carries something only bobs by 3 degrees; a free one swings against the leg of
      // its side.
      const arm = (held: ArmPose | undefined, swing: number): ArmPose =>
        held
          ? [held[0], held[1] + 3 * bounce, held[2], held[3], held[4] + 3 * bounce]
          : [
              70 - 62 * swing * vigour,
              -66 + 24 * swing * swing * vigour,
              0.78 - 0.08 * swing,
              0,
              45 + 35 * swing,
            ];
      return {
        shift: [0.012 * sin(turn), -0.085 + 0.03 * bounce * vigour, 0.03],
        body: [lean, -13 * vigour * cos(turn), 2 * sin(turn)],
        head: [0.25 * lean, 0, 0],
        leftFoot: foot(turn),
        rightFoot: foot(turn + 180),
        right: arm(carry.right, cos(turn)),
        left: arm(carry.left, -cos(turn)),
        hold: carry.hold ?? [0],
        cloth: [(30 + 6 * sin(2 * turn)) * vigour, 0],
      };
    });
  }

  private pose({ free, ...gesture }: Gesture): Pose {
    // An explicit `left` wins, then `free` unless the hand is busy, then the stance. Complete
    // poses have no `free` and pass through unchanged.
    const left = gesture.left ?? (this.style.isLeftBusy ? undefined : free) ?? this.stance.left;
    return { ...this.stance, ...gesture, left };
  }
}

/** A foot that changes its position is lifted on the way. */
function stepping(keys: readonly Key[], sec: number): Pose {
  const [pose, before, after] = [sec, sec - 0.02, sec + 0.02].map((at) => poseAt(keys, at)) as [
    Pose,
    Pose,
    Pose,
  ];
  const lifted = (foot: 'leftFoot' | 'rightFoot'): FootPose => {
    const [out, up, forward, tip] = pose[foot];
    // Measures only movement along the ground, over 0.04 seconds. A foot that stays put gets no
    // lift, and 0.075 of movement already reaches the limit of 0.09.
    const way = Math.hypot(after[foot][0] - before[foot][0], after[foot][2] - before[foot][2]);
    return [out, up + Math.min(0.09, 1.2 * way), forward, tip];
  };
  return { ...pose, leftFoot: lifted('leftFoot'), rightFoot: lifted('rightFoot') };
}
