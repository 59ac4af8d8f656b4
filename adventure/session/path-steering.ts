import { directionTo, groundDistance } from '#adventure/ground-geometry';
import { CLEARANCE_M, nearestDryPlace, nextDryPoint } from '#adventure/session/dry-routes';
import type { WorldPlayer } from '#adventure/world/state/world-records';
import { clampToRegion, getRegionTerrain } from '#adventure/world/terrain/region-terrain';
import type { ScenePoint } from '#core/sessions/arena-scene';

const LOOK_AHEAD_M = 7;

/** Returns the direction towards a goal, avoiding obstacles, water and lava. */
export function steerTowards(player: WorldPlayer, destination: ScenePoint): ScenePoint {
  if (player.flying) return directionTo(player, destination);
  return steerAround(player.region, player, nextDryPoint(player.region, player, destination));
}

/** Where a player who is sent to a point of the region arrives: there, or as near to it as possible. */
export function endOfJourney(player: WorldPlayer, point: ScenePoint): ScenePoint {
  const { region, flying } = player;
  return flying ? endOfWalk(region, point, flying) : nearestDryPlace(region, player, point);
}

/** Where a walk to this point ends: beside the obstacle that it lies in, and not outside the region or arena. */
export function endOfWalk(mapId: string, point: ScenePoint, isFlying = false): ScenePoint {
  const { x, z } = clampToRegion(mapId, point.x, point.z, CLEARANCE_M, isFlying);
  return { x, z };
}

/** Only avoids the obstacles of a region or arena. */
export function steerAround(mapId: string, from: ScenePoint, goal: ScenePoint): ScenePoint {
  const way = directionTo(from, goal);
  const reach = Math.min(LOOK_AHEAD_M, groundDistance(from, goal));
  let nearest = Infinity;
  let turned = way;
  for (const obstacle of getRegionTerrain(mapId)?.obstacles ?? []) {
    const dx = obstacle.x - from.x;
    const dz = obstacle.z - from.z;
    const ahead = dx * way.x + dz * way.z;
    const aside = dx * way.z - dz * way.x;
    const room = obstacle.r + CLEARANCE_M;
    if (ahead <= 0 || ahead > reach + room || ahead > nearest || Math.abs(aside) >= room) continue;
    nearest = ahead;
    turned = tangentPast(way, { dx, dz, room, side: aside > 0 ? 1 : -1 });
  }
  return turned;
}

/** The direction that passes a circle on the shorter side. */
function tangentPast(
  way: ScenePoint,
  { dx, dz, room, side }: { dx: number; dz: number; room: number; side: number },
): ScenePoint {
  const distance = Math.hypot(dx, dz);
  const swing = side * Math.asin(Math.min(1, room / Math.max(distance, 0.01)));
  const [sin, cos] = [Math.sin(swing), Math.cos(swing)];
  const [x, z] = distance < 0.01 ? [way.x, way.z] : [dx / distance, dz / distance];
  return { x: x * cos - z * sin, z: x * sin + z * cos };
}
