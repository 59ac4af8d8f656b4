/*
 * Checks lane choice, waypoints and path sampling against real map layouts. Lane guessing and lane
 * mapping are tested as plain tables. The waypoint and sampling tests then use exact points and
 * geometric properties, so a change to the route data or the mirroring shows up here as a changed
 * coordinate.
 */
import { expect, test } from 'vitest';
import {
  buildLaneGuideWaypoints,
  inferOpeningLane,
  normalizeGuideLane,
  sampleLaneGuidePath,
} from '#client/scenery/opening/lane-path';
import { buildMapLayout } from '#core/map/map-layouts';
import type { SeatRole } from '#core/model/systems';

// Rows with two roles pin the order of the checks: support is tested before mage, and assassin
// before fighter.
test.each([
  [['support', 'mage'], [], 'support'],
  [['fighter', 'assassin'], [], 'jungle'],
  [undefined, ['s_smite'], 'jungle'],
  [['marksman'], undefined, 'bot'],
  [['tank'], ['s_flash'], 'top'],
  [undefined, undefined, 'mid'],
])('a hero of %s with %s begins in the lane %s', (roles, spells, lane) => {
  expect(inferOpeningLane(roles, spells)).toBe(lane);
});

test.each<[string, SeatRole, SeatRole]>([
  ['classic_3v3', 'mid', 'top'],
  ['classic_3v3', 'support', 'bot'],
  ['classic_1v1', 'jungle', 'mid'],
  ['classic_5v5', 'support', 'support'],
])('on %s the seat %s goes to %s', (variant, seat, lane) => {
  expect(normalizeGuideLane(buildMapLayout(variant), seat)).toBe(lane);
});

test('red goes the mirrored way, and no start is mirrored', () => {
  const map = buildMapLayout('classic_5v5');
  const second = (team: 'blue' | 'red', lane: SeatRole) => buildLaneGuideWaypoints(map, team, lane)[1];
  expect(second('blue', 'top')).toEqual({ x: 660, y: 1140 });
  // Blue's (660, 1140) swaps its axes on the way over: 14870 - 1140 = 13730 and 14870 - 660 =
  // 14210. The middle lane below keeps its axes.
  expect(second('red', 'top')).toEqual({ x: 13730, y: 14210 });
  expect(second('red', 'mid')).toEqual({ x: 14110, y: 13755 });
  expect(buildLaneGuideWaypoints(map, 'red', 'mid', { x: 14000.4, y: 13999.5 })[0]).toEqual({
    x: 14000,
    y: 14000,
  });
});

test('a path runs evenly from its first point to its last, and one that leads nowhere is empty', () => {
  const points = [
    { x: 0, y: 0 },
    { x: 1000, y: 200 },
    { x: 1500, y: 1500 },
  ];
  const { frames, totalLengthM } = sampleLaneGuidePath(points, 50);
  expect(frames).toHaveLength(50);
  expect([frames[0], frames[49]]).toMatchObject([
    { coreX: 0, coreY: 0, u: 0 },
    { coreX: 1500, coreY: 1500, u: 1 },
  ]);
  for (const [k, frame] of frames.entries()) {
    // 50 frames enclose 49 gaps, hence the divisor.
    expect(frame.distM).toBeCloseTo((k * totalLengthM) / 49);
    expect(Math.hypot(frame.tanX, frame.tanY, frame.tanZ)).toBeCloseTo(1);
    expect(frame.tanX * frame.rightX + frame.tanZ * frame.rightZ).toBeCloseTo(0);
  }
  expect(sampleLaneGuidePath([points[1]!, points[1]!], 50)).toEqual({ frames: [], totalLengthM: 0 });
});
