import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const SMALL_BONUS = 450;

/** The nearest monster within the radius, of one camp or among certain ids when asked; small ones first when preferred. */
export function findNearestCampMonster(
  { units }: World,
  x: number,
  y: number,
  radius: number,
  preferSmall = false,
  visibleSet?: ReadonlySet<number>,
  campId?: string,
): Unit | undefined {
  let nearest: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const unit of units) {
    const data = unit.monsterData;
    if (!data || !unit.alive || data.resetting) continue;
    if (campId !== undefined && data.campId !== campId) continue;
    if (visibleSet && !visibleSet.has(unit.id)) continue;
    const distance = dist(unit.x, unit.y, x, y);
    if (distance >= radius) continue;
    const score = preferSmall && !data.isLarge && !data.isEpic ? distance - SMALL_BONUS : distance;
    if (score >= least) continue;
    nearest = unit;
    least = score;
  }
  return nearest;
}
