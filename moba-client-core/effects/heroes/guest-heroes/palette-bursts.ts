/*
 * Emits bursts of particles around a hero in the colours of its palette. Each kind of burst is a
 * row of data, mostly ranges from which every particle draws its own values. The form of the row
 * then decides where a particle starts and, for a line, also how its velocity is split.
 * PaletteCast carries what the drawing functions need to know about one attack or skill, so they
 * keep no state of their own.
 */
import type { Vector3 } from 'three';
import type { NativeHeroVfxPalette } from '#client/effects/heroes/guest-heroes/effect-palettes';
import { bearingOfYaw, between, type RingEmitSpec } from '#client/effects/heroes/point-particle';
import type { TimedEffects } from '#client/effects/heroes/timed-effects';
import { TURN } from '#core/kernel/geometry';

/** One attack or skill of a hero without its own effects. `pos` is on the ground. */
export interface PaletteCast {
  vfx: TimedEffects;
  heroId: string;
  palette: NativeHeroVfxPalette;
  pos: Vector3;
  yaw: number;
}

type Range = readonly [least: number, most: number];
/**
 * These are keys of the palette, so a tone can index it directly.
 */
type Tone = 'coreHex' | 'primaryHex' | 'secondaryHex' | 'deepHex' | 'goldHex';
type Style = 'sparkStyle' | 'waveStyle';

interface PaletteBurst {
  count: number;
  /** Random, evenly on a ring, in a fan or cone of this angle, or along a line of this width. */
  form: 'cloud' | 'ring' | 'fan' | 'cone' | 'line';
  /**
   * The full extent, half of it to each side of the yaw: radians for a fan or cone, metres for a
   * line.
   */
  spread?: number;
  radius: Range;
  height: Range;
  /**
   * Speed away from the hero. Negative values draw the particles in, as `mark` does.
   */
  outward: Range;
  /** For a line: sideways speed per metre of distance from its middle. */
  sideways?: number;
  up: Range;
  gravity: number;
  life: Range;
  size: number;
  sizeEnd?: number;
  /** The particles use these colours in turn. */
  colors: readonly (Tone | number)[];
  /**
   * Taken in turn, independently of the colours. With three colours and two styles, each colour
   * appears in both styles within six particles.
   */
  styles?: readonly Style[];
  fadesTo: Tone;
}

export const BLOOD_HEX = 0xef4444;
/**
 * Each tone fills two of the six places, so each colours a third of the particles. Repeating a
 * tone raises its share: `lance` gives primaryHex two thirds.
 */
const BRIGHT = ['coreHex', 'goldHex', 'primaryHex', 'coreHex', 'primaryHex', 'goldHex'] as const;
const ATTACK = {
  count: 20,
  form: 'cone',
  spread: 1.15,
  radius: [1.25, 1.8],
  height: [0.92, 1.47],
  outward: [2.5, 6.3],
  up: [0.75, 2.6],
  gravity: -4.2,
  life: [0.3, 0.48],
  size: 0.26,
  colors: BRIGHT,
  fadesTo: 'deepHex',
} as const;
const ERUPTION = {
  count: 76,
  form: 'cloud',
  radius: [0.55, 2.95],
  height: [0.18, 1.53],
  outward: [2.8, 7.2],
  up: [3.4, 7.6],
  gravity: -4.8,
  life: [0.64, 0.96],
  size: 0.38,
  colors: BRIGHT,
  fadesTo: 'secondaryHex',
} as const;
/**
 * Keeps the form, gravity, life and colours of ERUPTION, so a change to those there also alters
 * both aftershocks.
 */
const AFTERSHOCK = {
  ...ERUPTION,
  count: 44,
  radius: [1.15, 3.15],
  height: [0.18, 0.88],
  outward: [1.3, 3.5],
  up: [2, 4.4],
  size: 0.28,
} as const;

