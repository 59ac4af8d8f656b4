import { type BufferGeometry, IcosahedronGeometry } from 'three';
import { around, createSurface, type Point } from '#client/effects/toolkit/strip-geometries';

/**
 * Round shapes. `uv.x` runs around them, `uv.y` from the bottom or back to the other end. The caller owns
 * them.
 */

const { cos, max, sin, sqrt, PI } = Math;

/** An open column with a wide base and a slightly narrower middle. */
export function createFlaredColumnGeometry(
  topRadius: number,
  bottomRadius: number,
  height: number,
  radialSegments = 48,
  heightSegments = 10,
): BufferGeometry {
  return createTube({ columns: radialSegments, rows: heightSegments, isMirrored: true }, (angle, s) => {
    const flare = 1 + 0.22 * (1 - s) ** 3 - 0.1 * sin(PI * s);
    return around(angle, (bottomRadius + (topRadius - bottomRadius) * s) * flare, s * height);
  });
}

/** A slightly flattened teardrop that points along +z. */
export function createProjectileBodyGeometry(
  radius = 0.42,
  length = 2.6,
  radialSegments = 28,
  lengthSegments = 12,
): BufferGeometry {
  return createTube({ columns: radialSegments, rows: lengthSegments, isMirrored: false }, (angle, s) => {
    const girth = s <= 0.76 ? (s / 0.76) ** 0.72 : sqrt(max(0, 1 - ((s - 0.76) / 0.24) ** 2));
    const ring = radius * max(0.015, girth);
    return [ring * cos(angle), 0.76 * ring * sin(angle), (s - 0.62) * length];
  });
}

/** For the domes of shields. */
export function createIcosphereGeometry(radius = 1, detail = 3): BufferGeometry {
  return new IcosahedronGeometry(radius, detail);
}

/**
 * If the angle runs clockwise around the tube's axis, the order of the triangles must be reversed so that
 * they face outward.
 */
function createTube(
  { columns, rows, isMirrored }: { columns: number; rows: number; isMirrored: boolean },
  pointAt: (angle: number, along: number) => Point,
): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  const indices: number[] = [];
  for (let row = 0; row <= rows; row += 1) {
    for (let column = 0; column <= columns; column += 1) {
      positions.push(...pointAt((2 * PI * column) / columns, row / rows));
      uvs.push(column / columns, row / rows);
      if (row === rows || column === columns) continue;
      const here = row * (columns + 1) + column;
      const above = here + columns + 1;
      if (isMirrored) indices.push(here, above, here + 1, here + 1, above, above + 1);
      else indices.push(here, here + 1, above, here + 1, above + 1, above);
    }
  }
  const geometry = createSurface(positions, uvs, indices);
  geometry.computeVertexNormals();
  return geometry;
}
