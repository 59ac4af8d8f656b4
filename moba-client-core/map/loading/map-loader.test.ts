/*
 * Runs whole map loads against a test platform with prepared files, and checks which form of the
 * map ends up in the scene. The cases cover generated terrain, complete scenes, bare meshes, late
 * loads and recovery after failures. Each test calls open, which stores the map in a shared
 * variable so that afterEach can dispose it. Results are read from object names, recorded
 * requests, timers and spied functions.
 */
import type { BufferGeometry, Material, Mesh } from 'three';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createLaneBarrier } from '#client/map/boundaries/lane-barrier';
import { preloadTerrain } from '#client/map/loading/preload-terrain';
import type { MapScene } from '#client/map/map-scene';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { GlimvaleEcologyScene } from '#client/scenery/ecology/ecology-scene';
import { doTerrainJob } from '#client/terrain-jobs';
import { makeSquareGlb } from '#client/testing/file-platform';
import { openMap } from '#client/testing/open-map';

// Spying keeps the real functions and records their calls, so a test can make single calls fail.
vi.mock('#client/terrain-jobs', { spy: true });
vi.mock('#client/map/boundaries/lane-barrier', { spy: true });

const CATALOG = { '/assets/manifest.json': { assets: {} } };
const TERRAIN = '/assets/map/rift_terrain.glb';
const PROPS = '/assets/map/rift_props.json';

let opened: MapScene;

/** Uses the small map by default, because its terrain is built faster. */
function open(files: Record<string, unknown>, variant = 'aram') {
  // The test's files come last and can therefore replace the catalog.
  const { map, platform } = openMap({ variant }, { ...CATALOG, ...files });
  opened = map;
  return { map, platform, find: (name: string) => map.root.getObjectByName(name) };
}

beforeEach(() => {
  // Several tests provoke failures, which the loader reports as warnings.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => {
  opened.dispose();
  vi.restoreAllMocks();
  // Removes the stubbed window, which would otherwise enable background recovery in later tests.
  vi.unstubAllGlobals();
});

