/*
 * Checks the drawn aims through `SkillIndicators` and real meshes, without a renderer. Helpers set
 * up an aim from (1000, 1000) and collect the visible meshes, their material names and their
 * vertices in world space. World units are metres and z runs against the map's y, hence the
 * factors 100 and -100 in the expectations. Ground heights come from a sampler that a test can
 * replace.
 */
import { type Mesh, type Object3D, Scene, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { SkillIndicators } from '#client/indicators/skill-indicators';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

type Aim = Omit<IndicatorSpec, 'originX' | 'originY'>;

// The sampler is shared by the whole module, so a slope left behind would leak into the next test.
afterEach(() => setTerrainElevationSampler(null));

function aiming(aim: Aim): SkillIndicators {
  const indicators = new SkillIndicators(new Scene());
  indicators.setActiveIndicator({ originX: 1000, originY: 1000, ...aim });
  return indicators;
}

function shownUnder(root: Object3D): Mesh[] {
  const meshes: Mesh[] = [];
  // No renderer runs here, so the world matrices have to be brought up to date before vertices are
  // converted.
  root.updateMatrixWorld(true);
  // Skips hidden branches, and the type check leaves out objects that aren't meshes, such as
  // points.
  root.traverseVisible((part) => part.type === 'Mesh' && meshes.push(part as Mesh));
  return meshes;
}

/**
 * The names come in the order in which parts were added, so the expected strings check that order
 * too.
 */
const namesUnder = (root: Object3D) =>
  shownUnder(root)
    .map(({ material }) => [material].flat()[0]!.name.replace('Indicator', ''))
    .join(' ');

function verticesOf(mesh: Mesh): Vector3[] {
  const position = mesh.geometry.getAttribute('position');
  return Array.from({ length: position.count }, (_, index) =>
    mesh.localToWorld(new Vector3().fromBufferAttribute(position, index)),
  );
}

const POINT = { targetX: 1000, targetY: 1400 };

// The last number is the largest map y that the last mesh reaches. A ring of 400 gives 1000 +
// 1.035 * 400 = 1414, and the highlight of a unit at 1400 gives 1400 + 1.035 * 120 = 1524. The
// target at 1040 is only 40 away, below the 45 that an arrow needs.
test.each<[Aim, string, number]>([
  [{ kind: 'rangeRing', range: 400 }, 'RangeRing', 1414],
  [{ kind: 'target', ...POINT }, 'RangeRing Corridor ArrowHead Circle', 1524],
  [{ kind: 'target', targetX: 1000, targetY: 1040 }, 'RangeRing Circle', 1164],
  [{ kind: 'target', angle: Math.PI / 2 }, 'RangeRing Corridor ArrowHead', 1600],
  [{ kind: 'circle', ...POINT, range: 0, radius: 200 }, 'Circle', 1607],
  [{ kind: 'cone', ...POINT, range: 600 }, 'Cone', 1600],
  [{ kind: 'vector', ...POINT }, 'RangeRing Circle', 1472],
  [
    { kind: 'vector', ...POINT, vectorEndX: 1000, vectorEndY: 1900 },
    'RangeRing Circle Corridor ArrowHead',
    1900,
  ],
  [{ kind: 'rect', ...POINT, range: 700 }, 'Corridor', 1700],
  [{ kind: 'global', ...POINT }, 'Corridor ArrowHead', 7500],
])('%o is drawn as %s, ends at %i and follows a slope', (aim, parts, farthest) => {
  // In metres this plane is 0.2x + 0.1z, the term subtracted from the heights below.
  setTerrainElevationSampler((x, y) => 0.002 * x - 0.001 * y);
  const { activeGroup } = aiming(aim);
  const meshes = shownUnder(activeGroup);
  expect(namesUnder(activeGroup)).toBe(parts);
  expect(Math.max(...verticesOf(meshes.at(-1)!).map(({ z }) => -100 * z))).toBeCloseTo(farthest, -0.5);
  // The highest of the five samples lies 35 units along x, which adds 0.002 * 35 = 0.07 m. With
  // the lift of 0.1 m and up to 0.02 m extra, heights above the plane run from 0.17 to 0.19 m.
  for (const { x, y, z } of meshes.flatMap(verticesOf))
    expect(y - (0.2 * x + 0.1 * z)).toBeCloseTo(0.18, 1.5);
});

test('an aim that moves keeps its meshes, and one that does not move hardly measures the ground', () => {
  const indicators = aiming({ kind: 'circle', ...POINT });
  const meshes = shownUnder(indicators.activeGroup);
  // Mesh 0 is the range ring and mesh 1 the area disc.
  const freed = vi.spyOn(meshes[1]!.geometry, 'dispose');
  const moved = {
    kind: 'circle',
    originX: 1000,
    originY: 1000,
    targetX: 1300,
    targetY: 1000,
    followsHero: true,
  } as const;
  indicators.setActiveIndicator(moved);
  // The aim follows the hero: 200 units to the right move the target from 1300 to 1500, which is
  // 15 m.
  indicators.updateFrameTracking(1200, 1000);
  expect(shownUnder(indicators.activeGroup)).toEqual(meshes);
  expect(meshes[1]!.position.x).toBe(15);

  const ground = vi.fn(() => 0);
  setTerrainElevationSampler(ground);
  indicators.updateFrameTracking(1201, 1000);
  // One look-up for the ring and one for the disc. A step of one unit is within the refit limit of
  // 2, so no vertex is measured again.
  expect(ground).toHaveBeenCalledTimes(2);
  // Snapping alters the shape key, so the old meshes must be replaced and their geometry freed.
  indicators.setActiveIndicator({ ...moved, snapped: true });
  expect(freed).toHaveBeenCalled();
});

test('the highlight follows its unit, and only the range remains when the unit is lost', () => {
  const indicators = aiming({ kind: 'target', ...POINT, targetEntityId: 7 });
  const unit = { id: 7, alive: true, visible: true, x: 1500, y: 900 } as InterpolatedUnit;
  indicators.updateFrameTracking(1000, 1000, [unit]);
  // The unit's position wins over the target point in the spec, which was (1000, 1400).
  expect(shownUnder(indicators.activeGroup).at(-1)?.position).toMatchObject({ x: 15, z: -9 });
  indicators.updateFrameTracking(1000, 1000, [{ ...unit, visible: false }]);
  expect(namesUnder(indicators.activeGroup)).toBe('RangeRing');
});

test('the range ring goes along with the hero until it has no radius', () => {
  const indicators = new SkillIndicators(new Scene());
  indicators.setRangeRing(0, 0, 500, 0xff6b5b);
  indicators.updateFrameTracking(700, 0);
  // Exactly one mesh, moved from 0 to the hero at 700 units, or 7 m.
  expect(shownUnder(indicators.root).map(({ position }) => position.x)).toEqual([7]);
  indicators.setRangeRing(0, 0, undefined);
  expect(shownUnder(indicators.root)).toEqual([]);
});

test('six warnings at most, each for at least 0.15 s', () => {
  const indicators = new SkillIndicators(new Scene());
  // Without a target the discs lie at their origins, and a circular warning has no range ring, so
  // each warning shows as one mesh at its own x.
  for (let x = 0; x < 7; x++) indicators.addTelegraph({ kind: 'circle', originX: 100 * x, originY: 0 }, 0.05);
  indicators.update(0.1);
  // The seventh warning pushed out the first. The others are still there after 0.1 s, although
  // they asked for 0.05 s.
  expect(shownUnder(indicators.root).map(({ position }) => position.x)).toEqual([1, 2, 3, 4, 5, 6]);
  // At 0.16 s in total the minimum of 0.15 s has passed.
  indicators.update(0.06);
  expect(shownUnder(indicators.root)).toEqual([]);
});

test.each<[Aim, boolean]>([
  [{ kind: 'line' }, true],
  [{ kind: 'line', tone: 'disabled' }, false],
  [{ kind: 'rangeRing' }, false],
])('sparks of %o: %s, and they remain for a moment after aiming', (aim, hasSparks) => {
  // The aim is updated once before it ends, which gives sparks the time to appear. They must still
  // be visible 0.1 s after the end and be gone 0.6 s later.
  const indicators = aiming(aim);
  indicators.update(0.1);
  indicators.setActiveIndicator(null);
  indicators.update(0.1);
  expect(indicators.sparks.points.visible).toBe(hasSparks);
  indicators.update(0.6);
  expect(indicators.sparks.points.visible).toBe(false);
});
