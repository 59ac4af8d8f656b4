import { aroundBody, band, bodyOf, placed, spindle, upright } from '#client/effects/heroes/style/bodies';
import { accented, body, burst, crown, leapTrail, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';

/** Two metres long, with a golden cap at each end. */
const STAFF = spindle([
  [-1, 0],
  [-1, 0.065, 0.82],
  [-0.78, 0.065, 0.82],
  [-0.78, 0.038],
  [0.78, 0.038],
  [0.78, 0.065, 0.82],
  [1, 0.065, 0.82],
  [1, 0],
]);
const UPRIGHT_STAFF = upright(placed(STAFF, { move: [0, 0, 1] }));
const FALLING_STAFF = bodyOf(UPRIGHT_STAFF);

/** The streak of air behind one end of the staff. */
const WAKE = band(
  8,
  (t) => {
    const angle = -1.5 * (1 - t);
    const [x, z] = [Math.sin(angle), Math.cos(angle)];
    const inner = 1 - 0.3 * t;
    return [
      [inner * x, 0, inner * z],
      [x, 0, z],
    ];
  },
  0.72,
);
const WHEEL = bodyOf(placed(STAFF, { size: [0.6, 0.6, 1] }), aroundBody(2, WAKE));

/** A simple figure of himself with the staff in his hand. */
const MONKEY = [
  upright(
    spindle(
      [
        [0, 0.3],
        [0.7, 0.2],
        [1.2, 0.34, 0.8],
        [1.4, 0.1],
        [1.5, 0.2, 0.8],
        [1.75, 0.17, 0.9],
        [1.9, 0],
      ],
      6,
    ),
  ),
  placed(UPRIGHT_STAFF, { size: [1, 1.1, 1], move: [0.5, 0, 0.1] }),
].flat();
const DOUBLE = bodyOf(MONKEY);
const DOUBLES = bodyOf(aroundBody(3, placed(MONKEY, { move: [0, 0, 1.7] })));

const BALL = spindle(
  [
    [-1, 0],
    [-0.7, 0.7],
    [0, 1, 0.7],
    [0.7, 0.7, 0.78],
    [1, 0, 0.82],
  ],
  8,
);
/** Three round puffs side by side, with the middle one in front. */
const PUFF = [
  placed(BALL, { size: 0.2, move: [0, 0.12, 0.06] }),
  placed(BALL, { size: 0.15, move: [0.22, 0.08, -0.02] }),
  placed(BALL, { size: 0.13, move: [-0.2, 0.08, -0.04] }),
].flat();
/** Clouds that roll outward. */
const CLOUD = bodyOf(aroundBody(6, placed(PUFF, { size: [1, 0.7, 1], move: [0, 0, 0.7] })));

/** Darker than his light, which is nearly white in sunlight. */
const GOLD_HEX = 0xe0861a;
const gilded = (moment: Moment): Moment => ({ ...moment, colorHex: GOLD_HEX, accentHex: moment.colorHex });

/** The monkey king: a staff that grows, a double made of jade, and a cloud that he rides. */
export const WUKONG_JADE: HeroEffectStyle = {
  swing: bodyOf(placed(STAFF, { size: [1, 1, 0.75], move: [0, 0, 0.4] })),
  swingHex: GOLD_HEX,
  skills: {
    Q: {
      strike(moment) {
        body(gilded(moment), FALLING_STAFF, 'fall', { size: 1.5, life: 0.5 });
        burst(moment);
        sparks(moment);
      },
    },
    W: {
      figure: 'wind',
      release: (moment) => body(accented(moment), DOUBLE, 'rise', { life: 1.3 }),
      strike(moment) {
        body(accented(moment), DOUBLES, 'rise', { life: 0.9 });
        sparks(moment);
      },
    },
    E: {
      figure: 'sun',
      strike(moment) {
        leapTrail(moment, 2.4);
        body(gilded(moment), CLOUD, 'burst', { size: 0.9 * moment.radiusM, life: 0.6 });
        sparks(moment);
      },
    },
    R: {
      figure: 'staff',
      strike(moment) {
        body(gilded(moment), WHEEL, 'whirl', { size: moment.radiusM, liftM: 1.1, life: 1 });
        crown(moment);
        sparks(moment);
      },
    },
  },
};
