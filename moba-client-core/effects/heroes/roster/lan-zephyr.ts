import {
  aroundBody,
  aroundWay,
  band,
  bodyOf,
  crescent,
  placed,
  plate,
} from '#client/effects/heroes/style/bodies';
import { body, crown, guard, leapTrail, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';
import { TURN } from '#core/kernel/geometry';

const SWORD = bodyOf(
  plate([
    [0, 1.1, 1],
    [-0.05, 0.9],
    [-0.05, 0.2],
    [0.05, 0.2],
    [0.05, 0.9],
  ]),
  placed(crescent(0.95, 0.1, 0.5), { turn: [0, 0.6, 0] }),
);

const BREATH = crescent(0.55, 0.24, 1.1);
/** Three rings of wind, one behind the other, around a thin tip. */
const GUST = bodyOf(
  aroundWay(
    2,
    [
      placed(BREATH, { move: [0, 0, 0.1] }),
      placed(BREATH, { move: [0, 0, -0.4], size: 0.8 }),
      placed(BREATH, { move: [0, 0, -0.8], size: 0.6 }),
    ].flat(),
  ),
  aroundWay(
    4,
    plate([
      [0, 1.2, 1],
      [0, 0.2],
      [0.1, 0.3],
    ]),
  ),
);

/** Winds upward and gets wider: one metre high, and one metre to each side. */
const STREAM = band(24, (t) => {
  const angle = 1.8 * TURN * t;
  const [x, z] = [Math.cos(angle), Math.sin(angle)];
  const [inner, outer] = [0.16 + 0.7 * t, 0.22 + 0.85 * t];
  return [
    [inner * x, t, inner * z],
    [outer * x, t + 0.13, outer * z],
  ];
});
const TORNADO = aroundBody(2, STREAM);
const STORM = bodyOf(TORNADO);

/** Three curved walls of wind, open to the outside, that catch missiles. */
const WALL = bodyOf(
  aroundBody(
    3,
    band(8, (t) => {
      const angle = 1.5 * t;
      const [x, z] = [Math.cos(angle), Math.sin(angle)];
      return [
        [1.05 * x, 0.15 + 0.35 * t, 1.05 * z],
        [1.2 * x, 0.4 + 1.05 * t, 1.2 * z],
      ];
    }),
  ),
);

const SICKLES = bodyOf(aroundBody(3, crescent(1, 0.2, 0.85)));

/**
 * The dark colour of a storm cloud. His own colour is hard to see on water, on pale stone and inside a
 * shield.
 */
const STORM_HEX = 0x0f5a78;
const stormy = (moment: Moment): Moment => ({ ...moment, colorHex: STORM_HEX, accentHex: 0x9ff5e6 });
const wallOff = (moment: Moment) => guard(stormy(moment), WALL, 1.4);

/** A swordsman who fights with wind: in front of his thrust, as a wall around him, and as a rising storm. */
export const LAN_ZEPHYR: HeroEffectStyle = {
  swing: SWORD,
  swingHex: STORM_HEX,
  extraShot: {
    body: bodyOf(placed(TORNADO, { size: [1, 2.6, 1], move: [0, -1.1, 0] })),
    bodyHex: STORM_HEX,
    isStanding: true,
    spin: 2,
    trail: { longM: 1.6, wideM: 0.8 },
  },
  skills: {
    Q: {
      figure: 'wind',
      shot: { body: GUST, bodyHex: STORM_HEX, size: 1.25, spin: 0.8, trail: { longM: 2.6, wideM: 0.5 } },
    },
    W: { strike: wallOff },
    E: {
      figure: 'wind',
      strike(moment) {
        leapTrail(moment, 0.5);
        body(stormy(moment), SICKLES, 'whirl', { size: 0.9 * moment.radiusM, liftM: 0.7, life: 0.45 });
        sparks(moment);
      },
    },
    R: {
      figure: 'wind',
      strike(moment) {
        const size = 0.68 * moment.radiusM;
        body(stormy(moment), STORM, 'whirl', { size, heightScale: 3.4 / size, life: 1.1 });
        wallOff(moment);
        crown(moment);
        sparks(moment);
      },
    },
  },
};
