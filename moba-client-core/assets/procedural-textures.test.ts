/*
 * Checks the normal map on small height fields with known results, and that each painter's colours
 * are varied and bright.
 */
import { expect, it } from 'vitest';
import {
  computeNormalMapFromHeights,
  paintCrystal,
  paintStone,
  paintTile,
} from '#client/assets/procedural-textures';

it('turns level ground into a level normal map, and a slope across the seam into a tilt', () => {
  const level = computeNormalMapFromHeights(new Float32Array(4), 2, 3);
  expect(Array.from(level.slice(0, 4))).toEqual([128, 128, 255, 255]);
  // A ridge in the last column. The texture repeats, so the first column rises towards it.
  const ridge = Float32Array.from({ length: 16 }, (_, k) => (k % 4 === 3 ? 1 : 0));
  // At the first texel the left neighbours are 1 and the right ones 0, so the slope is -4 and red
  // becomes 251. Nothing changes between rows, so green stays at 128.
  const [red, green] = computeNormalMapFromHeights(ridge, 4, 1);
  expect([red! > 200, green]).toEqual([true, 128]);
});

it.each([
  ['stone', paintStone],
  ['tile', paintTile],
  ['crystal', paintCrystal],
] as const)('paints %s that has detail and stays bright enough to be tinted', (_, paint) => {
  // Every fourth byte, starting with the first, is a red value.
  const reds = paint(64).albedo.filter((_value, k) => k % 4 === 0);
  const mean = reds.reduce((sum, red) => sum + red, 0) / reds.length;
  expect(mean).toBeGreaterThan(170);
  expect(new Set(reds).size).toBeGreaterThan(20);
});
