/*
 * Holds a table, keyed by hero id, of the gestures and moves that set one hero's bearing and
 * fighting apart from another's. Shared stances and arm poses come first, then the table combines
 * them with moves from './moves', often by spreading a move and replacing one of its phases:
 * gather, hit or follow. A spread is shallow and the later entry wins, so a channel such as `body`
 * or `right` is replaced as a whole tuple, never number by number. The order inside a literal
 * therefore matters. Everything here is plain data in the units of './pose', mostly degrees and
 * metres.
 */
import {
  ASCEND,
  BACKSLASH,
  BRACE,
  bowShot,
  CHOP,
  COILED,
  DASH_CUT,
  FLING,
  GLIDE,
  GROUND_POUND,
  gunShot,
  KNEEL,
  LEAP,
  LEAP_CHOP,
  LEFT_PUNCH,
  LUNGE,
  type Move,
  PIROUETTE,
  PLANT,
  POINT,
  RAISE,
  RIGHT_PUNCH,
  RISING_CUT,
  ROAR,
  SHIELD_RUSH,
  SLASH,
  SOMERSAULT,
  SPREAD_BLADE,
  SUMMON,
  SWEEP,
  THRUST,
  twoHanded,
  WARD,
  WHIRL,
} from './moves';
import type { ArmPose, Gesture } from './pose';

/**
 * The fixed length makes the compiler reject a list with three or five entries. Position carries
 * meaning: in `attacks` the last place belongs to the critical hit, so reordering the entries
 * changes which move that is.
 */
type Four<T> = readonly [T, T, T, T];

/** How a hero stands, runs and fights. */
export interface Style {
  /**
   * The base that the hero's other gestures differ from, so a change here also shows in each
   * channel they leave out. It may itself be partial: the stance of 'kazar' names neither foot.
   */
  stance: Gesture;
  /** Arms while running; an arm that is not given swings. */
  carry: Gesture;
  /** The pose of the hero's poster. */
  flourish: Gesture;
  /** Replaces the flourish of heroes who need an arrow for it. */
  triumph?: Gesture;
  /** Three attacks in turn, then the critical one. */
  attacks: Four<Move>;
  /** A gesture instead of a move is held while the hero spins. */
  casts: Four<Move | Gesture>;
  /** A hand whose shield or gun stays level, however the forearm moves. */
  level?: 'Left' | 'Right';
  /** The left hand has a task and does not help to keep the balance. */
  isLeftBusy?: boolean;
  /** Distance along the weapon at which the left hand holds it, in metres. */
  secondGrip?: number;
}

/**
 * The solver places feet from their rest position, not from the hips, so lowering the hips by 7.5
 * cm bends the knees while both feet stay on the ground. The feet are 24 cm apart from front to
 * back. The outward offset also turns the toes: 0.17 gives 6 + 130 * 0.17 = 28.1 degrees, capped
 * at 28, before the body's twist is added.
 */
const WIDE: Gesture = {
  shift: [-0.015, -0.075, 0],
  leftFoot: [0.17, 0, 0.12, 0],
  rightFoot: [0.16, 0, -0.12, 0],
};
/**
 * The hips move 5 cm to the right, over the rear foot, which frees the left one to rest on its
 * toes. Its tip of 16 degrees makes the solver raise the ankle by 0.12 * sin(16°), about 3.3 cm,
 * so `up` stays 0. The head is not added to the body: it faces 6 degrees to the right although the
 * chest is twisted by 16.
 */
const POISED: Gesture = {
  shift: [-0.05, -0.02, 0],
  body: [-5, -16, -7],
  head: [3, -6, 6],
  leftFoot: [0.07, 0, 0.16, 16],
  rightFoot: [-0.01, 0, -0.04, 0],
};

/**
 * A pitch below -90 passes straight down and reverses the yaw, so the hand ends slightly outside
 * and behind the shoulder. Yaw 110 with pitch -80 would reach the same point, but the solver
 * derives the elbow's direction from pitch - 90 and would then push it inwards instead of
 * outwards.
 */
const ON_HIP: ArmPose = [-70, -100, 0.6, 180, 0];
/**
 * No weapon is held in this hand, so the last two numbers aim the thumb: outwards and a little up.
 */
const PALM_UP: ArmPose = [30, -48, 0.72, 100, 10];
/**
 * An aim pitch of 86 leaves the staff 4 degrees from upright.
 */
const STAFF: ArmPose = [42, -36, 0.76, 30, 86];
/**
 * The arm is lower and straighter than in `STAFF`, and the staff tips forward to 42 degrees above
 * the horizontal.
 */
