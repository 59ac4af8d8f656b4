/*
 * Holds the recipes for hits: normal and critical ones, hits on minions, blows against
 * invulnerable targets and executions. Each sets a short flash, in some cases with a slash, at one
 * height and throws sparks or flames outward around it. The critical and minion recipes are picked
 * by flags that change colours, sizes and layers. `crossedSlashes` supplies the pair of blades
 * that marks a critical hit in both.
 */
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import {
  around,
  every,
  flame,
  form,
  type Layer,
  ODD,
  ORB,
  PRIMARY,
  RING,
  recipe,
  rolled,
  slash,
  spark,
  star,
  switched,
  WHITE,
} from '#client/effects/particles/burst-recipe';

/**
 * Shared by all layers, so that slash, star and sparks come from the same point.
 */
const HIT_HEIGHT = 1.02;

/**
 * Slash and star vanish together after 0.22, while the sparks may last until 0.32.
 */
export const HIT_IMPACT = recipe(
  {
    form: slash(0.5),
    colorB: 0xfffef0,
    opacity: 0.94,
    addMix: 0.34,
    life: 0.22,
    size: 0.68,
    sizeEnd: 0.2,
    height: HIT_HEIGHT,
    rot: rolled(-0.6, 0.6),
  },
  {
    form: star(2),
    colorB: WHITE,
    opacity: 0.96,
    addMix: 0.4,
    life: 0.22,
    size: 0.6,
    sizeEnd: 0.08,
    height: HIT_HEIGHT,
    rot: rolled(-0.2, 1),
  },
  {
    count: [6, 7],
    jitter: 0.45,
    form: spark(0.62, 0.38),
    colorB: 0xfffbeb,
    opacity: 0.94,
    addMix: 0.32,
    life: [0.24, 0.32],
    size: [0.2, 0.25],
    sizeEnd: 0.03,
    radius: 0.12,
    height: around(HIT_HEIGHT, 0.18),
    out: [1.6, 3.4],
    vy: [0.65, 1.75],
    gravity: -4.2,
    drag: 2.4,
  },
);

export const critImpact = switched((isMagic: boolean) => {
  // Magic crits are violet and blue, physical ones red and amber. The two strong colours are used
  // for the blades and for alternating sparks.
  const [hot, colorB, deep] = isMagic ? [0x7c3aed, 0xe0f2fe, 0x38bdf8] : [0xef4444, 0xfffbeb, 0xf59e0b];
  const height = 1.05;
  return recipe(
    {
      ...crossedSlashes([0, 0.8], 0.8, [deep, hot]),
      colorB,
      opacity: 0.96,
      life: 0.24,
      size: 1.04,
      sizeEnd: 0.3,
      height,
    },
    {
      form: star(2.4),
      colorA: deep,
      colorB,
      opacity: 0.98,
      addMix: 0.42,
      life: 0.24,
      size: 0.92,
      sizeEnd: 0.12,
      height,
      rot: rolled(0, 0.8),
    },
    {
      count: [8, 10],
      // Jitter adds 0 to 0.25, so subtracting half of it centres the spread on each place in the
      // ring.
      angle: (mote) => RING(mote) - 0.125,
      jitter: 0.25,
      form: spark(0.76, 0.36),
      colorA: hot,
      colorB,
      opacity: 0.95,
      addMix: 0.34,
      life: [0.26, 0.36],
      size: [0.24, 0.3],
      sizeEnd: 0.03,
      radius: 0.14,
      height: around(height, 0.22),
      out: [2.4, 4.6],
      vy: [0.9, 2.3],
      gravity: -4.8,
      drag: 2.3,
      but: [
        [ODD, { colorA: deep }],
        [every(3), { colorA: PRIMARY }],
      ],
    },
  );
});

export interface MinionHitOptions {
  isCrit?: boolean;
  isMagic?: boolean;
  isFromMinion?: boolean;
  isHeavyMinion?: boolean;
}

