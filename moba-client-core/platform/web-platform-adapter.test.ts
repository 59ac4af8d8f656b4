/*
 * Checks that storage and device functions still give an answer when the environment refuses or
 * lacks them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createWebPlatformAdapter } from '#client/platform/web-platform-adapter';

afterEach(() => vi.unstubAllGlobals());

test('a value that does not fit into a full storage can still be read, until it is removed', () => {
  const kept = new Map([['key', 'old']]);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    removeItem: (key: string) => kept.delete(key),
    setItem() {
      throw new Error('full');
    },
  });
  const { storage } = createWebPlatformAdapter();
  storage.set('key', 'new');
  expect(storage.get('key')).toBe('new');
  // Refused values belong to one adapter, so another one still reads the old value from the
  // storage.
  expect(createWebPlatformAdapter().storage.get('key')).toBe('old');
  storage.remove('key');
  expect(storage.get('key')).toBeNull();
});

test('without a page nothing fails', async () => {
  // No globals are stubbed here, and the kind `minigame` alone rules out an installation.
  const adapter = createWebPlatformAdapter('minigame');
  adapter.haptics.impact('heavy');
  expect([
    adapter.isTouchPreferred(),
    adapter.canInstallPwa(),
    await adapter.requestFullscreen(),
  ]).not.toContain(true);
});
