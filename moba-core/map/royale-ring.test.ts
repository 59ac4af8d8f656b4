/*
 * Runs the ring through all six phases and compares its stepped radius with the forecast and with
 * values worked out from the phase table.
 */
import { expect, it } from 'vitest';
import { createRoyaleZone, ringRadiusIn, stepRoyaleZone } from '#core/map/royale-ring';
import { TICK_DT } from '#core/model/basics';

it('holds, closes step by step and stays closed', () => {
  const zone = createRoyaleZone(7435, 7435);
  const radiusAt = new Map<number, number>();
  for (let tick = 1; tick <= 700 * 30; tick++) {
    stepRoyaleZone(zone, TICK_DT);
    if (tick % 30 === 0) radiusAt.set(tick / 30, zone.currentRadius);
  }
  const start = createRoyaleZone(7435, 7435);
  // The precision of -2 allows a difference of 50 units, since each phase change in the stepped
  // ring can drop a fraction of a tick.
  for (const [second, radius] of radiusAt) expect(ringRadiusIn(start, second)).toBeCloseTo(radius, -2);
  const seconds = [74, 105, 136, 199, 256, 540, 622, 700];
  const radii = seconds.map((second) => Math.round((radiusAt.get(second) ?? Number.NaN) / 10) * 10);
  // At 105 seconds, half of the first shrink is done: 11000 - 3800 / 2 = 9100.
  expect(radii).toEqual([11000, 9100, 7200, 7200, 4400, 350, 0, 0]);
  expect(zone).toMatchObject({ phaseIndex: 5, shrinking: false, dpsMaxHpPct: 0.18 });
});

it('ends at most one phase per step, and deals damage by the old phase until the next step', () => {
  const zone = createRoyaleZone(0, 0);
  stepRoyaleZone(zone, 10_000);
  expect(zone).toMatchObject({ currentRadius: 7200, phaseIndex: 1, phaseElapsed: 0, dpsMaxHpPct: 0.015 });
  // The wait of 65 seconds is over, so the second phase is 5 seconds into its shrink.
  stepRoyaleZone(zone, 70);
  expect(zone).toMatchObject({ shrinking: true, dpsMaxHpPct: 0.03 });
});
