import type { TelegraphArea } from '#adventure/common/pve-records';
import { cos, hypot, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** The arena is a disc around (0, 0). */
export const STAGE_ARENA_RADIUS = 28.5;

/** Where the hero starts and can use the shop. */
export const stageSupplyPoint = { x: 0, z: 10, radius: 4 } as const;

export const stageArenaPillars: readonly Readonly<ScenePoint & { r: number }>[] = [
  { x: -14, z: -14, r: 1.75 },
  { x: 14, z: -14, r: 1.75 },
  { x: -14, z: 14, r: 1.75 },
  { x: 14, z: 14, r: 1.75 },
];

/** Attacks hit as soon as they touch a figure, so they reach this far beyond the marked area. */
export const TELEGRAPH_MARGIN = 0.65;

const LEAST_PLAYABLE_RADIUS = 8;
const ON_CENTRE = 0.0001;

export interface ClampedPoint extends ScenePoint {
  hitPillar: boolean;
}

/** The nearest position that is free for a figure with this radius. */
export function clampToStageArena(
  x: number,
  z: number,
  arenaRadius: number,
  bodyRadius: number,
): ClampedPoint {
  const point = { x, z, hitPillar: false };
  for (const pillar of stageArenaPillars) {
    const dx = point.x - pillar.x;
    const dz = point.z - pillar.z;
    const distance = hypot(dx, dz);
    const clearance = pillar.r + bodyRadius;
    if (distance >= clearance) continue;
    const isOnCentre = distance <= ON_CENTRE;
    point.x = pillar.x + (isOnCentre ? clearance : (dx / distance) * clearance);
    point.z = pillar.z + (isOnCentre ? 0 : (dz / distance) * clearance);
    point.hitPillar = true;
  }
  const fromCentre = hypot(point.x, point.z);
  const limit = Math.max(LEAST_PLAYABLE_RADIUS, arenaRadius - bodyRadius);
  if (fromCentre > limit) {
    point.x = (point.x / fromCentre) * limit;
    point.z = (point.z / fromCentre) * limit;
  }
  return point;
}

/** How far the point is inside the area of a warning. Negative outside. */
export function telegraphDepth(area: TelegraphArea, x: number, z: number): number {
  const dx = x - area.x;
  const dz = z - area.z;
  const reach = area.radius + TELEGRAPH_MARGIN;
  if (area.shape === 'circle') return reach - hypot(dx, dz);
  const along = dx * area.dirX + dz * area.dirZ;
  const across = Math.abs(-dx * area.dirZ + dz * area.dirX);
  if (area.shape === 'line') return Math.min(along, area.length - along, reach - across);
  const half = area.angleRad / 2;
  return Math.min(reach - hypot(dx, dz), along * sin(half) - across * cos(half));
}
