/*
 * Plays the particle burst that belongs to an item id on a burst the caller has already placed.
 * The shared layers are plain objects that are spread into recipes once, when the module loads, so
 * a play needs just a map lookup. Variants spread a base layer and replace single fields; the
 * spread is shallow, so a replaced range or list is replaced whole.
 */
import type { Burst } from '#client/effects/particles/burst';
import {
  around,
  DROPLET,
  every,
  flame,
  type Layer,
  MIST,
  ODD,
  ORB,
  type Recipe,
  recipe,
  shard,
  spark,
  stairs,
  star,
  WHITE,
} from '#client/effects/particles/burst-recipe';

/** The burst must be placed at the owner of the item. Items without an entry show nothing. */
export function playItemActive(burst: Burst, itemId: string): void {
  // The table is declared further down, which works because this body runs only after the module
  // has loaded. For an unknown id the burst is left untouched, so not even its aim changes.
  const item = ITEM_BURSTS.get(itemId);
  if (item) burst.aimed(0.5).play(item);
}

/**
 * Incomplete on purpose: count, colorA and out come from the entry that spreads it. A new entry
 * has to bring all three.
 */
const CLEAVE: Layer = {
  jitter: 0.18,
  form: spark(0.84, 0.32),
  colorB: 0xfff4b0,
  opacity: 0.96,
  addMix: 0.74,
  life: [0.36, 0.46],
  size: 0.34,
  sizeEnd: 0.04,
  radius: 0.65,
  height: around(0.72, 0.22),
  vy: [0.45, 1.1],
  gravity: -1.6,
  drag: 2.2,
};

/** Seven rows of three. */
const ROCKETS: Layer = {
  count: 21,
  // Three neighbouring indices share one row and thus one direction. i = 0 to 2 give (0 - 3) / 3 *
  // 0.54 = -0.54 radians, i = 9 to 11 give 0, and i = 18 to 20 give +0.54, so the rows lie 0.18
  // apart and symmetric about the heading. The 3s here depend on the count of 21: with 24 motes an
  // eighth row would appear at +0.72 and the fan would be lopsided.
  angle: ({ i, heading }) => -heading + ((Math.floor(i / 3) - 3) / 3) * 0.54,
  form: spark(0.86, 0.34),
  colorA: 0xf97316,
  colorB: 0xfff3b0,
  opacity: 0.96,
  addMix: 0.74,
  life: stairs(0.42, 0.05, 3),
  size: 0.3,
  sizeEnd: 0.05,
  radius: stairs(0.55, 0.22, 3),
  height: around(0.85, 0.14),
  out: stairs(9.5, 1.8, 3),
  vy: [0.15, 0.4],
  drag: 1.5,
  but: [[every(3), { form: flame(0.68), colorA: 0xff4518, size: 0.46 }]],
};

/** An arc from the target back to the owner of the item. */
const THEFT: Layer = {
  count: [10, 16],
  form: ORB,
  colorA: 0x06b6d4,
  colorB: 0xe0f2fe,
  opacity: 0.95,
  addMix: 0.72,
  life: [0.42, 0.56],
  size: 0.34,
  sizeEnd: 0.04,
  // 1 is the target's end, so the first mote starts there. With n = 10 the last one, i = 9, gets
  // 0.1.
  along: ({ i, n }) => 1 - i / n,
  // Half a sine wave over the path: 0.85 at both ends and 1.3 in the middle. It reads the mote's
  // own along, so the arc keeps its shape for different counts.
  height: ({ along }) => 0.85 + 0.45 * Math.sin(Math.PI * along),
  scatter: 0.45,
  ahead: [-5, -3.2, 'each axis'],
  vy: 0.35,
  drag: 1.5,
  but: [
    [ODD, { form: spark(0.7, 0.36), size: 0.26 }],
    [(i, n) => i < n / 2, { colorA: 0x9333ea }],
  ],
};

/**
 * The stars override only what differs from the shards, so both share spin, launch speeds and
 * gravity and move as one group.
 */
const STONE_SKIN: Layer = {
  count: [14, 22],
  jitter: 0.25,
  form: shard(),
  colorA: 0x64748b,
  colorB: 0xfef08a,
  opacity: 0.94,
  addMix: 0.44,
  life: [0.56, 0.72],
  size: 0.4,
  sizeEnd: 0.05,
  spin: [-3, 3],
  radius: [0.85, 1.3],
  height: stairs(0.22, 0.32, 4),
  out: 1.1,
  vy: [1.45, 2.55],
  gravity: -1.6,
  drag: 1.5,
  but: [[every(3), { form: star(), colorA: 0xf59e0b, colorB: WHITE, addMix: 0.78, size: 0.36 }]],
};

/**
 * The mist entry needs its own life, sizes and vy: it grows from 0.72 to 1.35 while the shards
 * shrink, and it rises slowly at 0.45.
 */
