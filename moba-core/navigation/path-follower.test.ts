/*
 * Walks units with walkStep and checks where they end, which way they face and which waypoints
 * remain. A case builds a NavGrid from a map layout or a flat map with obstacles, places a walker
 * and repeats steps of a fixed length. The walker record carries the state between steps, since
 * walkStep changes it in place. Random starts and goals come from a fixed seed, so a failure can
 * be repeated. The last case checks findPathIntoReach without a walker.
 */
import { describe, expect, it } from 'vitest';
import { dist } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import { NavGrid } from '#core/navigation/nav-grid';
import type { PathWalker, SteerResult, WalkingGround } from '#core/navigation/path-follower';
import { findPathIntoReach, walkStep } from '#core/navigation/path-follower';
import { boxWall, flatMap } from '#core/testing/flat-map';

/**
 * 11.5 units, the budget for one call of walkStep.
 */
const STEP = 345 / 30;

/**
 * Keeps the waypoint array it is given. As walkStep removes points from that array, a path that is
 * needed afterwards must be copied first.
 */
const walkerAt = (x: number, y: number, waypoints: Vec2[] = []): PathWalker => ({
  x,
  y,
  facing: 0,
  waypoints,
  analogDir: null,
});
const on = (navGrid: NavGrid | null, small = false): WalkingGround => ({ navGrid, team: 'blue', small });

