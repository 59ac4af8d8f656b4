/*
 * Holds the recipes for harmful effects: burning, poison, slows, freezing, roots, weakening and
 * the onset of crowd control. They are plain data that a burst plays later, and some are chosen by
 * a flag such as wide or true damage. Inward effects start at a large radius with a negative
 * `out`, while shattering ones start near the middle with a positive one. `ccOnset` looks up a
 * recipe by the name of the effect and falls back to a general one.
 */
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import {
  around,
  DROPLET,
  EVEN,
  every,
  type Form,
  flame,
  form,
  type Layer,
  ODD,
  ORB,
  type Recipe,
  RING,
  recipe,
  shard,
  spark,
  stairs,
  star,
  switched,
  type Value,
  WHITE,
} from '#client/effects/particles/burst-recipe';

/**
 * True damage is shown in red instead of orange, with larger flames and up to 4 of them instead of
 * 3 at normal density.
 */
export const burnTick = switched((trueDamage: boolean) =>
  recipe({
    count: [2, trueDamage ? 4 : 3],
    // Turns the ring by 2.1 radians per second of the pool's clock, so ticks half a second apart
    // start about 1.05 radians apart instead of repeating the same pattern.
    angle: (mote) => RING(mote) + 2.1 * mote.timeSec,
    jitter: 0.4,
    form: flame(0.64),
    colorA: trueDamage ? 0xdc2626 : 0xea580c,
    colorB: 0xfde047,
    opacity: 0.86,
    addMix: 0.28,
    life: [0.3, 0.4],
    size: trueDamage ? 0.22 : 0.18,
    sizeEnd: 0.03,
    radius: 0.36,
    height: stairs(0.56, 0.22, 2),
    out: 0.55,
    vy: [1.45, 2.2],
    drag: 1.4,
  }),
);

/**
 * At least 2 drops appear however low the density is. The wobble pair is amplitude, then
 * frequency.
 */
export const POISON_TICK = recipe({
  count: [2, 3],
  jitter: 0.5,
  form: DROPLET,
  colorA: 0x65a30d,
  colorB: 0xd9f99d,
  opacity: 0.86,
  addMix: 0.2,
  life: 0.36,
  size: 0.16,
  sizeEnd: 0.03,
  radius: 0.36,
  height: stairs(0.52, 0.2, 2),
  out: 0.32,
  vy: [1.15, 1.6],
  wobble: [0.05, 4.8],
});

// ------------------------------------------------------------------ frost and roots

export const slow = switched((wide: boolean) => {
  // Outward speed for the wide form, which grows with the burst's scale. It has to be a function
  // because the scale is known only when the recipe is played. A share of 0.95 at scale 2 gives
  // 1.9 to 2.9, drawn anew for each particle.
  const flung =
    (share: number): Value =>
    (mote) =>
      share * mote.scale + mote.between(0, 1);
  // Snowflakes come first, then smaller and shorter-lived shards. The odd snowflakes get the
  // negative spin range, so neighbours turn in opposite directions.
  return recipe(
    {
      count: [5, wide ? 12 : 6],
      jitter: 0.35,
      form: form(BuffParticleShape.SNOWFLAKE),
      colorA: 0x0284c7,
      colorB: 0xf0f9ff,
      opacity: 0.92,
      addMix: 0.24,
      life: [0.48, 0.64],
      size: wide ? 0.22 : 0.175,
      sizeEnd: 0.05,
      spin: [2, 3.8],
      radius: wide ? [0.38, 0.93] : [0.18, 0.38],
      height: [0.1, 0.3],
      out: wide ? flung(0.95) : [0.55, 1.05],
      vy: [0.18, 0.4],
      gravity: -0.85,
      drag: 2.2,
      wobble: [0.035, 3.8],
      but: [[ODD, { spin: [-3.8, -2] }]],
    },
    {
      count: [3, wide ? 6 : 3],
      jitter: 0.4,
      form: shard([-2.25, 2.25]),
      colorA: 0x0369a1,
      colorB: 0x7dd3fc,
      opacity: 0.84,
      addMix: 0.22,
      life: [0.34, 0.44],
      size: wide ? 0.14 : 0.1,
      sizeEnd: 0.02,
      radius: wide ? [0.42, 0.87] : [0.22, 0.4],
      height: [0.12, 0.3],
      out: wide ? flung(1.05) : [0.85, 1.3],
      vy: [0.34, 0.62],
      gravity: -1.6,
      drag: 2.2,
    },
  );
});

