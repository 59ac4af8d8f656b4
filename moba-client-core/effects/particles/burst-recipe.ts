import { BuffParticleShape } from '#client/effects/particles/buff-particle';

/** Describes particle bursts as data: layers of similar particles. Metres, seconds and radians. */

/** A number, a range for a random value, or a function. */
export type Value = number | readonly [from: number, to: number] | ((mote: Mote) => number);
/** A range in which x and z are chosen independently, so that the particle can deviate from its direction. */
export type LevelValue = Value | readonly [from: number, to: number, 'each axis'];

/** What a function can use: the burst, and the values that have already been chosen for the particle. */
export interface Mote {
  /** The index of the particle, and the number of particles in its layer. */
  readonly i: number;
  readonly n: number;
  /** Heights of the burst's origin and of its target. */
  readonly y: number;
  readonly toY: number;
  /** In the plane of the map. */
  readonly heading: number;
  readonly directionY: number;
  readonly scale: number;
  readonly primary: number;
  readonly secondary: number;
  readonly accent: number;
  readonly timeSec: number;
  /** One random number from 0 to 1 for the whole burst. */
  readonly roll: number;
  readonly life: number;
  readonly angle: number;
  readonly along: number;
  readonly radius: number;
  readonly height: number;
  between(from: number, to: number): number;
}

/** A shape and the orientation of its quad. */
export interface Form {
  shape: BuffParticleShape;
  stretch: number;
  aspect: number;
  spin: Value;
}

/**
 * Everything that defines a particle. Values that a layer leaves out are 0, unless `PLAIN` defines another
 * default.
 */
export interface Look {
  form: Form;
  colorA: Value;
  colorB: Value;
  opacity: number;
  addMix: number;
  life: Value;
  size: Value;
  sizeEnd: Value;
  rot: Value;
  /** Replaces the spin of the form. */
  spin: Value | null;

  /**
   * Direction from the origin, in the horizontal plane of the scene. Evenly spread by default, with a random
   * deviation of up to `jitter`.
   */
  angle: Value;
  jitter: number;
  /** Position between the origin of the burst (0) and its target (1). */
  along: Value;
  radius: LevelValue;
  height: Value;
  /** Offset along the direction of the burst, and across it. */
  forward: number;
  aside: Value;
  /** Side length of a square in which the starting point is random. */
  scatter: number;

  /**
   * Speeds: away from the origin, around it, in the direction of the burst, upward, and a random part as for
   * `scatter`.
   */
  out: LevelValue;
  swirl: Value;
  ahead: LevelValue;
  vy: Value;
  drift: number;
  gravity: number;
  drag: number;
  wobble: readonly [amplitude: number, frequency: number];

  /**
   * For bursts with an anchor: how closely the particle follows the unit, and how fast it circles around it.
   */
  follow: number;
  orbit: number;
}

export type Choice = (i: number, n: number) => boolean;

export interface Layer extends Partial<Look> {
  /** Defaults to 1. A pair is scaled with the density of the quality setting. */
  count?: number | readonly [least: number, base: number];
  /** Continues numbering its particles with each call, for streams and trails that emit one at a time. */
  takesTurns?: boolean;
  /** Changes some of the particles. If several entries apply, later ones take precedence. */
  but?: readonly (readonly [Choice, Partial<Look>])[];
}

export interface ReadyLayer {
  count: NonNullable<Layer['count']>;
  takesTurns: boolean;
  choices: readonly Choice[];
  /** Indexed by the bits of the conditions that a particle meets. */
  looks: readonly Look[];
}

export type Recipe = readonly ReadyLayer[];