describe('path follower', () => {
  it.each(['classic_5v5', 'classic_3v3', 'aram'])(
    'reaches the end of every path on %s, in the time that its length takes',
    (variant) => {
      const map = buildMapLayout(variant);
      const grid = new NavGrid(map);
      const structures = [...map.turrets, ...map.inhibitors].map(({ pos }) => pos);
      structures.forEach(({ x, y }, id) => {
        grid.addStructureObstacle(id, x, y, 150);
      });
      const rng = new Mulberry32Random(21);
      const somewhere = (small: boolean): Vec2 => {
        const regions = small ? grid.minionCompId : grid.heroCompId;
        const main = small ? grid.mainMinionComp : grid.mainHeroComp;
        for (;;) {
          const [x, y] = [rng.range(0, map.width), rng.range(0, map.height)];
          const region = regions[grid.worldToGridY(y) * grid.cols + grid.worldToGridX(x)];
          if (region === main && grid.isWalkable(x, y, 'blue', small)) return { x, y };
        }
      };
      for (let i = 0; i < 150; i++) {
        const small = i % 2 === 0;
        const start = somewhere(small);
        const goal = somewhere(small);
        const path = grid.findPath(start.x, start.y, goal.x, goal.y, 'blue', small);
        if (path.length === 0) continue;
        const walker = walkerAt(start.x, start.y, [...path]);
        let length = 0;
        [start, ...path].reduce((from, to) => {
          length += dist(from.x, from.y, to.x, to.y);
          return to;
        });
        // Two percent and two steps are allowed on top of the ideal count: 1150 units take 100
        // steps, so the walker gets 104.
        const patience = (length / STEP) * 1.02 + 2;
        let steps = 0;
        let longest = 0;
        for (; walker.waypoints.length > 0 && steps < patience; steps++) {
          const { x, y } = walker;
          walkStep(walker, STEP, on(grid, small));
          longest = Math.max(longest, dist(x, y, walker.x, walker.y));
        }
        expect(longest).toBeLessThan(STEP + 5.01);
        // The match can be exact because walkLeg puts the walker right on a waypoint that its
        // budget covers.
        expect(walker, `from ${start.x}, ${start.y} to ${goal.x}, ${goal.y}`).toMatchObject({
          ...goal,
          waypoints: [],
        });
        walkStep(walker, STEP, on(grid, small));
        expect(walker).toMatchObject(goal);
      }
    },
  );

  it('uses its whole distance around corners, however time is divided', () => {
    const route = (): Vec2[] => [
      { x: 1010, y: 1000 },
      { x: 1010, y: 1020 },
      { x: 1500, y: 1020 },
    ];
    const one = walkerAt(1000, 1000, route());
    walkStep(one, 60, on(null));
    const many = walkerAt(1000, 1000, route());
    for (let i = 0; i < 6; i++) walkStep(many, 10, on(null));
    // Ten units lead to the first corner and 20 to the second, which leaves 30 of the 60 for the
    // last leg: 1010 + 30 = 1040.
    expect(one).toMatchObject({ x: 1040, y: 1020, facing: 0 });
    expect(many.x).toBeCloseTo(one.x, 9);
    expect(many.waypoints).toEqual(one.waypoints);
  });

  it('follows the stick before the path and slides along walls', () => {
    const grid = new NavGrid(flatMap([boxWall(1000, 500, 1100, 3500)]));
    const walker = walkerAt(900, 1000, [{ x: 900, y: 500 }]);
    walker.analogDir = { x: Math.SQRT1_2, y: Math.SQRT1_2 };
    for (let i = 0; i < 60; i++) walkStep(walker, STEP, on(grid));
    // The y share of 60 diagonal steps is only 488 units and would end at 1488, so passing 1500
    // takes slides longer than that share.
    expect(walker.y).toBeGreaterThan(1500);
    expect(walker.x).toBeLessThanOrEqual(952);
    expect(walker.facing).toBeCloseTo(Math.PI / 2, 1);
    expect(walker.waypoints).toHaveLength(1);
  });

  it.each([-30, 30])('slides to either side after running into a wall: %i degrees', (degrees) => {
    const grid = new NavGrid(flatMap([boxWall(1000, 500, 1100, 3500)]));
    for (const slant of [-0.1, 0.1]) {
      const walker = walkerAt(900, 2000);
      walker.analogDir = { x: Math.cos(slant), y: Math.sin(slant) };
      for (let i = 0; i < 30; i++) walkStep(walker, STEP, on(grid));
      const angle = (degrees * Math.PI) / 180;
      walker.analogDir = { x: Math.cos(angle), y: Math.sin(angle) };
      for (let i = 0; i < 60; i++) walkStep(walker, STEP, on(grid));
      // The sign lets one bound serve both sides. The sideways share of 60 steps at 30 degrees is
      // 345 units, which alone does not reach 500.
      expect((walker.y - 2000) * Math.sign(degrees)).toBeGreaterThan(500);
    }
  });

  it.each([20, 30])('is not held by the stick between structures that touch: %i degrees', (degrees) => {
    const grid = new NavGrid(flatMap());
    // The centres are about 477 units apart and the radii add up to 385. The remaining 92 units
    // are closed only by the pad that turnPastStructures adds to both radii.
    grid.addStructureObstacle(1, 1050, 1400, 240);
    grid.addStructureObstacle(2, 1450, 1140, 145);
    const walker = walkerAt(840, 1000);
    const angle = (degrees * Math.PI) / 180;
    walker.analogDir = { x: Math.cos(angle), y: Math.sin(angle) };
    for (let i = 0; i < 120; i++) walkStep(walker, STEP, on(grid));
    expect(walker.x).toBeGreaterThan(1700);
  });

  it('runs out from between three structures, and stands still where they leave no way past', () => {
    const grid = new NavGrid(flatMap());
    grid.addStructureObstacle(1, 1050, 1400, 240);
    grid.addStructureObstacle(2, 1450, 1140, 145);
    grid.addStructureObstacle(3, 1450, 1660, 145);
    const walker = walkerAt(1400, 1400);
    const walk = (degrees: number) => {
      const angle = (degrees * Math.PI) / 180;
      walker.analogDir = { x: Math.cos(angle), y: Math.sin(angle) };
      for (let i = 0; i < 60; i++) walkStep(walker, STEP, on(grid));
    };
    walk(160);
    const { x, y } = walker;
    walkStep(walker, STEP, on(grid));
    expect(walker).toMatchObject({ x, y });
    walk(20);
    expect(walker.x).toBeGreaterThan(1700);
  });

  it('gives up a path that leads into a wall, and invalid points', () => {
    const grid = new NavGrid(flatMap([boxWall(1000, 500, 1100, 3500)]));
    // The waypoint is in the middle of the wall, at least 98 units beyond where the walker may
    // stand. walkLeg drops unreachable points only within 27.25 units at this step, so here a step
    // without progress has to end the path.
    const walker = walkerAt(900, 1000, [{ x: 1050, y: 1000 }]);
    for (let i = 0; i < 10; i++) walkStep(walker, STEP, on(grid));
    expect(walker.waypoints).toEqual([]);
    expect(walker.x).toBeLessThanOrEqual(952);
    // The distance to the first point is NaN, which fails the comparison in walkLeg. The point is
    // dropped with the budget intact, so the same call still covers the 5 units to the next one.
    const lost = walkerAt(500, 500, [
      { x: Number.NaN, y: 0 },
      { x: 505, y: 500 },
    ]);
    walkStep(lost, STEP, on(grid));
    expect(lost).toMatchObject({ x: 505, y: 500, waypoints: [] });
    walkStep(lost, Number.NaN, on(grid));
    expect(lost.x).toBe(505);
  });

  it('stands still in a concave wall, and leaves it when the stick turns', () => {
    const hollow = [
      { x: 1000, y: 500 },
      { x: 1600, y: 1100 },
      { x: 1000, y: 1700 },
      { x: 1800, y: 1700 },
      { x: 1800, y: 500 },
    ];
    const grid = new NavGrid(flatMap([{ ...boxWall(0, 0, 1, 1), polygon: hollow }]));
    const walker = walkerAt(1300, 1080);
    walker.analogDir = { x: 0.995, y: 0.1 };
    for (let i = 0; i < 60; i++) walkStep(walker, STEP, on(grid));
    const { x, y, facing } = walker;
    // A blocked step must leave the facing alone too, because slidesBack judges the next step by
    // it.
    for (let i = 0; i < 10; i++) {
      walkStep(walker, STEP, on(grid));
      expect(walker).toMatchObject({ x, y, facing });
    }
    walker.analogDir = { x: -1, y: 0 };
    walkStep(walker, STEP, on(grid));
    expect(walker.x).toBeCloseTo(x - STEP, 6);
  });

  it('finds its way again when others pushed it behind a wall', () => {
    const grid = new NavGrid(flatMap([boxWall(1000, 500, 1100, 1500)]));
    // A waypoint straight behind the wall gives the state after a push. Once blocked, findWayBack
    // has to replace it with a route around the wall's end.
    const walker = walkerAt(900, 1400, [{ x: 1300, y: 1400 }]);
    for (let i = 0; i < 80 && walker.waypoints.length > 0; i++) walkStep(walker, STEP, on(grid));
    expect(walker).toMatchObject({ x: 1300, y: 1400 });
  });

  it('lets others bend its way, passes crowded corners and stops at a taken goal', () => {
    // `steer` hands out this one object, so changing it later also changes what `ground` answers.
    const answer: SteerResult = { dirX: 0, dirY: 1, steered: true, stopAtGoal: false };
    const ground = { ...on(new NavGrid(flatMap())), steer: () => answer };
    const bent = walkerAt(1000, 1000, [{ x: 2000, y: 1000 }]);
    walkStep(bent, 10, ground);
    expect([bent.x, bent.y]).toEqual([1000, 1010]);
    // The turn is 80 units away, within the 120 for crowded turns, and the next point is in sight.
    // It therefore counts as passed although the walker was never there.
    const crowded = walkerAt(1000, 1000, [
      { x: 1080, y: 1000 },
      { x: 2000, y: 1500 },
    ]);
    walkStep(crowded, 10, ground);
    expect(crowded.waypoints).toEqual([{ x: 2000, y: 1500 }]);
    answer.stopAtGoal = true;
    const turning = walkerAt(1000, 1000, [
      { x: 1070, y: 1000 },
      { x: 1070, y: 2000 },
    ]);
    walkStep(turning, 10, {
      ...ground,
      // At 70 units, walkLeg already reports the turn as a possible stop. The length check marks
      // only this turn as taken, so the last point stays.
      steer: (dirX, dirY, _distance, isFinal) => ({
        ...answer,
        dirX,
        dirY,
        steered: false,
        stopAtGoal: isFinal && turning.waypoints.length > 1,
      }),
    });
    expect(turning.waypoints).toEqual([{ x: 1070, y: 2000 }]);
    walkStep(bent, 10, ground);
    expect(bent).toMatchObject({ x: 1000, y: 1010, waypoints: [] });
  });

  it('keeps its path while others bend it into a wall', () => {
    const navGrid = new NavGrid(flatMap([boxWall(500, 1060, 1500, 1200)]));
    const walker = walkerAt(1000, 1010, [{ x: 2000, y: 1000 }]);
    const aside: SteerResult = { dirX: 0, dirY: 1, steered: true, stopAtGoal: false };
    // The step would end at y 1020, 40 units from the wall, and is blocked. The path survives
    // because the waypoint is in sight and the direction came from `steer`.
    walkStep(walker, 10, { ...on(navGrid), steer: () => aside });
    expect(walker).toMatchObject({ x: 1000, y: 1010, waypoints: [{ x: 2000, y: 1000 }] });
  });

  it('ends a path when the target comes into range', () => {
    const grid = new NavGrid(flatMap([boxWall(1000, 1000, 1100, 2000)]));
    const target = { x: 1400, y: 1500 };
    const path = findPathIntoReach(grid, { x: 700, y: 1500 }, target, 300, 'blue');
    const end = path.at(-1)!;
    // Ten halvings narrow the crossing down to 1/1024 of the leg, so on a leg shorter than 1024
    // units the end is less than one unit inside the reach.
    expect(dist(end.x, end.y, target.x, target.y)).toBeGreaterThan(299);
    expect(dist(end.x, end.y, target.x, target.y)).toBeLessThanOrEqual(300);
    expect(path.length).toBeGreaterThan(1);
  });
});
