import {
  aroundBody,
  aroundWay,
  band,
  bodyOf,
  placed,
  plate,
  spindle,
} from '#client/effects/heroes/style/bodies';
import { GUARD_PLATES } from '#client/effects/heroes/style/default-effect-style';
import { body, crown, guard, pillar, sparks } from '#client/effects/heroes/style/forms';
import type { HeroEffectStyle, Moment } from '#client/effects/heroes/style/hero-effect-style';

/** Dark bronze, because his own gold is hard to see on pale stone and next to a shield's light. */
const BRONZE_HEX = 0xb5770f;

const KNUCKLE = placed(
  spindle(
    [
      [0.7, 0.04],
      [0.74, 0.075],
      [0.95, 0.075],
      [1.05, 0, 1],
    ],
    4,
  ),
  { turn: [0, 0, Math.PI / 4] },
);
/** Four knuckles and a thumb. */
const FIST = bodyOf(
  ...[-0.24, -0.08, 0.08, 0.24].map((x) => placed(KNUCKLE, { move: [x, 0, -Math.abs(x) / 2] })),
  placed(KNUCKLE, { turn: [0, 0.5, 0], size: 0.75, move: [-0.42, 0, 0.12] }),
);

/** Bent, with its tip pointing inward. */
const FINGER = plate([
  [0.3, 0.35],
  [0.1, 0],
  [0.5, 0.2],
  [0.62, 0.6],
  [0.22, 1.1, 1],
  [0.42, 0.62],
]);
const LINK = plate([
  [0, -0.2],
  [-0.12, 0],
  [0, 0.2],
  [0.12, 0],
]);
/** An open claw with four fingers, and the chain behind it. */
const CLAW = bodyOf(
  placed(aroundWay(4, FINGER), { turn: [0, 0, Math.PI / 4] }),
  spindle(
    [
      [-0.15, 0],
      [-0.1, 0.2],
      [0.1, 0.2],
      [0.2, 0, 1],
    ],
    6,
  ),
  ...[0, 1, 2, 3, 4, 5, 6, 7].map((k) =>
    placed(LINK, { turn: [0, 0, (Math.PI / 2) * (k % 2)], move: [0, 0, -0.35 - 0.3 * k] }),
  ),
);
/** Closes around the caught enemy from above. */
const GRIP = bodyOf(
  aroundBody(4, placed(FINGER, { turn: [Math.PI / 2, 0, 0], move: [0.12, 1.35, 0], size: 1.25 })),
);

const BUFFER = placed(
  plate([
    [-0.27, 0],
    [-0.2, 0.3],
    [0.2, 0.3, 0.9],
    [0.27, 0],
  ]),
  { turn: [-Math.PI / 2, 0, 0] },
);
/** Two rings of plates that push enemies outward. */
const PULSE = bodyOf(
  aroundBody(8, placed(BUFFER, { move: [0, 0, 0.95] })),
  placed(aroundBody(8, placed(BUFFER, { size: 0.6, move: [0, 0, 0.62] })), { turn: [0, Math.PI / 8, 0] }),
);

const RIB = band(10, (t) => {
  const angle = 0.47 * Math.PI * t;
  const [out, up] = [1.05 * Math.cos(angle), 1.15 * Math.sin(angle)];
  return [
    [-0.07, up, out],
    [0.07, up, out],
  ];
});
/** There are gaps between the ribs, so that units below remain visible. */
const DOME = bodyOf(
  aroundBody(8, RIB),
  aroundBody(8, placed(BUFFER, { size: [1.4, 1.4, 1.4], move: [0, 0, 1.1] })),
);

const ofBronze = (moment: Moment): Moment => ({ ...moment, colorHex: BRONZE_HEX });

const shieldWithPlates = (moment: Moment) => guard(ofBronze(moment), GUARD_PLATES, 1.55);

/** A guardian machine: a claw on a chain, plates that shield or push, and a dome that protects allies. */
export const AGIS: HeroEffectStyle = {
  swing: FIST,
  swingHex: BRONZE_HEX,
  skills: {
    Q: {
      figure: 'chain',
      shot: { body: CLAW, bodyHex: BRONZE_HEX, size: 1.15, trail: { longM: 3, wideM: 0.35 } },
      missileHit(moment) {
        body(ofBronze(moment), GRIP, 'rise', { life: 0.75 });
        sparks(moment, true);
      },
    },
    W: {
      strike(moment) {
        shieldWithPlates(moment);
        sparks(moment);
      },
      shieldAlly: shieldWithPlates,
    },
    E: {
      figure: 'plates',
      strike(moment) {
        body(ofBronze(moment), PULSE, 'burst', { size: moment.radiusM, life: 0.7 });
        sparks(moment);
      },
    },
    R: {
      strike(moment) {
        guard(ofBronze(moment), DOME, 2.15);
        crown({ ...moment, radiusM: 2.6 });
        pillar(moment, 0.5, 0.5);
        sparks(moment);
      },
    },
  },
};