/** Prepares every combination in advance, so that playing a recipe allocates nothing. */
export function recipe(...layers: readonly Layer[]): Recipe {
  return layers.map(({ count = 1, takesTurns = false, but = [], ...common }) => ({
    count,
    takesTurns,
    choices: but.map(([choice]) => choice),
    looks: Array.from({ length: 1 << but.length }, (_, bits) =>
      but.reduce<Look>((look, [, change], k) => (bits & (1 << k) ? Object.assign(look, change) : look), {
        ...PLAIN,
        ...common,
      }),
    ),
  }));
}

type Switched = (a: boolean, b: boolean, c: boolean, d: boolean) => Recipe;

/** A family of recipes that differ by a few options; each one is created on first use. */
export function switched<Write extends Switched>(write: Write): Write {
  const written: Recipe[] = [];
  const find: Switched = (a, b, c, d) => {
    const bits = (a ? 1 : 0) + (b ? 2 : 0) + (c ? 4 : 0) + (d ? 8 : 0);
    written[bits] ??= write(a, b, c, d);
    return written[bits];
  };
  return find as Write;
}

// ------------------------------------------------------------------ forms

const Shape = BuffParticleShape;

export function form(
  shape: BuffParticleShape,
  { stretch = 0, aspect = 1, spin = 0 }: Partial<Form> = {},
): Form {
  return { shape, stretch, aspect, spin };
}

export const ORB = form(Shape.ORB);
export const MIST = form(Shape.MIST);
export const DROPLET = form(Shape.DROPLET);
export const spark = (stretch: number, aspect: number) => form(Shape.SPARK, { stretch, aspect });
export const flame = (aspect: number) => form(Shape.FLAME, { aspect });
export const lightning = (aspect: number) => form(Shape.LIGHTNING, { aspect });
export const star = (spin: Value = 0) => form(Shape.STAR, { spin });
export const shard = (spin: Value = 0) => form(Shape.SHARD, { spin });
export const slash = (spin: Value) => form(Shape.SLASH_MARK, { spin });

// ------------------------------------------------------------------ choices

export function every(period: number, at = 0): Choice {
  return (i) => i % period === at;
}

export const EVEN = every(2);
export const ODD = every(2, 1);
export const FIRST: Choice = (i) => i === 0;

// ------------------------------------------------------------------ rules

export const WHITE = 0xffffff;
export const PRIMARY = (mote: Mote) => mote.primary;
export const SECONDARY = (mote: Mote) => mote.secondary;
export const ACCENT = (mote: Mote) => mote.accent;

export const RING = ({ i, n }: Mote) => (2 * Math.PI * i) / n;
export const ANY_ANGLE: Value = [0, 2 * Math.PI];

/** Angles that are spread evenly around the direction of the burst. */
export function fan(width: number): Value {
  return ({ i, n, heading }) => -heading - (i / Math.max(1, n - 1) - 0.5) * width;
}

/** A range that is multiplied by the scale of the burst. */
export function scaled(from: number, to = from): Value {
  return (mote) => mote.scale * (from === to ? from : mote.between(from, to));
}

export function around(middle: number, width: number): Value {
  return [middle - width / 2, middle + width / 2];
}

/** A single random value for the whole burst. */
export function rolled(from: number, to: number): Value {
  return ({ roll }) => from + (to - from) * roll;
}

/** The particles alternate between `steps` values. */
export function stairs(first: number, step: number, steps: number): Value {
  return ({ i }) => first + step * (i % steps);
}

const PLAIN: Look = {
  form: ORB,
  colorA: PRIMARY,
  colorB: SECONDARY,
  opacity: 0.9,
  addMix: 0.55,
  life: 0,
  size: 0,
  sizeEnd: 0,
  rot: ANY_ANGLE,
  spin: null,
  angle: RING,
  jitter: 0,
  along: 0,
  radius: 0,
  height: 0,
  forward: 0,
  aside: 0,
  scatter: 0,
  out: 0,
  swirl: 0,
  ahead: 0,
  vy: 0,
  drift: 0,
  gravity: 0,
  drag: 0,
  wobble: [0, 0],
  follow: 0,
  orbit: 0,
};
