import { aroundBody, bodyOf, crescent, placed, plate, upright } from '#client/effects/heroes/style/bodies';
import { accented, body, crown, leapTrail, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle } from '#client/effects/heroes/style/hero-effect-style';

/** Dark ink is visible in front of water, stone and light, because no other effect is dark. */
const INK_HEX = 0x12353f;
const LOTUS_HEX = 0x2fa79b;

const PETAL = plate([
  [0, 0.1],
  [-0.2, 0.5],
  [-0.13, 0.8],
  [0, 1.05, 1],
  [0.13, 0.8],
  [0.2, 0.5],
]);
/** A brush stroke with three drops. */
const STROKE = bodyOf(
  placed(PETAL, { size: [0.45, 1, 1] }),
  ...[0.25, 0.45, 0.6].map((turn, k) =>
    placed(PETAL, { size: 0.26 - 0.05 * k, move: [0.75 * Math.sin(turn), 0, 0.75 * Math.cos(turn)] }),
  ),
);

/** A wide crescent of ink, followed by a thin one. */
const BLADE_WAVE = bodyOf(
  placed(crescent(0.85, 0.42, 1.25), { move: [0, 0, -0.4] }),
  placed(crescent(0.7, 0.14, 1), { move: [0, 0, -0.85] }),
  placed(crescent(0.6, 0.3, 1), { turn: [0, 0, Math.PI / 2], move: [0, 0, -0.2] }),
);

const MOON = bodyOf(crescent(1, 0.62, 1.9));

/** One metre high, with its tip up. */
const JIAN = upright(
  [
    plate([
      [0, 1, 1],
      [-0.05, 0.85],
      [-0.05, 0.2],
      [0.05, 0.2],
      [0.05, 0.85],
    ]),
    plate([
      [-0.13, 0.16],
      [0.13, 0.16],
      [0.13, 0.2],
      [-0.13, 0.2],
    ]),
    plate([
      [-0.03, 0],
      [0.03, 0],
      [0.03, 0.16],
      [-0.03, 0.16],
    ]),
  ].flat(),
);
/** One sword each for himself, the moon and his shadow. */
const THREE_SWORDS = bodyOf(
  aroundBody(3, placed([JIAN, placed(JIAN, { turn: [0, Math.PI / 2, 0] })].flat(), { move: [0, 0, 0.72] })),
);

const LOTUS = bodyOf(
  aroundBody(8, placed(PETAL, { turn: [-0.3, 0, 0] })),
  placed(aroundBody(6, placed(PETAL, { turn: [-0.85, 0, 0] })), { turn: [0, 0.4, 0], size: 0.72 }),
);
const FALLEN_SWORD = bodyOf(placed(JIAN, { turn: [Math.PI, 0, 0], move: [0, 1, 0] }));

/**
 * A poet with a sword. His effects are a moon, strokes of ink, two shadows that fight with him, and a lotus.
 */
export const LIBAI: HeroEffectStyle = {
  swing: STROKE,
  swingHex: INK_HEX,
  skills: {
    Q: {
      figure: 'ink',
      strike(moment) {
        leapTrail(moment, 1.8);
        body(accented(moment), MOON, 'burst', { size: 0.85 * moment.radiusM, liftM: 0.35, life: 0.7 });
        sparks(moment);
      },
    },
    W: {
      figure: 'ink',
      shot: { body: BLADE_WAVE, bodyHex: INK_HEX, size: 1.15, trail: { longM: 2.4, wideM: 0.8 } },
    },
    E: {
      figure: 'ink',
      strike(moment) {
        const inked = { ...moment, colorHex: INK_HEX, accentHex: moment.colorHex };
        const size = moment.radiusM;
        body(inked, THREE_SWORDS, 'whirl', { size, heightScale: 2.5 / size, life: 0.8 });
        sparks(moment);
      },
    },
    R: {
      figure: 'lotus',
      strike(moment) {
        body({ ...moment, colorHex: LOTUS_HEX }, LOTUS, 'rise', {
          size: moment.radiusM,
          heightScale: 0.8,
          life: 1.2,
        });
        body(accented(moment), FALLEN_SWORD, 'fall', { size: 3.6, life: 0.8 });
        crown(moment);
        sparks(moment);
      },
    },
  },
};
