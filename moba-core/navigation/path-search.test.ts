/*
 * Checks the path search of NavGrid on a random maze, on map layouts and around single obstacles:
 * where paths end, whether their legs are open and how long they are. The maze case compares
 * findPath with shortestOverCells, a separate search that shares only the grid's cells and
 * direction costs. Paths leave out their start, so the checks on whole paths add it themselves.
 * Random cases use fixed seeds and repeat exactly.
 */
import { describe, expect, it } from 'vitest';
import { dist } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import { NAV_DIR_COST, NAV_DIR_DX, NAV_DIR_DY } from '#core/navigation/nav-constants';
import { NavGrid } from '#core/navigation/nav-grid';
import { boxWall, flatMap } from '#core/testing/flat-map';

function lengthOf(start: Vec2, path: readonly Vec2[]): number {
  return path.reduce((sum, to, i) => {
    const from = i === 0 ? start : path[i - 1]!;
    return sum + dist(from.x, from.y, to.x, to.y);
  }, 0);
}

/** The shortest walking distance over the cells, calculated with a simple but slow method. */
function shortestOverCells(grid: NavGrid, from: Vec2, to: Vec2): number {
  const costs = new Map([[grid.worldToGridY(from.y) * grid.cols + grid.worldToGridX(from.x), 0]]);
  const queue = [...costs.keys()];
  // The loop also reads cells that are pushed while it runs. A cell is queued again whenever a
  // cheaper way to it turns up, so the costs become right without a sorted queue.
  for (const cell of queue) {
    const col = cell % grid.cols;
    const row = (cell - col) / grid.cols;
    NAV_DIR_DX.forEach((dx, i) => {
      const dy = NAV_DIR_DY[i]!;
      // A diagonal step also needs both cells beside it open, so it cannot cut a corner. For a
      // straight step, the extra entries only repeat the target and the current cell.
      if (
        [
          [dx, dy],
          [dx, 0],
          [0, dy],
        ].some(([x, y]) => grid.isCellBlocked(col + x!, row + y!))
      )
        return;
      const next = (row + dy) * grid.cols + col + dx;
      const cost = costs.get(cell)! + NAV_DIR_COST[i]!;
      if (cost >= (costs.get(next) ?? Number.POSITIVE_INFINITY)) return;
      costs.set(next, cost);
      queue.push(next);
    });
  }
  // A goal that the loop did not reach has no cost. The result is then NaN, and the comparison in
  // the test fails.
  return costs.get(grid.worldToGridY(to.y) * grid.cols + grid.worldToGridX(to.x))! * 5;
}

