import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** Shared by spirit crystals and fruit orbs, which heroes collect by walking over them. */

/**
 * The nearest living hero that touches the pickup; the first in the list in a tie. `mayTake` is only called
 * for heroes that would be chosen. Runs every tick for every pickup.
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

/** Removes the pickup immediately, without processing a death. */
export function usePickup(pickup: Unit): void {
  pickup.alive = false;
  pickup.hp = 0;
}
