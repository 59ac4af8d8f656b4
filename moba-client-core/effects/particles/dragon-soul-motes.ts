/*
 * Emits the motes that circle a unit holding a dragon soul. Each call works out how many are due
 * for the elapsed time and plays that many around the unit. Recipes and stream numbers are
 * prepared at load.
 */
import type { Burst } from '#client/effects/particles/burst';
import {
  DROPLET,
  every,
  flame,
  type Layer,
  lightning,
  ORB,
  type Recipe,
  recipe,
  scaled,
  spark,
  star,
} from '#client/effects/particles/burst-recipe';
import { FIRST_SOUL_STREAM, unitStreamKey } from '#client/effects/particles/stream-keys';
import type { BuffParticleUnitState } from '#client/effects/particles/unit-particle-state';

const PER_SECOND = 22;
/** Makes particles appear at once when a soul has just been won. */
const FIRST_CARRY = 2.6;

/**
 * Returns before any rate is consumed if the unit has no soul or its element has no entry.
 */
export function streamDragonSoul(burst: Burst, unit: Readonly<BuffParticleUnitState>, dtSec: number): void {
  const soul = unit.dragonSoulElem && SOULS.get(unit.dragonSoulElem);
  if (!soul) return;
  const due = burst.pool.consumeRate(unitStreamKey(unit.unitId, soul.stream), PER_SECOND, dtSec, FIRST_CARRY);
  burst.anchored(unit.unitId).scaled(unit.radiusM).headed(unit.phase).play(soul.motes, due);
}

/**
 * Four strands that rotate around the unit. The direction of the burst makes them differ from those of other
 * units.
 */
function strands(speed: number, look: Layer): Recipe {
  // The but list comes after the look, so a list in the look would be lost. Orbs take the look's
  // size if given: 0.22 for thunder, otherwise 0.085.
  return recipe({
    takesTurns: true,
    // i % 4 puts motes a quarter turn apart, and time turns all four strands. A negative speed, as
    // for ocean, reverses them.
    angle: ({ i, timeSec, heading }) => timeSec * speed + ((i % 4) * Math.PI) / 2 + heading,
    jitter: 0.55,
    opacity: 0.92,
    addMix: 0.44,
    life: 0.44,
    size: 0.115,
    sizeEnd: 0.02,
    radius: scaled(0.64, 0.9),
    height: [0.16, 0.88],
    vy: [0.64, 1.08],
    follow: 0.78,
    orbit: speed,
    ...look,
    but: [[every(3), { form: ORB, size: look.size ?? 0.085 }]],
  });
}

/**
 * The position sets the stream number: fire gets 48, generic 53. Numbers must stay below 64, or
 * they would collide with the next unit's keys.
 */
const SOULS = new Map(
  Object.entries({
    fire: strands(1.85, { form: flame(0.66), colorA: 0xea580c, colorB: 0xfef08a }),
    mountain: strands(1.25, { form: star(), spin: 2.4, colorA: 0xb45309, colorB: 0xfde68a }),
    ocean: strands(-1.6, { form: DROPLET, colorA: 0x0284c7, colorB: 0xe0f2fe }),
    cloud: strands(2.6, { form: spark(1.05, 0.24), colorA: 0x3b82f6, colorB: 0xf0f9ff }),
    thunder: strands(2.1, {
      form: lightning(0.44),
      colorA: 0x7e22ce,
      colorB: 0x67e8f9,
      life: 0.3,
      size: 0.22,
      orbit: 0,
    }),
    generic: strands(1.65, { form: star(), spin: 2.4, colorA: 0xd97706, colorB: 0xfef08a }),
  }).map(([element, motes], k) => [element, { motes, stream: FIRST_SOUL_STREAM + k }]),
);
