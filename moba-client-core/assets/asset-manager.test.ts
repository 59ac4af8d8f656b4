/*
 * Runs the asset manager against a platform that serves files from a table, records requests and
 * has a clock that the tests advance. The cases follow an asset from the catalog through its URL
 * and download to the copy handed out. Many count requests, because what matters there is whether
 * a result was cached, paused or asked for again. A listed Error stands for a failed download, and
 * an array gives successive answers to the same URL.
 */
import type { Mesh, MeshStandardMaterial, Object3D } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { AssetManager } from '#client/assets/asset-manager';
import { FilePlatform, makeSquareGlb } from '#client/testing/file-platform';

const MANIFEST = '/assets/manifest.json';

/**
 * The files are spread last, so a test that passes its own MANIFEST entry replaces the default
 * catalog, and the assets argument then has no effect.
 */
function managerWith(files: Record<string, unknown>, assets: object = {}) {
  const platform = new FilePlatform({ [MANIFEST]: { assets, manifestHash: 'a b', mapHash: 'm7' }, ...files });
  return { platform, assets: new AssetManager({ platform }) };
}

/**
 * Compares only the start, because a requested URL may carry a version query.
 */
function requestsOf(platform: FilePlatform, path: string): number {
  return platform.requests.filter((url) => url.startsWith(path)).length;
}

const meshOf = (root: Object3D) => root.getObjectByProperty('isMesh', true) as Mesh;
const materialOf = (root: Object3D) => meshOf(root).material as MeshStandardMaterial;

