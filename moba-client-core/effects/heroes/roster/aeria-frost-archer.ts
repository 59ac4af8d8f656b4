import {
  aroundBody,
  aroundWay,
  bodyOf,
  type Facets,
  placed,
  plate,
  spindle,
  upright,
} from '#client/effects/heroes/style/bodies';
import { body, crown, muzzle, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle } from '#client/effects/heroes/style/hero-effect-style';

const SHAFT = spindle(
  [
    [-0.75, 0.035],
    [0.3, 0.035],
  ],
  4,
);
const HEAD = plate([
  [0, 0.85, 1],
  [-0.17, 0.22, 0.72],
  [0, 0.32, 0.72],
  [0.17, 0.22, 0.72],
]);
const FEATHER = plate([
  [0.02, -0.4],
  [0.17, -0.62],
  [0.17, -0.95],
  [0.02, -0.75],
]);
/** Narrow, with a wide head and three feathers, so that it is recognisable as an arrow from above. */
const ARROW: Facets = [
  SHAFT,
  HEAD,
  placed(HEAD, { turn: [0, 0, Math.PI / 2] }),
  aroundWay(3, FEATHER),
].flat();

const ICE_FEATHER = bodyOf(
  plate([
    [0, 0.95, 0.95],
    [-0.2, 0.35],
    [-0.16, -0.5],
    [0, -0.8],
    [0.16, -0.5],
    [0.2, 0.35],
  ]),
  placed(SHAFT, { size: [0.8, 0.8, 1.2] }),
);

/** Two blades of wind that wind around the arrow. */
const GUST = bodyOf(
  ARROW,
  aroundWay(
    2,
    plate([
      [0.2, 0.5],
      [0.55, 0.1],
      [0.62, -0.5],
      [0.25, -0.1],
    ]),
  ),
);

/** A star with four long points, carried by an arrow. */
const STAR = bodyOf(
  placed(ARROW, { size: 1.3 }),
  aroundWay(
    4,
    plate([
      [0.08, 0.5],
      [0.95, 0.1, 0.6],
      [0.08, -0.3, 0.6],
    ]),
  ),
);

const SHARD = upright(
  spindle(
    [
      [-0.35, 0],
      [0, 0.11],
      [0.5, 0, 0.95],
    ],
    4,
  ),
);
const SHARDS = bodyOf(aroundBody(5, placed(SHARD, { move: [0, 1.2, 0.95] })));

/** A frost archer. Every shot is an arrow, and each skill's arrow has its own outline. */
export const AERIA_FROST_ARCHER: HeroEffectStyle = {
  attack: { body: bodyOf(ARROW), size: 0.85, trail: { longM: 1.6, wideM: 0.14 } },
  skills: {
    // Ice shards circle around her while she concentrates.
    Q: { strike: (moment) => body(moment, SHARDS, 'guard', { life: 1.5 }) },
    W: {
      shot: { body: ICE_FEATHER, trail: { longM: 2.2, wideM: 0.3 } },
      release: (moment) => sparks(moment, true),
    },
    E: { figure: 'wind', shot: { body: GUST, spin: 3, trail: { longM: 2.6, wideM: 0.7 } } },
    R: {
      shot: { body: STAR, size: 1.35, spin: 0.7, trail: { longM: 8, wideM: 0.9 } },
      release(moment) {
        muzzle(moment, 1.5, 0.2);
        crown({ ...moment, radiusM: 2 });
      },
    },
  },
};
