import { afterEach, expect, test, vi } from 'vitest';
import { countTaps, ignoreSecondHalf } from '#ui/layers/tap-count';

afterEach(() => vi.unstubAllGlobals());

function touch(type: 'pointerdown' | 'click', pointerId: number, clientX = 40): Event {
  const event = new Event(type);
  Object.defineProperty(event, 'detail', { value: 1, configurable: true });
  return Object.assign(event, { pointerId, pointerType: 'touch', clientX, clientY: 40 });
}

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
    const event = touch(type === 'down' ? 'pointerdown' : 'click', Number(id));
    page.dispatchEvent(event);
    return type === 'click' ? (event as UIEvent).detail : [];
  });
  switchOff();
  expect(details).toEqual([1, 2]);
});

test.each([
  ['the second half of the double tap that closed it', { x: 40, isOpen: false }, []],
  ['a tap elsewhere', { x: 90, isOpen: false }, ['pointerdown', 'click']],
  ['a double tap in a window that stays', { x: 40, isOpen: true }, ['pointerdown', 'click']],
])('after a tap in a window: %s', (_which, { x, isOpen }, heard) => {
  const page = new EventTarget();
  vi.stubGlobal('window', page);
  const switchOff = countTaps();
  for (const type of ['pointerdown', 'click'] as const) page.dispatchEvent(touch(type, 1));
  ignoreSecondHalf({ isConnected: isOpen } as Element);
  const below: string[] = [];
  for (const type of ['pointerdown', 'click'] as const) {
    page.addEventListener(type, () => below.push(type));
    page.dispatchEvent(touch(type, 2, x));
  }
  switchOff();
  expect(below).toEqual(heard);
});