const BURSTS = {
  attack: ATTACK,
  crit: { ...ATTACK, count: 34, spread: 1.55, outward: [3.2, 7], size: 0.36 },
  lance: {
    count: 42,
    form: 'line',
    spread: 0.62,
    radius: [0.65, 5.65],
    height: [0.67, 1.09],
    outward: [4.2, 7.2],
    sideways: 1.4,
    up: [0.4, 1.6],
    gravity: -2.6,
    life: [0.34, 0.54],
    size: 0.28,
    colors: ['coreHex', 'primaryHex', 'primaryHex'],
    fadesTo: 'secondaryHex',
  },
  orbit: {
    count: 44,
    form: 'ring',
    radius: [1.05, 2],
    height: [0.32, 1.47],
    outward: [0.5, 0.5],
    sideways: 2.6,
    up: [1.1, 2.6],
    gravity: -1.4,
    life: [0.52, 0.76],
    size: 0.26,
    colors: ['goldHex', 'secondaryHex', 'secondaryHex'],
    styles: ['waveStyle', 'sparkStyle'],
    fadesTo: 'primaryHex',
  },
  sweep: {
    count: 48,
    form: 'fan',
    spread: 3,
    radius: [1.6, 3.25],
    height: [0.58, 1.43],
    outward: [2.6, 6.2],
    up: [0.85, 2.65],
    gravity: -3.6,
    life: [0.4, 0.62],
    size: 0.3,
    colors: BRIGHT,
    fadesTo: 'secondaryHex',
  },
  eruption: ERUPTION,
  aftershock: AFTERSHOCK,
  lastShock: { ...AFTERSHOCK, count: 38 },
  star: {
    count: 36,
    form: 'line',
    spread: 0.45,
    radius: [0.5, 6.1],
    height: [0.89, 1.15],
    outward: [5.2, 7.7],
    up: [0.2, 0.8],
    gravity: -1.5,
    life: [0.3, 0.48],
    size: 0.26,
    sizeEnd: 0.03,
    colors: ['coreHex', 'secondaryHex', 'secondaryHex'],
    styles: ['sparkStyle'],
    fadesTo: 'deepHex',
  },
  shadow: {
    count: 42,
    form: 'ring',
    radius: [0.25, 1.4],
    height: [0.14, 1.39],
    outward: [1.4, 1.4],
    up: [1.6, 3.4],
    gravity: -1.1,
    life: [0.42, 0.64],
    size: 0.32,
    colors: ['secondaryHex', 'deepHex', 'deepHex'],
    styles: ['waveStyle'],
    fadesTo: 'primaryHex',
  },
  mark: {
    count: 68,
    form: 'ring',
    radius: [0.65, 2.75],
    height: [0.24, 1.69],
    outward: [-4.7, -2.2],
    up: [1.5, 4.1],
    gravity: -2.4,
    life: [0.56, 0.88],
    size: 0.36,
    colors: [BLOOD_HEX, 'deepHex', 'secondaryHex', 'deepHex'],
    fadesTo: 'primaryHex',
  },
} satisfies Record<string, PaletteBurst>;

export function burst({ vfx, palette, pos, yaw }: PaletteCast, name: keyof typeof BURSTS): void {
  // The wider type makes the optional fields readable on rows that leave them out.
  const row: PaletteBurst = BURSTS[name];
  const { count, gravity, colors, styles = ['sparkStyle', 'waveStyle'], sizeEnd = 0.04 } = row;
  for (let k = 0; k < count; k += 1) {
    const tone = colors[k % colors.length]!;
    // The order matters: placeOf comes after the general radius and speeds so that a line can
    // replace them. The share k / count stays below 1, so a ring closes without two particles on
    // the same bearing.
    vfx.pool.emitAround(pos, {
      radius: between(...row.radius),
      height: between(...row.height),
      outward: between(...row.outward),
      sideways: row.sideways,
      ...placeOf(row, k / count, yaw),
      vy: between(...row.up),
      gravity,
      life: between(...row.life),
      sizeStart: row.size,
      sizeEnd,
      colorStart: typeof tone === 'number' ? tone : palette[tone],
      colorEnd: palette[row.fadesTo],
      style: palette[styles[k % styles.length]!],
    });
  }
}

/**
 * Returns only what the form fixes. A cloud gets no bearing at all, and a ring, fan or cone keeps
 * the random radius and outward speed of the caller.
 */
function placeOf(
  { form, spread = 0, radius, outward, sideways = 0 }: PaletteBurst,
  share: number,
  yaw: number,
): Partial<RingEmitSpec> {
  if (form === 'cloud') return {};
  if (form === 'ring') return { bearing: TURN * share };
  // A fan is spaced evenly, while cones and lines are random. For `sweep`, with a spread of 3, the
  // offsets run from -1.5 to about 1.44.
  const off = spread * ((form === 'fan' ? share : Math.random()) - 0.5);
  if (form !== 'line') return { bearing: bearingOfYaw(yaw + off) };
  // Particles are spaced evenly along the line: halfway through `lance` this is 0.65 + 5 * 0.5 =
  // 3.15 metres.
  const along = radius[0] + (radius[1] - radius[0]) * share;
  // The emitter places by bearing and radius, so the point `along` forward and `off` aside is
  // converted to an angle and a distance.
  const turn = Math.atan2(off, along);
  const ahead = between(...outward);
  // Has the sign of the offset, so the line widens as it flies: 0.3 metres from the middle,
  // `lance` adds 0.42 metres per second.
  const aside = sideways * off;
  // Forward and sideways speed are rotated into the particle's own bearing. Without this,
  // particles near the hero would fly off at a slant instead of along the yaw.
  return {
    bearing: bearingOfYaw(yaw) + turn,
    radius: Math.hypot(off, along),
    outward: ahead * Math.cos(turn) + aside * Math.sin(turn),
    sideways: aside * Math.cos(turn) - ahead * Math.sin(turn),
  };
}
