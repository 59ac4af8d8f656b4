/**
 * Sparks and crescents point in the direction of flight, embers are round, and the others keep their angle.
 */
export const HeroParticleStyle = {
  Ember: 0,
  Spark: 1,
  Shard: 2,
  Star: 3,
  Petal: 4,
  Cloud: 5,
  Crescent: 6,
  Flame: 7,
  RuneRing: 8,
} as const;
export type HeroParticleStyle = (typeof HeroParticleStyle)[keyof typeof HeroParticleStyle];

/**
 * Everything that describes a particle except its position and horizontal speed. In scene metres and seconds.
 */
export interface ParticleLife {
  vy?: number;
  /** Negative values pull down. */
  gravity?: number;
  /** Up to 1: the share of the speed that remains after a sixtieth of a second. Above 1: a rate of decay. */
  drag?: number;
  turbulence?: number;
  life: number;
  sizeStart: number;
  sizeEnd: number;
  alpha?: number;
  style?: HeroParticleStyle;
  angle?: number;
  spin?: number;
  colorStart: number;
  colorEnd?: number;
}

export interface HeroGpuParticleEmitSpec extends ParticleLife {
  x: number;
  y: number;
  z: number;
  vx?: number;
  vz?: number;
}

/** A particle that starts on a circle around a centre. */
export interface RingEmitSpec extends ParticleLife {
  /** Angle from +x toward +z. Random by default. */
  bearing?: number;
  radius: number;
  height: number;
  outward?: number;
  /** Speed along the circle, toward larger angles. */
  sideways?: number;
}

export function between(least: number, most: number): number {
  return least + (most - least) * Math.random();
}

export function bearingOfYaw(yaw: number): number {
  return Math.PI / 2 - yaw;
}
