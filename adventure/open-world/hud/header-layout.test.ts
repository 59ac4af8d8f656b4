/*
 * Checks the header's layout on four screens: the scale with the sizes that follow from it, and
 * that info button, action buttons and right edge don't overlap.
 */
import { expect, test } from 'vitest';
import { computeWorldHudHeaderLayout } from '#adventure/open-world/hud/header-layout';

// The first and last cases hit the upper limit of 1.24. In the second the width decides. In the
// third, 579 / 735 = 0.79 is raised to 0.8, and buttons of 32 pixels to 35.
test.each([
  { screen: [1280, 720], inset: 0, scale: 1.24, radar: 148, hit: 49.6 },
  { screen: [667, 375], inset: 0, scale: 667 / 735, radar: 108, hit: 36.3 },
  { screen: [667, 375], inset: 44, scale: 0.8, radar: 95, hit: 35 },
  { screen: [2000, 1200], inset: 0, scale: 1.24, radar: 148, hit: 49.6 },
])('the header of $screen with insets of $inset', ({ screen: [width, height], inset, scale, radar, hit }) => {
  const layout = computeWorldHudHeaderLayout(width!, height!, inset, 0, inset);
  expect(layout).toMatchObject({ radar, scale: expect.closeTo(scale, 4), hit: expect.closeTo(hit, 1) });
  expect(layout.infoLeft + layout.infoWidth).toBeLessThan(layout.actions);
  expect(layout.end).toBeLessThanOrEqual(width! - inset);
});
