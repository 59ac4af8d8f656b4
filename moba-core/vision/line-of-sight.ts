import { clamp01, distSq, isWithin, segmentMeetsPolygon } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { SightPoint, VisionObserver } from '#core/model/vision-records';
import { sightRadiusOf } from '#core/vision/observers';
import { effectiveSightLayer } from '#core/vision/shadowcast';
import { FOUNTAIN_VISION_RADIUS } from '#core/vision/vision-config';
import type { VisionGrids } from '#core/vision/vision-grids';
import type { VisionSystem } from '#core/vision/vision-system';

/**
 * Whether a viewer sees a target: raised ground, walls and bushes block vision, except for `ignoredBush`,
 * even if the target is inside it.
 */
export function hasExactLineOfSight(
  grids: VisionGrids,
  viewer: SightPoint,
  target: SightPoint,
  litBushes: ReadonlySet<number> | undefined,
  ignoredBush: number,
  ignoreWalls: boolean,
): boolean {
  if (!looksDownOrLevel(viewer, target)) return false;
  const isInBush = target.bushId > 0 && target.bushId !== ignoredBush;
  if (!isInBush || viewer.bushId !== target.bushId) {
    if (isInBush && !litBushes?.has(target.bushId)) return false;
    if (isHiddenByBush(grids, viewer, target, litBushes, ignoredBush)) return false;
  }
  return ignoreWalls || !grids.sightWalls.segmentHits(viewer, target);
}

/**
 * Whether the target is within the radius and neither raised ground nor a wall is in between. Bushes are
 * ignored.
 */
export function hasWallFreeSight(
  grids: VisionGrids,
  viewer: SightPoint,
  target: SightPoint,
  radius: number,
): boolean {
  return (
    isWithin(viewer, target, radius) &&
    looksDownOrLevel(viewer, target) &&
    !grids.sightWalls.segmentHits(viewer, target)
  );
}

function looksDownOrLevel(viewer: SightPoint, target: SightPoint): boolean {
  return effectiveSightLayer(viewer.visionLayer) >= effectiveSightLayer(target.visionLayer);
}

function isHiddenByBush(
  { bushDiscs, bushList }: VisionGrids,
  viewer: SightPoint,
  target: SightPoint,
  litBushes: ReadonlySet<number> | undefined,
  ignoredBush: number,
): boolean {
  const { x: ax, y: ay } = viewer;
  const dx = target.x - ax;
  const dy = target.y - ay;
  const lengthSq = dx * dx + dy * dy;
  if (lengthSq <= 0.000001) return false;
  const middleX = ax + dx / 2;
  const middleY = ay + dy / 2;
  const halfLength = Math.sqrt(lengthSq) / 2;
  for (let i = 0; i < bushList.length; i++) {
    const x = bushDiscs[i * 3]!;
    const y = bushDiscs[i * 3 + 1]!;
    const radius = bushDiscs[i * 3 + 2]!;
    const reach = halfLength + radius;
    if (distSq(x, y, middleX, middleY) > reach * reach) continue;
    const t = clamp01(((x - ax) * dx + (y - ay) * dy) / lengthSq);
    if (distSq(x, y, ax + t * dx, ay + t * dy) >= radius * radius) continue;
    const { bushId, polygon } = bushList[i]!;
    if (bushId === viewer.bushId || bushId === target.bushId || bushId === ignoredBush) continue;
    if (litBushes?.has(bushId)) continue;
    if (polygon.length >= 3 ? segmentMeetsPolygon(viewer, target, polygon) : t > 0.01 && t < 0.99)
      return true;
  }
  return false;
}

export interface ObserverSearch {
  units: readonly Unit[];
  timeSec: number;
  /** The team's observers in this update; if absent, all units are searched. */
  observers?: readonly VisionObserver[] | undefined;
}

/** Whether an observer of the team is in range of a point without a wall in between. Bushes are ignored. */
export function hasNearbyObserverWithWallLos(
  vision: VisionSystem,
  team: PlayTeam,
  point: SightPoint,
  { observers, units, timeSec }: ObserverSearch,
): boolean {
  if (isWithin(point, vision.map.fountain[team], FOUNTAIN_VISION_RADIUS)) return true;
  const count = observers ? observers.length : units.length;
  for (let i = 0; i < count; i++) {
    const unit = observers ? observers[i]!.unit : units[i]!;
    const radius = unit.team === team ? sightRadiusOf(unit, timeSec) : 0;
    if (radius <= 0 || !isWithin(unit, point, radius) || !looksDownOrLevel(unit, point)) continue;
    if (unit.kind === 'turret' || !vision.grids.sightWalls.segmentHits(unit, point)) return true;
  }
  return false;
}
