import { coreToScene } from '#client/platform/scene-coordinates';
import type { MapBush, MapLayout } from '#core/model/map-layout';

/** A bush as its effects see it, in scene metres. */
export interface BushZone {
  x: number;
  z: number;
  radiusM: number;
  /** Points along its middle with half its width there. */
  spineXZ?: { x: number; z: number; halfWM: number }[];
}

export function bushZonesOf({ bushes }: MapLayout): BushZone[] {
  return bushes.map((bush) => {
    const { x, z } = coreToScene(bush.center.x, bush.center.y);
    const zone: BushZone = { x, z, radiusM: Math.max(1.8, bush.radius / 100) };
    const spine = spineOf(bush);
    return spine ? { ...zone, spineXZ: spine } : zone;
  });
}

function spineOf({ centerline = [], widths = [], radius }: MapBush): BushZone['spineXZ'] | null {
  if (centerline.length < 2) return null;
  return centerline.map((point, index) => {
    const { x, z } = coreToScene(point.x, point.y);
    return { x, z, halfWM: Math.max(0.9, (widths[index] ?? radius) / 200) };
  });
}