/** Hits on minions are small, and even fainter if another minion caused them. */
export const minionHitImpact = switched(
  (isCrit: boolean, isMagic: boolean, isFaint: boolean, isHeavy: boolean) => {
    const height = isHeavy ? 0.76 : 0.62;
    // Size factor. A crit takes precedence, so one dealt by a minion is still enlarged, although
    // its star and sparks keep the fainter opacity.
    const k = isCrit ? 1.24 : isFaint ? 0.76 : 1;
    const critColor = isMagic ? 0x9333ea : 0xf97316;
    // Only crits have a fixed main colour; other hits leave it to the primary colour of the burst.
    const common = { colorA: isCrit ? critColor : PRIMARY, colorB: isMagic ? 0xe0f2fe : 0xfffbeb, height };
    // Not multiplied by `k`, because it is used for crits alone.
    const cross: Layer = {
      ...crossedSlashes([-0.7, 0.7], 0.6, [0xfbbf24, critColor]),
      opacity: 0.88,
      life: 0.17,
      size: 0.36,
      sizeEnd: 0.11,
    };
    // Marks magic hits that are not crits. It grows to nearly three times its size, while the cut
    // shrinks.
    const ring: Layer = {
      form: form(BuffParticleShape.RING),
      opacity: isFaint ? 0.54 : 0.68,
      addMix: 0.32,
      life: 0.15,
      size: 0.11 * k,
      sizeEnd: 0.31 * k,
    };
    const cut: Layer = {
      form: slash(0.45),
      opacity: isFaint ? 0.6 : 0.78,
      addMix: 0.3,
      life: 0.13,
      size: 0.25 * k,
      sizeEnd: 0.07 * k,
      rot: rolled(-0.7, 0.7),
    };
    // Exactly one of cross, ring and cut is used, and a magic crit gets the cross. It is spread
    // after `common`, so the blades' own colours replace the shared one.
    return recipe(
      {
        ...common,
        form: star(1.8),
        opacity: isFaint ? 0.72 : 0.88,
        addMix: 0.34,
        life: isCrit ? 0.17 : 0.13,
        size: 0.25 * k,
        sizeEnd: 0.03,
        rot: rolled(-0.35, 1.05),
      },
      { ...common, ...(isCrit ? cross : isMagic ? ring : cut) },
      {
        ...common,
        count: [2, isCrit ? 6 : isFaint ? 3 : 4],
        jitter: 0.5,
        form: spark(0.64, 0.34),
        opacity: isFaint ? 0.76 : 0.88,
        addMix: 0.28,
        life: [0.15, 0.22],
        size: [0.095 * k, 0.13 * k],
        sizeEnd: 0.015,
        radius: 0.06,
        height: around(height, 0.1),
        out: [1.1 * k, 2.25 * k],
        vy: [0.45 * k, 1.13 * k],
        gravity: -4.2,
        drag: 2.6,
        but: isMagic ? [[ODD, { form: ORB, gravity: -1.8 }]] : [],
      },
    );
  },
);

/**
 * Builds two blades that curve in opposite directions and are turned 0.72 to either side. For [0,
 * 0.8] the ranges are -0.72 to 0.08 and 0.72 to 1.52, so equal rolls put them 1.44 radians apart.
 */
function crossedSlashes([from, to]: [number, number], spin: number, colors: [number, number]): Layer {
  const blade = (side: number, colorA: number) => ({
    form: slash(side * spin),
    rot: rolled(from + 0.72 * side, to + 0.72 * side),
    colorA,
  });
  // The layer itself describes the first blade, and the rule for odd particles turns the second
  // into its counterpart. The count is a plain number, so a low density cannot remove one of them.
  return { count: 2, addMix: 0.36, ...blade(-1, colors[0]), but: [[ODD, blade(1, colors[1])]] };
}

/**
 * Yellow and white with a high `addMix` in both layers, unlike the normal hits. At least 8 sparks
 * fly even at low density, and 13 at density 1.
 */
export const INVULN_CLANG = recipe(
  {
    form: star(4.5),
    colorA: 0xfacc15,
    colorB: WHITE,
    opacity: 0.96,
    addMix: 0.84,
    life: 0.22,
    size: 0.92,
    sizeEnd: 0.08,
    height: 1.05,
  },
  {
    count: [8, 13],
    jitter: 0.35,
    form: spark(0.72, 0.34),
    colorA: 0xfde047,
    colorB: WHITE,
    opacity: 0.96,
    addMix: 0.8,
    life: 0.32,
    size: 0.28,
    sizeEnd: 0.03,
    radius: 0.35,
    height: around(1.05, 0.24),
    out: [2.4, 4.2],
    vy: [1.2, 2.4],
    gravity: -3.2,
    drag: 1.8,
  },
);

/**
 * The largest flash here, with at least 18 flames around it and 28 at density 1. The rules for
 * sparks and stars have different offsets in the same cycle of three, so no particle gets both.
 * The rule for odd particles changes only the first colour and can combine with either.
 */
export const ELDER_EXECUTE = recipe(
  {
    form: star(2.8),
    colorA: 0xfacc15,
    colorB: WHITE,
    opacity: 0.98,
    addMix: 0.88,
    life: 0.38,
    size: 1.85,
    sizeEnd: 0.16,
    height: 1.15,
  },
  {
    count: [18, 28],
    jitter: 0.22,
    form: flame(0.64),
    colorA: 0xf59e0b,
    colorB: 0xfff3b0,
    opacity: 0.96,
    addMix: 0.64,
    life: [0.58, 0.8],
    size: 0.54,
    sizeEnd: 0.04,
    radius: 0.35,
    height: [0.45, 1.25],
    out: [2.6, 5.6],
    vy: [2.6, 5],
    drag: 1.3,
    but: [
      [ODD, { colorA: 0xff3b14 }],
      [every(3, 1), { form: spark(0.76, 0.34), size: 0.34 }],
      [every(3, 2), { form: star(), size: 0.42, colorB: WHITE, addMix: 0.84 }],
    ],
  },
);
