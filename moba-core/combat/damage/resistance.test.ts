/*
 * Runs each row through the direct functions and through the breakdown, so that the two
 * calculations cannot drift apart on these cases.
 */
import { expect, it } from 'vitest';
import {
  buildResistanceBreakdown,
  computeEffectiveResistance,
  resistanceMultiplier,
} from '#core/combat/damage/resistance';

// The first row goes 100 - 20 = 80, × 0.75 = 60, × 0.5 = 30, - 10 = 20. The expected multipliers
// rely on a resistance constant of 100.
it.each([
  ['all four steps', [100, 20, 0.25, 0.5, 10], 20, 100 / 120],
  ['flat penetration stops at 0', [30, 0, 0, 0, 50], 0, 1],
  ['flat shred goes below 0, where nothing else acts', [10, 60, 0.5, 0.5, 20], -50, 2 - 100 / 150],
] as const)('%s', (_name, steps, effective, multiplier) => {
  const [raw, flatShred, pctShred, pctPen, flatPen] = steps;
  expect(computeEffectiveResistance(raw, flatShred, pctShred, pctPen, flatPen)).toBe(effective);
  expect(resistanceMultiplier(effective)).toBeCloseTo(multiplier, 12);
  const breakdown = buildResistanceBreakdown('mr', raw, flatShred, pctShred, pctPen, flatPen);
  expect(breakdown).toMatchObject({
    effectiveResist: effective,
    multiplier: resistanceMultiplier(effective),
  });
});
