/*
 * Checks the terrain a `NavGrid` holds against answers found without the bake. The first test
 * measures sampled cells of a full map by brute force; the others put a few walls on a flat map,
 * so that expected flags, regions and limits follow from simple arithmetic. Passing an earlier
 * grid as second argument offers its bake for reuse.
 */
import { describe, expect, it } from 'vitest';
import { pointInPolygon, pointPolygonEdgeDistSq } from '#core/kernel/geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import {
  NAV_CELL_HERO_BLOCKED,
  NAV_CELL_SMALL_BLOCKED,
  NAV_CELL_THICK,
  NAV_CELL_THIN,
  NAV_CELL_WALL,
} from '#core/navigation/nav-constants';
import { NavGrid } from '#core/navigation/nav-grid';
import { boxWall, flatMap, wallOf } from '#core/testing/flat-map';

const flagsAt = (grid: NavGrid, x: number, y: number): number =>
  grid.staticGrid[grid.worldToGridY(y) * grid.cols + grid.worldToGridX(x)]!;

describe('terrain bake', () => {
  it('stores what measuring every wall and the whole boundary gives', () => {
    const map = buildMapLayout('classic_5v5');
    const grid = new NavGrid(map);
    const boundary = map.outerBoundary!;
    expect([grid.cols, grid.rows, grid.outerWallInset]).toEqual([298, 298, 10]);
    // 61 shares no factor with the 298 columns, so the sampled columns shift from row to row.
    for (let cell = 0; cell < grid.cellCount; cell += 61) {
      const x = grid.gridToWorldX(cell % grid.cols);
      const y = grid.gridToWorldY(Math.floor(cell / grid.cols));
      const signed = (polygon: { x: number; y: number }[]): number =>
        Math.sqrt(pointPolygonEdgeDistSq(x, y, polygon)) * (pointInPolygon(x, y, polygon) ? -1 : 1);
      // Walls are negative inside, but the boundary is playable inside, hence its flipped sign.
      const exact = Math.min(
        x - 10,
        y - 10,
        14860 - x,
        14860 - y,
        -signed(boundary),
        ...map.walls.map((w) => signed(w.polygon)),
      );
      const stored = grid.wallSdf[cell]!;
      // Beyond a distance of 148, and far outside the map, a lower bound is enough.
      if (Math.abs(exact) < 148) expect(Math.abs(stored - exact), `cell ${cell}`).toBeLessThan(0.51);
      else expect(Math.sign(exact) * stored, `cell ${cell}`).toBeGreaterThanOrEqual(147.5);
      // Flags follow the unrounded distance: 47.7 is stored as 48, yet still blocks heroes.
      const flags = grid.staticGrid[cell]!;
      expect([flags & NAV_CELL_HERO_BLOCKED, flags & NAV_CELL_SMALL_BLOCKED, flags & NAV_CELL_WALL]).toEqual([
        exact < 48 ? NAV_CELL_HERO_BLOCKED : 0,
        exact < 30 ? NAV_CELL_SMALL_BLOCKED : 0,
        exact <= 0 ? NAV_CELL_WALL : 0,
      ]);
    }
  });

  it('marks cells that only thin walls block, in whatever order the walls come', () => {
    const thin = boxWall(1000, 1000, 1100, 2000, true);
    const thick = boxWall(1000, 1500, 1200, 1600);
    for (const walls of [
      [thin, thick],
      [thick, thin],
    ]) {
      const grid = new NavGrid(flatMap(walls));
      expect(flagsAt(grid, 1025, 1225)).toBe(
        NAV_CELL_WALL | NAV_CELL_THIN | NAV_CELL_HERO_BLOCKED | NAV_CELL_SMALL_BLOCKED,
      );
      // Inside the thin wall but only 25 from the thick one, so thick must win: added later it
      // clears the thin bit, added earlier it keeps that bit from being set.
      expect(flagsAt(grid, 1025, 1475) & (NAV_CELL_THIN | NAV_CELL_THICK)).toBe(NAV_CELL_THICK);
      expect(grid.isThinWallCell(20, 24)).toBe(true);
    }
    // The cell's centre is 40 from the wall: less than the hero clearance of 48, but more than the
    // 30 of small units.
    const off = new NavGrid(flatMap([boxWall(1000, 1000, 1085, 2000, true)]));
    expect(flagsAt(off, 1125, 1500)).toBe(NAV_CELL_HERO_BLOCKED | NAV_CELL_THIN);
  });

  it('joins regions only over straight steps', () => {
    // Two rooms that touch at a corner, where only a diagonal step could pass.
    const walls = [boxWall(0, 1000, 1000, 1100), boxWall(1000, 0, 1100, 1000)];
    const open = new NavGrid(flatMap([walls[0]!]));
    expect(open.heroCompId[5 * open.cols + 5]).toBe(open.mainHeroComp);
    // The second wall closes off the corner room. It holds the first free cell and gets label 1;
    // the larger rest gets 2 and is the main region.
    const closed = new NavGrid(flatMap(walls));
    expect(closed.heroCompId[5 * closed.cols + 5]).toBe(1);
    expect([closed.heroCompId[50 * closed.cols + 50], closed.mainHeroComp]).toEqual([2, 2]);
  });

  it('shares the bake with grids of the very same walls only', () => {
    const map = flatMap([
      boxWall(1000, 1000, 1100, 2000),
      wallOf([
        { x: 500, y: 500 },
        { x: 900, y: 500 },
      ]),
    ]);
    const first = new NavGrid(map);
    // A wall of two corners has no edges in the bake, so even a point on its line stays walkable.
    expect(first.isWalkable(700, 500)).toBe(true);
    const second = new NavGrid(map, first);
    expect(second.wallSdf).toBe(first.wallSdf);
    first.addStructureObstacle(1, 3000, 3000, 100);
    expect([first.isWalkable(3000, 3000), second.isWalkable(3000, 3000)]).toEqual([false, true]);
    // A later grid must not contain the obstacles of this one.
    expect(new NavGrid(map, first).isWalkable(3000, 3000)).toBe(true);
    expect(second.findPath(500, 1500, 1500, 1500)).toEqual(new NavGrid(map).findPath(500, 1500, 1500, 1500));
    // Equal walls in a new array are not enough for sharing.
    expect(new NavGrid({ ...map, walls: [...map.walls] }, first).wallSdf).not.toBe(first.wallSdf);
  });

  it('keeps a wider rim on the maps without a boundary that need it', () => {
    const map = {
      ...flatMap(),
      variant: 'classic_5v5' as const,
      outerBoundary: [
        { x: 0, y: 0 },
        { x: 9, y: 9 },
      ],
    };
    // Two corners enclose nothing, so the inset is 215 instead of 10; with the hero clearance of
    // 48, x is in bounds from 263.
    const grid = new NavGrid(map);
    expect([grid.isInBounds(262, 1000), grid.isInBounds(263, 1000)]).toEqual([false, true]);
    expect([grid.isInBounds(Number.NaN, 1000), grid.isRawWall(4000, 10)]).toEqual([false, true]);
  });
});
