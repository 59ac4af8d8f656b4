/*
 * Checks the torches and hot springs through what they leave in the scene: instance counts,
 * materials and shader uniforms, with nothing rendered. The torch tests use a fake asset loader
 * whose result decides between lantern models and plain bowls, then add up the instances in the
 * group. The spring tests build a small terrain from named meshes, and compare wisp geometries
 * made from one seed.
 */
import {
  BoxGeometry,
  Group,
  type InstancedMesh,
  Mesh,
  MeshStandardMaterial,
  type ShaderMaterial,
} from 'three';
import { describe, expect, it, vi } from 'vitest';
import { createWispGeometry, XianxiaHotSpringSteamFX } from '#client/scenery/palaces/hot-springs';
import { XianxiaBasePalacesGroup } from '#client/scenery/palaces/palace-torches';

/**
 * With a null scene the loader resolves to null, which stands for a map without the torch model.
 */
function openTorches(scene: Group | null) {
  const assets = { loadGlbFromUrl: vi.fn(async () => scene && { scene }) } as never;
  return new XianxiaBasePalacesGroup({ assets, mapBaseUrl: '/assets/map/', injectWorldFog: () => {} });
}

/**
 * Adds up instance counts, not meshes, since one instanced mesh can draw many torches.
 */
const countOf = (palaces: XianxiaBasePalacesGroup, isPart: (mesh: InstancedMesh) => boolean) =>
  (palaces.group.children as InstancedMesh[]).filter(isPart).reduce((sum, { count }) => sum + count, 0);
const drawnWith = (name: string) => (mesh: InstancedMesh) => (mesh.material as ShaderMaterial).name === name;

describe('palace torches', () => {
  it.each([
    [
      'lanterns',
      new Group().add(new Mesh(new BoxGeometry(), new MeshStandardMaterial({ name: 'jade' }))),
      12,
      6,
    ],
    ['braziers without the model', null, 0, 18],
  ])('burn in %s', async (_, model, lanterns, bowls) => {
    const palaces = openTorches(model);
    await palaces.loadTextures();
    expect(countOf(palaces, ({ material }) => (material as MeshStandardMaterial).name === 'jade')).toBe(
      lanterns,
    );
    const parts = ['TorchCoal', 'TorchFlame', 'TorchSmoke', 'TorchHalo', 'TorchGlowDisc', 'TorchEmbers'];
    // The 18 torches are 12 gate torches and 6 open braziers; 288 embers make 16 for each torch.
    expect(parts.map((name) => countOf(palaces, drawnWith(name)))).toEqual([bowls, 18, 6, 18, 18, 288]);
    palaces.dispose();
  });

  it('are never lit on a map that has gone', async () => {
    const palaces = openTorches(null);
    // Not awaited yet, so that the disposal below happens while loading is still under way.
    const lit = palaces.loadTextures();
    palaces.dispose();
    palaces.dispose();
    await lit;
    expect(palaces.group.children).toEqual([]);
  });
});

describe('hot springs', () => {
  it('use the water of a terrain with their name, and steam at the same pace', () => {
    const springs = new XianxiaHotSpringSteamFX();
    // Runs before the terrain arrives, so the new water has to start at the time already reached.
    springs.update(3);
    const named = (name: string) => Object.assign(new Mesh(), { name });
    const [blue, red, lawn] = [named('Kunlun_HotSpringWater_BLUE'), named('hotspringwater_2'), named('lawn')];
    const plain = lawn.material;
    springs.enhanceLoadedMapRoot(new Group().add(blue, red, lawn));
    const uniforms = [blue, red].map(({ material }) => (material as unknown as ShaderMaterial).uniforms);
    expect(uniforms.map(({ uTime }) => uTime!.value)).toEqual([3, 3]);
    expect(uniforms.map(({ uDeepColor }) => uDeepColor!.value.b > uDeepColor!.value.g)).toEqual([
      true,
      false,
    ]);
    expect(lawn.material).toBe(plain);
    springs.dispose();
  });

  it('steam alike in every match', () => {
    const { array } = createWispGeometry(192837).getAttribute('aSeed');
    expect(array[0]).toBeLessThanOrEqual(0.04);
    // A wisp takes four numbers in the array, so this is the first number of wisp 45, at least
    // 0.978.
    expect(array[45 * 4]).toBeGreaterThanOrEqual(45 / 46);
    expect(createWispGeometry(192837).getAttribute('aSeed').array).toEqual(array);
  });
});
