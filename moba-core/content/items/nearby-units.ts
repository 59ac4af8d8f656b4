import { distSq, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { isPickup, isStructureLike } from '#core/model/unit-kinds';

/**
 * Whether splash and chain damage may hit the unit: living enemies and neutral monsters, but no pickups.
 */
export function isStrikable(attacker: Unit, unit: Unit): boolean {
  return unit.alive && unit.team !== attacker.team && !isStructureLike(unit) && !isPickup(unit);
}

/** Whether the unit's body reaches into the circle. */
export function isBodyWithin(unit: Unit, center: Vec2, radius: number): boolean {
  const reach = radius + unit.radius;
  return distSq(unit.x, unit.y, center.x, center.y) <= reach * reach;
}

/**
 * Up to `count` such units around `target`, nearest first, excluding the target. The caller provides the
 * list because damage to these units may start another search.
 */
export function findNearestEnemies(
  units: readonly Unit[],
  attacker: Unit,
  target: Unit,
  { radius, count }: { radius: number; count: number },
): Unit[] {
  const nearest: Unit[] = [];
  for (const unit of units) {
    if (unit === target || !isStrikable(attacker, unit) || !isBodyWithin(unit, target, radius)) continue;
    const distance = distSq(unit.x, unit.y, target.x, target.y);
    let place = nearest.length;
    while (place > 0 && distance < distSqBetween(nearest[place - 1]!, target)) place--;
    if (place >= count) continue;
    nearest.splice(place, 0, unit);
    if (nearest.length > count) nearest.pop();
  }
  return nearest;
}

const SUPPORT_REACH = 1050;

/** The nearest other living hero of the team in range of the support item; the later one in a tie. */
export function findNearestAlly(units: readonly Unit[], hero: Unit): Unit | undefined {
  let nearest: Unit | undefined;
  let nearestDistance = Number.POSITIVE_INFINITY;
  for (const unit of units) {
    if (unit === hero || !unit.alive || unit.kind !== 'hero' || unit.team !== hero.team) continue;
    if (!isWithin(unit, hero, SUPPORT_REACH)) continue;
    const distance = distSq(unit.x, unit.y, hero.x, hero.y);
    if (distance > nearestDistance) continue;
    nearest = unit;
    nearestDistance = distance;
  }
  return nearest;
}

function distSqBetween(a: Vec2, b: Vec2): number {
  return distSq(a.x, a.y, b.x, b.y);
}
