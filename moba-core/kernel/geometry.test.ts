/*
 * Checks the geometry helpers with small whole-number cases that can be verified by hand, most
 * polygon cases on a square of side 10. Much of the weight lies on borders: segments without
 * length, touching ends, too few corners and padded shapes.
 */
import { describe, expect, it } from 'vitest';
import {
  clamp,
  closestPointOnSegment,
  normalize,
  pointInCone,
  pointInOrientedRect,
  pointInPolygon,
  pointPolygonEdgeDistSq,
  rayPolygonHits,
  raySegmentHitT,
  segmentIntersectsPolygon,
  segmentsIntersect,
} from '#core/kernel/geometry';

const square = [
  { x: 0, y: 0 },
  { x: 10, y: 0 },
  { x: 10, y: 10 },
  { x: 0, y: 10 },
];

describe('geometry', () => {
  it('normalises, and gives vectors without length a direction', () => {
    expect(normalize(3, 4)).toEqual({ x: 0.6, y: 0.8 });
    expect(normalize(1e-10, 0)).toEqual({ x: 1, y: 0 });
    // With reversed bounds the lower one is tested first: 5 is below 10 and gives 10, while 15
    // passes that test, exceeds 0 and gives 0.
    expect([clamp(5, 10, 0), clamp(15, 10, 0)]).toEqual([10, 0]);
  });

  it('finds the nearest point of a segment, also of one without length', () => {
    const out = { x: 0, y: 0 };
    expect(closestPointOnSegment(5, 7, 0, 0, 10, 0, out)).toBe(out);
    expect(out).toEqual({ x: 5, y: 0 });
    expect(closestPointOnSegment(5, 7, 2, 2, 2, 2)).toEqual({ x: 2, y: 2 });
  });

  it.each([
    ['crossing', [0, 0, 10, 10, 0, 10, 10, 0], true],
    ['touching at an end', [0, 0, 10, 0, 10, 0, 10, 5], true],
    ['overlapping on one line', [0, 0, 10, 0, 5, 0, 20, 0], true],
    ['apart on one line', [0, 0, 10, 0, 11, 0, 20, 0], false],
    ['parallel', [0, 0, 10, 0, 0, 1, 10, 1], false],
    ['a point on the other', [5, 0, 5, 0, 0, 0, 10, 0], true],
    ['short of each other', [0, 0, 4, 4, 0, 10, 10, 0], false],
  ] as const)('tells whether segments meet: %s', (_, [ax, ay, bx, by, cx, cy, dx, dy], meets) => {
    expect(segmentsIntersect(ax, ay, bx, by, cx, cy, dx, dy)).toBe(meets);
    // Swapping the segments must not change the answer, though it can change the path: a first
    // segment without length is handled by point distance, a second one by projection onto the
    // first.
    expect(segmentsIntersect(cx, cy, dx, dy, ax, ay, bx, by)).toBe(meets);
  });

  it('meets segments and polygons with rays', () => {
    expect(raySegmentHitT(0, 0, 1, 0, 7, -1, 7, 1)).toBe(7);
    expect(raySegmentHitT(0, 0, 1, 0, -7, -1, -7, 1)).toBe(-1);
    // The ray runs along the segment's own line, and parallel lines count as a miss even when they
    // overlap.
    expect(raySegmentHitT(0, 0, 1, 0, 2, 0, 5, 0)).toBe(-1);
    expect(rayPolygonHits(-5, 5, 1, 0, 100, square)).toEqual([5, 15]);
    expect(rayPolygonHits(-5, 5, 1, 0, 10, square)).toEqual([5]);
  });

  it('tells inside from outside', () => {
    expect(pointInPolygon(5, 5, square)).toBe(true);
    expect(pointInPolygon(15, 5, square)).toBe(false);
    expect(pointInPolygon(5, 0, square.slice(0, 2))).toBe(false);
    expect(pointPolygonEdgeDistSq(5, 13, square)).toBe(9);
    expect(pointPolygonEdgeDistSq(5, 13, [])).toBe(Number.POSITIVE_INFINITY);
    expect(segmentIntersectsPolygon(-5, 5, 20, 5, square)).toBe(true);
    // This segment crosses no edge; it counts because its ends lie inside.
    expect(segmentIntersectsPolygon(4, 4, 6, 6, square)).toBe(true);
    expect(segmentIntersectsPolygon(-5, 5, -1, 20, square)).toBe(false);
  });

  it('pads a cone in reach but not in angle, and a rectangle on all sides', () => {
    expect(pointInCone(0, 0, 0, 0, 1, 0, 0, 1)).toBe(true);
    expect(pointInCone(12, 0, 0, 0, 1, 0, 10, 0.9, 3)).toBe(true);
    // The pad stretches the reach to 110, but the direction's cosine is about 0.707, below the
    // required 0.9.
    expect(pointInCone(5, 5, 0, 0, 1, 0, 10, 0.9, 100)).toBe(false);
    expect(pointInCone(-9, 0, 0, 0, 1, 0, 10, -1)).toBe(true);
    // The pad of 3 admits -2 along the direction, and 4 to the side is within 2 + 3.
    expect(pointInOrientedRect(-2, 4, 0, 0, 1, 0, 10, 2, 3)).toBe(true);
    expect(pointInOrientedRect(-4, 0, 0, 0, 1, 0, 10, 2, 3)).toBe(false);
    expect(pointInOrientedRect(5, 6, 0, 0, 1, 0, 10, 2, 3)).toBe(false);
  });
});
