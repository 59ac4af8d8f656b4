/*
 * Builds the complete ecology scene on real map layouts and checks what it creates, shows and
 * moves. `open` sets a flat ground, loads a box in place of every model and waits for `load`,
 * after which the tests find instanced meshes by name and read `count` for what is drawn and
 * matrix elements for where it stands. The terrain sampler is shared between tests, so it is set
 * on opening and removed after each test. Channel bounds and tuft places are also tested directly,
 * without a scene.
 */
import { BoxGeometry, Group, type InstancedMesh, Mesh, MeshStandardMaterial, PerspectiveCamera } from 'three';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { distanceToPolyline } from '#client/map/procedural/terrain-fields';
import { RIVER_SURFACE_M, setTerrainElevationSampler } from '#client/platform/terrain-height';
import { WideView } from '#client/render/visible-instances';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { GlimvaleEcologyScene } from '#client/scenery/ecology/ecology-scene';
import { placeTufts } from '#client/scenery/ecology/meadow-tufts';
import { riverChannelBounds } from '#client/scenery/ecology/river-channels';
import { pointInPolygon } from '#core/kernel/geometry';
import { buildMapLayout } from '#core/map/map-layouts';

/**
 * Puts the ground 0.3 m below the river's surface, at the same height everywhere.
 */
const UNDER_WATER = RIVER_SURFACE_M - 0.3;

// The sampler outlives a scene, so without this the next test would start on the ground of the
// last one.
afterEach(() => setTerrainElevationSampler(null));

/**
 * The sampler is set before the scene is built, because building already needs heights. Entries in
 * `options` replace the defaults, and the preset `high` falls under the full quality, so nothing
 * is thinned out unless a test asks for it.
 */
async function open(variant = 'classic_5v5', options: Partial<EcologySceneOptions> = {}) {
  setTerrainElevationSampler(() => UNDER_WATER);
  const scene = new Group().add(new Mesh(new BoxGeometry(), new MeshStandardMaterial()));
  const loadGlbFromUrl = vi.fn(async () => ({ scene, animations: [] }));
  const ecology = new GlimvaleEcologyScene({
    riftMap: buildMapLayout(variant),
    assets: { loadGlbFromUrl, platform: { setTimeout } } as unknown as EcologySceneOptions['assets'],
    mapBaseUrl: '/assets/map',
    preset: { name: 'high' },
    injectWorldFog: () => {},
    ...options,
  });
  await ecology.load();
  return { ecology, loadGlbFromUrl };
}

/**
 * Instances drawn at the moment, not the capacity of the mesh; undefined if the layer was not
 * created.
 */
const drawn = (ecology: GlimvaleEcologyScene, name: string) =>
  (ecology.group.getObjectByName(name) as InstancedMesh | undefined)?.count;

describe('life on the map', () => {
  it.each([
    ['classic_5v5', { flowers: 24, butterflies: 12, rabbits: 8, riverPebbles: 268, riverFish: 36 }],
    ['classic_3v3', { rabbits: 2, riverPebbles: 0, riverFish: 0, peachTrees: 0 }],
    ['aram', { flowers: 4, butterflies: 2, rabbits: 0, riverFish: 0 }],
  ])('has as much as %s can draw', async (variant, expected) => {
    // Only the listed stats are compared. The two smaller maps expect no river fish, since `load`
    // adds the river layers to a full classic map only.
    const { ecology } = await open(variant);
    expect(ecology.getStats()).toMatchObject(expected);
    ecology.dispose();
  });

  it('thins out with the quality', async () => {
    const { ecology } = await open();
    const counts = (['low', 'medium', 'ultra'] as const).map((name) => {
      ecology.setQuality({ name });
      return [drawn(ecology, 'xianxia_river_pebbles'), drawn(ecology, 'xianxia_river_fish')];
    });
    // Shares of 0.45, 0.75 and 1 of the full numbers, rounded: 268 pebbles give 120.6 and so 121,
    // and 36 fish give 16.2 and so 16.
    expect(counts).toEqual([
      [121, 16],
      [201, 27],
      [268, 36],
    ]);
    ecology.dispose();
  });

  it('builds nothing for a map that has been removed', async () => {
    const { ecology, loadGlbFromUrl } = await open();
    ecology.dispose();
    ecology.dispose();
    ecology.update(1);
    await ecology.load();
    // Seven is what the first `load` requested on a full map. An eighth call would mean that
    // `load` went on after `dispose`.
    expect(loadGlbFromUrl).toHaveBeenCalledTimes(7);
    expect(ecology.getStats().flowers).toBe(0);
  });

  it('stands on new ground when the terrain changes', async () => {
    const { ecology } = await open();
    setTerrainElevationSampler(() => 1);
    ecology.update(0.01);
    const heights = ['xianxia_meadow_tufts', 'xianxia_river_lotuses'].map((name) => {
      const { array } = (ecology.group.getObjectByName(name) as InstancedMesh).instanceMatrix;
      // Element 13 of a column-major matrix is the height of the first instance.
      return array[13];
    });
    // On ground at height 1, tufts stand 0.025 m deep and lotuses and flowers 0.02 m above it.
    expect(heights[0]).toBeCloseTo(0.975, 5);
    expect(heights[1]).toBeCloseTo(1.02, 5);
    expect(ecology.flowers[0]!.root.position.y).toBeCloseTo(1.02, 5);
    ecology.dispose();
  });
});

