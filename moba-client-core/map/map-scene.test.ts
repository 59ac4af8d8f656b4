/*
 * Checks map scenes by their observable effects: terrain heights, released resources, the variant
 * transform and the lane guide. Each test opens its own map and disposes it, because the terrain
 * height grid is shared outside the scene and stays set until dispose clears it.
 */
import { Object3D, Vector3 } from 'three';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { RIVER_SURFACE_M, terrainElevationAtCore } from '#client/platform/terrain-height';
import { collectObjectResources } from '#client/render/object-resources';
import { openMap } from '#client/testing/open-map';

// Hides the warnings about missing files.
beforeAll(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
afterAll(() => vi.restoreAllMocks());

describe('map scene', () => {
  it.each(['classic_5v5', 'classic_3v3', 'aram'])(
    'makes %s from its layout: all stand on dry ground',
    async (variant) => {
      const { map } = openMap({ variant });
      await map.load();
      const { turrets, inhibitors, camps, nexus, pits, lanes, width } = map.riftMap;
      const sites = [...turrets, ...inhibitors, ...camps].map(({ pos }) => pos);
      for (const { x, y } of [...sites, nexus.blue, nexus.red, ...pits.map(({ center }) => center)]) {
        expect(terrainElevationAtCore(x, y)).toBeGreaterThan(RIVER_SURFACE_M);
        expect(terrainElevationAtCore(x, y)).toBeLessThan(1.2);
      }
      expect(lanes.mid.every(({ x }) => x < width)).toBe(true);
      map.dispose();
      // With the shared height grid cleared, the same point that stood above the river now reads
      // 0.
      expect(terrainElevationAtCore(nexus.blue.x, nexus.blue.y)).toBe(0);
    },
  );

  it('releases everything it created, once', async () => {
    const { scene, map } = openMap({ variant: 'aram' });
    await map.load();
    // Collected before dispose, which empties the groups and would leave nothing to listen to.
    const { geometries, materials } = collectObjectResources(map.root);
    const released = vi.fn();
    for (const resource of [...geometries, ...materials, ...map.fog.textures]) {
      resource.addEventListener('dispose', released);
    }
    map.dispose();
    map.dispose();
    map.update(1);
    // One event per resource, despite the second dispose. The 4 covers the fog textures, which are
    // added to the list separately.
    expect(released).toHaveBeenCalledTimes(geometries.size + materials.size + 4);
    expect(scene.children).toEqual([]);
    expect(map.windTimeUniform.value).toBe(0);
  });

  // The point tested is the classic centre. For aram, scaling by about 0.651 and turning by 45
  // degrees bring it to x 68.48, z 0; the offset of about -4.48 and -14 then gives 64, -14. The
  // last row matches no branch, so the point stays put.
  it.each([
    ['classic_3v3', 52, -52],
    ['aram', 64, -14],
    ['unheard_of', 74.35, -74.35],
  ])('moves the centre of the classic map to that of %s', (variant, x, z) => {
    const { map } = openMap({ variant });
    const scenery = new Object3D();
    map.applyS38VariantTransform(scenery);
    const middle = scenery.localToWorld(new Vector3(74.35, 0, -74.35));
    expect(middle.distanceTo(new Vector3(x, 0, z))).toBeLessThan(0.001);
    map.dispose();
  });

  it('keeps a lane guide for the same plan, and takes it away for a duration of 0', () => {
    const { map } = openMap();
    const guide = () => map.root.children.find(({ name }) => name.startsWith('XianxiaOpeningLaneGuide'));
    map.configureOpeningLaneGuide('blue', 'mid');
    const first = guide();
    // These are the default duration and reveal start written out, so the plan is unchanged and
    // the very same object must remain.
    map.configureOpeningLaneGuide('blue', 'mid', 10, 0);
    expect(guide()).toBe(first);
    map.configureOpeningLaneGuide('blue', 'mid', 10, 2);
    expect(guide()).not.toBe(first);
    map.configureOpeningLaneGuide('blue', 'mid', 0);
    expect(guide()).toBeUndefined();
    map.dispose();
  });
});
