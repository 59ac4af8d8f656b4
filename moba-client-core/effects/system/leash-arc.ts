import { type BufferGeometry, Float32BufferAttribute } from 'three';
import { buildTerrainRingGeometry } from '#client/effects/system/terrain-ring';
import { clamp01, pointSegmentDistSq, segmentsIntersect, smoothShare } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Obstacles around a camp. Without a map there are none. */
export type LeashGround = Pick<MapLayout, 'outerBoundary' | 'walls'> | undefined;

const ARC = { inner: 0.72, outer: 1.012, liftM: 0.1, segments: 128, rings: 6 };
/**
 * In map units. The arc is invisible up to the first distance from a wall, and fully visible after the second
 * one.
 */
const CLEARANCE = 16;
const FADE = 58;

/**
 * The part of a ring around a camp's home that is not hidden by walls, with the attributes `aWalkMask` and
 * `aEndCap`.
 */
export function buildCampLeashArcGeometry(ground: LeashGround, home: Vec2, radiusM: number): BufferGeometry {
  const { inner, outer, liftM, segments, rings } = ARC;
  const geometry = buildTerrainRingGeometry(home.x, home.y, radiusM, inner, outer, liftM, segments, rings);
  const edges = findEdgesNear(ground, home, 100 * radiusM * outer);
  const offsets = geometry.getAttribute('position');
  const masks: number[] = [];
  const caps: number[] = [];
  for (let ring = 0; ring <= rings; ring += 1) {
    const first = ring * (segments + 1);
    const open = Array.from({ length: segments }, (_, k) =>
      evalLeashWalkMask(edges, home, {
        x: home.x + 100 * offsets.getX(first + k),
        y: home.y - 100 * offsets.getZ(first + k),
      }),
    );
    const mask = smoothed(smoothed(open));
    for (let k = 0; k <= segments; k += 1) {
      masks.push(around(mask, k));
      caps.push(endCapAt(mask, k));
    }
  }
  const corners = Array.from(geometry.index!.array);
  const isOpen = (k: number) => masks[corners[k]!]! > 0.004;
  const isDrawn = (first: number) => isOpen(first) || isOpen(first + 1) || isOpen(first + 2);
  return geometry
    .setIndex(corners.filter((_, k) => isDrawn(k - (k % 3))))
    .setAttribute('aWalkMask', new Float32BufferAttribute(masks, 1))
    .setAttribute('aEndCap', new Float32BufferAttribute(caps, 1));
}

type Edge = readonly [Vec2, Vec2];

/** The edges of walls and of the map's boundary that are within reach of the camp. */
export function findEdgesNear(ground: LeashGround, { x, y }: Vec2, reach: number): Edge[] {
  const walls = ground?.walls.filter(({ isPropObstacle }) => !isPropObstacle) ?? [];
  return [ground?.outerBoundary ?? [], ...walls.map(({ polygon }) => polygon)]
    .flatMap((corners) => corners.map((corner, k): Edge => [corner, corners[(k + 1) % corners.length]!]))
    .filter(([a, b]) => pointSegmentDistSq(x, y, a.x, a.y, b.x, b.y) <= (reach + CLEARANCE + FADE) ** 2);
}

/** How visible the arc is at a point: 0 inside or behind a wall, 1 in the open. */
export function evalLeashWalkMask(edges: readonly Edge[], home: Vec2, { x, y }: Vec2): number {
  let nearestSq = Infinity;
  for (let k = 0; k < edges.length; k += 1) {
    const { 0: a, 1: b } = edges[k]!;
    if (segmentsIntersect(home.x, home.y, x, y, a.x, a.y, b.x, b.y)) return 0;
    nearestSq = Math.min(nearestSq, pointSegmentDistSq(x, y, a.x, a.y, b.x, b.y));
  }
  return smoothShare((Math.sqrt(nearestSq) - CLEARANCE) / FADE);
}

/** Blocked points stay blocked. */
function smoothed(mask: readonly number[]): number[] {
  return mask.map((here, k) =>
    here <= 0.001 ? 0 : (around(mask, k - 1) + 2 * here + around(mask, k + 1)) / 4,
  );
}

/** The arc glows at its ends, where it meets a wall. */
function endCapAt(mask: readonly number[], k: number): number {
  const blockedAt = (steps: number) => 1 - Math.min(around(mask, k - steps), around(mask, k + steps));
  const here = around(mask, k);
  return here < 0.05 ? 0 : clamp01(Math.max(blockedAt(2), 0.6 * blockedAt(4)) * Math.min(1, 2.2 * here));
}

function around(ring: readonly number[], k: number): number {
  return ring[(k + ring.length) % ring.length]!;
}
