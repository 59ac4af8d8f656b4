import type { BushZone } from '#client/map/bush-zones';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import { clamp01, lerp } from '#core/kernel/geometry';
import { isInRiverTerrain } from '#core/map/map-areas';
import type { MapLayout } from '#core/model/map-layout';

/** Units this close to a bush, in metres, still move its grass. */
const BUSH_MARGIN_M = 1.45;

/** Takes a point in scene metres. Allocates nothing. */
export function isNearAnyBush(
  zones: readonly BushZone[],
  x: number,
  z: number,
  margin = BUSH_MARGIN_M,
): boolean {
  for (let k = 0; k < zones.length; k += 1) {
    const { x: middleX, z: middleZ, radiusM, spineXZ } = zones[k]!;
    const reach = radiusM + margin;
    if ((x - middleX) ** 2 + (z - middleZ) ** 2 > reach * reach) continue;
    if (!spineXZ || spineXZ.length < 2) return true;
    for (let s = 1; s < spineXZ.length; s += 1) {
      const from = spineXZ[s - 1]!;
      const to = spineXZ[s]!;
      const alongX = to.x - from.x;
      const alongZ = to.z - from.z;
      const lengthSquared = alongX * alongX + alongZ * alongZ || 1;
      const share = clamp01(((x - from.x) * alongX + (z - from.z) * alongZ) / lengthSquared);
      const halfWidth = lerp(from.halfWM, to.halfWM, share) + margin;
      const offX = x - from.x - share * alongX;
      const offZ = z - from.z - share * alongZ;
      if (offX * offX + offZ * offZ <= halfWidth * halfWidth) return true;
    }
  }
  return false;
}

/**
 * Takes a point in scene metres. Uses the classic map's river, scaled to the map; false on maps without a
 * river.
 */
export function isInRiverWater(map: Pick<MapLayout, 'width' | 'riverSpine'>, x: number, z: number): boolean {
  if (map.riverSpine.length === 0) return false;
  const toClassic = SCENE_MAP_EXTENT_M / (map.width / 100);
  return isInRiverTerrain(x * toClassic, -z * toClassic);
}
