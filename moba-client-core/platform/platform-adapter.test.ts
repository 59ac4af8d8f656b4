/*
 * Checks that the adapter follows the globals of its environment, how asset paths become URLs, and
 * what a failed download reports. Globals are stubbed within the tests and restored after each
 * one, so no browser is needed.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { BrowserPlatformAdapter } from '#client/platform/browser-adapter';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';

afterEach(() => vi.unstubAllGlobals());

describe('platform adapters', () => {
  it('are chosen by whether there is a page', () => {
    const headless = choosePlatformAdapter();
    expect(headless).toBeInstanceOf(HeadlessPlatformAdapter);
    vi.stubGlobal('document', {});
    // The choice looks for both `document` and `window`, so both are stubbed. A pixel ratio of 0
    // must come out as 1.
    vi.stubGlobal('window', { devicePixelRatio: 0 });
    expect(choosePlatformAdapter()).toBeInstanceOf(BrowserPlatformAdapter);
    expect(choosePlatformAdapter().devicePixelRatio).toBe(1);
    // A given adapter wins even though the stubbed page is still there.
    expect(choosePlatformAdapter(headless)).toBe(headless);
  });

  it.each([
    ['assets/a.glb', '/game/assets/a.glb'],
    ['/assets/a.glb', '/game/assets/a.glb'],
    ['BLOB:abc', 'BLOB:abc'],
    ['https://host/a.glb', 'https://host/a.glb'],
  ])('finds %s at %s', (path, url) => {
    expect(new BrowserPlatformAdapter({ baseUrl: '/game/' }).resolveUrl(path)).toBe(url);
    // Without a base URL, paths stay as they are.
    expect(new BrowserPlatformAdapter().resolveUrl(path)).toBe(path);
  });

  it('name the status of a failed download, by which loaders tell a missing file', async () => {
    vi.stubGlobal('fetch', async () => new Response(null, { status: 404 }));
    const web = new BrowserPlatformAdapter();
    await expect(web.fetchJson('/a.json')).rejects.toThrow('HTTP 404 while fetching JSON /a.json');
    await expect(web.fetchBuffer('/a.glb')).rejects.toThrow('HTTP 404 while fetching /a.glb');
  });
});
