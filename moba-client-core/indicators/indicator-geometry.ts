import type { BufferGeometry } from 'three';
import { createSurface } from '#client/effects/toolkit/strip-geometries';
import { lerp } from '#core/kernel/geometry';

/* Flat meshes in metres, fine enough to follow the ground. Shapes with a direction point along +x. */

type GroundVertex = readonly [x: number, z: number, u: number, v: number];

/** The distance from the middle of the texture is proportional to the distance from the centre. */
export function buildPolarDiscGeometry(
  radiusM: number,
  innerFraction: number,
  segments: number,
  rings: number,
): BufferGeometry {
  return buildGrid(rings, segments, (outward, round) => {
    const share = lerp(innerFraction, 1, outward);
    const x = share * Math.cos(2 * Math.PI * round);
    const y = share * Math.sin(2 * Math.PI * round);
    return [radiusM * x, -radiusM * y, 0.5 + 0.5 * x, 0.5 + 0.5 * y];
  });
}

export function buildConeSectorGeometry(
  radiusM: number,
  fullAngleRad: number,
  segments: number,
  rings: number,
): BufferGeometry {
  return buildGrid(rings, segments, (outward, across) => {
    const angle = (across - 0.5) * fullAngleRad;
    return [radiusM * outward * Math.cos(angle), -radiusM * outward * Math.sin(angle), outward, across];
  });
}

/** One metre long; stretched when it is laid. */
export function buildCorridorGeometry(
  widthM: number,
  lengthSegments: number,
  widthSegments: number,
): BufferGeometry {
  return buildGrid(lengthSegments, widthSegments, (along, across) => [
    along,
    (0.5 - across) * widthM,
    along,
    across,
  ]);
}

const ARROW_UVS = [
  [0, 0],
  [0, 0.5],
  [0, 1],
  [0.5, 0.25],
  [0.5, 0.5],
  [0.5, 0.75],
  [1, 0.5],
] as const;
const ARROW_TRIANGLES = [0, 1, 3, 1, 4, 3, 1, 2, 4, 2, 5, 4, 3, 4, 6, 4, 5, 6];

/** One metre long, and wider at its base than the corridor that it ends. */
export function buildArrowHeadGeometry(widthM: number): BufferGeometry {
  return surfaceOf(
    ARROW_UVS.map(([u, v]) => [u, (v - 0.5) * 1.44 * widthM, u, v]),
    ARROW_TRIANGLES,
  );
}

function buildGrid(
  rows: number,
  columns: number,
  vertexAt: (row: number, column: number) => GroundVertex,
): BufferGeometry {
  const vertices: GroundVertex[] = [];
  const triangles: number[] = [];
  for (let row = 0; row <= rows; row++) {
    for (let column = 0; column <= columns; column++) {
      const near = vertices.push(vertexAt(row / rows, column / columns)) - 1;
      const far = near + columns + 1;
      if (row < rows && column < columns) triangles.push(near, far, near + 1, near + 1, far, far + 1);
    }
  }
  return surfaceOf(vertices, triangles);
}

function surfaceOf(vertices: readonly GroundVertex[], triangles: number[]): BufferGeometry {
  return createSurface(
    vertices.flatMap(([x, z]) => [x, 0, z]),
    vertices.flatMap(([, , u, v]) => [u, v]),
    triangles,
  );
}
