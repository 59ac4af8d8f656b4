/*
 * Checks the rounding, limits and invalid input of the quantizers with a table, then that
 * positions and 16-bit angles survive a round trip.
 */
import { expect, it } from 'vitest';
import {
  clampU16,
  dequantizeAngle16,
  dequantizePos,
  quantizeAngle8,
  quantizeAngle16,
  quantizeAnimRate,
  quantizeBuffDuration,
  quantizeHeight,
  quantizePos,
} from '#shared/wire/quantizers';

/**
 * Fixes the rules of a buff first, leaving a function of one value as the table needs.
 */
const buff =
  (maxDurationSec: number, isMark = false) =>
  (seconds: number) =>
    quantizeBuffDuration(seconds, { maxDurationSec, isMark });

// Just below a full turn rounds up to 65536 and wraps to 0. For 1.01 s, an ordinary buff rounds up
// to three halves (15 tenths), a mark to six fifths (12 tenths).
it.each<[(value: number) => number, ...[number, number][]]>([
  [clampU16, [Number.NaN, 0], [-3, 0], [Infinity, 0], [2.5, 3], [70000, 65535]],
  [quantizePos, [-5, 0], [0.1, 0], [0.2, 1], [14870, 44610], [30000, 65535], [Number.NaN, 0]],
  [quantizeHeight, [-0.1, 0], [-1, -3], [30000, 90000], [Infinity, 0]],
  [quantizeAngle16, [-Math.PI / 2, 49152], [Math.PI, 32768], [2 * Math.PI - 1e-6, 0], [9 * Math.PI, 32768]],
  [quantizeAngle8, [Math.PI, 128], [-1e-9, 0], [Number.NaN, 0]],
  [quantizeAnimRate, [1, 64], [0.5, 32], [5, 255], [0, 0]],
  [buff(8), [0.01, 5], [1.01, 15], [40, 250], [Infinity, 0]],
  [buff(8, true), [0.01, 2], [1.01, 12]],
  [buff(120), [0.3, 1], [30, 30], [300, 255]],
])('%s quantizes', (quantize, ...cases) => {
  for (const [value, expected] of cases) expect(quantize(value)).toBe(expected);
});

it('brings every position and angle of the wire back to itself', () => {
  for (let q = 0; q < 65536; q++) {
    if (quantizePos(dequantizePos(q)) !== q || quantizeAngle16(dequantizeAngle16(q)) !== q)
      expect(q).toBe(-1);
  }
});