describe('path search', () => {
  it('finds ways that can be walked, and hardly longer than the shortest, through a maze', () => {
    const rng = new Mulberry32Random(11);
    const walls = Array.from({ length: 45 }, () => {
      const [x, y] = [rng.int(2, 56) * 50, rng.int(2, 56) * 50];
      return rng.chance(0.5) ? boxWall(x, y, x + 500, y + 50) : boxWall(x, y, x + 50, y + 500);
    });
    const grid = new NavGrid(flatMap(walls, 3000));
    const somewhere = (): Vec2 => {
      for (;;) {
        const point = { x: rng.range(100, 2900), y: rng.range(100, 2900) };
        const cell = grid.worldToGridY(point.y) * grid.cols + grid.worldToGridX(point.x);
        if (grid.isWalkable(point.x, point.y) && grid.heroCompId[cell] === grid.mainHeroComp) return point;
      }
    };
    for (let i = 0; i < 40; i++) {
      const start = somewhere();
      const goal = somewhere();
      const path = grid.findPath(start.x, start.y, goal.x, goal.y);
      if (path.length === 0) continue;
      expect(path.at(-1)).toEqual(goal);
      // If the way over the cells is 2000 units long, the path must stay below 2077.
      expect(lengthOf(start, path)).toBeLessThan(shortestOverCells(grid, start, goal) * 1.001 + 75);
      let from = start;
      for (const to of path) {
        expect(grid.gridLineOfSight(from.x, from.y, to.x, to.y)).toBe(true);
        from = to;
      }
    }
  });

  it.each(['classic_5v5', 'classic_3v3', 'aram'])('leads from fountain to fountain on %s', (variant) => {
    const { fountain, ...map } = buildMapLayout(variant);
    const grid = new NavGrid(map);
    for (const small of [false, true]) {
      const path = grid.findPath(
        fountain.blue.x,
        fountain.blue.y,
        fountain.red.x,
        fountain.red.y,
        'blue',
        small,
      );
      expect(path.at(-1)).toEqual(fountain.red);
    }
  });

  it('takes the cheapest method that is sufficient', () => {
    const grid = new NavGrid(flatMap());
    // Eight units are too short for a path, while eleven give a single point. findPathTo relies on
    // this and adds the last point itself when the path is empty.
    expect(grid.findPath(1000, 1000, 1008, 1000)).toEqual([]);
    expect(grid.findPath(1000, 1000, 1011, 1000)).toEqual([{ x: 1011, y: 1000 }]);
    // The path passes the structure on the side that is farther from its centre.
    grid.addStructureObstacle(1, 2000, 2020, 100);
    const detour = grid.findPath(1000, 2000, 3000, 2000);
    expect(detour).toHaveLength(3);
    expect(detour[0]!.y).toBeLessThan(2000);
    // A path to the structure itself ends on its near side.
    const end = grid.findPath(1000, 2020, 2000, 2020).at(-1)!;
    expect(end.x).toBeLessThan(2000 - 166);
    expect(dist(end.x, end.y, 2000, 2020)).toBeLessThan(180);
  });

  it('never goes back on its way round a structure, however near it starts or ends', () => {
    const grid = new NavGrid(flatMap());
    grid.addStructureObstacle(1, 2000, 2000, 145);
    const rng = new Mulberry32Random(8);
    for (let i = 0; i < 300; i++) {
      const [a, b] = [0, 1].map(() => {
        const angle = rng.range(0, 2 * Math.PI);
        // Even the nearest points are 68 units outside the structure's radius of 145.
        const reach = rng.range(213, 500);
        return { x: 2000 + reach * Math.cos(angle), y: 2000 + reach * Math.sin(angle) };
      }) as [Vec2, Vec2];
      const path = [a, ...grid.findPath(a.x, a.y, b.x, b.y)];
      for (let j = 2; j < path.length; j++) {
        const [from, turn, to] = path.slice(j - 2) as [Vec2, Vec2, Vec2];
        // The dot product of two successive legs is positive if the turn is under 90 degrees.
        // After a leg of (100, 0), going on by (50, 80) gives 5000, but (-10, 80) gives -1000.
        const onward = (turn.x - from.x) * (to.x - turn.x) + (turn.y - from.y) * (to.y - turn.y);
        expect(onward, JSON.stringify(path)).toBeGreaterThan(0);
      }
    }
  });

  it('goes as near as it can to places out of reach', () => {
    const room = [
      boxWall(2000, 2000, 3000, 2050),
      boxWall(2000, 2950, 3000, 3000),
      boxWall(2000, 2000, 2050, 3000),
      boxWall(2950, 2000, 3000, 3000),
    ];
    const grid = new NavGrid(flatMap(room));
    const end = grid.findPath(500, 2500, 2500, 2500).at(-1)!;
    expect(dist(end.x, end.y, 2500, 2500)).toBeLessThan(600);
    // An end inside the room would pass the distance check as well, so its region is checked too.
    expect(grid.heroCompId[grid.worldToGridY(end.y) * grid.cols + grid.worldToGridX(end.x)]).toBe(1);
    // A path into a wall ends in front of it.
    expect(grid.findPath(500, 2500, 2025, 2500)).toEqual([{ x: 1947, y: 2500 }]);
  });

  it('leaves a cell between two structures that is only open across its corners', () => {
    const grid = new NavGrid(flatMap());
    grid.addStructureObstacle(1, 1146, 1130, 240);
    grid.addStructureObstacle(2, 1504, 1504, 145);
    const goal = { x: 2000, y: 1100 };
    // The start is about 73 and 71 units from the edges of the two structures. It must be a place
    // to stand, or the path from it would prove nothing.
    expect(grid.isWalkable(1320, 1390)).toBe(true);
    expect(grid.findPath(1320, 1390, goal.x, goal.y, 'blue', false).at(-1)).toEqual(goal);
  });

  it('finds no way from or to an invalid position', () => {
    const grid = new NavGrid(flatMap());
    for (const bad of [Number.NaN, Number.POSITIVE_INFINITY]) {
      expect(grid.findPath(bad, 500, 1000, 1000)).toEqual([]);
      expect(grid.findPath(500, 500, 1000, bad)).toEqual([]);
      expect(grid.gridLineOfSight(500, 500, bad, 500)).toBe(false);
      expect(grid.gridLineOfSight(bad, 500, 500, 500)).toBe(false);
    }
    // Coordinates far off the map are still finite, so they give a path instead of an empty
    // result.
    expect(grid.findPath(500, 500, 1e12, -1e12)).toHaveLength(1);
  });

  it('keeps searching rightly when its search counter starts over', () => {
    const grid = new NavGrid(flatMap([boxWall(1000, 500, 1100, 2000)]));
    const path = grid.findPath(700, 1000, 1400, 1000);
    // This is three below 2^32, so the next search carries the counter past its end, back to 1.
    // The paths must equal the earlier one, which means that marks left by older searches must not
    // count for a new search.
    grid.searchId = 4294967293;
    expect(grid.findPath(700, 1000, 1400, 1000)).toEqual(path);
    expect(grid.searchId).toBe(1);
    expect(grid.findPath(700, 1000, 1400, 1000)).toEqual(path);
  });
});
