/*
 * Builds one inscribed slab and reuses it, flying flat or standing upright, for nearly all effects
 * of this hero. The shapes are made once when the module loads; the handlers in the exported style
 * only choose a shape, a motion and a size for each moment. Handlers pass a recoloured copy to the
 * stone shapes and the unchanged moment to the light effects.
 */
import {
  aroundBody,
  band,
  bodyOf,
  type Facets,
  placed,
  plate,
  spindle,
  upright,
} from '#client/effects/heroes/style/bodies';
import { body, burst, crown, guard, sparks, thread } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';

/** Dark stone, which is visible in front of water, pale floors and light. */
const STONE_HEX = 0x514d80;

/**
 * Four bars along the slab, alternately 0.26 and 0.16 wide, each 0.07 deep.
 */
const STROKES: Facets = [
  [0.2, 0.13],
  [0.38, 0.08],
  [0.56, 0.13],
  [0.74, 0.08],
].flatMap(([z, half]) =>
  plate([
    [-half!, z!, 1],
    [half!, z!, 1],
    [half!, z! + 0.07, 1],
    [-half!, z! + 0.07, 1],
  ]),
);
/** A slab, one metre long, with writing on both sides. */
const SLAB: Facets = [
  placed(
    spindle(
      [
        [0, 0],
        [0, 0.31],
        [0.85, 0.27],
        [1, 0.1],
        [1, 0],
      ],
      4,
    ),
    { turn: [0, 0, Math.PI / 4], size: [1, 0.4, 1] },
  ),
  placed(STROKES, { move: [0, 0.1, 0] }),
  placed(STROKES, { move: [0, -0.1, 0] }),
].flat();
const STELE = upright(SLAB);

/** Lightning whose tip points forward. */
const zigzag = (longM: number, wideM: number): Facets =>
  band(
    6,
    (t) => {
      // Rounding removes floating-point error before the parity test. At t = 0.5 the step is 3,
      // which is odd, so x is +wideM; at t = 1 it is 6, so x is -wideM.
      const x = wideM * (Math.round(6 * t) % 2 ? 1 : -1);
      const half = 0.13 * (0.25 + 0.75 * t);
      return [
        [x - half, 0, longM * (t - 1)],
        [x + half, 0, longM * (t - 1)],
      ];
    },
    1,
  );

/** Six steles, each connected to the next by a chain. */
const PRISON = bodyOf(
  aroundBody(6, placed(STELE, { size: [0.5, 1, 0.5], move: [0, 0, 0.8] })),
  aroundBody(
    6,
    band(6, (t) => {
      // A sixth of a turn at radius 0.8, the same radius as the steles, so each chain ends where
      // the next stele stands. Changing the number of steles means changing this angle too.
      const angle = (Math.PI / 3) * t;
      const [x, z] = [0.8 * Math.sin(angle), 0.8 * Math.cos(angle)];
      // The chain sags from 0.72 at its ends to 0.42 in the middle.
      const y = 0.72 - 0.3 * Math.sin(Math.PI * t);
      return [
        [x, y, z],
        [x, y + 0.08, z],
      ];
    }),
  ),
);
const WARDS = bodyOf(aroundBody(3, placed(STELE, { size: [1.2, 0.85, 1.2], move: [0, 0.35, 1] })));
const GREAT_STELE = bodyOf(placed(STELE, { size: [0.85, 1, 0.85] }));
const RUINS = bodyOf(
  aroundBody(7, placed(STELE, { size: [0.4, 0.4, 0.4], turn: [0.55, 0, 0.2], move: [0, -0.05, 0.6] })),
);

/**
 * The moment's own colour becomes the accent, read from the original before it is replaced.
 */
const ofStone = (moment: Moment): Moment => ({
  ...moment,
  colorHex: STONE_HEX,
  accentHex: moment.colorHex,
});

/** He uses steles as missiles, fences and shields, and lets them fall from the sky. */
export const KAZAR: HeroEffectStyle = {
  attack: { body: bodyOf(zigzag(1.1, 0.12)), size: 0.9, trail: { longM: 1.2, wideM: 0.2 } },
  skills: {
    Q: {
      figure: 'thunder',
      shot: {
        body: bodyOf(
          placed(SLAB, { size: [1.2, 1.2, 1.1] }),
          placed(zigzag(1.7, 0.25), { turn: [0, 0, 0.5] }),
        ),
        bodyHex: STONE_HEX,
        size: 1.1,
        trail: { longM: 2.6, wideM: 0.7 },
      },
    },
    W: {
      figure: 'chain',
      strike(moment) {
        const size = moment.radiusM;
        // Dividing by `size` keeps the product of size and height scale at 1.5: radius 3 gives
        // 0.5. The radius must not be zero.
        body(ofStone(moment), PRISON, 'rise', { size, heightScale: 1.5 / size, life: 1.5 });
        sparks(moment);
      },
    },
    E: {
      strike(moment) {
        thread(moment);
        burst(moment);
        guard(ofStone(moment), WARDS, 1.55);
      },
    },
    R: {
      figure: 'runes',
      // Adding 0.9 keeps the stele for that long after its fall: a fall of 0.6 gives a life of
      // 1.5.
      beforeHit: (moment, fallSec) =>
        body(ofStone(moment), GREAT_STELE, 'fall', { size: 4, yaw: 0, fallSec, life: fallSec + 0.9 }),
      strike(moment) {
        body(ofStone(moment), RUINS, 'rise', { size: moment.radiusM, heightScale: 0.8, life: 0.9 });
        crown(moment);
        sparks(moment);
      },
    },
  },
};
