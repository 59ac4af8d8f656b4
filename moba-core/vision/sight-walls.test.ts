/*
 * Checks the grid-based wall lookup against a plain test of every wall. Random star-shaped walls
 * go into one open map, `visionGridsOf` builds both forms from it, and each random line is put to
 * both, which must agree.
 */
import { expect, test } from 'vitest';
import { segmentIntersectsPolygon } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { Vec2 } from '#core/model/basics';
import { openMap, wall } from '#core/testing/open-map';
import { visionGridsOf } from './vision-grids.ts';

test('lines of sight meet exactly the walls that testing each wall in full finds', () => {
  const random = new Mulberry32Random(5);
  const pick = (span: number) => random.next() * span;
  const walls = Array.from({ length: 25 }, () => star(pick(8000), pick(8000), () => 150 + pick(700)));
  const map = openMap({ walls: walls.map((polygon) => wall(polygon)) });
  const { sightWalls, visionWalls } = visionGridsOf(map);
  let blocked = 0;
  for (let i = 0; i < 4000; i++) {
    // Lines may start up to 200 units outside the map, where positions are clamped to the border
    // cells.
    const ax = pick(map.width + 400) - 200;
    const ay = pick(map.height + 400) - 200;
    // Of every ten lines one is exactly vertical (slope 0) and one exactly horizontal, where a
    // slope would divide by zero.
    const axisParallel = i % 10;
    const bx = axisParallel === 0 ? ax : ax + pick(3000) - 1500;
    const by = axisParallel === 1 ? ay : ay + pick(3000) - 1500;
    const expected = visionWalls.some(({ polygon }) => segmentIntersectsPolygon(ax, ay, bx, by, polygon));
    expect(sightWalls.segmentHits({ x: ax, y: ay }, { x: bx, y: by }), `${ax},${ay} to ${bx},${by}`).toBe(
      expected,
    );
    if (expected) blocked++;
  }
  expect(blocked).toBeGreaterThan(500);
});

/** A jagged outline around a centre. */
function star(x: number, y: number, reach: () => number): Vec2[] {
  return Array.from({ length: 24 }, (_, i) => {
    const angle = (i / 24) * 2 * Math.PI;
    const r = reach();
    return { x: x + Math.cos(angle) * r, y: y + Math.sin(angle) * r };
  });
}
