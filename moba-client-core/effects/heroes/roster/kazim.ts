import { aroundBody, bodyOf, placed, plate, spindle } from '#client/effects/heroes/style/bodies';
import { body, crown, guard, leapTrail, pillar, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';

/** An upright tower shield, one metre high, that faces forward. It has a golden boss and a ridge. */
const SHIELD = [
  placed(
    plate([
      [0, 0],
      [-0.32, 0.22],
      [-0.36, 0.85],
      [0, 1, 0.9],
      [0.36, 0.85],
      [0.32, 0.22],
    ]),
    { turn: [-Math.PI / 2, 0, 0] },
  ),
  placed(
    spindle(
      [
        [0, 0.17, 0.8],
        [0.14, 0, 1],
      ],
      6,
    ),
    { move: [0, 0.56, 0] },
  ),
].flat();

/** Lies with its tip forward, in the direction of the attack. */
const BASH = bodyOf(placed(SHIELD, { size: [1, 0.7, 1], turn: [-Math.PI / 2, 0, 0], move: [0, 0, 1.1] }));
const GUARDS = bodyOf(aroundBody(4, placed(SHIELD, { size: [1.1, 1.1, 1], move: [0, 0.2, 1] })));
const RING = bodyOf(aroundBody(7, placed(SHIELD, { turn: [0.25, 0, 0], move: [0, 0, 0.78] })));
const GATES = bodyOf(aroundBody(4, placed(SHIELD, { size: [0.55, 1, 0.6], move: [0, 0, 0.78] })));
/** Three side by side, with the middle one in front. */
const WALL = bodyOf(
  placed(SHIELD, { move: [0, 0, 0.55] }),
  placed(SHIELD, { size: 0.9, turn: [0, 0.9, 0], move: [0.55, 0, 0.2] }),
  placed(SHIELD, { size: 0.9, turn: [0, -0.9, 0], move: [-0.55, 0, 0.2] }),
);

const SPLINTER = spindle(
  [
    [-0.6, 0],
    [-0.1, 0.22],
    [0.75, 0, 0.95],
  ],
  4,
);
/** Broken rock that is pushed through the ground. */
const FURROW = bodyOf(
  placed(SPLINTER, { move: [0, -0.6, 0.2] }),
  placed(SPLINTER, { size: 0.75, turn: [0, 0.55, 0], move: [0.3, -0.7, -0.2] }),
  placed(SPLINTER, { size: 0.75, turn: [0, -0.55, 0], move: [-0.3, -0.7, -0.2] }),
);

/** Darker than the light of his effects, which is hard to see on pale stone. */
const GOLD_HEX = 0xbd6a0a;
const gilded = (moment: Moment): Moment => ({ ...moment, colorHex: GOLD_HEX, accentHex: 0xffdf8a });

/** A desert guardian. All his skills leave tower shields where they hit. */
export const KAZIM: HeroEffectStyle = {
  swing: BASH,
  swingHex: GOLD_HEX,
  skills: {
    Q: {
      figure: 'rift',
      shot: { body: FURROW, bodyHex: GOLD_HEX, size: 1.2, trail: { longM: 1.8, wideM: 0.6 } },
    },
    W: {
      figure: 'plates',
      strike(moment) {
        leapTrail(moment, 0.3);
        body(gilded(moment), WALL, 'rise', { size: moment.radiusM, heightScale: 1, life: 0.8 });
        sparks(moment);
      },
    },
    E: {
      figure: 'sun',
      strike(moment) {
        leapTrail(moment, 2.6);
        body(gilded(moment), RING, 'rise', { size: moment.radiusM, heightScale: 0.4, life: 0.8 });
        guard(gilded(moment), GUARDS, 1.45);
        sparks(moment);
      },
    },
    R: {
      figure: 'rift',
      strike(moment) {
        body(gilded(moment), GATES, 'fall', { size: moment.radiusM, heightScale: 0.75, life: 1.1 });
        guard(gilded(moment), GUARDS, 1.45);
        crown(moment);
        pillar(moment, 0.18);
        sparks(moment);
      },
    },
  },
};
