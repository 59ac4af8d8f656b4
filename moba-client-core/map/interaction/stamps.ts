/*
 * Keeps two fixed pools of fading marks, pressed bush grass and water rings, and turns them into
 * uniform vectors for shaders. A push only claims a stamp and fills it in; the shaders see it
 * after the next step, which ages the stamps in use and writes stamp k to vector k. A life of 0
 * marks a free stamp, and this one field links pushing, expiry and reuse.
 */
import { EMPTY_STIR, STIR_LIMITS, type StirUniforms } from '#client/map/interaction/stir-uniforms';
import { clamp01, smoothShare } from '#core/kernel/geometry';

const TRAIL_LIFE_SEC = 3.6;
const RIPPLE_LIFE_SEC = 1.7;
/**
 * Grass is pressed down in this time, stays down for a while, and has risen again when the stamp's life ends.
 */
const PRESSED_SEC = 0.3;
/**
 * An age, not a duration: the rise lasts from 0.7 s to 3.6 s. It must stay between PRESSED_SEC and
 * TRAIL_LIFE_SEC, because step divides by both differences.
 */
const RISING_SEC = 0.7;

interface Stamp {
  x: number;
  z: number;
  dirX: number;
  dirZ: number;
  radius: number;
  strength: number;
  /**
   * Only ripples set this; it stays 0 on bush trails.
   */
  speedNorm: number;
  age: number;
  /** 0 for an unused stamp. */
  life: number;
}

/** Places in bushes where a unit has walked. They keep the grass pressed down for a moment. */
export class BushTrailStamps {
  private readonly stamps = createStamps(STIR_LIMITS.bushTrails);

  constructor(private readonly uniforms: StirUniforms) {}

  push(x: number, z: number, dirX: number, dirZ: number, radius: number, peakStrength: number): void {
    const stamp = takeOldest(this.stamps);
    stamp.life = TRAIL_LIFE_SEC;
    stamp.radius = radius;
    stamp.strength = peakStrength;
    place(stamp, x, z, dirX, dirZ);
  }

  step(dtSec: number): void {
    const { bushTrailPosUniform, bushTrailDirUniform } = this.uniforms;
    for (let k = 0; k < this.stamps.length; k += 1) {
      const stamp = this.stamps[k]!;
      if (stamp.life === 0) continue;
      stamp.age += dtSec;
      const position = bushTrailPosUniform.value[k]!;
      const direction = bushTrailDirUniform.value[k]!;
      // Blanks the vectors once. Later steps skip the stamp, so without this the last values would
      // stay on the map.
      if (stamp.age >= stamp.life) {
        stamp.life = 0;
        position.set(...EMPTY_STIR.bushTrailPosUniform);
        direction.set(...EMPTY_STIR.bushTrailDirUniform);
        continue;
      }
      const { age, life, strength, x, z, radius, dirX, dirZ } = stamp;
      // Stays 1 until the rise begins, then falls evenly to 0. At 2.15 s it is 1 - 1.45 / 2.9 =
      // 0.5.
      const left = 1 - clamp01((age - RISING_SEC) / (life - RISING_SEC));
      const settled = clamp01((age - PRESSED_SEC) / (RISING_SEC - PRESSED_SEC));
      const pressed = smoothShare(age / PRESSED_SEC);
      // The higher exponent lets the bend fade sooner than the crush. With half left, the factors
      // after `pressed` are 0.92 * 0.30 = 0.27 here and 0.95 * 0.39 = 0.37 below.
      const bend = pressed * (1 - 0.08 * settled) * left ** 1.75;
      const crush = pressed * (1 - 0.05 * settled) * left ** 1.35;
      const sprung = age - RISING_SEC;
      // A damped swing that starts from 0 as the rise begins, so the blades do not jump. It is not
      // scaled by strength.
      const spring = sprung > 0 ? 0.16 * Math.exp(-1.55 * sprung) * Math.sin(2.55 * sprung) : 0;
      position.set(x, z, radius, bend * strength);
      direction.set(dirX, dirZ, crush * strength, spring);
    }
  }
}

/** Rings that spread on the water around feet and fleeing fish. */
export class WaterRippleStamps {
  private readonly stamps = createStamps(STIR_LIMITS.waterRipples);

  constructor(private readonly uniforms: StirUniforms) {}

  push(
    x: number,
    z: number,
    dirX: number,
    dirZ: number,
    maxRadius: number,
    strength: number,
    speedNorm: number,
  ): void {
    const stamp = takeOldest(this.stamps);
    stamp.life = RIPPLE_LIFE_SEC;
    stamp.radius = maxRadius;
    stamp.strength = strength;
    stamp.speedNorm = speedNorm;
    place(stamp, x, z, dirX, dirZ);
  }

  step(dtSec: number): void {
    const { waterRipplePosUniform, waterRippleMetaUniform } = this.uniforms;
    for (let k = 0; k < this.stamps.length; k += 1) {
      const stamp = this.stamps[k]!;
      if (stamp.life === 0) continue;
      stamp.age += dtSec;
      const position = waterRipplePosUniform.value[k]!;
      const meta = waterRippleMetaUniform.value[k]!;
      if (stamp.age >= stamp.life) {
        stamp.life = 0;
        position.set(...EMPTY_STIR.waterRipplePosUniform);
        meta.set(...EMPTY_STIR.waterRippleMetaUniform);
        continue;
      }
      position.set(stamp.x, stamp.z, stamp.age / stamp.life, stamp.radius);
      meta.set(stamp.dirX, stamp.dirZ, stamp.strength, stamp.speedNorm);
    }
  }
}

function createStamps(count: number): Stamp[] {
  return Array.from({ length: count }, () => ({
    x: 0,
    z: 0,
    dirX: 1,
    dirZ: 0,
    radius: 0,
    strength: 0,
    speedNorm: 0,
    age: 0,
    life: 0,
  }));
}

function place(stamp: Stamp, x: number, z: number, dirX: number, dirZ: number): void {
  stamp.x = x;
  stamp.z = z;
  stamp.dirX = dirX;
  stamp.dirZ = dirZ;
  stamp.age = 0;
}

/** An unused stamp, or else the one that ends soonest. */
function takeOldest(stamps: readonly Stamp[]): Stamp {
  // Needs at least one stamp. Comparing ages is enough to find the one that ends soonest, because
  // all stamps of a pool share one life.
  let oldest = stamps[0]!;
  for (let k = 0; k < stamps.length; k += 1) {
    const stamp = stamps[k]!;
    if (stamp.life === 0) return stamp;
    if (stamp.age > oldest.age) oldest = stamp;
  }
  return oldest;
}
