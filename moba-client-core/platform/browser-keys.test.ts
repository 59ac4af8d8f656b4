/*
 * Runs keepFromBrowser on single key events and checks whether the browser's default action was
 * prevented; rows without a last value count as fighting.
 */
import { expect, test } from 'vitest';
import { keepFromBrowser } from '#client/platform/browser-keys';

test.each<[string, object, kept: boolean, isFighting?: boolean]>([
  ['a letter, which would start a search', { key: 's' }, true],
  ['the same while Ctrl is still held, which would save the page', { key: 's', ctrlKey: true }, true],
  ['the same with Caps Lock or Shift', { key: 'S', ctrlKey: true }, true],
  ['Ctrl+R in a menu or replay', { key: 'r', ctrlKey: true }, false, false],
  ['Ctrl+C', { key: 'c', ctrlKey: true }, false],
  ["the browser's zoom", { key: '0', ctrlKey: true }, false],
  ['F5', { key: 'F5' }, false],
])('%s', (_name, fields, isKept, isFighting = true) => {
  // The event must be cancelable, or preventDefault would have no effect and `defaultPrevented`
  // would stay false.
  const event = Object.assign(new Event('keydown', { cancelable: true }), fields);
  keepFromBrowser(event as KeyboardEvent, isFighting);
  expect(event.defaultPrevented).toBe(isKept);
});