describe('asset manager', () => {
  it('converts paths to URLs with the version of their kind of file', async () => {
    // The constructor adds version queries only where a window exists. It remembers the answer, so
    // the stub can be removed before the URLs are checked.
    vi.stubGlobal('window', {});
    const { assets } = managerWith({});
    expect(assets.resolveAssetUrl('web/a.glb')).toBe('/assets/web/a.glb');
    await assets.loadManifest();
    vi.unstubAllGlobals();
    // The general hash "a b" is encoded as "a%20b". The next path contains "/map/" and gets "m7"
    // instead, while a path with a query of its own stays unchanged.
    expect(assets.resolveAssetUrl('web/a.glb')).toBe('/assets/web/a.glb?v=a%20b');
    expect(assets.resolveAssetUrl('/assets/map/t.jpg')).toBe('/assets/map/t.jpg?v=m7');
    expect(assets.resolveAssetUrl('a.glb?x=1')).toBe('/assets/a.glb?x=1');
    expect(assets.resolveAssetUrl('DATA:xyz')).toBe('DATA:xyz');
  });

  it('loads a model once for all who ask, and gives each a copy of its own', async () => {
    const files = { '/assets/hero.glb': makeSquareGlb('body', 1) };
    const { platform, assets } = managerWith(files, { hero_x: { url: 'hero.glb', yawFix: 1 } });
    // Both calls mean lod0, the first by default. The second therefore finds the first one's
    // pending load under the same key and waits for it.
    const [first, second] = await Promise.all([
      assets.instantiateModel('hero_x'),
      assets.instantiateModel('hero_x', undefined, 'lod0'),
    ]);
    expect(requestsOf(platform, '/assets/hero.glb')).toBe(1);
    expect([first.isFallback, first.root.rotation.y]).toEqual([false, 1]);
    expect(first.root.getObjectByName('socket_overhead')?.position.y).toBeCloseTo(2.2);
    expect(meshOf(first.root).geometry).toBe(meshOf(second.root).geometry);
    expect(meshOf(first.root).material).not.toBe(meshOf(second.root).material);
  });

  it('asks for a missing file once, and tries a damaged one again', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // One call uses up all three answers: a file cut off after 60 bytes, a network error and the
    // whole file. Hence the three requests expected below.
    const damaged = [makeSquareGlb('a', 1).slice(0, 60), new Error('network'), makeSquareGlb('a', 1)];
    const { platform, assets } = managerWith(
      { '/assets/damaged.glb': damaged },
      { lost: { url: 'lost.glb' }, damaged: { url: 'damaged.glb' } },
    );
    // A fallback for an asset whose catalog entry names a file is not cached, so each round builds
    // one anew. Only the remembered failure prevents further requests.
    for (let k = 0; k < 3; k += 1) expect((await assets.loadModelTemplate('lost')).isFallback).toBe(true);
    expect(requestsOf(platform, '/assets/lost.glb')).toBe(1);
    expect((await assets.loadModelTemplate('damaged')).isFallback).toBe(false);
    expect(requestsOf(platform, '/assets/damaged.glb')).toBe(3);
    vi.restoreAllMocks();
  });

  it('keeps a sculpted model permanently only if there is no file', async () => {
    const { platform, assets } = managerWith({ [MANIFEST]: [new Error('offline'), { assets: {} }] });
    await assets.loadModelTemplate('hero_libai');
    // After a network error the catalog might still name a file for this hero, so the figure must
    // not be cached yet. The next load falls within the pause and sends no request.
    expect(assets.hasCachedTemplate('hero_libai', 'lod0')).toBe(false);
    await assets.loadModelTemplate('hero_libai');
    expect(requestsOf(platform, MANIFEST)).toBe(1);
    platform.advanceTime(10_000);
    await assets.loadModelTemplate('hero_libai');
    expect(assets.hasCachedTemplate('hero_libai', 'lod0')).toBe(true);
  });

  it('asks for the catalog again after a while if the start page was returned in its place', async () => {
    const { platform, assets } = managerWith({ [MANIFEST]: new SyntaxError("Unexpected token '<'") });
    await assets.loadModelTemplate('sheep');
    await assets.loadManifest();
    // A SyntaxError marks the catalog as missing, which settles the question and lets the figure
    // be cached at once. The pause still ends, so the catalog is requested again after 10,000 ms.
    expect([requestsOf(platform, MANIFEST), assets.hasCachedTemplate('sheep', 'lod0')]).toEqual([1, true]);
    platform.advanceTime(10_000);
    await assets.loadManifest();
    expect(requestsOf(platform, MANIFEST)).toBe(2);
  });

  it("recolours the turrets' one file for each side, and copies keep that", async () => {
    const platform = new FilePlatform({
      [MANIFEST]: { assets: { tower_celestial_blue: { url: 'tower.glb' } } },
      '/assets/tower.glb': makeSquareGlb('tower', 1),
    });
    const assets = new AssetManager({ platform });
    for (const side of ['red', 'blue']) {
      const { root } = await assets.instantiateModel(`tower_celestial_${side}`);
      // Three's own material clone does not carry over a replaced customProgramCacheKey, so this
      // would fail if the copy were a plain clone.
      expect(materialOf(root).customProgramCacheKey()).toBe(`unified_celestial_turret_${side}`);
    }
  });

  it.each([false, true])(
    'binds textures over a model; a lost one is fatal on a mini-game: %s',
    async (isMiniGame) => {
      const entry = { url: 'a.glb', textures: { orm: 'orm.png', base: 'lost.png' } };
      const files = {
        [MANIFEST]: { assets: { a: entry } },
        '/assets/a.glb': makeSquareGlb('a', 1),
        '/assets/orm.png': true,
      };
      const assets = new AssetManager({ platform: new FilePlatform(files, { isMiniGame }) });
      const loading = assets.instantiateModel('a');
      if (isMiniGame) return expect(loading).rejects.toThrow('战场模型贴图载入失败');
      const { map, aoMap, metalnessMap } = materialOf((await loading).root);
      // The lost base texture leaves map empty without stopping the others. One orm texture serves
      // several maps, so aoMap and metalnessMap are the same object.
      expect([map, aoMap?.flipY, aoMap?.colorSpace, metalnessMap]).toEqual([null, false, '', aoMap]);
    },
  );

  it('finds clip facts by name and the light model where there is no other', async () => {
    const entry = { lod1: 'light.glb', animations: [{ name: 'attack2', hitTime: 0.4 }] };
    const { assets } = managerWith({}, { tower_celestial_blue: entry });
    await assets.loadManifest();
    expect(assets.getAnimationMeta('tower_celestial_blue', 'ATTACK2')?.hitTime).toBe(0.4);
    // The red turret uses the blue one's entry, which has neither lod0 nor url, so lod1 is the
    // last choice.
    expect(assets.getAssetUrl('tower_celestial_red', 'lod0')).toBe('/assets/light.glb');
    // Every object inherits a "constructor" property; only the check for own keys keeps it from
    // passing as an entry.
    expect(assets.getAssetUrl('constructor')).toBeNull();
  });

  it('releases all textures when it is disposed', async () => {
    const { assets } = managerWith({ '/assets/a.png': true });
    const texture = await assets.loadTexture('a.png');
    // Different options do not produce a second texture: the cached one is returned, so there is a
    // single object to release.
    expect(await assets.loadTexture('a.png', { anisotropy: 9 })).toBe(texture);
    const released = vi.fn();
    texture?.addEventListener('dispose', released);
    assets.dispose();
    expect(released).toHaveBeenCalledOnce();
    expect(assets.isManagedTexture(texture!)).toBe(false);
  });
});

it('uses a sculpted model if the catalog is invalid or a file is shorter than it claims', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const json = new TextEncoder().encode(
    '{"asset":{"version":"2.0"},"scenes":[{}],"accessors":[{"count":3e7}]}   ',
  );
  // These five 32-bit words fill 20 bytes and the padded JSON another 72, so the stated total of
  // 92 is correct. Only the accessor's count of 30 million exceeds what the file can hold.
  const head = new Uint32Array([0x46546c67, 2, 20 + json.length, json.length, 0x4e4f534a]);
  // The first three entries are dropped when the catalog is read: a is no object, b has a numeric
  // url and c lists a null clip, although its file is intact. Only d gets as far as a download.
  const junk = { a: 7, b: { url: 7 }, c: { url: 'sound.glb', animations: [null] }, d: { url: 'huge.glb' } };
  const { assets } = managerWith(
    {
      '/assets/huge.glb': new Uint8Array([...new Uint8Array(head.buffer), ...json]).buffer,
      '/assets/sound.glb': makeSquareGlb('a', 1),
    },
    junk,
  );
  for (const id of Object.keys(junk)) expect((await assets.instantiateModel(id)).isFallback, id).toBe(true);
  vi.restoreAllMocks();
});