describe('map loader', () => {
  it('generates the terrain if there are no files, and requests each of them once', async () => {
    const load = vi.spyOn(GlimvaleEcologyScene.prototype, 'load');
    const { map, platform, find } = open({});
    await map.load();
    const flora = find('ProceduralFlora');
    await map.load();
    expect(flora).toBeDefined();
    // Compares identity and not just the name, so a rebuilt copy would fail.
    expect(find('ProceduralFlora')).toBe(flora);
    // The set drops repeated addresses, so the lists are equal only if nothing was requested
    // twice.
    expect(platform.requests).toEqual([...new Set(platform.requests)]);
    expect(load).toHaveBeenCalledTimes(1);
  });

  it('compiles the programs of the plants in advance', async () => {
    const { map, find } = open({});
    await map.load();
    // The library chooses a program by the material and by the attributes of the shape.
    const looksIn = (name: string) =>
      (find(name)!.children as Mesh<BufferGeometry, Material>[]).map(
        ({ material, geometry }) =>
          `${material.customProgramCacheKey()} ${Object.keys(geometry.attributes).sort()}`,
      );
    // Each distinct look of the plants must occur among the keepers. The keepers may have more.
    expect(looksIn('TerrainKeepers')).toEqual(
      expect.arrayContaining([...new Set(looksIn('ProceduralFlora'))]),
    );
  });

  it('uses the terrain whose generation began during hero selection', async () => {
    vi.mocked(doTerrainJob).mockClear();
    preloadTerrain('aram', 'low');
    await open({}).map.load();
    const jobs = vi.mocked(doTerrainJob).mock.calls.map(([job]) => job);
    // A second generation would list these names twice. Other kinds of terrain job are ignored.
    expect(jobs.filter((job) => job.startsWith('bake')).sort()).toEqual(['bakeCliffs', 'bakeTerrain']);
  });

  it('generates the terrain anew if that failed during hero selection', async () => {
    const fail = () => {
      throw new Error('out of memory');
    };
    // Only the next two jobs fail; later ones run for real again.
    vi.mocked(doTerrainJob).mockImplementationOnce(fail).mockImplementationOnce(fail);
    preloadTerrain('aram', 'low');
    const { map, find } = open({});
    await map.load();
    expect(find('ProceduralFlora')).toBeDefined();
  });

  it('accepts a complete scene with its heights and bushes, and adds the missing medallion', async () => {
    const bush = { center: { x: 300, y: 14_000 }, radius: 100 };
    const { map, platform, find } = open(
      {
        [TERRAIN]: makeSquareGlb('s38_terrain', 40),
        '/assets/map/textures/xianxia_mid_hearts_medallion.png': true,
      },
      'classic_5v5',
    );
    const { bushes } = map.riftMap;
    // One new bush, one that the layout already has, and an invalid entry. Only the first may be
    // added.
    const metadata = { heightGrid: { size: 2, values: [1, 1, 1, 1] }, bushes: [bush, bushes[0], null] };
    // The first answer is a timeout, so the metadata arrives only if the request is repeated.
    platform.files.set(PROPS, [new Error('timed out'), metadata]);
    await map.load();
    expect([terrainElevationAtCore(500, 500), terrainElevationAtCore(9000, 9000)]).toEqual([0, 1]);
    // Skips the layout's own zones. Map units are divided by 100 and y becomes negative z, so 300
    // and 14,000 turn into 3 and -140.
    expect(map.bushZonesThree.slice(bushes.length)).toEqual([{ x: 3, z: -140, radiusM: 1.8 }]);
    // Element 12 of the matrix is the x position in the world.
    expect(find('MidBridgeHeartsMedallion')?.matrixWorld.elements[12]).toBe(74.35);
    expect(find('WangchuanRiverWater')?.visible).toBe(false);
    expect(find('ProceduralRiftTerrain')).toBeUndefined();
  });

  it('rebuilds the barrier of the single lane along the walls of a scene', async () => {
    const { calls, results } = vi.mocked(createLaneBarrier).mockClear().mock;
    const { map, find } = open({ [TERRAIN]: makeSquareGlb('kunlun_wall_1', 4) });
    await map.load();
    // The barrier is first built without walls, then again with the wall mesh from the file.
    expect(calls.map(([, walls]) => walls)).toEqual([[], [find('kunlun_wall_1')]]);
    // The first barrier must have left the scene, and the second must be attached to it.
    expect(results.map(({ value }) => value.group.parent)).toEqual([null, map.root]);
  });

  it('draws a file of bare meshes with its own ground', async () => {
    // This name has neither of the prefixes that mark a complete scene, so the mesh gets our
    // ground material.
    const { map, find } = open({ [TERRAIN]: makeSquareGlb('terrain_main', 40) });
    await map.load();
    expect(find('terrain_main')).toMatchObject({ material: { map: { isDataTexture: true } } });
    expect(find('ProceduralRiftTerrain')).toBeUndefined();
  });

  it('shows plain ground while the map is late, and replaces it later', async () => {
    const { map, find } = open({});
    // The timeout wins the race, but the full load goes on and swaps its result in later.
    await map.load({ timeoutMs: 1 });
    const plain = find('ProceduralRiftTerrain');
    expect([plain?.name, find('ProceduralFlora')]).toEqual(['ProceduralRiftTerrain', undefined]);
    await vi.waitUntil(() => find('ProceduralFlora'), 20_000);
    expect(plain?.parent).toBeNull();
  });

  it('asks again for a terrain file that failed, three times at most', async () => {
    // Recovery is skipped where no window exists, so an empty one is enough to switch it on.
    vi.stubGlobal('window', {});
    const { map, platform } = open({ [TERRAIN]: new Error('connection reset') });
    const timers = vi.spyOn(platform, 'setTimeout');
    await map.load();
    await new Promise((resolve) => setTimeout(resolve, 50));
    const waits = timers.mock.calls.map(([, delayMs]) => delayMs);
    // Each wait is 1500 ms times the number of the attempt. The filter leaves out the 30-second
    // limit of load itself and any short timers.
    expect(waits.filter((ms) => ms >= 1500 && ms < 10_000)).toEqual([1500, 3000, 4500]);
  });

  it('generates the terrain in the background if that failed while the match was loading', async () => {
    vi.stubGlobal('window', {});
    // One rejected job makes the whole first load fail, so plain ground appears until the recovery
    // succeeds.
    vi.mocked(doTerrainJob).mockRejectedValueOnce(new Error('offline'));
    const { map, find } = open({});
    await map.load();
    expect(find('ProceduralRiftTerrain')).toBeDefined();
    await vi.waitUntil(() => find('ProceduralFlora'), 20_000);
  });

  it('replaces the generated terrain when the file arrives', async () => {
    vi.stubGlobal('window', {});
    const { map, platform, find } = open({ [TERRAIN]: new Error('connection reset') });
    // Taken before the spy is installed; otherwise the replacement would call itself.
    const setTimer = platform.setTimeout.bind(platform);
    vi.spyOn(platform, 'setTimeout').mockImplementation((callback, delayMs) => {
      // The file appears only when the first recovery is scheduled, so the first load is sure to
      // fail and generate terrain.
      if (delayMs === 1500) platform.files.set(TERRAIN, makeSquareGlb('s38_terrain', 40));
      return setTimer(callback, delayMs);
    });
    await map.load();
    await vi.waitUntil(() => find('s38_terrain'), 20_000);
    // The generated ground must be gone, not just covered by the scene.
    expect(find('ProceduralRiftTerrain')).toBeUndefined();
  });
});
