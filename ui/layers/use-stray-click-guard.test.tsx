/*
 * Renders the hook once to static markup, takes its handler out through a prop and calls it with a
 * made-up click. A stopped propagation means that the click was refused.
 */
import type { MouseEvent } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useStrayClickGuard } from './use-stray-click-guard';

type Guard = ReturnType<typeof useStrayClickGuard>;

beforeEach(() => {
  // The clock stands still, so `afterMs` is exactly the click's distance from the first rendering:
  // 100 lies within the limit of 500, 600 beyond it.
  vi.useFakeTimers({ toFake: ['performance'] });
  // A click that is let through makes the guard add listeners to the window.
  vi.stubGlobal('window', new EventTarget());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function Screen({ isAsleep, take }: { isAsleep: boolean; take(guard: Guard): void }) {
  take(useStrayClickGuard(isAsleep));
  return null;
}

// The key's `detail` of 0 is never stray, so only `isAsleep` can stop it.
test.each([
  ['the second half of a double click', { detail: 2, afterMs: 100 }, { isAsleep: false, isTaken: false }],
  ['a first click', { detail: 1, afterMs: 100 }, { isAsleep: false, isTaken: true }],
  ['a later double click', { detail: 2, afterMs: 600 }, { isAsleep: false, isTaken: true }],
  ['a key while it sleeps', { detail: 0, afterMs: 600 }, { isAsleep: true, isTaken: false }],
])('what has just appeared: %s', (_name, { detail, afterMs }, { isAsleep, isTaken }) => {
  let guard: Guard = () => {};
  renderToStaticMarkup(<Screen isAsleep={isAsleep} take={(given) => (guard = given)} />);
  const stopPropagation = vi.fn();
  const click = { detail, timeStamp: performance.now() + afterMs, preventDefault() {}, stopPropagation };
  guard(click as unknown as MouseEvent);
  expect(stopPropagation).toHaveBeenCalledTimes(isTaken ? 0 : 1);
});
