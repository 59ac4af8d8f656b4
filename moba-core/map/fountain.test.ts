import { expect, it } from 'vitest';
import { getFountainBarrierArc, getFountainRadius } from '#core/map/fountain';
import { buildMapLayout } from '#core/map/map-layouts';

const DEGREE = Math.PI / 180;

it.each([
  ['classic_1v1', 1100, { cx: 14550, cy: 14550, innerR: 805, thickness: 160 }, [177, 273]],
  ['classic_3v3', 650, { cx: 10176, cy: 10176, innerR: 563, thickness: 112 }, [177, 273]],
  ['aram', 380, { cx: 12400, cy: 1400, innerR: 460, thickness: 140 }, [98, 262]],
])("closes the red fountain of %s in front of the team's heroes", (variant, radius, ring, [from, to]) => {
  const layout = buildMapLayout(variant);
  expect(getFountainRadius(layout)).toBe(radius);
  const arc = getFountainBarrierArc(layout, 'red');
  expect(arc).toMatchObject({ team: 'red', ...ring });
  expect(arc.arcStartRad).toBeCloseTo(from! * DEGREE);
  expect(arc.arcEndRad).toBeCloseTo(to! * DEGREE);

  const blueArc = getFountainBarrierArc(layout, 'blue');
  expect(blueArc.cx + arc.cx).toBe(layout.width);
  expect(blueArc.arcStartRad).toBeCloseTo(arc.arcStartRad - Math.PI);
});
