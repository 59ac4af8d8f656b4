/*
 * Turns map positions into lane terms. A point is measured along a lane's polyline or, where the
 * lane has no segment, by comparing its distances to both nexuses; either way the result runs from
 * -1 to 1 for the asking team. A separate check names the lane a point belongs to.
 */
import { clamp, dist } from '#core/kernel/geometry';
import { enemyTeam, type LaneId, type PlayTeam } from '#core/model/basics';
import type { World } from '#core/model/world-api';

const SIDE_LANE_OFFSET = 0.24;
const DEPTH_GAIN = 1.45;
const SHORTEST_SEGMENT = 0.01;

/** Position along a lane from the team's point of view: -1 at its own base, 1 at the enemy's. */
export function computeLaneProgress(
  world: World,
  team: PlayTeam,
  lane: LaneId,
  x: number,
  y: number,
): number {
  const points = world.map.lanes[lane];
  const segments = points.length - 1;
  if (segments < 1) return computeLaneDepth(world, team, x, y);

  let nearest = Number.POSITIVE_INFINITY;
  let progress = 0;
  for (let i = 0; i < segments; i++) {
    const a = points[i]!;
    const dx = points[i + 1]!.x - a.x;
    const dy = points[i + 1]!.y - a.y;
    const lengthSq = dx * dx + dy * dy;
    const isPoint = lengthSq < SHORTEST_SEGMENT * SHORTEST_SEGMENT;
    const t = isPoint ? 0 : clamp(((x - a.x) * dx + (y - a.y) * dy) / lengthSq, 0, 1);
    const offX = x - (a.x + dx * t);
    const offY = y - (a.y + dy * t);
    const distanceSq = offX * offX + offY * offY;
    if (distanceSq >= nearest) continue;
    nearest = distanceSq;
    // Each segment counts the same whatever its length. With four segments, a point halfway along
    // the second gives (1 + 0.5) / 4 = 0.375, so -0.25 for blue and 0.25 for the other team.
    progress = (i + t) / segments;
  }
  const fromBlue = clamp(2 * progress - 1, -1, 1);
  return team === 'blue' ? fromBlue : -fromBlue;
}

/** Position of any point between the two nexuses, on the same scale. */
export function computeLaneDepth({ map }: World, team: PlayTeam, x: number, y: number): number {
  const own = map.nexus[team];
  const enemy = map.nexus[enemyTeam(team)];
  const a = dist(x, y, own.x, own.y);
  const b = dist(x, y, enemy.x, enemy.y);
  // The gain makes the scale reach its ends before the nexus: distances of 3000 and 9000 give -0.5
  // * 1.45 = -0.725.
  return clamp(((a - b) / Math.max(1, a + b)) * DEPTH_GAIN, -1, 1);
}

export function classifyLane({ map }: World, x: number, y: number): LaneId {
  if (map.lanes.top.length === 0) return 'mid';
  const side = y / Math.max(1, map.height) - x / Math.max(1, map.width);
  if (map.lanes.mid.length === 0) return side > 0 ? 'top' : 'bot';
  if (side > SIDE_LANE_OFFSET) return 'top';
  return side < -SIDE_LANE_OFFSET ? 'bot' : 'mid';
}
