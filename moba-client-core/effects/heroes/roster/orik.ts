import {
  aroundBody,
  band,
  bodyOf,
  placed,
  plate,
  spindle,
  upright,
} from '#client/effects/heroes/style/bodies';
import { body, burst, crown, guard, leapTrail, pillar, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';

/** Redder than his light, so that it is visible on pale stone and not mistaken for gold. */
const LAVA_HEX = 0xe2571a;
/** For his hammer and the doors of his furnace, and for the glow inside them. */
const IRON_HEX = 0x8a3a12;
const FIRE_HEX = 0xffd060;

const HAMMER = bodyOf(
  spindle(
    [
      [0.15, 0.03],
      [0.8, 0.03],
    ],
    4,
  ),
  placed(
    spindle(
      [
        [-0.26, 0],
        [-0.26, 0.17, 1],
        [0.26, 0.17, 1],
        [0.26, 0],
      ],
      4,
    ),
    { turn: [0, Math.PI / 2, 0], move: [0, 0, 0.88] },
  ),
);

/** A wave that rolls forward, with a jagged upper edge. */
const LAVA_WAVE = bodyOf(
  ...[0, 0.45].map((behind) =>
    band(
      10,
      (t) => {
        const angle = 1.2 * (2 * t - 1);
        const [x, z] = [0.75 * Math.sin(angle), 0.6 * Math.cos(angle) - 0.4 - behind];
        const tooth = Math.round(10 * t) % 2;
        return [
          [x, -1.05, z - 0.25],
          [1.1 * x, 0.15 * tooth - 0.35 - 0.5 * behind, z + 0.2 + 0.35 * tooth],
        ];
      },
      1,
    ),
  ),
);

/** A pointed rock, one metre high, with a molten tip. */
const CRAG = upright(
  spindle(
    [
      [-0.1, 0.2],
      [0.5, 0.15],
      [1, 0, 1],
    ],
    4,
  ),
);
/** Rocks that break out of the ground, highest in the middle. */
const RIDGE = bodyOf(
  ...[-0.9, -0.45, 0, 0.45, 0.9].map((x) =>
    placed(CRAG, {
      size: [1.3, 2 - Math.abs(x), 1.3],
      turn: [0.3, 0, -0.35 * x],
      move: [x, -1.15, -0.7 * Math.abs(x)],
    }),
  ),
  ...[-0.6, 0, 0.6].map((x) =>
    placed(CRAG, { size: 1.1, turn: [0.15, 0, -0.5 * x], move: [x, -1.15, -1.1] }),
  ),
);
const CRAGS = bodyOf(aroundBody(7, placed(CRAG, { turn: [0.35, 0, 0], move: [0, 0, 0.75] })));

const SLIT = plate([
  [-0.28, 0],
  [0.28, 0],
  [0.28, 0.09],
  [-0.28, 0.09],
]).map((corner) => ({ ...corner, glow: 1 }));
/** Four furnace doors with fire behind their slits. */
const DOORS = bodyOf(
  aroundBody(
    4,
    placed(
      [
        plate([
          [-0.44, 0],
          [0.44, 0],
          [0.44, 0.95],
          [0.25, 1.2],
          [-0.25, 1.2],
          [-0.44, 0.95],
        ]),
        ...[0.3, 0.55, 0.8].map((z) => placed(SLIT, { move: [0, 0.04, z] })),
        ...[0.3, 0.55, 0.8].map((z) => placed(SLIT, { move: [0, -0.04, z] })),
      ].flat(),
      { turn: [-Math.PI / 2, 0, 0], move: [0, 0.35, 1] },
    ),
  ),
);

const shutDoors = (moment: Moment) =>
  guard({ ...moment, colorHex: IRON_HEX, accentHex: FIRE_HEX }, DOORS, 1.45);

const molten = (moment: Moment): Moment => ({ ...moment, colorHex: LAVA_HEX });

/**
 * A smith. He sends waves of molten rock and ridges through the ground, and the doors of his furnace are his
 * shield.
 */
export const ORIK: HeroEffectStyle = {
  swing: HAMMER,
  swingHex: IRON_HEX,
  skills: {
    Q: { figure: 'flame', shot: { body: LAVA_WAVE, bodyHex: LAVA_HEX, trail: { longM: 2, wideM: 1.1 } } },
    W: {
      figure: 'flame',
      strike(moment) {
        leapTrail(moment, 2.2);
        body(molten(moment), CRAGS, 'rise', { size: moment.radiusM, heightScale: 0.36, life: 0.8 });
        shutDoors(moment);
        sparks(moment);
      },
      shieldAlly: shutDoors,
    },
    E: {
      strike(moment) {
        shutDoors(moment);
        pillar(moment, 0.7, 0.45);
        sparks(moment);
      },
    },
    R: {
      figure: 'rift',
      shot: { body: RIDGE, bodyHex: LAVA_HEX, trail: { longM: 5, wideM: 1.8 } },
      release: (moment) => crown({ ...moment, radiusM: 2.2 }),
      missileHit(moment) {
        body(molten(moment), CRAGS, 'rise', { size: 1.7, heightScale: 1.2, life: 1 });
        burst(moment, 2.2);
        sparks(moment);
      },
    },
  },
};
