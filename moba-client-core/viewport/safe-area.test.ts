/*
 * Checks that a watching view gets the new insets after a turn that leaves its size unchanged,
 * with stubs for the browser's globals.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { readSafeAreaInsets, watchUsableArea } from '#client/viewport/safe-area';

afterEach(() => vi.unstubAllGlobals());

it('tells a view that the notch is on the other side, although its size is the same', () => {
  const insets: Record<string, string> = { '--sai-left': '47px' };
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('document', {});
  vi.stubGlobal('getComputedStyle', () => ({ getPropertyValue: (name: string) => insets[name] ?? '' }));
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const seen: unknown[] = [];
  const ignore = watchUsableArea({} as Element, () => seen.push(readSafeAreaInsets()));
  // The watcher was added before this first read, so its listener runs ahead of the cache's own
  // one. It has to clear the cache itself, or the callback would see left 47 again.
  expect(readSafeAreaInsets()).toMatchObject({ left: 47, right: 0 });
  Object.assign(insets, { '--sai-left': '0px', '--sai-right': '47px' });
  window.dispatchEvent(new Event('orientationchange'));
  ignore();
  window.dispatchEvent(new Event('orientationchange'));
  expect(seen).toEqual([{ top: 0, right: 47, bottom: 0, left: 0 }]);
});
