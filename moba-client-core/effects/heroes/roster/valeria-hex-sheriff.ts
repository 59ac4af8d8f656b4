import {
  aroundBody,
  aroundWay,
  bodyOf,
  placed,
  plate,
  spindle,
  upright,
} from '#client/effects/heroes/style/bodies';
import { body, bolt, muzzle, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle } from '#client/effects/heroes/style/hero-effect-style';

const BULLET = spindle([
  [-0.28, 0.07],
  [0.05, 0.09],
  [0.34, 0, 1],
]);

/** A drill with a jagged collar. */
const SHELL = bodyOf(
  placed(BULLET, { size: [1.6, 1.6, 2] }),
  aroundWay(
    3,
    plate([
      [0.1, 0.35, 0.9],
      [0.42, -0.15],
      [0.2, -0.15],
      [0.34, -0.7],
      [0.08, -0.2],
    ]),
  ),
);

const CORD = placed(
  plate([
    [-0.03, 0],
    [0.03, 0],
    [0.03, 0.62],
    [-0.03, 0.62],
  ]),
  {},
);
const WEIGHT = placed(
  spindle(
    [
      [-0.1, 0],
      [0, 0.11],
      [0.1, 0, 0.9],
    ],
    4,
  ),
  { move: [0, 0, 0.66] },
);
const EDGE = placed(
  plate([
    [-0.33, 0.55],
    [0.33, 0.55],
    [0.33, 0.6],
    [-0.33, 0.6],
  ]),
  { turn: [0, Math.PI / 6, 0] },
);
const MESH = placed(EDGE, { size: [0.55, 1, 0.55] });
/** A net with six weights, spread out in flight. */
const NET = bodyOf(aroundBody(6, [CORD, WEIGHT, EDGE, MESH].flat()));

const POST = upright(
  spindle(
    [
      [0, 0.09],
      [1.1, 0.06],
      [1.35, 0, 1],
    ],
    4,
  ),
);
/** Six posts that trap a unit between them. */
const POSTS = bodyOf(aroundBody(6, placed(POST, { move: [0, 0, 0.86] })));

/** A sheriff with a gun: a line of aim, a muzzle flash, and a short golden bullet with a long thin trail. */
export const VALERIA_HEX_SHERIFF: HeroEffectStyle = {
  attack: { body: bodyOf(BULLET), isAccented: true, trail: { longM: 2.6, wideM: 0.09 } },
  skills: {
    Q: {
      hasSight: true,
      shot: { body: SHELL, isAccented: true, spin: 5, trail: { longM: 4.5, wideM: 0.35 } },
      release: (moment) => muzzle(moment, 1.7),
    },
    W: {
      figure: 'chain',
      strike(moment) {
        body(moment, POSTS, 'rise', { size: moment.radiusM, heightScale: 0.9, life: 1.1 });
        sparks(moment);
      },
    },
    E: {
      figure: 'chain',
      shot: { body: NET, isAccented: true, size: 1.1, trail: { longM: 1.2, wideM: 0.5 } },
    },
    R: {
      figure: 'rift',
      hasSight: true,
      shot: { body: SHELL, size: 1.7, spin: 5, trail: { longM: 12, wideM: 0.8 } },
      release(moment) {
        muzzle(moment, 2.2, 0.22);
        bolt({ ...moment, at: moment.from });
      },
    },
  },
};
