/*
 * Checks the particle pool through its public methods and the buffers that it hands to the
 * geometry: drag, overwriting, and the floor.
 */
import { expect, test } from 'vitest';
import { HeroGpuParticles } from '#client/effects/heroes/point-particles';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

const SPARK = { x: 75, y: 5, z: -75, life: 1, sizeStart: 1, sizeEnd: 0, colorStart: 0xffffff };
const read = (pool: HeroGpuParticles, name: string) => pool.points.geometry.getAttribute(name);

// The frame of 0.5 seconds is cut to 0.05, which is three sixtieths, hence the third power.
test.each([
  [undefined, 0.96 ** 3],
  [-1, 0.96 ** 3],
  [1, 1],
  [3, Math.exp(-0.15)],
])('a drag of %s leaves %d of the speed after one step, however long the frame', (drag, kept) => {
  const pool = new HeroGpuParticles();
  pool.emit({ ...SPARK, vx: 1, drag });
  pool.update(0.5);
  expect(read(pool, 'aVel').getX(0)).toBeCloseTo(kept, 5);
});

test('a full pool overwrites its oldest, and hides when all have ended', () => {
  const pool = new HeroGpuParticles(50);
  // The capacity of 50 is raised to 128, so the 129th particle lands in slot 0. A life of 0
  // becomes 0.05 seconds, which one update uses up.
  for (let k = 0; k <= 128; k += 1) pool.emit({ ...SPARK, x: k, life: 0 });
  expect([pool.getActiveCount(), read(pool, 'position').getX(0)]).toEqual([128, 128]);
  pool.update(0.05);
  pool.update(0.05);
  expect([pool.getActiveCount(), pool.points.visible]).toEqual([0, false]);
});

test('a falling spark stops on the ground below its origin', () => {
  const pool = new HeroGpuParticles();
  // One step would carry it about 22 metres down, far past the floor.
  pool.emit({ ...SPARK, vy: -500 });
  pool.update(0.05);
  expect(read(pool, 'position').getY(0)).toBeCloseTo(terrainElevationAtCore(7500, 7500) + 0.02);
});
