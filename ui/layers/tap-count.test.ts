/*
 * Sends made-up touch events through a bare `EventTarget` that stands in for the window, so both
 * functions run without a browser. The first test reads the `detail` that `countTaps` leaves on
 * each click. The second one records which events still get past the listeners of
 * `ignoreRestOfClick`, which rely on that count.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { countTaps, ignoreRestOfClick } from '#ui/layers/tap-count';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

type Heard = 'pointerdown' | 'pointermove' | 'click';

function touch(type: Heard, pointerId: number, change: object = {}): Event {
  const event = new Event(type);
  const place = { clientX: 40, clientY: 40, button: 0 };
  // A plain `Event` has none of these fields. They must be configurable, because `countTaps`
  // defines `detail` a second time.
  for (const [name, value] of Object.entries({
    detail: 1,
    pointerId,
    pointerType: 'touch',
    ...place,
    ...change,
  }))
    Object.defineProperty(event, name, { value, configurable: true });
  return event;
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
    // A click without a number gets the id NaN, which equals no finger's. The count then falls
    // back to the smaller of the newest tap's 2 and the clicks heard so far: 1, then 2.
    const event = touch(type === 'down' ? 'pointerdown' : 'click', Number(id));
    page.dispatchEvent(event);
    return type === 'click' ? (event as UIEvent).detail : [];
  });
  switchOff();
  expect(details).toEqual([1, 2]);
});

const NOTHING: Heard[] = [];
const TAP: Heard[] = ['pointerdown', 'click'];
const PUSH: Heard[] = ['pointerdown', 'pointermove'];
// The fingers 2 and 3 follow a first tap at 40, so they count as second and third. At 90 they are
// 50 px away, beyond the 24 px of one place, and start again at 1, which ends the ignoring.
test.each<[string, { isOpen: boolean; agoMs?: number; isHeld?: boolean }, object, Heard[]]>([
  ['a triple tap that closed it', { isOpen: false }, {}, NOTHING],
  [
    'thumbs that are pushed at once, then held still',
    { isOpen: false, isHeld: true },
    {},
    ['pointermove', 'pointermove', ...PUSH, ...PUSH],
  ],
  ['two taps elsewhere', { isOpen: false }, { clientX: 90 }, [...TAP, ...TAP]],
  ['an order by the other button at the same place', { isOpen: false }, { button: 2 }, [...TAP, ...TAP]],
  ['taps on when it has long been closed', { isOpen: false, agoMs: 600 }, {}, [...TAP, ...TAP]],
  ['a triple tap in a window that stays', { isOpen: true }, {}, [...TAP, ...TAP]],
])('after a tap in a window: %s', (_which, { isOpen, agoMs = 0, isHeld = false }, next, heard) => {
  // Only `setTimeout` is faked, so `performance.now()` stays comparable with the events' real time
  // stamps.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const page = Object.assign(new EventTarget(), { hasPointerCapture: () => isHeld });
  vi.stubGlobal('window', page);
  // Called with `new`, a function that returns an object yields that object, so the repeated press
  // is a made-up touch too.
  vi.stubGlobal('PointerEvent', function again(type: Heard, { pointerId }: PointerEvent) {
    return touch(type, pointerId);
  });
  const switchOff = countTaps();
  for (const type of ['pointerdown', 'click'] as const) page.dispatchEvent(touch(type, 1));
  // Backdates only the next reading, the one that `ignoreRestOfClick` takes as the time of the
  // click. 600 ms is past its limit of 500.
  vi.spyOn(performance, 'now').mockReturnValueOnce(performance.now() - agoMs);
  ignoreRestOfClick({ isConnected: isOpen } as Element);
  const below: Heard[] = [];
  // These listeners are added last, so they hear nothing that an earlier one stops with
  // `stopImmediatePropagation`.
  for (const type of new Set([...TAP, ...PUSH])) page.addEventListener(type, () => below.push(type));
  for (const finger of [2, 3])
    for (const type of isHeld ? PUSH : TAP) page.dispatchEvent(touch(type, finger, next));
  // A swallowed press that is still held is sent again only after a pause, followed by its last
  // move.
  vi.runAllTimers();
  switchOff();
  expect(below).toEqual(heard);
});
