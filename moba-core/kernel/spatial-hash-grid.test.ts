/*
 * Tests the grid against a plain filter over all items that uses the same geometry functions, then
 * pins what such a comparison hides. Since the random test sorts ids before comparing, result
 * order has its own test with hand-placed items. The rest covers the radius bookkeeping that sets
 * how far searches widen, and growth, clearing and the alive filter.
 */
import { describe, expect, it } from 'vitest';
import { pointInCone, pointInOrientedRect, pointSegmentDistSq } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { SpatialItem } from '#core/kernel/spatial-hash-grid';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';

const item = (id: number, x: number, y: number, radius = 0): SpatialItem => ({
  id,
  x,
  y,
  radius,
  alive: true,
});
/**
 * Makes 10 by 10 cells. The default capacity of 16 is deliberately low for the 400 random items,
 * which double it up to 512.
 */
const grid = (capacity = 16): SpatialHashGrid<SpatialItem> => new SpatialHashGrid(5000, 5000, 500, capacity);

describe('spatial hash grid', () => {
  it('finds the same items as a check of every item', () => {
    const rng = new Mulberry32Random(3);
    const hash = grid();
    // Whole numbers, which single precision stores exactly. Some positions are outside the map.
    const items = Array.from({ length: 400 }, (_, id) =>
      item(id, rng.int(-300, 5300), rng.int(-300, 5300), id % 40 === 0 ? rng.int(131, 400) : rng.int(0, 131)),
    );
    hash.rebuildAlive(items);
    // Shared by all queries, so leftovers of a longer result would show up as wrong ids.
    const out: SpatialItem[] = [];
    const ids = (list: SpatialItem[]): number[] => list.map(({ id }) => id).sort((a, b) => a - b);
    for (let i = 0; i < 60; i++) {
      const [x, y, bx, by] = [rng.int(0, 5000), rng.int(0, 5000), rng.int(0, 5000), rng.int(0, 5000)];
      const reach = rng.int(0, 700);
      const body = i % 2 === 0;
      const pad = (one: SpatialItem): number => (body ? one.radius : 0);
      const near = (one: SpatialItem): boolean => Math.hypot(one.x - x, one.y - y) <= reach + pad(one);
      // Every fortieth item is larger than 130, the last being 360. Ids from 360 up therefore
      // search with the small radius, lower ones with the largest.
      const id = rng.int(0, 400);

      expect(hash.queryRadius(x, y, reach, out, body)).toBe(out.length);
      expect(ids(out)).toEqual(ids(items.filter(near)));
      hash.queryRadiusHigherId(x, y, reach, id, out, body);
      expect(ids(out)).toEqual(ids(items.filter((one) => one.id > id && near(one))));
      hash.querySegment(x, y, bx, by, reach, out, body);
      expect(ids(out)).toEqual(
        ids(items.filter((one) => pointSegmentDistSq(one.x, one.y, x, y, bx, by) <= (reach + pad(one)) ** 2)),
      );
      // (0.6, 0.8) has length 1, and a cosine of 0.7 is a half angle of about 46 degrees.
      hash.queryCone(x, y, 0.6, 0.8, reach, 0.7, out, body);
      expect(ids(out)).toEqual(
        ids(items.filter((one) => pointInCone(one.x, one.y, x, y, 0.6, 0.8, reach, 0.7, pad(one)))),
      );
      hash.queryRect(x, y, 0.6, 0.8, 900, reach, out, body);
      expect(ids(out)).toEqual(
        ids(items.filter((one) => pointInOrientedRect(one.x, one.y, x, y, 0.6, 0.8, 900, reach, pad(one)))),
      );
    }
  });

  it('returns items by row, then column, then the latest first', () => {
    const hash = grid();
    // Item 3 is in row 0. Items 2 and 4 share row 1, column 0, where the later 4 leads, and item 1
    // follows in column 1.
    hash.rebuild([item(1, 600, 600), item(2, 100, 600), item(3, 600, 100), item(4, 110, 600)]);
    const out: SpatialItem[] = [];
    hash.queryRadius(500, 500, 1000, out);
    expect(out.map(({ id }) => id)).toEqual([3, 4, 2, 1]);
  });

  it('widens searches for large items only as long as one can be found', () => {
    const hash = grid();
    // A radius of exactly 130 still counts as small, so only id 5 is large.
    hash.rebuild([item(5, 0, 0, 200), item(10, 0, 0, 130), item(11, 0, 0, 30)]);
    expect([hash.maxRadius, hash.maxSmallRadius, hash.maxLargeId]).toEqual([200, 130, 5]);
  });

  it('grows, forgets on clear and skips the dead', () => {
    const hash = grid(1024);
    const crowd = Array.from({ length: 5000 }, (_, id) => ({ ...item(id, 10, 10), alive: id % 2 === 0 }));
    hash.rebuildAlive(crowd);
    // Room is made for the whole list before the dead are skipped: 5000 items double 1024 to 8192,
    // though 2500 are stored.
    expect([hash.size, hash.capacity]).toEqual([2500, 8192]);
    hash.clear();
    // Starts with a stale item to show that an empty result also empties the list.
    const out = [item(1, 0, 0)];
    expect([hash.queryRadius(10, 10, 100, out), out.length, hash.maxLargeId]).toEqual([0, 0, -1]);
  });
});
