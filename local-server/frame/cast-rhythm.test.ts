/*
 * Feeds given and arrival times through a fresh `CastRhythm` and compares the waits, rounded to
 * tenths.
 */
import { expect, test } from 'vitest';
import { CastRhythm } from './cast-rhythm';

test('casts keep the pauses in which they were given only after a stall, and soon come out at once again', () => {
  const delaysOf = (casts: [givenSec: number, nowSec: number][]) => {
    const rhythm = new CastRhythm();
    return casts.map(([givenSec, nowSec]) => Math.round(10 * (rhythm.next(givenSec, nowSec) - nowSec)) / 10);
  };
  const pressing = Array.from({ length: 12 }, (_, index): [number, number] => {
    const givenSec = 0.25 * index;
    return [givenSec, Math.max(0.8, givenSec)];
  });
  // The fifth cast, given and arriving at 1.0, would come out at 1.55 + 0.25 = 1.8, just the limit
  // of 0.8 + 1, so it waits 0.8.
  expect(delaysOf(pressing)).toEqual([0, 0.3, 0.5, 0.8, 0.8, 0.6, 0.3, 0.1, 0, 0, 0, 0]);
  // An uneven line, a server that has fallen behind, and a device whose clock starts anew.
  expect(
    delaysOf([
      [5, 5],
      [5.3, 5.2],
      [5.7, 5.46],
      [0, 6],
      [0.9, 6.9],
    ]),
  ).toEqual([0, 0, 0, 0, 0]);
});
