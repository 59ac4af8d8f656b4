/*
 * Checks the particle pool by what it would send to the graphics card: the instanced attributes
 * and the number of instances. No renderer is needed, because the pool writes both in `update` and
 * `flushNewlyEmitted`. Each test opens its own pool with the default quality, which has 2800 slots
 * and a density of 1, so the expected counts need no scaling.
 */
import { type InstancedBufferGeometry, type Mesh, Scene } from 'three';
import { describe, expect, it } from 'vitest';
import { BillboardParticles } from '#client/effects/particles/billboard-particles';
import { type BuffParticleEmitSpec, BuffParticleShape } from '#client/effects/particles/buff-particle';

/**
 * With a life of 1 s, the age in seconds is also the share of the lifetime. The opacity is left to
 * its default, which the expected values show to be 0.9.
 */
const MOTE = {
  x: 0,
  y: 0,
  z: 0,
  life: 1,
  sizeStart: 1,
  sizeEnd: 0,
  colorA: 0,
  colorB: 0,
  shape: BuffParticleShape.ORB,
};

/** A particle pool, and the data that it sends to the graphics card. */
function openPool() {
  const scene = new Scene();
  const pool = new BillboardParticles(scene);
  const { geometry } = scene.children[0] as Mesh<InstancedBufferGeometry>;
  return {
    pool,
    geometry,
    emit: (changes: Partial<BuffParticleEmitSpec> = {}) => pool.emit({ ...MOTE, ...changes }),
    // The attribute is looked up at each call because a change of quality replaces it.
    xOf: (slot: number) => geometry.getAttribute('aPos').getX(slot),
    alphaOf: (slot: number) => geometry.getAttribute('aParams').getY(slot),
    /** Plays frames with unit 1 at these positions; null means that it is not visible. */
    walk(...places: (number | null)[]) {
      for (const x of places) {
        pool.beginFrame();
        if (x !== null) pool.setUnitAnchor(1, x, 0, 0);
        pool.update(0.05);
      }
    },
  };
}

// At 0.045 s half of the fading in is done: 0.5 * 0.9 = 0.45. At 0.79 s half of the fading out is
// left: 0.5 ** 1.35 * 0.9 = 0.353.
it.each([
  [0.045, 0.45],
  [0.3, 0.9],
  [0.79, 0.353],
  [1.005, 0],
])('shows a particle of %f s with the alpha %f', (age, alpha) => {
  const { pool, emit, alphaOf, geometry } = openPool();
  emit();
  // Split into steps because a single one is cut to 0.1 s.
  for (let step = 0; step < 20; step += 1) pool.update(age / 20);
  expect(alphaOf(0)).toBeCloseTo(alpha);
  expect(geometry.instanceCount).toBe(Math.ceil(alpha));
});

it('shows at once what is emitted after the step, and takes no step longer than a tenth of a second', () => {
  const { pool, emit, alphaOf, xOf, geometry } = openPool();
  emit({ x: 3, vx: 10 });
  pool.flushNewlyEmitted();
  expect([geometry.instanceCount, xOf(0)]).toEqual([1, 3]);
  expect(alphaOf(0)).toBeCloseTo(0.78 * 0.9);
  pool.update(-1);
  pool.update(0.5);
  // The negative step counts as 0 and the long one as 0.1 s, so the particle flies 10 * 0.1 = 1 m
  // from 3.
  expect(xOf(0)).toBeCloseTo(4);
});

it('uses a free place near its cursor before it overwrites particles, and is emptied only if the quality changes', () => {
  const { pool, emit, xOf } = openPool();
  // Fills the pool, which brings the cursor back to 0. Only slot 7 is free after the next step,
  // and it is the last of the eight that are tried. The second particle then finds slots 8 to 15
  // taken and overwrites slot 8.
  for (let slot = 0; slot < pool.getPoolCapacity(); slot += 1) emit({ life: slot === 7 ? 0 : 1 });
  pool.update(0.1);
  emit({ x: 1 });
  emit({ x: 2 });
  pool.setQuality('high');
  pool.update(0);
  expect([xOf(0), xOf(7), xOf(8), pool.getActiveParticleCount()]).toEqual([0, 1, 2, 2800]);
  pool.setQuality('ultra');
  pool.update(0);
  expect([pool.getActiveParticleCount(), pool.getPoolCapacity()]).toEqual([0, 4000]);
});

describe('anchors', () => {
  // The particle takes over 0.8 of each move: two moves of 1 m give 1.6. In the last case the jump
  // to 30 is ignored and only the move to 31 counts.
  it.each([
    ['follows its unit', [1, 2], 1.6],
    ['does not fly on after a unit that has left sight', [1, null, null], 0.8],
    ['does not leap to a unit that comes back', [null, 30, 31], 0.8],
  ])('a particle %s', (_, places, x) => {
    const { emit, walk, xOf } = openPool();
    walk(0);
    emit({ anchorUnitId: 1, followStrength: 0.8 });
    walk(...places);
    expect(xOf(0)).toBeCloseTo(x);
  });

  it('leaves a particle created after a blink where the unit has arrived', () => {
    const { pool, emit, walk, xOf } = openPool();
    walk(0);
    pool.beginFrame();
    // The anchor moves by 4 in this frame. If the new particle followed that move too, it would
    // end at 7.2.
    pool.setUnitAnchor(1, 4, 0, 0);
    emit({ x: 4, anchorUnitId: 1, followStrength: 0.8 });
    pool.update(0.05);
    expect(xOf(0)).toBe(4);
  });

  it('circles a unit that has an anchor, and no other', () => {
    const { emit, walk, xOf } = openPool();
    walk(0);
    for (const anchorUnitId of [1, 2])
      emit({ anchorUnitId, followStrength: 1, orbitSpeed: Math.PI / 0.2, orbitRadius: 0.5 });
    // Four steps of 0.05 s make half a turn, which puts the particle 0.5 m before the unit at 5.
    walk(5, 5, 5, 5);
    expect(xOf(0)).toBeCloseTo(4.5, 1);
    expect(xOf(1)).toBe(0);
  });
});

describe('streams', () => {
  it('emit later what one call cannot', () => {
    const { pool } = openPool();
    // The first call owes 300 * 0.1 = 30 particles, but one call returns at most 12. The rest is
    // carried over.
    expect([300, 0, 0, 0].map((rate) => pool.consumeRate('gush', rate, 0.1, 0))).toEqual([12, 12, 6, 0]);
  });

  it('keep the rates of any number of sources, and forget those that have ended', () => {
    const { pool } = openPool();
    pool.consumeRate('ended', 0, 0, 0);
    let total = 0;
    for (let frame = 0; frame < 48; frame += 1) {
      for (let key = 0; key < 600; key += 1) total += pool.consumeRate(key, 4, 1 / 16, 2);
      pool.update(1 / 16);
    }
    // Each source starts with 2 and earns 4 / 16 in each of 48 frames, which is 12 more. These
    // fractions are exact in binary, so nothing is lost by rounding.
    expect(total).toBe(600 * (2 + 12));
    // A remembered stream would ignore the initial carry and return 0.
    expect(pool.consumeRate('ended', 0, 0, 3)).toBe(3);
  });
});