describe('river fish', () => {
  it('flee from units, each with its own ripple, and stay in their channel', async () => {
    const onFishStartle = vi.fn();
    const { ecology } = await open('classic_5v5', { onFishStartle });
    const [x, z] = [50.73, -83.86];
    // The unit stands 5.9 m from the fish on the side of +x, so the direction of flight must have
    // a negative x.
    ecology.setUnitPositions([{ x: x + 5.9, y: 0, z }]);
    ecology.update(0.02);
    const first = onFishStartle.mock.calls.length;
    expect(first).toBeGreaterThan(0);
    expect(onFishStartle.mock.calls[0]!.slice(0, 2)).toEqual([x, z]);
    expect(onFishStartle.mock.calls[0]![2]).toBeLessThan(0);
    // A fish that is already fleeing must not report again in the next frame, or one fright would
    // make many ripples.
    ecology.update(0.02);
    expect(onFishStartle).toHaveBeenCalledTimes(first);
    // 30 seconds in steps of 0.05, which is below the longest step that `update` accepts, so no
    // time is cut off.
    for (let frame = 0; frame < 600; frame += 1) ecology.update(0.05);
    const mesh = ecology.group.getObjectByName('xianxia_river_fish') as InstancedMesh;
    for (let i = 0; i < mesh.count; i += 1) {
      const [fishX, fishZ] = [
        mesh.instanceMatrix.array[i * 16 + 12]!,
        mesh.instanceMatrix.array[i * 16 + 14]!,
      ];
      // Turns scene coordinates by 45 degrees into positions along and across the river. 148.7 is
      // the map size of 14870 in metres, so `across` is 0 on the diagonal. The fish startled above
      // has x + z = -33.13, thus `along` is about -23.4, which belongs to `nw`.
      const along = (fishX + fishZ) * Math.SQRT1_2;
      const across = (fishX - fishZ - 148.7) * Math.SQRT1_2;
      const { minAcross, maxAcross } = riverChannelBounds(along < 0 ? 'nw' : 'se', along);
      expect(across).toBeGreaterThan(minAcross - 0.3);
      expect(across).toBeLessThan(maxAcross + 0.3);
    }
    ecology.dispose();
  });

  it.each([
    ['nw', -70, -1.8, 2],
    ['se', 100, -3.2, 2.1],
    ['nw', -52, -4.05, 0.6],
    ['se', Number.NaN, -2, 2],
  ] as const)('know the %s channel at %d', (channel, along, minAcross, maxAcross) => {
    // Even NaN as a position must yield usable bounds.
    const bounds = riverChannelBounds(channel, along);
    expect(bounds.minAcross).toBeCloseTo(minAcross, 9);
    expect(bounds.maxAcross).toBeCloseTo(maxAcross, 9);
  });
});

it('keeps tufts away from camps and the edge, and mirrored ones slightly different', () => {
  const camps = [{ pos: { x: 5000, y: 5000 } }] as never;
  const grown = (x: number, y: number) =>
    placeTufts({ size: 14870, camps }, [{ x, y }], { least: 1, range: 0, offset: 0 }).length;
  // With `least` 1 and no range, a point gives one tuft and its mirrored twin, hence 2. At x =
  // 1719 both are too close to the edge, at 1720 both stand. 409 units from the camp one of the
  // pair is dropped, at 410 neither is.
  expect([grown(1719, 7000), grown(1720, 7000), grown(5409, 5000), grown(5410, 5000)]).toEqual([0, 2, 1, 2]);
});

it('draws only the plants in sight, and again as many when the camera returns', async () => {
  const { ecology } = await open();
  const camera = new PerspectiveCamera(40, 1.8, 0.5, 400);
  const view = new WideView();
  const look = (x: number, z: number) => {
    camera.position.set(x, 20, z + 14);
    camera.lookAt(x, 0, z);
    // `lookAt` changes only the rotation; the world matrix and its inverse, which the view relies
    // on, are renewed here.
    camera.updateMatrixWorld();
    view.follow(camera);
    ecology.update(0.02, view);
    return drawn(ecology, 'xianxia_river_pebbles')!;
  };
  const [river, base, again] = [look(77, -66), look(5, -5), look(77, -66)];
  expect(river).toBeGreaterThan(5);
  expect(river).toBeLessThan(80);
  expect([base, again]).toEqual([0, river]);
  ecology.dispose();
});

it('plants trees on cliffs, and all else where nothing is in the way', async () => {
  const { ecology } = await open();
  const { walls, lanes } = buildMapLayout('classic_5v5');
  const isOnCliff = (x: number, y: number) => walls.some(({ polygon }) => pointInPolygon(x, y, polygon));
  const misplaced = ecology.hdFloraMeshes.flatMap(({ kind, crowd: { mesh, places }, fullCount }) =>
    Array.from({ length: fullCount }, (_, i) => {
      // Back from scene metres to map units; z points against the map's y.
      const [x, y] = [places[i * 16 + 12]! * 100, -places[i * 16 + 14]! * 100];
      const isTree = kind === 'peach' || kind === 'pine';
      const toLane = Math.min(...Object.values(lanes).map((lane) => distanceToPolyline(x, y, lane)));
      // A tree must be on a cliff and everything else off it. Besides, what is neither tree nor
      // pebble needs more than 450 units to the nearest lane.
      const isRight = isOnCliff(x, y) === isTree && (isTree || kind === 'pebble' || toLane > 450);
      return isRight ? '' : `${mesh.name} ${Math.round(x)} ${Math.round(y)}`;
    }).filter(Boolean),
  );
  expect(misplaced).toEqual([]);
  ecology.dispose();
});