/**
 * A flash at body height, with shards closing in from a wide ring. At speed 1.2, even the longest
 * life of 0.56 covers only about 0.67, less than the smallest radius of 0.88, so the shards do not
 * cross the middle.
 */
export const FREEZE = recipe(
  {
    form: star(2.6),
    colorA: 0x0284c7,
    colorB: 0xbae6fd,
    opacity: 0.92,
    addMix: 0.36,
    life: 0.26,
    size: 0.68,
    sizeEnd: 0.1,
    height: 0.95,
  },
  {
    count: [7, 10],
    jitter: 0.25,
    form: shard([-2.4, 2.4]),
    colorA: 0x0369a1,
    colorB: 0x7dd3fc,
    opacity: 0.92,
    addMix: 0.24,
    life: [0.42, 0.56],
    size: 0.26,
    sizeEnd: 0.05,
    radius: [0.88, 1.22],
    height: stairs(0.26, 0.3, 3),
    out: -1.2,
    vy: [0.8, 1.35],
    drag: 2.2,
  },
);

/**
 * The reverse of freezing: shards start at radius 0.34 and fly outward. The rule for sparks sets
 * no colour, so it does not clash with the one that recolours odd particles.
 */
export const ICE_SHATTER = recipe({
  count: [8, 12],
  jitter: 0.28,
  form: shard(),
  colorA: 0x0284c7,
  colorB: 0xbae6fd,
  opacity: 0.94,
  addMix: 0.2,
  life: [0.42, 0.56],
  size: [0.28, 0.36],
  sizeEnd: 0.04,
  spin: [-5, 5],
  radius: 0.34,
  height: [0.55, 1.17],
  out: [2.2, 4.2],
  vy: [1.6, 3.2],
  gravity: -6.4,
  drag: 1.4,
  but: [
    [ODD, { colorA: 0x0ea5e9 }],
    [every(3, 2), { form: spark(0.68, 0.34), addMix: 0.34, size: 0.2 }],
  ],
});

/**
 * The negative `out` together with `swirl` makes the particles spiral inward: at angle 0 the
 * velocity is -1.9 along x and 1.2 along z.
 */
export const ROOT = recipe({
  count: [7, 10],
  jitter: 0.22,
  form: star(-3.2),
  colorA: 0x6d28d9,
  colorB: 0xfef3c7,
  opacity: 0.92,
  addMix: 0.28,
  life: [0.4, 0.52],
  size: 0.15,
  sizeEnd: 0.025,
  radius: [1.15, 1.41],
  height: [0.16, 0.48],
  out: -1.9,
  swirl: 1.2,
  vy: [0.56, 0.96],
  drag: 2.4,
  but: [[ODD, { form: spark(0.72, 0.34), colorB: 0xc084fc, size: 0.13 }]],
});

// ------------------------------------------------------------------ weakening

export type WeakenKind = 'exhaust' | 'shred' | 'cripple' | 'grievous';

/**
 * Base for all weakenings, with neither form nor colours, which each of them adds. As both counts
 * are 10, a low density does not thin it out; only a density above 1 adds particles.
 */
const FALLING: Layer = {
  count: [10, 10],
  jitter: 0.3,
  addMix: 0.38,
  life: [0.46, 0.6],
  size: 0.09,
  sizeEnd: 0.02,
  radius: [0.48, 0.68],
  height: [1.2, 1.52],
  out: 0.36,
  vy: [-2.4, -1.55],
  gravity: -1.2,
  drag: 1.6,
};

/**
 * The base is spread first, so that the fields after it win. Exhaust replaces the most: it starts
 * higher, drifts inward and has up to 18 particles at density 1.
 */
