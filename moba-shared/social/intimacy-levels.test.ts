/*
 * Table test of intimacyLevelFor: unusable inputs count as zero, fractions are cut off, both sides
 * of a threshold are checked, and the last level has no next one.
 */
import { expect, it } from 'vitest';
import { intimacyLevelFor } from '#shared/social/intimacy-levels';

it.each([
  [undefined, 1, 0, 100, 0],
  [Number.NaN, 1, 0, 100, 0],
  [-20, 1, 0, 100, 0],
  [99, 1, 99, 100, 99],
  [100, 2, 100, 300, 0],
  [101, 2, 101, 300, 1],
  [150.9, 2, 150, 300, 25],
  [450, 3, 450, 600, 50],
  [99999, 6, 99999, null, 100],
])('puts %s points at level %i', (input, level, points, nextMinPoints, progressPct) => {
  expect(intimacyLevelFor(input)).toMatchObject({ level, points, nextMinPoints, progressPct });
});
