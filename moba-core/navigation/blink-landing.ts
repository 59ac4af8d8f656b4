import { pointInPolygon, rayPolygonHits } from '#core/kernel/geometry';
import type { Team, Vec2 } from '#core/model/basics';
import { findDynamicRingBlock } from '#core/navigation/motion-queries';
import { NAV_HERO_CLEARANCE } from '#core/navigation/nav-constants';
import type { NavGrid } from '#core/navigation/nav-grid';
import { bucketOf } from '#core/navigation/obstacle-distance';
import { isInBounds } from '#core/navigation/walkability';

const SEARCH_STEP = 8;
const HALVINGS = 4;
/**
 * If the free ground found lies this much farther than the end of the wall, it is behind another obstacle.
 */
const EXIT_SLACK = NAV_HERO_CLEARANCE + 28;

/**
 * Where a blink lands: at its target if a hero has room there; behind the wall if the target is at least half
 * way through it (up to `search` beyond the range); otherwise in front of the wall.
 */
export function resolveBlinkPoint(
  grid: NavGrid,
  x: number,
  y: number,
  targetX: number,
  targetY: number,
  range: number,
  radius: number,
  team: Team,
  search: number,
): Vec2 {
  const distance = Math.sqrt((targetX - x) * (targetX - x) + (targetY - y) * (targetY - y));
  // Invalid coordinates result in no movement.
  if (!(distance < Number.POSITIVE_INFINITY)) return grid.clampToWalkable(x, y, team);
  const hasDirection = distance > 1e-6;
  const dirX = hasDirection ? (targetX - x) / distance : 1;
  const dirY = hasDirection ? (targetY - y) / distance : 0;
  // Limited to the size of the map.
  const aim = Math.max(0, Math.min(distance, range, 2 * (grid.width + grid.height)));
  const aimX = x + dirX * aim;
  const aimY = y + dirY * aim;
  const block = findDynamicRingBlock(grid, x, y, aimX, aimY, team, radius);
  if (block) return grid.clampToWalkable(block.x, block.y, team);
  if (grid.isWalkable(aimX, aimY, team)) return { x: aimX, y: aimY };

  const isFree = (along: number): boolean => grid.isWalkable(x + dirX * along, y + dirY * along, team);
  const boundsRadius = Math.min(radius, NAV_HERO_CLEARANCE);
  const near = findNearSide(aim, isFree);
  const far = isInBounds(grid, aimX, aimY, boundsRadius)
    ? findFarSide(aim, aim + search, isFree, (along) =>
        isInBounds(grid, x + dirX * along, y + dirY * along, boundsRadius),
      )
    : null;
  if (far !== null) {
    const landing = { x: x + dirX * far, y: y + dirY * far };
    const ray = { x, y, dirX, dirY };
    if (
      aimsHalfThrough(grid, ray, aim, near ?? 0, far, aim + search) &&
      !findDynamicRingBlock(grid, x, y, landing.x, landing.y, team, radius) &&
      isInBounds(grid, landing.x, landing.y, boundsRadius) &&
      grid.isWalkable(landing.x, landing.y, team)
    ) {
      return landing;
    }
  }
  if (near !== null && isFree(near)) return { x: x + dirX * near, y: y + dirY * near };
  return grid.findNearestWalkable(x, y, team);
}

/** The last free distance before the target, or null if even the start is blocked. */
function findNearSide(aim: number, isFree: (along: number) => boolean): number | null {
  let along = aim;
  while (along > 0) {
    along = Math.max(0, along - SEARCH_STEP);
    if (isFree(along)) return halveIn(along, Math.min(aim, along + SEARCH_STEP), isFree);
  }
  return null;
}

/** The first free distance beyond the target, or null. */
function findFarSide(
  aim: number,
  farthest: number,
  isFree: (along: number) => boolean,
  isInside: (along: number) => boolean,
): number | null {
  let along = aim;
  while (along < farthest) {
    along = Math.min(farthest, along + SEARCH_STEP);
    if (!isInside(along)) return null;
    if (isFree(along)) return halveIn(along, Math.max(aim, along - SEARCH_STEP), isFree);
  }
  return null;
}

/** Binary search between a free and a blocked distance, to half a unit. */
function halveIn(free: number, blocked: number, isFree: (along: number) => boolean): number {
  let lastFree = free;
  let lastBlocked = blocked;
  for (let i = 0; i < HALVINGS; i++) {
    const middle = (lastFree + lastBlocked) / 2;
    if (isFree(middle)) lastFree = middle;
    else lastBlocked = middle;
  }
  return lastFree;
}

interface Ray {
  x: number;
  y: number;
  dirX: number;
  dirY: number;
}

/** Whether the target is at least half way from the near side of the obstacle to its far side. */
function aimsHalfThrough(
  grid: NavGrid,
  ray: Ray,
  aim: number,
  near: number,
  far: number,
  farthest: number,
): boolean {
  let span = far - near;
  let depth = aim - near;
  // The free points keep some distance from the wall, so its outline gives a more accurate middle.
  const polygon = wallAt(grid, ray.x + ray.dirX * aim, ray.y + ray.dirY * aim);
  if (polygon) {
    const hits = rayPolygonHits(
      ray.x,
      ray.y,
      ray.dirX,
      ray.dirY,
      farthest + 120,
      polygon,
      grid.rayHitsScratch,
    );
    const isOutside = (along: number): boolean =>
      !pointInPolygon(ray.x + ray.dirX * along, ray.y + ray.dirY * along, polygon);
    const entry = hits.findLast((hit) => hit <= aim + 0.5 && isOutside(hit - 0.5)) ?? -1;
    const exit = hits.find((hit) => hit >= aim - 0.5 && isOutside(hit + 0.5)) ?? -1;
    if (entry >= 0 && exit > entry && far - exit <= EXIT_SLACK) {
      span = exit - entry;
      depth = aim - entry;
    }
  }
  return span > 0 && depth >= span / 2;
}

function wallAt(grid: NavGrid, x: number, y: number): readonly Readonly<Vec2>[] | null {
  for (const wall of grid.wallBuckets[bucketOf(grid, x, y)]!) {
    const { polygon } = grid.walls[wall]!;
    if (pointInPolygon(x, y, polygon)) return polygon;
  }
  return null;
}
