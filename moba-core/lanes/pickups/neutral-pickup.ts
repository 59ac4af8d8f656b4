import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** What spirit crystals and fruit orbs have in common: heroes take them by walking over them. */

/**
 * The nearest living hero whose body comes within reach of the pickup; of two at the same distance the earlier
 * in the list. `mayTake` is asked only about heroes that would win. Runs every tick for every pickup.
 */
export function findNearestTaker(
  units: readonly Unit[],
  pickup: Unit,
  reach: number,
  mayTake?: (hero: Unit) => boolean,
): Unit | null {
  let nearest: Unit | null = null;
  let nearestSq = Infinity;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'hero' || !unit.alive) continue;
    const gapSq = distSq(unit.x, unit.y, pickup.x, pickup.y);
    const touch = reach + unit.radius;
    if (gapSq > touch * touch || gapSq >= nearestSq || (mayTake && !mayTake(unit))) continue;
    nearest = unit;
    nearestSq = gapSq;
  }
  return nearest;
}

/** The pickup is gone at once, without the handling of a death. */
export function usePickup(pickup: Unit): void {
  pickup.alive = false;
  pickup.hp = 0;
}
