import { distSq, segmentIntersectsPolygon } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { VisionObserver } from '#core/model/vision-records';
import { sightRadiusOf } from '#core/vision/observers';
import { effectiveSightLayer } from '#core/vision/shadowcast';
import { FOUNTAIN_VISION_RADIUS } from '#core/vision/vision-config';
import type { VisionGrids } from '#core/vision/vision-grids';
import type { VisionSystem } from '#core/vision/vision-system';

/** Whether a viewer at A sees a target at B: high ground, walls and bushes hide. */
export function hasExactLineOfSight(
  grids: VisionGrids,
  ax: number,
  ay: number,
  layerA: number,
  bushA: number,
  bx: number,
  by: number,
  layerB: number,
  bushB: number,
  litBushes: ReadonlySet<number> | undefined,
  ignoredBush: number,
  ignoreWalls: boolean,
): boolean {
  if (effectiveSightLayer(layerA) < effectiveSightLayer(layerB)) return false;
  const sameBush = bushA > 0 && bushA === bushB;
  if (!sameBush && bushB > 0 && !litBushes?.has(bushB)) return false;
  if (!sameBush && isHiddenByBush(grids, ax, ay, bushA, bx, by, bushB, litBushes, ignoredBush)) return false;
  return ignoreWalls || !grids.sightWalls.segmentHits(ax, ay, bx, by);
}

function isHiddenByBush(
  grids: VisionGrids,
  ax: number,
  ay: number,
  bushA: number,
  bx: number,
  by: number,
  bushB: number,
  litBushes: ReadonlySet<number> | undefined,
  ignoredBush: number,
): boolean {
  const dx = bx - ax;
  const dy = by - ay;
  const lengthSq = dx * dx + dy * dy;
  if (lengthSq <= 0.000001) return false;
  const discs = grids.bushDiscs;
  for (let i = 0; i < grids.bushList.length; i++) {
    const x = discs[i * 3]!;
    const y = discs[i * 3 + 1]!;
    let t = ((x - ax) * dx + (y - ay) * dy) / lengthSq;
    if (t < 0) t = 0;
    else if (t > 1) t = 1;
    const px = ax + t * dx - x;
    const py = ay + t * dy - y;
    if (px * px + py * py >= discs[i * 3 + 2]!) continue;
    const { bushId, polygon } = grids.bushList[i]!;
    if (bushId === bushA || bushId === bushB || bushId === ignoredBush || litBushes?.has(bushId)) continue;
    if (polygon.length >= 3 ? segmentIntersectsPolygon(ax, ay, bx, by, polygon) : t > 0.01 && t < 0.99)
      return true;
  }
  return false;
}

export interface ObserverSearch {
  units: readonly Unit[];
  timeSec: number;
  /** The team's observers of this update; without them the units are searched. */
  observers?: readonly VisionObserver[] | undefined;
}

/** Whether a team has an observer in reach of a point with no wall between. Bushes play no part. */
export function hasNearbyObserverWithWallLos(
  vision: VisionSystem,
  team: PlayTeam,
  point: { x: number; y: number; layer: number },
  search: ObserverSearch,
): boolean {
  const { x, y } = point;
  const fountain = vision.map.fountain[team];
  if (distSq(x, y, fountain.x, fountain.y) <= FOUNTAIN_VISION_RADIUS * FOUNTAIN_VISION_RADIUS) return true;
  const layer = effectiveSightLayer(point.layer);
  const sees = (unit: Unit, radius: number): boolean =>
    radius > 0 &&
    effectiveSightLayer(unit.visionLayer) >= layer &&
    distSq(unit.x, unit.y, x, y) <= radius * radius &&
    (unit.kind === 'turret' || !vision.grids.sightWalls.segmentHits(unit.x, unit.y, x, y));
  const { observers, units, timeSec } = search;
  if (observers) return observers.some((observer) => sees(observer.unit, observer.radius));
  return units.some((unit) => unit.team === team && sees(unit, sightRadiusOf(unit, timeSec)));
}
