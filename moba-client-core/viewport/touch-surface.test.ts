/*
 * Sends one wheel event per case to a stand-alone event target that acts as the window, and works
 * out who may use it. The camera may unless propagation was stopped, and the browser may unless
 * the default action was prevented.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { keepPinchesFromPage } from '#client/viewport/touch-surface';

afterEach(() => vi.unstubAllGlobals());

test.each<[string, Partial<WheelEvent>, number, string, ctrl?: 'keydown' | 'keyup']>([
  ['a pinch', { ctrlKey: true, deltaY: -5 }, 1, 'camera'],
  ['a pinch on an enlarged page', { ctrlKey: true, deltaY: -5 }, 1.6, 'camera'],
  ['a pinch back on an enlarged page', { ctrlKey: true, deltaY: 5 }, 1.6, 'browser'],
  ['a mouse turned with Ctrl', { ctrlKey: true, deltaY: 100 }, 1, 'camera and browser', 'keydown'],
  ['a pinch after Ctrl is released', { ctrlKey: true, deltaY: -5 }, 1, 'camera', 'keyup'],
  ['a mouse turned with Alt', { altKey: true, deltaY: 3 }, 1, 'camera'],
  ['a turn of the wheel', { ctrlKey: false, deltaY: 5 }, 1.6, 'camera and browser'],
])('%s', (_name, fields, scale, takers, ctrl) => {
  const page = Object.assign(new EventTarget(), { visualViewport: { scale } });
  vi.stubGlobal('window', page);
  keepPinchesFromPage(new AbortController().signal);
  // The keyup case still says ctrlKey is true, and must count as released all the same.
  if (ctrl) page.dispatchEvent(Object.assign(new Event(ctrl), { key: 'Control', ctrlKey: true }));
  const event = Object.assign(new Event('wheel', { cancelable: true }), fields);
  const stop = vi.spyOn(event, 'stopPropagation');
  // False once preventDefault was called, which only has an effect because the event is
  // cancelable.
  const isForBrowser = page.dispatchEvent(event);
  const isForCamera = stop.mock.calls.length === 0;
  expect([isForCamera && 'camera', isForBrowser && 'browser'].filter(Boolean).join(' and ')).toBe(takers);
});
