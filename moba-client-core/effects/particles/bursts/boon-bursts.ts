/*
 * Holds the recipes for helpful effects: gained buffs, shields, heals and haste. Most are built as
 * tables when the module loads, and callers pick one by shape, mode or size and play it on a
 * burst. `playShield` goes further, as it also recolours the burst and plays it. Healing recipes
 * share two builders, `mana` and `mending`, whose arguments set the counts, the reach and the
 * exceptions for sparks and stars.
 */
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import type { Burst } from '#client/effects/particles/burst';
import {
  around,
  DROPLET,
  every,
  form,
  type Layer,
  type Look,
  MIST,
  ODD,
  type Recipe,
  recipe,
  scaled,
  shard,
  spark,
  stairs,
  star,
  switched,
  WHITE,
} from '#client/effects/particles/burst-recipe';

/** One for each shape, which every third spark has. */
const BUFF_ACQUIRES = Object.values(BuffParticleShape).map((shape) =>
  switched((large: boolean) =>
    recipe(
      {
        count: [10, large ? 28 : 18],
        jitter: 0.2,
        form: spark(0.45, 0.42),
        opacity: 0.95,
        addMix: 0.68,
        life: large ? 0.85 : 0.62,
        size: large ? 0.34 : 0.24,
        sizeEnd: 0.03,
        spin: [-2.5, 2.5],
        radius: [0.25, 0.7],
        height: [0.22, 0.77],
        out: large ? [2.4, 3.8] : [1.6, 3],
        swirl: 1.5,
        vy: large ? [2.8, 4.4] : [2.1, 3.7],
        gravity: -1.6,
        drag: 1.8,
        but: [[every(3), { form: form(shape), colorB: WHITE }]],
      },
      {
        count: [4, large ? 10 : 6],
        form: MIST,
        opacity: 0.48,
        addMix: 0.25,
        life: large ? 0.78 : 0.54,
        size: 0.45,
        sizeEnd: large ? 1.35 : 0.95,
        spin: [-1, 1],
        radius: 0.55,
        height: 0.18,
        out: large ? 1.8 : 1.2,
        vy: [0.55, 1.05],
        drag: 2.2,
      },
    ),
  ),
);

export function buffAcquire(large: boolean, shape: BuffParticleShape): Recipe {
  // The shape is used as an index, so the values of the shapes must be 0, 1, 2 and so on, in the
  // order in which `Object.values` lists them. Otherwise a buff would get the sparks of another
  // shape.
  return BUFF_ACQUIRES[shape]!(large);
}

// ------------------------------------------------------------------ shields

export type ShieldBurstMode = 'gain' | 'hit' | 'spell_block' | 'break';

/**
 * A short flash at body height with shards flying out around it. At density 0.5 the shards number
 * 8, since the minimum beats the 6 that 11 would be reduced to. No colour is fixed here, which
 * lets two modes share the recipe.
 */
const SHIELD_BREAK = recipe(
  { form: star(3.4), opacity: 0.92, addMix: 0.38, life: 0.22, size: 0.68, sizeEnd: 0.08, height: 0.95 },
  {
    count: [8, 11],
    jitter: 0.25,
    form: shard(),
    opacity: 0.94,
    addMix: 0.2,
    life: [0.38, 0.52],
    size: [0.28, 0.36],
    sizeEnd: 0.04,
    spin: [-4.25, 4.25],
    radius: 0.44,
    height: around(0.95, 0.48),
    out: [2.4, 4.4],
    vy: [1.3, 2.9],
    gravity: -5.6,
    drag: 1.6,
    but: [[every(3, 2), { form: spark(0.64, 0.34), addMix: 0.34, size: 0.2 }]],
  },
);

/**
 * A gained shield gathers: its shards start more than 1 away and move inward. A hit throws a few
 * outward for about a quarter of a second. A blocked spell and a broken shield look the same
 * except for the colours set in `playShield`.
 */