export const WEAKENINGS: Readonly<Record<WeakenKind, Recipe>> = {
  exhaust: recipe({
    ...FALLING,
    count: [10, 18],
    form: ORB,
    colorA: 0xb45309,
    colorB: 0xfef3c7,
    radius: [0.34, 0.56],
    height: [1.56, 1.88],
    out: -0.28,
    but: [[EVEN, { form: spark(1.25, 0.22), size: 0.14 }]],
  }),
  shred: recipe({ ...FALLING, form: shard(4.2), colorA: 0xdc2626, colorB: 0xfca5a5 }),
  cripple: recipe({ ...FALLING, form: ORB, colorA: 0x4f46e5, colorB: 0xc7d2fe }),
  grievous: recipe({ ...FALLING, form: DROPLET, colorA: 0xb91c1c, colorB: 0xf87171 }),
};

// ------------------------------------------------------------------ the onset of crowd control

export function ccOnset(kind: string): Recipe {
  // Any kind without an entry gets the green streaks. The tables are declared further down, so
  // this must not be called while the module is still loading.
  return ONSETS.get(kind) ?? OTHER_ONSET;
}

/**
 * A column that rises much faster than it spreads, and a second layer thrown further outward. The
 * second has a plain count, so its 6 particles appear at any density.
 */
const KNOCK_UP = recipe(
  {
    count: [10, 12],
    jitter: 0.3,
    form: spark(1.55, 0.22),
    colorA: 0x0284c7,
    colorB: WHITE,
    opacity: 0.92,
    addMix: 0.34,
    life: [0.36, 0.48],
    size: 0.24,
    sizeEnd: 0.04,
    radius: [0.28, 0.7],
    height: [0.14, 0.44],
    out: 0.65,
    swirl: 1.3,
    vy: [4.8, 7.6],
    drag: 1.6,
  },
  {
    count: 6,
    jitter: 0.4,
    form: spark(1.35, 0.24),
    colorA: 0x0369a1,
    colorB: 0xe0f2fe,
    addMix: 0.3,
    life: [0.42, 0.52],
    size: 0.2,
    sizeEnd: 0.04,
    radius: 0.32,
    height: 0.18,
    out: [1.5, 2.7],
    vy: [3.8, 5.6],
    gravity: -7.5,
    drag: 1.1,
  },
);

/**
 * Must stand before the two constants that use it, as they are built while the module loads.
 * `overhead` may stand below them because function declarations are hoisted.
 */
const STREAK = spark(0.85, 0.32);
const OTHER_ONSET = overhead(STREAK, 0x059669, 0xe0f2fe);
const ONSETS = new Map([
  ['airborne', KNOCK_UP],
  ['stun', overhead(star(), 0xd97706, 0xfef08a)],
  ['polymorph', overhead(star(), 0x059669, 0xfef08a)],
  ['fear', overhead(flame(1), 0x4c1d95, 0xe879f9)],
  ['charm', overhead(shard(), 0xe11d48, 0xfbcfe8)],
  ['taunt', overhead(STREAK, 0xe11d48, 0xfbcfe8)],
  ['silence', overhead(shard(), 0x0284c7, 0xe0f2fe)],
]);

/**
 * Builds the onsets that differ only in form and colours. The spin given here takes precedence
 * over the form's own, so all of them turn alike. Every third particle is a star, which changes
 * nothing where the main form is already the plain star.
 */
function overhead(main: Form, colorA: number, colorB: number): Recipe {
  return recipe({
    count: [8, 10],
    jitter: 0.3,
    form: main,
    colorA,
    colorB,
    opacity: 0.92,
    addMix: 0.3,
    life: [0.36, 0.48],
    size: 0.22,
    sizeEnd: 0.04,
    spin: 2.8,
    radius: 0.3,
    height: around(1.92, 0.24),
    out: [1.5, 2.5],
    vy: [0.55, 1.3],
    gravity: -2.2,
    drag: 1.9,
    but: [[every(3), { form: star() }]],
  });
}
