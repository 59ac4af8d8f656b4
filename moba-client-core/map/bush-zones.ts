import { coreToScene } from '#client/platform/scene-coordinates';
import { dist } from '#core/kernel/geometry';
import type { MapBush } from '#core/model/map-layout';

/** A bush in scene metres, as visual effects need it. */
export interface BushZone {
  x: number;
  z: number;
  radiusM: number;
  /** Points along its centre line, with half the width of the bush there. */
  spineXZ?: { x: number; z: number; halfWM: number }[];
}

export type BushOutline = Pick<MapBush, 'center' | 'radius' | 'centerline' | 'widths'>;

const LEAST_RADIUS_M = 1.8;
const LEAST_HALF_WIDTH_M = 0.9;

export function bushZoneOf(bush: BushOutline): BushZone {
  const { x, z } = coreToScene(bush.center.x, bush.center.y);
  const zone: BushZone = { x, z, radiusM: Math.max(LEAST_RADIUS_M, bush.radius / 100) };
  const spine = spineOf(bush);
  return spine ? { ...zone, spineXZ: spine } : zone;
}

/** Adds the bushes of a map file, except for those at positions that are already known. */
export function mergeBushZonesFromMeta(zones: BushZone[], bushes: readonly BushOutline[] = []): void {
  for (const bush of bushes) {
    // The file may contain invalid values.
    if (!Number.isFinite(bush?.center?.x + bush?.center?.y + bush?.radius)) continue;
    const zone = bushZoneOf(bush);
    if (zones.every(({ x, z }) => dist(x, z, zone.x, zone.z) >= LEAST_RADIUS_M)) zones.push(zone);
  }
}

function spineOf({ centerline = [], widths = [], radius }: BushOutline): BushZone['spineXZ'] | null {
  if (centerline.length < 2) return null;
  return centerline.map((point, index) => {
    const { x, z } = coreToScene(point.x, point.y);
    return { x, z, halfWM: Math.max(LEAST_HALF_WIDTH_M, (widths[index] ?? radius) / 200) };
  });
}
