/*
 * Feeds the steps that different devices report for one movement to wheelNotches, and compares
 * their sum with the notches expected. The smallest number of lines per notch stays in the module
 * from one case to the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { wheelNotches } from '#client/viewport/wheel-notches';

afterEach(() => vi.unstubAllGlobals());

/** From first touch to the end of its inertia. */
const SWIPE_OF_1_CM = [1, 1, 3, 6, 9, 12, 13, 11, 8, 7, 6, 6, 5, 4, 4, 3, 3, 2, 2, 1, 1, 1, 1];

// On the busy page, the step of 1.125 lines has the delta of one part, which gives 120 * 1.125 /
// 15 = 9 lines per notch. The smaller 3 is kept, so the parts are 0.125, 0.375, 0.25 and 0.25.
test.each<[device: string, steps: number[], notches: number, more?: object]>([
  ['a mouse in an older Firefox', [3], 1, { deltaMode: 1, wheelDeltaY: undefined }],
  ['a mouse on Windows', [100], 1],
  ['a mouse on Windows, enlarged to 250 %', [-40], -1],
  ['a mouse on Linux', [53], 1],
  ['a mouse in Firefox', [-3], -1, { deltaMode: 1, wheelDeltaY: 120 }],
  ['a mouse in Firefox with eighths of a notch', Array(8).fill(0.375), 1, { deltaMode: 1, wheelDeltaY: -15 }],
  ['the same on a busy page', [0.375, 1.125, 0.75, 0.75], 1, { deltaMode: 1, wheelDeltaY: -15 }],
  ['a mouse in Firefox on a Mac, turned slowly', [0.1], 1, { deltaMode: 1, wheelDeltaY: -6 }],
  ['a mouse on a Mac, turned slowly', [4.000244140625], 1],
  ['a mouse on a Mac, turned faster', [-12.000732421875], -1],
  ['a mouse on a Mac, on a page enlarged to 110 %', [3.6365855824], 1, { wheelDeltaY: -109 }],
  ['a mouse on Windows, set to one line', [33.3333], 1, { wheelDeltaY: -120 }],
  ['a mouse that reports an eighth of a notch', Array(8).fill(12.5), 1],
  ['a slip on a touchpad', [1], 0.01],
  ['a short swipe on a touchpad', SWIPE_OF_1_CM, 1.1],
  ['a pinch on a touchpad', [-9, -3, -3, -4, -9], -2.8, { ctrlKey: true, wheelDeltaY: 120 }],
])('%s', (device, steps, notches, more) => {
  vi.stubGlobal('navigator', { userAgent: device.includes('Mac') ? 'Macintosh' : 'Windows' });
  // Three per pixel is the touchpad ratio, which does not count as a notch. Cases with another
  // ratio override it, because their fields are spread last.
  const turned = steps.map((deltaY) =>
    wheelNotches({ deltaMode: 0, deltaY, wheelDeltaY: -3 * deltaY, ...more } as unknown as WheelEvent),
  );
  expect(turned.reduce((sum, step) => sum + step)).toBeCloseTo(notches);
});