const SHIELDS: Readonly<Record<ShieldBurstMode, Recipe>> = {
  gain: recipe({
    count: [6, 8],
    jitter: 0.25,
    form: shard(),
    addMix: 0.26,
    life: [0.38, 0.48],
    size: 0.22,
    sizeEnd: 0.04,
    spin: 3.2,
    radius: [1.05, 1.29],
    height: stairs(0.42, 0.28, 3),
    out: -1.25,
    swirl: 0.95,
    vy: [0.8, 1.25],
    drag: 2.2,
    but: [[every(3), { form: star(), size: 0.26 }]],
  }),
  hit: recipe(
    { form: star(3.6), opacity: 0.88, addMix: 0.36, life: 0.16, size: 0.48, sizeEnd: 0.05, height: 0.95 },
    {
      count: [5, 6],
      jitter: 0.35,
      form: shard(),
      addMix: 0.28,
      life: 0.26,
      size: 0.22,
      sizeEnd: 0.03,
      spin: 5,
      radius: 0.38,
      height: around(0.95, 0.28),
      out: [1.8, 3],
      vy: [0.75, 1.65],
      gravity: -3.4,
      drag: 2,
      but: [[ODD, { form: spark(0.58, 0.34), size: 0.18 }]],
    },
  ),
  spell_block: SHIELD_BREAK,
  break: SHIELD_BREAK,
};

/**
 * The pale colours of universal and magic shields would be invisible as sparks, so they are replaced. All
 * other shields use orange.
 */
export function playShield(burst: Burst, colorHex: number, mode: ShieldBurstMode): void {
  // The mode is checked first, so a blocked spell ignores the colour of the shield. The other
  // checks need the exact colour: a slightly different shade of the same shield would turn orange.
  if (mode === 'spell_block') burst.colored(0x7e22ce, 0xf0abfc);
  else if (colorHex === 0xf3e7b0) burst.colored(0xd97706, 0xfef08a);
  else if (colorHex === 0xc084fc) burst.colored(0x7e22ce, 0xe9d5ff);
  else burst.colored(0xea580c, 0xfed7aa);
  // The burst must already have its position from `at`. Calling `at` later would also reset the
  // colours chosen above.
  burst.play(SHIELDS[mode]);
}

// ------------------------------------------------------------------ heals

export type HealBurstMode = 'vamp' | 'mana' | 'mana_wide' | 'burst' | 'regen_strong' | 'subtle' | 'regen';

/** Height at which drained life arrives. */
const HEART = 1.05;
/**
 * Multiplies the speed that would just cover the distance within one life, since drag slows the
 * particles on their way.
 */
const DRAW = 1.65;

/**
 * Drops from all around converge on the heart, where a larger drop swells from 0.42 to 0.78 as
 * they arrive.
 */
const VAMP = recipe(
  {
    count: [8, 12],
    jitter: 0.42,
    form: DROPLET,
    colorA: 0xe11d48,
    colorB: 0xfb7185,
    opacity: 0.94,
    addMix: 0.36,
    life: [0.4, 0.54],
    size: 0.22,
    sizeEnd: 0.04,
    radius: scaled(0.86, 1.28),
    height: [0.58, 1.46],
    // Life and radius are already drawn when the speed is worked out. A radius of 1 and a life of
    // 0.5 give -3.3, which is inward.
    out: ({ radius, life }) => (-radius * DRAW) / life,
    swirl: 0.45,
    // Aims at the heart's height from above or below, plus a slight lift. With a life of 0.5, a
    // drop at 0.58 rises at about 1.8 and one at 1.46 sinks at about 1.1.
    vy: ({ height, life }) => ((HEART - height) * DRAW) / life + 0.25,
    drag: 2.2,
    follow: 0.82,
    but: [
      [every(3), { form: { ...DROPLET, stretch: 0.62, aspect: 0.58 }, size: 0.24 }],
      [every(3, 2), { form: star(2.2), colorB: 0xffe4e6, size: 0.19 }],
    ],
  },
  {
    form: DROPLET,
    colorA: 0xe11d48,
    colorB: 0xfecdd3,
    opacity: 0.66,
    addMix: 0.42,
    life: 0.4,
    size: 0.42,
    sizeEnd: 0.78,
    height: HEART,
    vy: 0.32,
    follow: 0.92,
  },
);

