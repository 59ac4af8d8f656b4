/*
 * Emits one particle per unit of a cast's spark budget, from the ranges of one of three modes. The
 * amount passes through the cast's meter first, and whatever number that returns is counted down
 * to zero. Each particle then gets its own random draws and starts inside a flat disc around the
 * position of the cast's group.
 */
import type { LyraForm } from '#client/effects/heroes/lyra/lyra-forms';
import type { LyraShaderKind } from '#client/effects/heroes/lyra/lyra-shaders';
import { between, HeroParticleStyle } from '#client/effects/heroes/point-particle';
import type { Cast, TrackedCasts } from '#client/effects/heroes/tracked-casts';
import { lerp } from '#core/kernel/geometry';

export type LyraCasts = TrackedCasts<LyraForm, LyraShaderKind>;

/**
 * A single random number chooses within all ranges except `outward`, so the particles that rise fastest are
 * also the largest and last longest.
 */
const MODES = {
  nova: {
    height: [0.0475, -0.0475],
    outward: [1.55, 4.42],
    up: [-2.5, 2.5],
    life: [0.23, 0.5],
    size: [0.51, 1.27],
  },
  trail: {
    height: [0.0475, -0.0475],
    outward: [0.31, 0.31],
    up: [-0.28, 0.28],
    life: [0.17, 0.33],
    size: [0.3, 0.72],
  },
  dust: {
    height: [0.08, 0.08],
    outward: [0.08, 0.08],
    up: [0.46, 1.23],
    life: [0.58, 0.87],
    size: [0.51, 0.93],
  },
} as const;

/** Sparks around a cast. `amount` is the number at full density and may be a fraction. */
export function sparks(
  vfx: LyraCasts,
  cast: Cast,
  amount: number,
  mode: keyof typeof MODES,
  radiusM = 0,
): void {
  const { height, outward, up, life, size } = MODES[mode];
  const { Star, Spark, Ember } = HeroParticleStyle;
  const isNova = mode === 'nova';
  for (let left = vfx.meter(cast, amount); left > 0; left -= 1) {
    // At the middle draw of 0.5 a nova spark has no height offset and no vertical speed, lives
    // 0.365 seconds and starts at size 0.89. Lower draws start above the centre and move down,
    // higher ones start below it and move up.
    const vigour = Math.random();
    const isWarm = Math.random() < 0.54;
    const isStar = Math.random() < 0.62;
    // The square root spreads the starts evenly over the disc: a draw of 0.25 gives half the
    // radius, and the inner half holds a quarter of the area. A radius of 0 puts them all at the
    // centre.
    vfx.particles().emitAround(cast.group.position, {
      radius: radiusM * Math.sqrt(Math.random()),
      height: lerp(height[0], height[1], vigour),
      outward: between(outward[0], outward[1]),
      vy: lerp(up[0], up[1], vigour),
      life: lerp(life[0], life[1], vigour),
      drag: isNova ? 0.943 : 0.995,
      gravity: isNova ? -1.5 : 0,
      sizeStart: lerp(size[0], size[1], vigour),
      sizeEnd: 0.035,
      colorStart: isWarm ? 0xffedb1 : 0xc4f5ff,
      colorEnd: isWarm ? 0xe7b062 : 0x978aea,
      style: isStar ? Star : isNova ? Spark : Ember,
      alpha: isStar ? 0.88 : 0.6,
      spin: isStar ? 0.22 : 0,
    });
  }
}
