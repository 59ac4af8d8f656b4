import type { BufferGeometry } from 'three';
import { createSurface } from '#client/effects/toolkit/strip-geometries';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

/**
 * A band that follows the terrain around a point on the map, built ring by ring from the inside. Its heights
 * are absolute, so the mesh must be at height 0. Its `uv` is the offset from the centre in radii, along the
 * axes of the map.
 */
export function buildTerrainRingGeometry(
  coreX: number,
  coreY: number,
  radiusM: number,
  innerFrac = 0.6,
  outerFrac = 1.008,
  liftM = 0.085,
  segments = 96,
  rings = 8,
): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  const indices: number[] = [];
  for (let ring = 0; ring <= rings; ring += 1) {
    const fraction = innerFrac + ((outerFrac - innerFrac) * ring) / rings;
    for (let k = 0; k <= segments; k += 1) {
      const u = fraction * Math.cos((2 * Math.PI * k) / segments);
      const v = fraction * Math.sin((2 * Math.PI * k) / segments);
      const groundY = terrainElevationAtCore(coreX + 100 * radiusM * u, coreY + 100 * radiusM * v);
      positions.push(u * radiusM, groundY + liftM, -v * radiusM);
      uvs.push(u, v);
      const here = ring * (segments + 1) + k;
      const beyond = here + segments + 1;
      if (ring < rings && k < segments) indices.push(here, here + 1, beyond, here + 1, beyond + 1, beyond);
    }
  }
  return createSurface(positions, uvs, indices);
}
