import { dist, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapPit } from '#core/model/map-layout';
import type { World } from '#core/model/world-api';

/* A pit is a dead end, and one team's home lies behind its back wall: straight lines mislead there. */

export function findPitAt({ map }: World, point: Vec2): MapPit | undefined {
  return map.pits.find(({ center, radius }) => isWithin(point, center, radius));
}

/** How far it is to a place in a pit: from behind the pit the way leads round to its mouth. */
export function wayIntoPit(pit: MapPit, from: Vec2, to: Vec2): number {
  const { center, radius, mouthTarget: mouth } = pit;
  const ahead = (from.x - center.x) * (mouth.x - center.x) + (from.y - center.y) * (mouth.y - center.y);
  if (ahead >= 0 || isWithin(from, center, radius)) return dist(from.x, from.y, to.x, to.y);
  return dist(from.x, from.y, mouth.x, mouth.y) + dist(mouth.x, mouth.y, to.x, to.y);
}

/** Those who have no more than that way to the place. */
export function countWithinWay(world: World, units: readonly Vec2[], place: Vec2, way: number): number {
  const pit = findPitAt(world, place);
  let count = 0;
  for (const unit of units)
    if (pit ? wayIntoPit(pit, unit, place) <= way : isWithin(unit, place, way)) count++;
  return count;
}
