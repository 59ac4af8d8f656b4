/*
 * Joins rings of equal length into one indexed geometry. Points are laid out ring by ring,
 * followed by the tip and then the optional summit, and the faces are found purely from these
 * positions. Normals are computed once the faces exist and are then evened out along the seam.
 */
import { BufferAttribute, BufferGeometry, type Color, Vector3 } from 'three';

export interface SurfacePoint {
  at: Vector3;
  uv: readonly [u: number, v: number];
  colour: Color;
}

/**
 * A smooth surface through closed rings of points, from the highest to the lowest. The last point of each
 * ring repeats the first one, so that the texture can close.
 */
export function buildRingSurface(
  rings: readonly (readonly SurfacePoint[])[],
  { summit, tip }: { summit?: SurfacePoint; tip: SurfacePoint },
): BufferGeometry {
  // At least one ring is required, and all must have as many points as the first, or the index
  // arithmetic joins the wrong points.
  const width = rings[0]!.length;
  const points = [...rings.flat(), tip, ...(summit ? [summit] : [])];
  const position = new Float32Array(points.length * 3);
  const uv = new Float32Array(points.length * 2);
  const color = new Float32Array(points.length * 3);
  for (const [index, point] of points.entries()) {
    point.at.toArray(position, index * 3);
    uv.set(point.uv, index * 2);
    point.colour.toArray(color, index * 3);
  }
  const tipIndex = rings.length * width;
  const index: number[] = [];
  for (let c = 0; summit && c + 1 < width; c += 1) index.push(tipIndex + 1, c + 1, c);
  for (let upper = 0; upper + width < tipIndex; upper += width) {
    for (let c = upper; c + 1 < upper + width; c += 1) {
      // Faces look outward if the points run from +x toward +z and the next ring lies lower. Eight
      // rings of 73 points give 7 * 72 * 2 = 1008 triangles here.
      index.push(c, c + 1, c + 1 + width, c, c + 1 + width, c + width);
    }
  }
  for (let c = tipIndex - width; c + 1 < tipIndex; c += 1) index.push(c, c + 1, tipIndex);
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position, 3));
  geometry.setAttribute('uv', new BufferAttribute(uv, 2));
  geometry.setAttribute('color', new BufferAttribute(color, 3));
  geometry.setIndex(new BufferAttribute(new Uint32Array(index), 1));
  geometry.computeVertexNormals();
  // The ends of a ring share a position but are separate vertices, so each normal knows the faces
  // on one side only. Without averaging, the seam would show as a shading edge.
  for (let first = 0; first < tipIndex; first += width) closeSeam(geometry, first, first + width - 1);
  return geometry;
}

function closeSeam({ attributes: { normal } }: BufferGeometry, first: number, last: number): void {
  const shared = new Vector3().fromBufferAttribute(normal!, first);
  shared.add(new Vector3().fromBufferAttribute(normal!, last)).normalize();
  normal!.setXYZ(first, shared.x, shared.y, shared.z);
  normal!.setXYZ(last, shared.x, shared.y, shared.z);
}
