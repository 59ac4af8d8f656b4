/*
 * Checks how touch and phone defaults are judged from explicit probes, and that a native shell's
 * answer overrides them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { isMobileDevice, isTouchDevice } from '#client/viewport/device-kind';

afterEach(() => vi.unstubAllGlobals());

// The first three rows sit on the tablet limit of 1366 by 1024 and one pixel beyond it on either
// side. The fifth is small enough, but its fine pointer rules it out.
test.each([
  [{ width: 1366, height: 1024, maxTouchPoints: 1 }, true, false],
  [{ width: 1367, height: 1024, maxTouchPoints: 1 }, false, false],
  [{ width: 1366, height: 1025, maxTouchPoints: 1 }, false, false],
  [{ width: 768, height: 1024, coarsePointer: true }, true, true],
  [{ width: 683, height: 768, maxTouchPoints: 10, finePointer: true }, false, false],
  [{ width: 1920, height: 1080, finePointer: true }, false, false],
  [{ width: 1920, height: 1080, finePointer: true, userAgent: 'An iPad' }, true, true],
  [{ width: 900, height: 500, finePointer: true }, false, true],
])('%j is touched: %s, and counts as a phone: %s', (probe, isTouch, isMobile) => {
  expect([isTouchDevice(probe), isMobileDevice(probe)]).toEqual([isTouch, isMobile]);
});

// The pointer contradicts the shell in both rows, so it cannot account for the expected result.
test.each([
  ['__QIONGSHA_ANDROID__', false, true],
  ['__QIONGSHA_WINDOWS__', true, false],
])('the shell %s has priority over the pointer', (name, coarsePointer, expected) => {
  vi.stubGlobal(name, { startBattle: () => true, getPlatform: () => 'unknown' });
  expect(isTouchDevice({ width: 1920, height: 1080, coarsePointer })).toBe(expected);
});