/**
 * `base` is the number of particles at density 1, with 8 as the minimum. `reach` stretches the
 * ring: 0.68 gives radii of about 0.29 to 0.69 before scaling.
 */
function mana(base: number, reach: number): Recipe {
  return recipe({
    count: [8, base],
    jitter: 0.35,
    form: DROPLET,
    colorA: 0x0ea5e9,
    colorB: 0xbae6fd,
    opacity: 0.92,
    addMix: 0.54,
    life: [0.7, 0.88],
    size: 0.24,
    sizeEnd: 0.04,
    radius: scaled(0.42 * reach, 1.02 * reach),
    height: [0.22, 1],
    swirl: 0.22,
    vy: [1.3, 1.98],
    drag: 1.3,
    follow: 0.82,
    but: [
      [every(3), { form: spark(1.35, 0.32), life: [0.56, 0.74], size: 0.3, vy: [1.95, 2.63] }],
      [every(3, 2), { form: star(1.8), colorB: 0xf0f9ff, size: 0.26 }],
    ],
  });
}

/**
 * Builds the green heals. `all` replaces defaults for the whole layer, while `some` changes only
 * the sparks or the stars.
 */
function mending(
  reach: number,
  all: Layer,
  some: { sparks?: Partial<Look>; stars?: Partial<Look> } = {},
): Recipe {
  // `all` is spread after the defaults but before `but`, so it cannot replace the rules for sparks
  // and stars. The sparks take over a life given in `all`: for the subtle heal they last 0.46 to
  // 0.62, like its drops, instead of up to 0.72.
  return recipe({
    jitter: 0.4,
    form: DROPLET,
    colorA: 0x059669,
    colorB: 0x6ee7b7,
    opacity: 0.94,
    addMix: 0.3,
    life: [0.68, 0.84],
    size: 0.18,
    sizeEnd: 0.03,
    radius: scaled(0.4 * reach, 1.02 * reach),
    height: [0.18, 0.9],
    swirl: 0.18,
    vy: [1.25, 1.93],
    drag: 1.35,
    follow: 0.84,
    ...all,
    but: [
      [
        every(3),
        {
          form: spark(1.3, 0.32),
          life: all.life ?? [0.56, 0.72],
          size: 0.24,
          vy: [1.95, 2.63],
          ...some.sparks,
        },
      ],
      [every(3, 2), { form: star(1.8), size: 0.2, ...some.stars }],
    ],
  });
}

/**
 * Gives the stars of the stronger heals a yellow second colour, while their drops stay green.
 */
const GILDED = { colorA: 0x10b981, colorB: 0xfde047 };

/**
 * The type demands a recipe for every mode. The strong burst replaces the swirl with an outward
 * push, and at density 0.5 it has 7 particles, just above its minimum of 6.
 */
export const HEALS: Readonly<Record<HealBurstMode, Recipe>> = {
  vamp: VAMP,
  mana: mana(12, 0.68),
  mana_wide: mana(16, 1.15),
  burst: mending(
    0.78,
    { count: [6, 14], out: 0.42, swirl: 0 },
    { sparks: { size: 0.3 }, stars: { ...GILDED, size: 0.24 } },
  ),
  regen_strong: mending(0.64, { count: [6, 12] }, { stars: GILDED }),
  subtle: mending(0.52, { count: [2, 3], opacity: 0.74, life: [0.46, 0.62] }),
  regen: mending(0.52, { count: [6, 5] }),
};

// ------------------------------------------------------------------ haste

export const haste = switched((wide: boolean) =>
  recipe({
    count: [7, wide ? 14 : 10],
    jitter: 0.3,
    form: spark(0.88, 0.28),
    addMix: 0.3,
    life: [0.36, 0.5],
    size: 0.24,
    sizeEnd: 0.03,
    radius: wide ? (mote) => 0.6 + mote.between(0, 0.55) * mote.scale : [0.46, 0.8],
    height: [0.28, 0.96],
    out: wide ? 2 : 0.5,
    swirl: wide ? [2.8, 4.6] : [2.2, 3.4],
    vy: [0.95, 1.6],
    drag: 1.7,
    but: [[every(3, 2), { form: star(3) }]],
  }),
);
