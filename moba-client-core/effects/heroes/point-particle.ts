/** A spark and a crescent point where they fly; an ember is round; the others stand at their angle. */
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

/** All of a particle but its place and its speed over the ground. Scene metres and seconds. */
export interface ParticleLife {
  vy?: number;
  /** Negative falls. */
  gravity?: number;
  /** Up to 1, the share of its speed that it keeps in a sixtieth of a second; above, a rate of decay. */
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

/** A particle that starts on a circle round some centre. */
export interface RingEmitSpec extends ParticleLife {
  /** From +x toward +z; anywhere when absent. */
  bearing?: number;
  radius: number;
  height: number;
  outward?: number;
  /** Toward greater bearings. */
  sideways?: number;
}

export function between(least: number, most: number): number {
  return least + (most - least) * Math.random();
}

export function bearingOfYaw(yaw: number): number {
  return Math.PI / 2 - yaw;
}
