/*
 * Applies the same seeded adds and deletes to an `IdSet` and a plain `Set` and expects equal
 * contents.
 */
import { expect, test } from 'vitest';
import { IdSet } from './id-set.ts';
import { Mulberry32Random } from './random-streams.ts';

test('holds what a plain set holds, in ascending order', () => {
  const random = new Mulberry32Random(1);
  const ids = new IdSet();
  const plain = new Set<number>();
  for (let i = 0; i < 3000; i++) {
    // The range widens with `i`, so ids can pass the 128 that the first four words hold.
    const id = random.int(0, i);
    expect(ids.has(id)).toBe(plain.has(id));
    const change = random.chance(0.7) ? 'add' : 'delete';
    ids[change](id);
    plain[change](id);
  }
  expect([...ids]).toEqual([...plain].sort((a, b) => a - b));
  expect(ids.size).toBe(plain.size);
  // `-1 >>> 5` is 134217727, far past the last word.
  expect(ids.has(-1)).toBe(false);
  ids.clear();
  expect([ids.size, ...ids]).toEqual([0]);
});