const WARDING: Layer = {
  count: [18, 28],
  jitter: 0.2,
  form: shard(),
  colorA: 0xf59e0b,
  colorB: 0xfef08a,
  opacity: 0.96,
  addMix: 0.74,
  life: [0.56, 0.72],
  size: 0.32,
  sizeEnd: 0.05,
  spin: 3.4,
  radius: 0.65,
  height: stairs(0.32, 0.26, 3),
  out: [4.6, 7],
  vy: [1.15, 1.95],
  drag: 1.7,
  but: [
    [every(3), { form: star(), colorB: WHITE, size: 0.4 }],
    [
      every(5, 4),
      { form: MIST, opacity: 0.36, addMix: 0.26, life: 0.66, size: 0.72, sizeEnd: 1.35, vy: 0.45 },
    ],
  ],
};

/**
 * There is no out and no gravity here, so swirl is the only sideways speed; at 0 the motes would
 * just rise.
 */
const GILDING: Layer = {
  count: [14, 20],
  form: star(),
  colorA: 0xf59e0b,
  colorB: WHITE,
  opacity: 0.96,
  addMix: 0.8,
  life: 0.6,
  size: 0.38,
  sizeEnd: 0.04,
  spin: 3,
  radius: 0.72,
  height: stairs(0.28, 0.34, 4),
  swirl: 1.4,
  vy: [1.4, 2.3],
  drag: 1.4,
  but: [[ODD, { form: shard(), size: 0.32 }]],
};

/**
 * vy is positive and no gravity is set, so the drops move upward. With along at 1 they appear at
 * the target. The detonation entry reuses this layer with a wider radius, up to 4.95 instead of
 * 2.7, and keeps the star and mist overrides.
 */
const BLESSED_RAIN: Layer = {
  count: [16, 22],
  jitter: 0.25,
  form: DROPLET,
  colorA: 0x10b981,
  colorB: 0xbbf7d0,
  opacity: 0.96,
  addMix: 0.56,
  life: [0.7, 0.94],
  size: 0.32,
  sizeEnd: 0.04,
  along: 1,
  radius: [0.5, 2.7],
  height: [0.22, 1.62],
  out: 0.5,
  vy: [1.8, 3.4],
  drag: 1.2,
  but: [
    [every(4), { form: star(2.8), colorA: 0xf59e0b, colorB: WHITE, addMix: 0.82, size: 0.44 }],
    [
      every(4, 3),
      { form: MIST, opacity: 0.36, addMix: 0.24, life: 0.82, size: 0.82, sizeEnd: 1.48, vy: 0.75 },
    ],
  ],
};

/**
 * Played twice in one recipe, once as it stands and once with along at 1, so that both ends of the
 * burst show it. The negative out draws the motes inward while swirl turns them.
 */
const PORTAL: Layer = {
  count: [10, 14],
  form: star(),
  colorA: 0xa855f7,
  colorB: 0xf5d0fe,
  opacity: 0.95,
  addMix: 0.78,
  life: 0.65,
  size: 0.36,
  sizeEnd: 0.04,
  radius: 0.92,
  height: stairs(0.16, 0.26, 4),
  out: -0.7,
  swirl: 2.2,
  vy: [2.6, 4],
  drag: 1.3,
  but: [[ODD, { form: spark(0.68, 0.36), size: 0.28 }]],
};

/**
 * Has no form and no colors; each elixir entry adds these three and shares the motion.
 */
const ELIXIR: Layer = {
  count: [10, 16],
  opacity: 0.94,
  addMix: 0.64,
  life: 0.54,
  size: 0.34,
  sizeEnd: 0.04,
  spin: 3,
  radius: 0.58,
  height: stairs(0.28, 0.3, 3),
  out: 1.15,
  vy: [2, 3],
  drag: 1.2,
};

/**
 * Has to stay below the layers, since it spreads them while the module loads and a const cannot be
 * read before its declaration.
 */
export const ITEM_BURSTS: ReadonlyMap<string, Recipe> = new Map([
  ['i_tiamat', recipe({ ...CLEAVE, count: [14, 18], colorA: 0xf59e0b, out: [6.6, 8.4] })],
  [
    'i_hydra',
    recipe({
      ...CLEAVE,
      count: [14, 24],
      colorA: 0xf97316,
      out: [8, 9.8],
      but: [[every(3), { form: flame(0.66), size: 0.44 }]],
    }),
  ],
  ['i_protobelt', recipe(ROCKETS)],
  ['i_botrk', recipe(THEFT)],
  ['i_gargoyle', recipe(STONE_SKIN)],
  ['i_locket', recipe(WARDING)],
  ['i_qiankun', recipe(GILDING)],
  ['i_redemption', recipe(BLESSED_RAIN)],
  [
    'i_redemption_detonate',
    recipe({
      ...BLESSED_RAIN,
      count: [22, 36],
      radius: [0.55, 4.95],
      height: [0.22, 1.02],
      out: 1.5,
      vy: [3.2, 4.8],
    }),
  ],
  ['s_tp', recipe(PORTAL, { ...PORTAL, along: 1 })],
  ['c_el_iron', recipe({ ...ELIXIR, form: shard(), colorA: 0x64748b, colorB: 0xf8fafc })],
  ['c_el_sorc', recipe({ ...ELIXIR, form: star(), colorA: 0x6366f1, colorB: 0xe0e7ff })],
  ['c_el_wrath', recipe({ ...ELIXIR, form: flame(0.66), colorA: 0xf43f5e, colorB: 0xfecdd3 })],
]);
