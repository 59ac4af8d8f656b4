/*
 * Checks that moving an entity clears its old cell.
 */
import { expect, test } from 'vitest';
import { AoiGrid } from '#adventure/world/terrain/aoi-grid';

test('the grid finds an entity from the cells about its last one', () => {
  const grid = new AoiGrid();
  grid.upsert({ id: 'wolf', x: -10, z: -10 });
  grid.upsert({ id: 'wolf', x: 40, z: -10 });
  // The wolf ends in column 1; these x values fall in columns -1, 2 and 3.
  expect([-10, 70, 100].map((x) => grid.queryNineGrid(x, 10).length)).toEqual([0, 1, 0]);
  expect(grid.buckets.size).toBe(1);
});