const STAFF_RUN: ArmPose = [75, -62, 0.9, 10, 42];
/**
 * A yaw above 90 puts the hand behind the shoulder, and the reach of 0.96 keeps the arm almost
 * straight. The weapon points backwards and 8 degrees down.
 */
const TRAILING: ArmPose = [125, -52, 0.96, 160, -8];
/**
 * An aim pitch of 140 goes past the vertical, so the weapon points backwards over the shoulder, 40
 * degrees above the horizontal. Being past the vertical also reverses the aim yaw: -30 leans the
 * weapon outwards.
 */
const SHOULDERED: ArmPose = [40, -42, 0.62, -30, 140];
/**
 * With a level grip the solver ignores the forearm and turns the hand by the aim alone, so the 88
 * is what keeps the shield upright.
 */
const SHIELD: ArmPose = [36, -52, 0.74, 24, 88];

/**
 * `satisfies` checks the fields but keeps `stance` and `carry` as present. An annotation of
 * `Partial<Style>` would make them optional, and an entry that spreads this without its own would
 * no longer be a `Style`. Both arms are given in `carry`, so neither swings.
 */
const SHIELD_BEARER = {
  stance: { ...WIDE, body: [5, -14, 0], right: [62, -62, 0.86, 66, 50], left: SHIELD },
  carry: { right: [85, -58, 0.85, 35, 28], left: [15, -42, 0.7, 22, 86] },
  level: 'Left',
  isLeftBusy: true,
} satisfies Partial<Style>;

/**
 * The feet do not follow the hips, so they need their own height: 0.5 against 0.3 for the hips
 * pulls the legs up by 20 cm. The hips move back while the left foot stays in front. These
 * channels must come after `...LEAP` to replace its own.
 */
const BACK_LEAP: Gesture = {
  ...LEAP,
  shift: [0, 0.3, -0.2],
  leftFoot: [0.03, 0.5, 0.3, 10],
  rightFoot: [0.03, 0.5, -0.05, 40],
};

/**
 * Turns are interpolated as plain numbers, so 720 means two full spins and a flip from -150 to
 * -360 continues the same way; multiples of 360 end at the original facing. Spin adds to the
 * body's twist: 'valeria_hex_sheriff' has 56 - 62 in her flourish, which leaves the chest at -6
 * degrees and the head at 22 - 62 = -40. `secondGrip` is signed along the weapon's aim: 0.4 puts
 * the left hand ahead of the right one, -0.17 behind it. A repeated id would silently replace the
 * earlier entry.
 */
