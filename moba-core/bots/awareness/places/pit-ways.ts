import { dist, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapPit } from '#core/model/map-layout';
import type { World } from '#core/model/world-api';

/*
 * Pits have only one entrance, and their back wall faces one team's base, so straight-line distances are
 * misleading.
 */

export function findPitAt({ map }: World, point: Vec2): MapPit | undefined {
  return map.pits.find(({ center, radius }) => isWithin(point, center, radius));
}

/** Walking distance to a position in a pit; from behind the pit, the path leads around to its entrance. */
export function wayIntoPit(pit: MapPit, from: Vec2, to: Vec2): number {
  const { center, radius, mouthTarget: mouth } = pit;
  const ahead = (from.x - center.x) * (mouth.x - center.x) + (from.y - center.y) * (mouth.y - center.y);
  if (ahead >= 0 || isWithin(from, center, radius)) return dist(from.x, from.y, to.x, to.y);
  return dist(from.x, from.y, mouth.x, mouth.y) + dist(mouth.x, mouth.y, to.x, to.y);
}

/** Number of units whose walking distance to the position is at most this long. */
export function countWithinWay(world: World, units: readonly Vec2[], place: Vec2, way: number): number {
  const pit = findPitAt(world, place);
  let count = 0;
  for (const unit of units)
    if (pit ? wayIntoPit(pit, unit, place) <= way : isWithin(unit, place, way)) count++;
  return count;
}
