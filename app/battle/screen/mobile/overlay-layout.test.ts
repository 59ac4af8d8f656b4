/*
 * Checks where the tool strip is placed on an 844 by 390 screen, comparing only the style
 * properties that each case names.
 */
import { expect, test } from 'vitest';
import { layOutOverlay } from '#app/battle/screen/mobile/overlay-layout';
import { defaultHudLayoutStore } from '#shared/hud/hud-layout-store';

const classic = defaultHudLayoutStore().mobile;
const minimapRight = {
  ...classic,
  widgets: { ...classic.widgets, minimap: { ...classic.widgets.minimap, xPct: 60 } },
};
const placement = { xPct: 40, yPct: 10, scale: 1, opacity: 0.5, visible: true };
/**
 * Its centre, 600 + 90 = 690, is right of the screen's middle at 422, so the strip stands on its
 * left: 844 - 600 + a gap of 6 = 250 from the right edge.
 */
const scoreboard = { x: 600, w: 180 };

test.each([
  ['beside the scoreboard', { profile: classic, scoreboard }, { top: 3, right: 250 }],
  ['on the screen, wherever the minimap is', { profile: minimapRight, scoreboard }, { right: 250 }],
  [
    'mirrored beside a scoreboard on the left',
    { profile: classic, scoreboard: { x: 8, w: 188 } },
    { left: 202 },
  ],
  [
    'where the player put it',
    { profile: { ...classic, controls: { top_tools: placement } }, scoreboard },
    { left: '40%', opacity: 0.5 },
  ],
])('the tool strip stands %s', (_, room, place) => {
  const insets = { top: 0, right: 44, bottom: 20, left: 44 };
  expect(layOutOverlay({ width: 844, height: 390, insets, ...room }).strip).toMatchObject(place);
});
