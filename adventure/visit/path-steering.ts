import { advanced, directionTo, groundDistance } from '#adventure/common/ground-geometry';
import type { WorldPlayer } from '#adventure/world/state/world-records';
import { clampToRegion, getRegionTerrain, PLAYER_RADIUS } from '#adventure/world/terrain/region-terrain';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** Heroes stop before whom or what they visit, not inside. */
export const IN_FRONT_M = 1.6;
const LOOK_AHEAD_M = 7;
/** Walkers keep this far from obstacles. */
const CLEARANCE_M = PLAYER_RADIUS + 0.4;
/** Farther out, nobody can stand everywhere, because the edge is not quite round. */
const EDGE_M = 1.3;

/** Returns the direction towards a goal, avoiding obstacles. */
export function steerTowards(player: WorldPlayer, goal: ScenePoint): ScenePoint {
  if (!player.flying) return steerAround(player.region, player, goal);
  // Slower in the last metre, because whole steps could lead past the goal to and fro.
  const distance = Math.max(1, groundDistance(player, goal));
  return { x: (goal.x - player.x) / distance, z: (goal.z - player.z) / distance };
}

/** Where a walk to this point ends: beside the obstacle that it lies in, and not outside the region or arena. */
export function endOfWalk(mapId: string, point: ScenePoint, isFlying = false): ScenePoint {
  const inside = clampToRegion(mapId, point.x, point.z, EDGE_M, true);
  const { x, z } = clampToRegion(mapId, inside.x, inside.z, CLEARANCE_M, isFlying);
  return { x, z };
}

export function inFrontOf(goal: ScenePoint, walker: ScenePoint, distanceM = IN_FRONT_M): ScenePoint {
  return advanced(goal, directionTo(goal, walker), Math.min(distanceM, groundDistance(goal, walker)));
}

/** Only avoids the obstacles of a region or arena. */
export function steerAround(mapId: string, from: ScenePoint, goal: ScenePoint): ScenePoint {
  const way = directionTo(from, goal);
  const distance = groundDistance(from, goal);
  const reach = Math.min(LOOK_AHEAD_M, distance);
  let nearest = Infinity;
  let turned = way;
  for (const obstacle of getRegionTerrain(mapId)?.obstacles ?? []) {
    const dx = obstacle.x - from.x;
    const dz = obstacle.z - from.z;
    const ahead = dx * way.x + dz * way.z;
    const aside = dx * way.z - dz * way.x;
    const room = obstacle.r + CLEARANCE_M;
    if (ahead <= 0 || ahead > reach + room || ahead > nearest || Math.abs(aside) >= room) continue;
    // Whoever goes to the near side of a pillar would tremble there if he turned to pass it.
    if (ahead >= distance && groundDistance(goal, obstacle) > room - 0.01) continue;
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