export const STYLES: ReadonlyMap<string, Style> = new Map<string, Style>([
  [
    'pk_jianxian',
    {
      stance: {
        ...WIDE,
        body: [-5, -18, -3],
        head: [6, -6, 2],
        right: SHOULDERED,
        left: [80, -74, 0.9, 0, 10],
      },
      carry: { right: SHOULDERED },
      flourish: {
        ...WIDE,
        body: [-6, -14, -4],
        head: [5, -14, 0],
        right: [72, -22, 0.95, 82, 52],
        left: ON_HIP,
        cloth: [12, 6],
      },
      attacks: [twoHanded(SLASH), twoHanded(BACKSLASH), twoHanded(CHOP), twoHanded(LEAP_CHOP)],
      casts: [RAISE, WARD, SPREAD_BLADE, twoHanded({ ...LEAP_CHOP, gather: { ...RAISE.hit, ...LEAP } })],
      secondGrip: -0.17,
    },
  ],
  [
    'libai',
    {
      stance: { ...POISED, right: [70, -66, 0.94, 50, 40], left: PALM_UP },
      carry: { right: TRAILING, left: PALM_UP },
      flourish: {
        ...POISED,
        body: [-14, 20, 6],
        head: [-24, 25, 0],
        right: [95, -40, 1, 100, -22],
        left: [35, 28, 0.85, 110, 10],
        cloth: [14, 6],
      },
      attacks: [THRUST, BACKSLASH, SLASH, RISING_CUT],
      casts: [
        DASH_CUT,
        { ...BACKSLASH, gather: { ...BACKSLASH.gather, turn: [40, 0] } },
        WHIRL,
        { ...WHIRL, hit: { ...WHIRL.hit, ...LEAP }, follow: { ...DASH_CUT.follow, turn: [360, 0] } },
      ],
    },
  ],
  [
    'lan_zephyr',
    {
      stance: {
        ...WIDE,
        body: [5, -24, 0],
        head: [5, 0, 0],
        right: [62, -60, 0.95, 48, -22],
        left: [20, -66, 0.72, 0, 30],
      },
      carry: { right: TRAILING },
      flourish: {
        ...LUNGE,
        body: [8, -50, 0],
        right: [130, 66, 0.95, -2, 0],
        left: [-8, 0, 0.95, 0, 80],
        turn: [42, 0],
        head: [4, -25, 0],
        cloth: [20, 4],
      },
      attacks: [SLASH, BACKSLASH, twoHanded(CHOP), WHIRL],
      casts: [THRUST, RISING_CUT, DASH_CUT, twoHanded(LEAP_CHOP)],
      secondGrip: -0.12,
    },
  ],
  [
    'wukong_jade',
    {
      stance: {
        ...WIDE,
        shift: [0, -0.13, 0],
        body: [12, -22, 0],
        head: [0, 6, 7],
        right: [30, -64, 0.86, -62, 26],
        hold: [1],
      },
      carry: { right: [30, -62, 0.82, -66, 28], hold: [1] },
      flourish: {
        shift: [-0.06, -0.05, 0],
        body: [8, -20, -6],
        head: [-4, 14, 10],
        leftFoot: [-0.04, 0.46, 0.2, 45],
        right: [50, -62, 0.9, -80, 22],
        hold: [1],
      },
      attacks: [twoHanded(SLASH), twoHanded(THRUST), twoHanded(CHOP), twoHanded(LEAP_CHOP)],
      casts: [
        twoHanded(LEAP_CHOP),
        {
          gather: COILED,
          hit: { ...BACK_LEAP, turn: [0, -150] },
          follow: { shift: [0, -0.3, 0], turn: [0, -360] },
        },
        SOMERSAULT,
        twoHanded({ ...WHIRL, follow: { ...WHIRL.follow, turn: [720, 0] } }),
      ],
      secondGrip: 0.4,
    },
  ],
  [
    'vagner',
    {
      stance: {
        ...WIDE,
        shift: [0, -0.04, 0],
        body: [0, -10, 0],
        right: [60, -68, 0.92, 20, 70],
        left: PALM_UP,
      },
      carry: { right: STAFF_RUN, left: PALM_UP },
      flourish: {
        ...WIDE,
        body: [-6, -25, 0],
        head: [-8, 10, 0],
        right: [60, -68, 0.92, 20, 70],
        left: [15, 18, 0.95, 100, 10],
        cloth: [10, 8],
      },
      attacks: [FLING, POINT, SWEEP, THRUST],
      casts: [
        FLING,
        WARD,
        PLANT,
        {
          ...ASCEND,
          gather: { ...ASCEND.hit },
          hit: { ...ASCEND.gather, shift: [0, -0.3, 0], cloth: [0, 30] },
        },
      ],
    },
  ],
  [
    'lyra',
    {
      stance: { ...POISED, right: [72, -60, 0.92, 55, 5], left: PALM_UP },
      carry: { right: TRAILING, left: PALM_UP },
      flourish: {
        ...ASCEND.hit,
        body: [-8, 15, 6],
        head: [-10, 18, 6],
        right: [85, -25, 1, 90, 10],
        left: [45, 32, 0.9, 120, 10],
      },
      attacks: [POINT, SWEEP, FLING, PIROUETTE],
      casts: [POINT, PIROUETTE, SUMMON, ASCEND],
    },
  ],
  [
    'kazar',
    {
      stance: {
        shift: [0, -0.025, 0],
        body: [3, -8, 0],
        head: [4, 0, 0],
        right: STAFF,
        left: [-28, -38, 0.52, -20, 80],
      },
      carry: { right: STAFF_RUN },
      flourish: {
        ...RAISE.hit,
        head: [-6, 0, 0],
        right: [55, 20, 0.95, 30, 84],
        left: [10, 0, 0.95, -60, 50],
      },
      attacks: [FLING, POINT, SWEEP, PLANT],
      casts: [FLING, PLANT, { gather: FLING.hit, hit: WARD.hit }, SUMMON],
    },
  ],
  [
    'vespera',
    {
      stance: { ...POISED, head: [-3, 8, 5], right: STAFF, left: [48, -52, 0.78, 110, 20] },
      carry: { right: STAFF_RUN },
      flourish: {
        ...POISED,
        body: [-8, 22, -6],
        head: [-4, -6, 8],
        right: [75, -12, 0.95, 60, 76],
        left: [62, -8, 0.72, 120, 20],
        cloth: [8, 8],
      },
      attacks: [SWEEP, POINT, FLING, PIROUETTE],
      casts: [POINT, GLIDE, SWEEP, { ...SUMMON, gather: { ...SUMMON.gather, turn: [-40, 0] } }],
    },
  ],
  [
    'aeria_frost_archer',
    {
      stance: { ...POISED, body: [-2, -20, -3], right: [75, -70, 0.94, 0, 5], left: [45, -70, 0.94, 10, 40] },
      carry: { left: [65, -58, 0.88, 5, 42] },
      flourish: { ...bowShot(24, WIDE).hit, turn: [50, 0], cloth: [14, 4] },
      triumph: { ...POISED, head: [-14, 14, 4], right: ON_HIP, left: [50, 52, 1, 20, 100], cloth: [14, 4] },
      attacks: [bowShot(0), bowShot(3, COILED), bowShot(-2), bowShot(4, LUNGE)],
      casts: [
        { gather: COILED, hit: { ...bowShot(50).hit, cloth: [0, 16] } },
        bowShot(10, WIDE),
        bowShot(0, LUNGE),
        bowShot(8, KNEEL),
      ],
      isLeftBusy: true,
    },
  ],
  [
    'valeria_hex_sheriff',
    {
      stance: { ...POISED, leftFoot: [0.1, 0, 0.12, 0], right: [42, -40, 0.58, -22, 118], left: ON_HIP },
      carry: { right: [20, -62, 0.72, -52, 28], hold: [1] },
      flourish: {
        ...WIDE,
        body: [-4, 56, 0],
        head: [4, 22, -5],
        right: [10, 2, 1, 8, 4],
        left: ON_HIP,
        turn: [-62, 0],
        cloth: [12, 4],
      },
      attacks: [gunShot(12), gunShot(15, COILED), gunShot(10), gunShot(26, WIDE)],
      casts: [
        gunShot(28, { ...LUNGE, shift: [0, -0.2, 0.06] }),
        SWEEP,
        { ...gunShot(30), follow: gunShot(30, BACK_LEAP).follow },
        gunShot(34, KNEEL),
      ],
      level: 'Right',
      secondGrip: 0.3,
    },
  ],
  [
    'agis',
    {
      stance: {
        ...WIDE,
        shift: [0, -0.1, 0],
        body: [10, -8, 0],
        right: [62, -56, 0.88, -20, 25],
        left: [58, -54, 0.86, -20, 25],
      },
      carry: {},
      flourish: {
        ...WIDE,
        body: [-8, 0, 0],
        head: [-8, 0, 0],
        right: [88, 38, 0.72, 180, 20],
        left: [88, 38, 0.72, 180, 20],
      },
      attacks: [
        RIGHT_PUNCH,
        LEFT_PUNCH,
        { ...RISING_CUT, follow: { ...RISING_CUT.hit, right: [0, 55, 0.9, 0, 140] } },
        GROUND_POUND,
      ],
      casts: [
        { ...RIGHT_PUNCH, follow: { ...RIGHT_PUNCH.hit, body: [4, 55, 0] } },
        {
          gather: ROAR.hit,
          hit: {
            ...BRACE.hit,
            body: [18, 0, 0],
            right: [-35, 5, 0.6, -90, 30],
            left: [-35, 5, 0.66, -90, 30],
          },
        },
        GROUND_POUND,
        {
          gather: ROAR.gather,
          hit: { ...ROAR.hit, right: [70, 55, 1, 180, 20], left: [70, 55, 1, 180, 20] },
        },
      ],
    },
  ],
  [
    'orik',
    {
      ...SHIELD_BEARER,
      stance: { ...SHIELD_BEARER.stance, right: [42, -34, 0.6, -26, 132] },
      flourish: {
        ...WIDE,
        body: [-10, 10, 0],
        head: [-12, 0, 0],
        right: [60, 55, 0.95, 40, 82],
        left: SHIELD,
      },
      attacks: [CHOP, SLASH, BACKSLASH, LEAP_CHOP],
      casts: [
        { ...RISING_CUT, follow: { ...RISING_CUT.hit, right: [0, 50, 1, 0, 75] } },
        { ...LEAP_CHOP, gather: { ...LEAP_CHOP.gather, left: [10, 20, 0.8, 10, 110] } },
        BRACE,
        { ...LEAP_CHOP, gather: { ...CHOP.gather, body: [-28, -35, 0] } },
      ],
    },
  ],
  [
    'kazim',
    {
      ...SHIELD_BEARER,
      flourish: {
        ...BRACE.hit,
        ...WIDE,
        body: [4, -26, 0],
        head: [0, 0, 0],
        left: [0, -35, 0.8, 12, 90],
        right: [85, 30, 0.8, 30, 70],
      },
      attacks: [
        SLASH,
        CHOP,
        { gather: BRACE.gather, hit: { ...BRACE.hit, ...LUNGE, left: [-10, -4, 1, 0, 90] } },
        WHIRL,
      ],
      casts: [CHOP, SHIELD_RUSH, LEAP_CHOP, ROAR],
    },
  ],
]);
