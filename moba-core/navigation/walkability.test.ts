/*
 * Compares walkability answers with independently known distances, on two built map layouts and on
 * flat maps with hand-placed obstacles. Structures and ring walls are added to a fresh grid in
 * each test and removed again, with the same points queried before and after. The last test feeds
 * the point searches places where no unit can stand.
 */
import { describe, expect, it } from 'vitest';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { buildMapLayout } from '#core/map/map-layouts';
import { NavGrid } from '#core/navigation/nav-grid';
import { boxWall, flatMap } from '#core/testing/flat-map';

describe('walkability', () => {
  it.each(['classic_5v5', 'aram'])('agrees with the exact distance everywhere on %s', (variant) => {
    const map = buildMapLayout(variant);
    const grid = new NavGrid(map);
    map.turrets.forEach(({ pos }, id) => {
      grid.addStructureObstacle(id, pos.x, pos.y, 145);
    });
    const rng = new Mulberry32Random(5);
    const sample = grid.sampleStaticObstacleSdf(0, 0);
    let wrong = 0;
    for (let i = 0; i < 60000; i++) {
      const x = rng.range(0, map.width);
      const y = rng.range(0, map.height);
      const small = i % 2 === 0;
      grid.sampleStaticObstacleSdfInto(x, y, sample, true, small);
      // Within 1e-6 of the clearance, rounding alone could tip the two answers apart, so such
      // points don't count.
      if (Math.abs(sample.sdf - (small ? 30 : 48)) < 1e-6) continue;
      // `>=` binds tighter than `!==`, so this compares two booleans.
      if (grid.isWalkable(x, y, 'blue', small) !== sample.sdf >= (small ? 30 : 48)) wrong++;
    }
    expect(wrong).toBe(0);
  });

  it('keeps centres their distance from structures, until these go', () => {
    const grid = new NavGrid(flatMap());
    grid.addStructureObstacle('t', 1000, 1000, 100);
    // Adding the same id again replaces the obstacle: one removal below clears it, and the second
    // finds nothing.
    grid.addStructureObstacle('t', 1000, 1000, 100);
    const walkableAt = (distance: number, small: boolean): boolean =>
      grid.isWalkable(1000 + distance, 1000, 'red', small);
    // A hero needs 100 + 67 = 167 from the centre. Exactly 167 is free because the overlap check
    // is strict.
    expect([walkableAt(166.9, false), walkableAt(167, false)]).toEqual([false, true]);
    expect([walkableAt(149.9, true), walkableAt(150, true)]).toEqual([false, true]);
    expect(grid.isCellBlocked(20, 20)).toBe(true);
    expect([grid.removeStructureObstacle('t'), grid.removeStructureObstacle('t')]).toEqual([true, false]);
    expect([grid.isWalkable(1000, 1000), grid.isCellBlocked(20, 20)]).toEqual([true, false]);
  });

  it('blocks the teams of a ring wall on the ring and nowhere else', () => {
    const grid = new NavGrid(flatMap());
    const id = grid.addDynamicCircleWall(1000, 1000, 100, 50, 'red');
    const walkable = (team: 'blue' | 'red' | 'neutral'): boolean[] =>
      [40, 60, 198, 199].map((distance) => grid.isWalkable(1000 + distance, 1000, team));
    // The results fit a band from 100 to 150, widened by the hero clearance of 48 to 52 and 198,
    // with 198 itself still blocked.
    expect(walkable('red')).toEqual([true, false, false, true]);
    expect(walkable('blue')).toEqual([true, true, true, true]);
    grid.addDynamicCircleWall(1000, 1000, 100, 50, 'all');
    expect(walkable('blue')).toEqual([true, false, false, true]);
    expect(walkable('neutral')).toEqual([true, true, true, true]);
    expect(grid.removeDynamicObstacle(id)).toBe(true);
    expect(walkable('red')).toEqual([true, false, false, true]);
    expect(grid.getDynamicObstacles().map((ring) => ring.id)).toEqual([2]);
  });

  it('finds ground near points in walls, off the map and in no place at all', () => {
    const grid = new NavGrid(flatMap([boxWall(1000, 1000, 2000, 2000), boxWall(3000, 3000, 3200, 3200)]));
    const points = [
      [1500, 1900],
      [1500, 1500],
      [-500, 1e9],
      [3100, 3100],
      [Number.NaN, 500],
      [Number.POSITIVE_INFINITY, Number.NaN],
    ] as const;
    for (const [x, y] of points) {
      for (const found of [grid.findNearestWalkable(x, y), grid.clampToWalkable(x, y)]) {
        expect(grid.isWalkable(found.x, found.y), `${x}, ${y} -> ${found.x}, ${found.y}`).toBe(true);
      }
    }
    // The point lies 100 inside the wall, so the push is 48 + 100 + 5 = 153, and 1900 + 153 =
    // 2053.
    expect(grid.findNearestWalkable(1500, 1900)).toEqual({ x: 1500, y: 2053 });
    expect(grid.isWalkable(Number.NaN, 500)).toBe(false);
    // Cut to 32 bits, this x would land in the same cell as 500, so the range check must come
    // first.
    expect(grid.isWalkable(2 ** 32 * 50 + 500, 500)).toBe(false);
  });
});
