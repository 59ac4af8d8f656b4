/*
 * Builds a hero's glass shapes once, as the module loads, and exports the style whose callbacks
 * draw them. `plate` turns outlines into facets, `placed` moves copies of them, and `bodyOf`
 * merges the result into geometries that the casts share. A callback hands such a geometry and its
 * moment to `body`, which adds motion, size and lifetime.
 */
import {
  aroundBody,
  aroundWay,
  bodyOf,
  type Facets,
  placed,
  plate,
  upright,
} from '#client/effects/heroes/style/bodies';
import { body, burst, crown, leapTrail, sparks, thread } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';
import { TURN } from '#core/kernel/geometry';

/** For frames and edges. */
const VIOLET_HEX = 0x6a25a8;
const GLASS_HEX = 0xe2f2ff;

/**
 * The bright tip comes first because `plate` fans its facets around the first corner; the other
 * corners get the default glow of 0.66.
 */
const SHARD = plate([
  [0, 1, 1],
  [-0.22, 0.25],
  [-0.07, -0.3],
  [0.16, 0.05],
]);

/**
 * Angle 0 is the top: size 1 gives z = 1 there and 0.04 half a turn later. Smaller sizes shrink
 * towards the centre at 0.52.
 */
const ovalAt = (angle: number, size: number) =>
  [0.25 * size * Math.sin(angle), 0.52 + 0.48 * size * Math.cos(angle)] as const;
/** Brightness of each piece of glass. Neighbours with the same brightness look like one piece. */
const CRACKED = [1, 1, 0.9, 0.9, 0.9, 0.9, 0.98, 0.98, 0.98, 0.84, 0.84, 0.84, 0.95, 0.95, 0.88, 0.88];
/** For the top and the feet of a mirror. */
const THORN = plate([
  [-0.05, -0.03],
  [0, 0.2],
  [0.05, -0.03],
]);
/** An oval mirror, one metre high, with an ornamented frame and cracked glass. */
const MIRROR: Facets = upright([
  ...[0, 1, 2].flatMap((k) =>
    placed(THORN, { turn: [0, 0.5 * (k - 1), 0], move: [0.13 * (k - 1), 0, 0.97 - 0.04 * Math.abs(k - 1)] }),
  ),
  ...[-1, 1].flatMap((side) =>
    placed(THORN, { turn: [0, 2.5 * side, 0], move: [0.1 * side, 0, 0.1], size: 1.2 }),
  ),
  ...Array.from({ length: 16 }, (_, k) => {
    const [from, to] = [(TURN * k) / 16, (TURN * (k + 1)) / 16];
    // Needs one entry per segment. With a missing one, `plate` would fall back to a glow of 0.66.
    const light = CRACKED[k]!;
    // The inner edge runs backwards, so that the outline does not cross itself.
    const frame = plate([ovalAt(from, 1), ovalAt(to, 1), ovalAt(to, 0.8), ovalAt(from, 0.8)]);
    // The pieces meet off centre, which makes the cracks uneven.
    const glass = plate([
      [-0.07, 0.72, light],
      [...ovalAt(from, 0.8), light],
      [...ovalAt(to, 0.8), light],
    ]);
    return [frame, glass].flat();
  }).flat(),
]);

const GLASS = bodyOf(MIRROR);
/** They lie flat while they fly outward, so that they are visible from above. */
const SPLINTERS = bodyOf(
  aroundBody(9, placed(SHARD, { size: 0.36, move: [0, 0.06, 0.64] })),
  placed(aroundBody(7, placed(SHARD, { size: 0.26, turn: [-0.5, 0.3, 0], move: [0, 0.12, 0.36] })), {
    turn: [0, 0.3, 0],
  }),
);
/** They close around the caught unit. */
const FETTERS = bodyOf(
  aroundBody(6, placed(upright(SHARD), { size: [1.1, 1.1, 1.1], turn: [-0.3, 0, 0], move: [0, 0.25, 0.85] })),
);

/**
 * Each link is 0.48 long but the chain spaces them 0.4 apart, so neighbours overlap by 0.08.
 */
const CHAIN_LINK = plate([
  [0, -0.24],
  [-0.15, 0],
  [0, 0.24, 0.9],
  [0.15, 0],
]);

/**
 * Returns a copy, so `thread`, `burst` and `crown` still get the hero's own colours from the
 * original moment.
 */
const ofGlass = (moment: Moment): Moment => ({ ...moment, colorHex: VIOLET_HEX, accentHex: GLASS_HEX });

/** A mage who throws mirrors, travels through them and breaks them over her enemies. */
export const VESPERA: HeroEffectStyle = {
  attack: {
    body: bodyOf(aroundWay(2, SHARD)),
    size: 0.65,
    bodyHex: VIOLET_HEX,
    trail: { longM: 1.4, wideM: 0.22 },
  },
  skills: {
    Q: {
      strike(moment) {
        thread(moment);
        burst(moment);
        body(ofGlass(moment), SPLINTERS, 'burst', { size: 1.7, liftM: 1, life: 0.6 });
      },
    },
    W: {
      figure: 'mirror',
      release: (moment) => body(ofGlass(moment), GLASS, 'rise', { size: 2.5, yaw: 0, life: 0.8 }),
      strike(moment) {
        leapTrail(moment, 0.4);
        body(ofGlass(moment), GLASS, 'rise', { size: 2.5, yaw: 0, life: 0.8 });
        // The outer tips lie at 0.64 + 0.36 = 1, so the radius serves directly as the size.
        body(ofGlass(moment), SPLINTERS, 'burst', { size: moment.radiusM, life: 0.6 });
        sparks(moment);
      },
    },
    E: {
      figure: 'chain',
      shot: {
        body: bodyOf(
          aroundWay(3, placed(SHARD, { size: 0.8 })),
          ...[0, 1, 2, 3, 4, 5].map((k) =>
            placed(CHAIN_LINK, { turn: [0, 0, (Math.PI / 2) * (k % 2)], move: [0, 0, -0.45 - 0.4 * k] }),
          ),
        ),
        bodyHex: VIOLET_HEX,
        size: 1.15,
        trail: { longM: 2.8, wideM: 0.3 },
      },
      missileHit(moment) {
        // `body` passes on `follow` only for 'guard', so the fetters stay at the place of the hit.
        body(ofGlass(moment), FETTERS, 'rise', { life: 1.5 });
        sparks(moment, true);
      },
    },
    R: {
      figure: 'mirror',
      // Outlasts the delay: 0.5 s gives a life of 0.7 s.
      beforeHit: (moment, delaySec) =>
        body(ofGlass(moment), GLASS, 'rise', { size: 4.2, yaw: 0, life: 1.4 * delaySec }),
      strike(moment) {
        body(ofGlass(moment), SPLINTERS, 'burst', { size: moment.radiusM, life: 0.9 });
        body(ofGlass(moment), SPLINTERS, 'burst', { size: 0.7 * moment.radiusM, liftM: 1.6, life: 0.7 });
        crown(moment);
        sparks(moment);
      },
    },
  },
};
