/*
 * Tests the asset byte cache, mostly through the browser adapter, so that URL resolution, shared
 * loads, the memory limit and the override are covered together. A stubbed fetch answers with the
 * current `body`, and its recorded calls show when the network was really used. The cache is
 * module state shared by the tests, so it is emptied after each one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  clearAssetByteCache,
  evictAssetBytes,
  hasAssetBytesInMemory,
  isCacheableAssetUrl,
  setAssetFetchOverride,
} from '#client/platform/asset-byte-cache';
import { BrowserPlatformAdapter } from '#client/platform/browser-adapter';

const web = new BrowserPlatformAdapter({ baseUrl: '/game/' });
let body: Uint8Array<ArrayBuffer>;
/**
 * Each call needs a new Response, because a body can be read only once. `body` is read at call
 * time, so a test can replace it first.
 */
const fetchStub = vi.fn(async (_url: string, _options: RequestInit) => new Response(body.slice()));

beforeEach(() => {
  body = new Uint8Array([1, 2, 3, 4, 5]);
  vi.stubGlobal('fetch', fetchStub.mockClear());
});

afterEach(async () => {
  // This also removes an override that a test has set.
  await clearAssetByteCache();
  vi.unstubAllGlobals();
});

describe('asset byte cache', () => {
  it.each([
    ['/assets/manifest.json?v=3', false],
    ['/img/logo.png', false],
    ['/assets/map/rift_props.json', true],
    ['/ASSETS/HERO.GLB?v=7', true],
  ])('keeps %s: %s', (url, kept) => expect(isCacheableAssetUrl(url)).toBe(kept));

  it('downloads once for all, and gives everyone a buffer to keep', async () => {
    // Both spellings resolve to the same URL, so the second request joins the load of the first.
    const [a, b] = await Promise.all([web.fetchBuffer('assets/a.glb'), web.fetchBuffer('/assets/a.glb')]);
    new Uint8Array(a).fill(9);
    expect(new Uint8Array(b)).toEqual(body);
    expect(new Uint8Array(await web.fetchBuffer('/assets/a.glb'))).toEqual(body);
    expect(fetchStub.mock.calls.map(([url]) => url)).toEqual(['/game/assets/a.glb']);
    await web.fetchBuffer('/assets/a.glb', { bypassCache: true });
    expect(fetchStub.mock.lastCall?.[1]).toEqual({ cache: 'no-store' });
  });

  it('does not accept the start page as a model', async () => {
    // Leading whitespace is skipped before the check for "<". Only .glb URLs are checked, so the
    // same bytes pass as a .png.
    body = new TextEncoder().encode('\n  <!doctype html>');
    await expect(web.fetchBuffer('/assets/a.glb')).rejects.toThrow('Unexpected HTML response');
    await expect(web.fetchBuffer('/assets/a.png')).resolves.toBeDefined();
  });

  it('downloads what it needs if the store never answers', async () => {
    vi.useFakeTimers();
    // This open request never fires an event, so only the 8000 ms timeout lets the load go on to
    // the network.
    vi.stubGlobal('indexedDB', { open: () => ({}) });
    const load = web.fetchBuffer('/assets/a.glb');
    await vi.advanceTimersByTimeAsync(8000);
    vi.useRealTimers();
    expect(new Uint8Array(await load)).toEqual(body);
  });

  it('keeps nothing of a download that was removed while in progress, and forgets all its versions', async () => {
    const load = web.fetchBuffer('/assets/a.glb?v=1');
    // The load has already started, but it is no longer the registered one when it ends, so its
    // bytes are not kept.
    evictAssetBytes('/game/assets/a.glb');
    expect(new Uint8Array(await load)).toEqual(body);
    expect(hasAssetBytesInMemory('/game/assets/a.glb?v=1')).toBe(false);
    await Promise.all([web.fetchBuffer('/assets/a.glb?v=1'), web.fetchBuffer('/assets/a.glb?v=2')]);
    web.evictBufferCache('/assets/a.glb');
    expect(hasAssetBytesInMemory('/game/assets/a.glb?v=2')).toBe(false);
  });

  it('drops what was used longest ago when memory is full, and keeps nothing huge', async () => {
    const MIB = 1024 * 1024;
    // Only the sizes matter here; copying real buffers of this size would take too long.
    setAssetFetchOverride(async (url) => {
      const byteLength = url.includes('huge') ? 80 * MIB + 1 : 60 * MIB;
      return { byteLength, slice: () => new ArrayBuffer(0) } as unknown as ArrayBuffer;
    });
    // Two files take 120 MiB, and a third would make 180 of the allowed 160. The second use of a
    // leaves b as the oldest, so b goes. The huge one is a byte above the entry limit and is
    // refused before anything is dropped.
    const urls = ['a', 'b', 'c', 'huge'].map((name) => `/game/assets/${name}.png`);
    for (const name of ['a', 'b', 'a', 'c', 'huge']) await web.fetchBuffer(`/assets/${name}.png`);
    expect(urls.map(hasAssetBytesInMemory)).toEqual([true, false, true, false]);
  });

  it('uses the override first', async () => {
    setAssetFetchOverride((url) =>
      url.endsWith('b.json') ? Promise.resolve(new Uint8Array([91, 93]).buffer) : null,
    );
    expect(await web.fetchJson('/assets/b.json')).toEqual([]);
    expect(fetchStub).not.toHaveBeenCalled();
    await web.fetchBuffer('/assets/a.glb');
    expect(fetchStub).toHaveBeenCalledOnce();
  });
});
