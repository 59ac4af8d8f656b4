/*
 * Both queries skip dead heroes themselves, so callers may pass unfiltered lists, and both compare
 * squared distances.
 */
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Distance queries on lists of living heroes. */

export function countWithin(heroes: readonly Unit[], { x, y }: Vec2, radius: number): number {
  let count = 0;
  for (let i = 0; i < heroes.length; i++) {
    const hero = heroes[i]!;
    // A hero exactly at the radius still counts.
    if (hero.alive && distSq(x, y, hero.x, hero.y) <= radius * radius) count++;
  }
  return count;
}

export function findNearest(heroes: readonly Unit[], { x, y }: Vec2): Unit | undefined {
  let nearest: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < heroes.length; i++) {
    const hero = heroes[i]!;
    const distanceSq = distSq(x, y, hero.x, hero.y);
    // On equal distances the hero earlier in the list stays; without a living hero the result is
    // undefined.
    if (!hero.alive || distanceSq >= leastSq) continue;
    nearest = hero;
    leastSq = distanceSq;
  }
  return nearest;
}
