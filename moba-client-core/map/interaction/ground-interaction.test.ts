/*
 * Runs the ground interaction frame by frame and checks the result through the shared uniforms and
 * the instance matrices of its particles. `stage` builds an interaction with a single bush and
 * returns helpers that advance time and count live traces. Runs within one test continue from each
 * other, so their order matters.
 */
import type { InstancedMesh } from 'three';
import { expect, it } from 'vitest';
import { createGroundInteraction } from '#client/map/interaction/ground-interaction';
import { createStirUniforms } from '#client/map/interaction/stir-uniforms';
import type { GroundUnit } from '#client/map/scenery/scenery-site';
import { buildMapLayout } from '#core/map/map-layouts';

const FRAME = 1 / 60;
/** In the river, and far from any bush. */
const RIVER = { x: 60, y: -0.6, z: -89 };
const BUSH = { x: 20, z: -20 };

function stage() {
  const stir = createStirUniforms();
  const windTime = { value: 0 };
  const interaction = createGroundInteraction({
    stir,
    windTime,
    bushZones: [{ ...BUSH, radiusM: 4 }],
    riftMap: buildMapLayout('classic_5v5'),
    qualityName: 'high',
  });
  // Moves the units by changing the passed objects, which is why the tests spread `BUSH` and
  // `RIVER` into new ones. The clock advances before the interaction reads it.
  const run = (seconds: number, ...units: GroundUnit[]) => {
    // The small margin keeps rounding in the summed frame times from adding a frame.
    for (let at = 0; at < seconds - 1e-9; at += FRAME) {
      for (const unit of units) {
        unit.x += (unit.vx ?? 0) * FRAME;
        unit.z += (unit.vz ?? 0) * FRAME;
      }
      windTime.value += FRAME;
      interaction.setUnitPositions(units);
      interaction.update(FRAME);
    }
  };
  const shown = (name: string) => {
    const { array } = (interaction.group.getObjectByName(name) as InstancedMesh).instanceMatrix;
    // Element 15 is 1 in a composed matrix and 0 in a slot never used; element 10 is 0 once a
    // particle has been scaled away.
    return Array.from(array).filter((value, k) => k % 16 === 15 && array[k - 5] !== 0 && value === 1).length;
  };
  const trails = () => stir.bushTrailPosUniform.value.filter(({ w }) => w > 0).length;
  const ripples = () => stir.waterRippleMetaUniform.value.filter(({ z }) => z > 0).length;
  return { stir, run, shown, trails, ripples };
}

it('bends the grass where somebody walks through a bush, and lets it rise again', () => {
  const { stir, run, shown, trails } = stage();
  const stander = { ...BUSH, y: 0 };
  run(2, stander);
  expect([trails(), shown('bush_rustle_leaves')]).toEqual([1, 0]);
  run(1.5, { ...BUSH, y: 0, vx: 3 });
  expect(trails()).toBeGreaterThan(5);
  expect(shown('bush_rustle_leaves')).toBeGreaterThan(2);
  const [seen] = stir.unitPositionsUniform.value;
  expect(seen!.x).toBeGreaterThan(23);
  // A unit that disappears leaves traces, which fade.
  run(8);
  expect([trails(), shown('bush_rustle_leaves'), seen!.x]).toEqual([0, 0, 9999]);
});

it('follows a run smoothly, and a jump immediately', () => {
  const { stir, run } = stage();
  run(0.5, { ...BUSH, y: 0 });
  run(FRAME, { ...BUSH, x: BUSH.x + 2, y: 0 });
  // One frame covers 1 - exp(-5.2 / 60) = 0.083 of the 2 m gap, which is 0.17 m.
  expect(stir.unitPositionsUniform.value[0]!.x).toBeCloseTo(20.17, 1);
  run(FRAME, { ...BUSH, x: BUSH.x + 20, y: 0 });
  expect(stir.unitPositionsUniform.value[0]!.x).toBe(40);
});

it('draws ripples around units in the river, more and with drops around a running one, and none on land or on stones', () => {
  const { run, shown, ripples } = stage();
  run(2, { x: 100, y: 0, z: -20, vx: 3 });
  run(1, { ...RIVER, y: -0.1, vx: 3 });
  expect(ripples()).toBe(0);
  // A standing unit makes a ring at once and the next after 1.15 seconds, so one second shows one.
  run(1, { ...RIVER });
  expect([ripples(), shown('river_water_splashes')]).toEqual([1, 0]);
  run(1, { ...RIVER, vx: 2, vz: 2 });
  expect(ripples()).toBeGreaterThan(3);
  expect(shown('river_water_splashes')).toBeGreaterThan(3);
});
