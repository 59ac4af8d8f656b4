import { type Mesh, Scene } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { AssetManager } from '#client/assets/asset-manager';
import { MapScene, type MapSceneOptions } from '#client/map/map-scene';
import { RIVER_SURFACE_M } from '#client/map/river-water';
import { EMPTY_SCENERY } from '#client/map/scenery/empty-scenery';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { collectObjectResources } from '#client/render/object-resources';
import { createSimpleMapDresser } from '#client/stand-ins/simple-map-dresser';
import { FilePlatform, makeSquareGlb } from '#client/testing/file-platform';

function openMap(options: Partial<MapSceneOptions> = {}, files: Record<string, unknown> = {}) {
  const scene = new Scene();
  const platform = new FilePlatform(files);
  const map = new MapScene({ scene, assets: new AssetManager({ platform }), quality: 'low', ...options });
  return { scene, platform, map };
}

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
      expect(terrainElevationAtCore(nexus.blue.x, nexus.blue.y)).toBe(0);
    },
  );

  it('releases once all that it made', async () => {
    const { scene, map } = openMap();
    await map.load();
    const { geometries, materials } = collectObjectResources(map.root);
    const released = vi.fn();
    for (const resource of [...geometries, ...materials, ...map.fog.textures]) {
      resource.addEventListener('dispose', released);
    }
    map.dispose();
    map.dispose();
    map.update(1);
    expect(released).toHaveBeenCalledTimes(geometries.size + materials.size + 4);
    expect(scene.children).toEqual([]);
    expect(map.windTimeUniform.value).toBe(0);
  });

  it('shows a modelled terrain where the catalog knows of art, and asks once for one that is missing', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const catalog = { '/assets/manifest.json': { assets: {} } };
    const without = openMap({}, catalog);
    await without.map.load();
    await without.map.load();
    const asked = without.platform.requests.filter((url) => url.includes('rift_terrain'));
    expect(asked).toHaveLength(1);
    expect(without.map.terrainGroup.getObjectByName('ProceduralRiftTerrain')).toBeDefined();
    without.map.dispose();

    const withFile = openMap(
      { scenery: { createDresser: createSimpleMapDresser } },
      { ...catalog, '/assets/map/rift_terrain.glb': makeSquareGlb('terrain_main', 40) },
    );
    await withFile.map.load();
    const ground = withFile.map.terrainGroup.getObjectByName('terrain_main') as Mesh;
    expect([ground.receiveShadow, ground.castShadow]).toEqual([true, false]);
    expect(withFile.map.terrainGroup.getObjectByName('ProceduralRiftTerrain')).toBeUndefined();
    withFile.map.dispose();
    vi.restoreAllMocks();
  });

  it('keeps a lane guide for the same plan, and takes it away for a duration of 0', () => {
    const made = vi.fn(EMPTY_SCENERY.createLaneGuide);
    const { map } = openMap({ scenery: { createLaneGuide: made } });
    map.configureOpeningLaneGuide('blue', 'mid');
    map.configureOpeningLaneGuide('blue', 'mid', 10, 0);
    expect(made).toHaveBeenCalledTimes(1);
    map.configureOpeningLaneGuide('blue', 'mid', 10, 2);
    expect(made).toHaveBeenCalledTimes(2);
    const guide = made.mock.results[1]?.value.group;
    expect(map.root.children).toContain(guide);
    map.configureOpeningLaneGuide('blue', 'mid', 0);
    expect(map.root.children).not.toContain(guide);
    map.dispose();
  });
});
