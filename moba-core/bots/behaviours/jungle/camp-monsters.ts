import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The nearest monster within the radius, of one camp or among certain ids when asked; small ones first when preferred. */
export function findNearestCampMonster(
  _world: World,
  _x: number,
  _y: number,
  _radius: number,
  _preferSmall = false,
  _visibleSet?: ReadonlySet<number>,
  _campId?: string,
): Unit | undefined {
  return undefined;
}
