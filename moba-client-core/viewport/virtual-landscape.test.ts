/*
 * Checks the arithmetic of the quarter turn and the conditions for asking the player to turn the
 * device.
 */
import { expect, test } from 'vitest';
import {
  getLogicalViewportSize,
  mapClientPointToRect,
  shouldShowLandscapePrompt,
} from '#client/viewport/virtual-landscape';

/**
 * The box is upright as on the screen, but the client sizes are the element's own, so they are
 * swapped.
 */
const UPRIGHT = { left: 0, top: 0, right: 390, width: 390, height: 844, clientWidth: 844, clientHeight: 390 };

test.each([
  [390, 0, { x: 0, y: 0 }],
  [0, 844, { x: 844, y: 390 }],
  [195, 422, { x: 422, y: 195 }],
  [-20, 900, { x: 844, y: 390 }],
])('the screen point %i, %i is at %j in a rotated view', (x, y, point) => {
  // For 195, 422, x is 422 / 844 * 844 = 422 and y is (390 - 195) / 390 * 390 = 195. The last
  // point is outside and gets clamped.
  expect(mapClientPointToRect(UPRIGHT, x, y, true)).toEqual(point);
});

test('only a portrait screen is rotated, and only touch users are asked to turn it', () => {
  expect(getLogicalViewportSize(390, 844, true)).toEqual({ width: 844, height: 390 });
  expect(getLogicalViewportSize(800, 801, true)).toEqual({ width: 800, height: 801 });
  const phone = { width: 390, height: 844, isTouchDevice: true };
  expect(shouldShowLandscapePrompt(phone)).toBe(true);
  expect(shouldShowLandscapePrompt({ ...phone, virtualLandscape: true })).toBe(false);
  expect(shouldShowLandscapePrompt({ ...phone, isTouchDevice: false })).toBe(false);
  expect(shouldShowLandscapePrompt({ ...phone, isTouchDevice: false, controlPref: 'mobile' })).toBe(true);
});
