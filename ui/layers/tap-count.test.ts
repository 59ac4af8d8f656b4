import { afterEach, expect, test, vi } from 'vitest';
import { countTaps } from '#ui/layers/tap-count';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['in turn', ['down 1', 'click 1', 'down 2', 'click 2']],
  ['late, on a slow phone', ['down 1', 'down 2', 'click 1', 'click 2']],
  ['late and without the finger', ['down 1', 'down 2', 'click', 'click']],
])('of a double tap, only the second click counts as the second: heard %s', (_when, heard) => {
  const page = new EventTarget();
  vi.stubGlobal('window', page);
  const switchOff = countTaps();
  const details = heard.flatMap((told) => {
    const [type, id] = told.split(' ');
    const event = new Event(type === 'down' ? 'pointerdown' : 'click');
    const touch = { pointerId: Number(id), pointerType: 'touch', clientX: 40, clientY: 40 };
    Object.assign(event, touch);
    Object.defineProperty(event, 'detail', { value: 1, configurable: true });
    page.dispatchEvent(event);
    return type === 'click' ? (event as UIEvent).detail : [];
  });
  switchOff();
  expect(details).toEqual([1, 2]);
});
