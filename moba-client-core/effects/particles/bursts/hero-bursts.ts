/*
 * Builds the particles of hero abilities from the name of a style. Each entry in the table of
 * traits lists only what differs from plain stars and sparks, and `family` merges it into a set of
 * burst, trail and cut. `playMorphology` plays a burst at once in adjusted colours, while
 * `heroAction` returns a recipe for the caller to play. Names that are not in the table get the
 * plain family.
 */
import type { Burst } from '#client/effects/particles/burst';
import {
  ACCENT,
  around,
  DROPLET,
  EVEN,
  every,
  fan,
  flame,
  type Layer,
  type Look,
  lightning,
  MIST,
  PRIMARY,
  type Recipe,
  recipe,
  SECONDARY,
  scaled,
  shard,
  spark,
  star,
  switched,
  WHITE,
} from '#client/effects/particles/burst-recipe';

export type HeroActionKind = 'proj_trail' | 'dash' | 'muzzle' | 'slash';

/**
 * Emits particles in the hero's colours around the origin, or forward if the burst is compact and has a
 * direction.
 */
export function playMorphology(
  burst: Burst,
  morphology: string,
  { strong, compact, isHeaded }: Record<'strong' | 'compact' | 'isHeaded', boolean>,
): void {
  // The hero's colours must already be set on the burst. Its accent is replaced by a darkened
  // primary.
  const { primary, secondary } = burst;
  burst
    .colored(primary, secondary, deepened(primary))
    .play(familyOf(morphology).burst(strong, compact, isHeaded));
}

/**
 * A dash and a muzzle flash look the same for every style. A slash is wide only above scale 1.1,
 * so exactly 1.1 is still narrow.
 */
export function heroAction(kind: HeroActionKind, morphology: string, scale: number): Recipe {
  if (kind === 'dash') return DASH;
  if (kind === 'muzzle') return MUZZLE;
  const { trail, cut } = familyOf(morphology);
  return kind === 'proj_trail' ? trail : cut(scale > 1.1);
}

/** Darkens pale colours, which would be invisible on pale ground. */
function deepened(hex: number): number {
  // Red is not masked, so the colour must have no bits above 0xffffff.
  const [red, green, blue] = [hex >> 16, (hex >> 8) & 255, hex & 255];
  // Weighted brightness from 0 to 1. White has 1 and becomes 0xa3a3a3, as 0.64 * 255 rounds to
  // 163. All channels shrink by the same factor, which keeps the hue.
  if ((0.299 * red + 0.587 * green + 0.114 * blue) / 255 <= 0.6) return hex;
  return (Math.round(0.64 * red) << 16) | (Math.round(0.64 * green) << 8) | Math.round(0.64 * blue);
}

/** How the particles of one style differ from plain stars and sparks. */
interface Traits {
  /** Applies to all particles of a burst. */
  motion?: Partial<Look>;
  /**
   * Matters only for weak bursts, as strong ones already rise fast.
   */
  risesFast?: boolean;
  /**
   * Factor for the outward speed, 1 if left out.
   */
  outShare?: number;
  /** Applies to all particles except sparks. */
  body?: (strong: boolean) => Partial<Look>;
  /**
   * Turns the even particles into slow, growing mist.
   */
  hasPuffs?: boolean;
  trail?: Layer;
  /**
   * Changes only the even particles of a slash, whereas `trail` applies to the whole trail.
   */
  cut?: Layer;
}

const LIGHT = { gravity: -0.4 };
const SWIRLING = { swirl: 1.8 };
const STREAK = spark(0.78, 0.32);
const SPLINTERS: Traits = { body: () => ({ form: shard(4.8), addMix: 0.2 }), trail: { form: shard(5.5) } };

const TRAITS: Readonly<Record<string, Traits>> = {
  flame: {
    motion: LIGHT,
    risesFast: true,
    body: (strong) => ({ form: flame(0.64), size: strong ? 0.44 : 0.34 }),
    trail: { form: flame(0.64), size: scaled(0.28) },
    cut: { form: flame(0.64), size: scaled(0.24) },
  },
  thunder: {
    body: (strong) => ({ form: lightning(0.42), life: [0.24, 0.34], size: strong ? 0.56 : 0.42 }),
    trail: { form: lightning(0.42), life: 0.16 },
  },
  frost: SPLINTERS,
  bone: SPLINTERS,
  poison: { motion: LIGHT, body: () => ({ form: DROPLET }), trail: { form: DROPLET } },
  hurricane: { motion: SWIRLING, body: () => ({ form: STREAK }), trail: { vy: 1.1 } },
  ink: {
    hasPuffs: true,
    body: () => ({ form: MIST }),
    trail: { form: MIST, opacity: 0.3, addMix: 0.12, size: scaled(0.34), sizeEnd: scaled(0.54) },
  },
  teleport: { motion: { ...LIGHT, ...SWIRLING }, risesFast: true, outShare: 0.45 },
  gold: { risesFast: true },
};

/**
 * A Map, unlike a plain object, finds nothing for inherited names such as 'constructor'. The
 * families are built before `STRONG_FLASH` is initialised, so the callback that reads it must not
 * run until the module has loaded.
 */
const FAMILIES = new Map(Object.entries(TRAITS).map(([name, traits]) => [name, family(traits)]));
const PLAIN_FAMILY = family({});

function familyOf(morphology: string) {
  return FAMILIES.get(morphology) ?? PLAIN_FAMILY;
}

