/*
 * Drives units step by step against a long wall and a round structure and checks where each step
 * ends. The wall grid is shared and never changed, while the structure gets its own grid. Results
 * are read before the next call.
 */
import { describe, expect, it } from 'vitest';
import { dist } from '#core/kernel/geometry';
import { NavGrid } from '#core/navigation/nav-grid';
import { boxWall, flatMap } from '#core/testing/flat-map';

describe('wall slide', () => {
  const wall = new NavGrid(flatMap([boxWall(1000, 500, 1100, 3500)]));

  it('stops at a wall met head-on and skims along one met askew', () => {
    // Half a unit more than the hero clearance of 48, so the start is walkable but a step of 10
    // towards the wall isn't.
    const x = 1000 - 48.5;
    expect(wall.tryMoveWithWallSlide(x, 2000, 10, 0)).toEqual({ x, y: 2000, moved: false, slid: false });
    const step = 10 / Math.SQRT2;
    const slide = wall.tryMoveWithWallSlide(x, 2000, step, step);
    expect([slide.moved, slide.slid]).toEqual([true, true]);
    // At 45 degrees the share is 0.72 + 0.26 * 0.707 = 0.904, so the slide covers about 9.04
    // instead of the projected 7.07.
    expect(slide.y - 2000).toBeCloseTo(0.72 * 10 + 2.6 / Math.SQRT2, 6);
    expect(slide.x).toBeCloseTo(x, 6);
  });

  it('takes a free step as it is, and none for steps that are none', () => {
    expect(wall.tryMoveWithWallSlide(500, 500, 3, 4)).toEqual({ x: 503, y: 504, moved: true, slid: false });
    for (const dx of [0, 1e-7, Number.NaN, Number.POSITIVE_INFINITY]) {
      expect(wall.tryMoveWithWallSlide(500, 500, dx, 0)).toMatchObject({ x: 500, y: 500, moved: false });
    }
  });

  it('circles a structure when asked to', () => {
    const grid = new NavGrid(flatMap());
    grid.addStructureObstacle(1, 2000, 2000, 100);
    // Starting slightly above the centre line makes the upper way round the first choice, hence
    // the final check on y.
    let [x, y] = [1830, 2004];
    for (let i = 0; i < 200 && x < 2160; i++) {
      ({ x, y } = grid.tryMoveWithWallSlide(x, y, 12, 0, 'blue', false, true));
      expect(dist(x, y, 2000, 2000)).toBeGreaterThanOrEqual(167);
    }
    expect(x).toBeGreaterThan(2160);
    expect(y).toBeGreaterThan(2000);
  });

  it('lets a unit out of a wall that it stands in', () => {
    let [x, y] = [1010, 2000];
    for (let i = 0; i < 10 && !wall.isWalkable(x, y); i++) {
      const step = wall.tryMoveWithWallSlide(x, y, 12, 0);
      expect(step.moved).toBe(true);
      ({ x, y } = step);
    }
    expect(wall.isWalkable(x, y)).toBe(true);
  });
});
