import { BufferAttribute, BufferGeometry, type Color, Float32BufferAttribute, Vector3 } from 'three';

export interface SurfacePoint {
  at: Vector3;
  uv: readonly [u: number, v: number];
  colour: Color;
}

/**
 * A smooth surface through closed rings of points, the highest first. The last point of each ring repeats its first
 * one, so that a texture can close. Faces run from the top down.
 */
export function buildRingSurface(
  rings: readonly (readonly SurfacePoint[])[],
  { summit, tip }: { summit?: SurfacePoint; tip: SurfacePoint },
): BufferGeometry {
  const width = rings[0]!.length;
  const points = [...rings.flat(), tip, ...(summit ? [summit] : [])];
  const tipIndex = rings.length * width;
  const index: number[] = [];
  for (let c = 0; summit && c + 1 < width; c += 1) index.push(tipIndex + 1, c + 1, c);
  for (let upper = 0; upper + width < tipIndex; upper += width) {
    for (let c = upper; c + 1 < upper + width; c += 1) {
      index.push(c, c + 1, c + 1 + width, c, c + 1 + width, c + width);
    }
  }
  for (let c = tipIndex - width; c + 1 < tipIndex; c += 1) index.push(c, c + 1, tipIndex);
  const geometry = new BufferGeometry();
  geometry.setAttribute(
    'position',
    new Float32BufferAttribute(
      points.flatMap(({ at }) => at.toArray()),
      3,
    ),
  );
  geometry.setAttribute(
    'uv',
    new Float32BufferAttribute(
      points.flatMap(({ uv }) => [...uv]),
      2,
    ),
  );
  geometry.setAttribute(
    'color',
    new Float32BufferAttribute(
      points.flatMap(({ colour }) => colour.toArray()),
      3,
    ),
  );
  geometry.setIndex(new BufferAttribute(new Uint32Array(index), 1));
  geometry.computeVertexNormals();
  for (let first = 0; first < tipIndex; first += width) closeSeam(geometry, first, first + width - 1);
  return geometry;
}

function closeSeam({ attributes: { normal } }: BufferGeometry, first: number, last: number): void {
  const shared = new Vector3().fromBufferAttribute(normal!, first);
  shared.add(new Vector3().fromBufferAttribute(normal!, last)).normalize();
  normal!.setXYZ(first, shared.x, shared.y, shared.z);
  normal!.setXYZ(last, shared.x, shared.y, shared.z);
}