function family(traits: Traits) {
  return {
    burst: switched((strong: boolean, compact: boolean, isHeaded: boolean) => {
      // Only a compact burst with a heading becomes a fan. Otherwise the spread is of `false`,
      // which adds nothing.
      const layer = {
        ...throwOf(traits, strong, compact),
        ...(compact && isHeaded && { angle: fan(1.15), jitter: 0 }),
      };
      return strong && !compact ? recipe(STRONG_FLASH, layer) : recipe(layer);
    }),
    trail: recipe({
      form: spark(0.72, 0.32),
      opacity: 0.86,
      addMix: 0.3,
      // Small projectiles keep a visible trail: the life is 0.16 for any scale up to 0.8, and 0.4
      // at scale 2.
      life: ({ scale }) => 0.2 * Math.max(0.8, scale),
      size: scaled(0.22),
      sizeEnd: 0.03,
      ahead: -0.9,
      vy: 0.22,
      drag: 1.6,
      ...traits.trail,
    }),
    cut: switched((wide: boolean) =>
      recipe({
        count: [3, wide ? 6 : 4],
        angle: fan(1.1),
        form: spark(0.74, 0.32),
        colorA: SECONDARY,
        colorB: WHITE,
        addMix: 0.3,
        life: 0.2,
        size: scaled(0.19),
        sizeEnd: 0.03,
        radius: scaled(1.08),
        height: around(0, 0.22),
        out: scaled(2, 3.3),
        vy: [0.65, 1.35],
        gravity: -2.4,
        drag: 2,
        but: [[EVEN, { colorA: PRIMARY, ...traits.cut }]],
      }),
    ),
  };
}

const STRONG_FLASH: Layer = {
  form: star(3),
  colorA: ACCENT,
  addMix: 0.3,
  life: 0.26,
  // 0.73 at scale 1, and capped at 1.05 from a scale of about 2.14.
  size: ({ scale }) => Math.min(1.05, 0.45 + 0.28 * scale),
  sizeEnd: 0.1,
  height: 1,
};

function throwOf(
  { motion, risesFast, outShare = 1, body, hasPuffs }: Traits,
  strong: boolean,
  compact: boolean,
): Layer {
  const lowest = compact ? 1.04 : 0.36;
  const puff = {
    ...LIGHT,
    form: MIST,
    opacity: 0.34,
    addMix: 0.1,
    size: strong ? 0.56 : 0.42,
    sizeEnd: strong ? 0.88 : 0.64,
    vy: 0.65,
  };
  // At density 1 a strong burst has 16 particles, or 8 if compact; a weak one has 10 or 5.
  // `motion` follows the defaults and so replaces them. Two of three particles take the body, the
  // third stays a streak, and the colour rules apply on top.
  return {
    count: [5, (strong ? 16 : 10) / (compact ? 2 : 1)],
    jitter: 0.32,
    form: STREAK,
    colorA: ACCENT,
    colorB: PRIMARY,
    opacity: 0.92,
    addMix: 0.24,
    life: strong ? [0.48, 0.6] : [0.36, 0.48],
    size: strong ? 0.34 : 0.26,
    sizeEnd: 0.04,
    radius: compact ? 0.46 : [0.38, 0.76, 'each axis'],
    height: [lowest, lowest + (strong ? 0.72 : 0.42)],
    // A wide, weak burst at scale 2 starts at 2.52 plus up to 1.3, all multiplied by the share.
    // Compact bursts ignore the scale.
    out: (mote) =>
      outShare *
      ((compact ? 2.4 : Math.min(3.8, 1.6 + 0.46 * mote.scale)) + mote.between(0, strong ? 2 : 1.3)),
    vy: strong ? [2, 3.7] : risesFast ? [2, 3.1] : [1.1, 2.1],
    gravity: -4.2,
    drag: 1.6,
    ...motion,
    but: [
      [(i) => i % 3 !== 2, body?.(strong) ?? { form: star(4.8) }],
      [EVEN, { colorB: SECONDARY, ...(hasPuffs && puff) }],
      [every(4), { colorA: PRIMARY }],
    ],
  };
}

/**
 * Streaks fly backwards from the direction of the dash, so the burst needs one from `headed` or
 * `aimed`. The scatter is 0.18 to either side on x and z.
 */
const DASH = recipe({
  count: 3,
  form: spark(0.78, 0.3),
  opacity: 0.84,
  addMix: 0.3,
  life: 0.24,
  size: 0.22,
  sizeEnd: 0.03,
  height: around(0, 0.32),
  scatter: 0.36,
  ahead: -1.4,
  vy: [0.32, 0.67],
  drag: 2,
});

const MUZZLE = recipe(
  {
    form: star(4),
    colorB: WHITE,
    opacity: 0.88,
    addMix: 0.36,
    life: 0.14,
    size: scaled(0.34),
    sizeEnd: 0.05,
  },
  {
    count: [3, 4],
    form: spark(0.64, 0.34),
    opacity: 0.88,
    addMix: 0.32,
    life: 0.16,
    size: scaled(0.18),
    sizeEnd: 0.03,
    out: 1.4,
    // Ties the rise to the angle, which tilts the ring of sparks: they go up at 1.1 on one side
    // and down at 0.7 on the other.
    vy: ({ angle }) => 0.9 * Math.sin(angle) + 0.2,
    drag: 2.4,
  },
);
