/*
 * Checks the lane barrier through its floating crystals, which show where each pillar stands.
 * crystalsOf builds a barrier for the single-lane map with a fresh Cover and reads the positions
 * back from the instance matrices, so no renderer is needed. The tests change the terrain height
 * or the cliffs and compare the count, spacing and height of the crystals.
 */
import { BoxGeometry, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial } from 'three';
import { afterEach, expect, it } from 'vitest';
import { createLaneBarrier, type LaneCliffs } from '#client/map/boundaries/lane-barrier';
import { Cover } from '#client/map/cover';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import { buildMapLayout } from '#core/map/map-layouts';

afterEach(() => setTerrainElevationSampler(null));

/** Positions of the floating crystals as [x, y, z], rounded to 0.1 m. */
function crystalsOf(cliffs: LaneCliffs): number[][] {
  const riftMap = buildMapLayout('aram');
  const { group } = createLaneBarrier({ riftMap, cover: new Cover(riftMap) } as ScenerySite, cliffs);
  // The veils are plain meshes and the crystals join the group before the pillars, so the first
  // instanced mesh holds the crystals.
  const crystals = group.children.find((child) => child instanceof InstancedMesh)!;
  return Array.from({ length: crystals.count }, (_, k) => {
    const place = new Matrix4();
    crystals.getMatrixAt(k, place);
    return place.elements.slice(12, 15).map((metres) => Math.round(metres * 10) / 10);
  });
}

it('lines both sides with pillars 12 m apart, which stand on the terrain', () => {
  setTerrainElevationSampler(() => 2);
  const crystals = crystalsOf([]);
  expect(crystals).toHaveLength(22);
  const [first, second] = crystals;
  expect(second![0]! - first![0]!).toBe(12);
  // 2 m of terrain plus 4.05 m to the crystal; the tolerance covers the bobbing of 0.14 m.
  for (const [, y] of crystals) expect(Math.abs(y! - 6.05)).toBeLessThan(0.2);
  const sides = new Set(crystals.map(([, , z]) => z));
  expect([...sides]).toEqual([-22, -6]);
});

it('leaves out a pillar where a wall of the map stands, and sets them on sculpted cliffs', () => {
  const [first] = crystalsOf([]);
  const wall = new Mesh(new BoxGeometry(2, 1, 2), new MeshBasicMaterial());
  wall.position.set(first![0]!, 0.5, first![2]!);
  // Rays are tested against the world matrix, which nothing else updates for a mesh outside a
  // scene.
  wall.updateMatrixWorld();
  expect(crystalsOf([wall])).toHaveLength(21);
  const heights = new Set(crystalsOf('sculpted').map(([, y]) => Math.round(y!)));
  expect(heights.size).toBe(2);
});
