/*
 * Builds a new geometry that holds each vertex twice, the second time with its normal negated, and
 * each triangle a second time in reverse order; only positions and normals are carried over.
 */
import { BufferAttribute, BufferGeometry } from 'three';

/** Adds a back to every face, so that figures need no double-sided material. */
export function twoSided(geometry: BufferGeometry): BufferGeometry {
  const front = geometry.getAttribute('position');
  const normal = geometry.getAttribute('normal');
  const count = front.count;
  const positions = new Float32Array(count * 6);
  const normals = new Float32Array(count * 6);
  for (let i = 0; i < count; i += 1) {
    for (let k = 0; k < 3; k += 1) {
      const at = i * 3 + k;
      positions[at] = positions[at + count * 3] = front.getComponent(i, k);
      normals[at] = normal.getComponent(i, k);
      normals[at + count * 3] = -normal.getComponent(i, k);
    }
  }
  const indices: number[] = [];
  const total = geometry.index?.count ?? count;
  // Geometry without an index uses its vertices in their stored order.
  const at = (i: number) => geometry.index?.getX(i) ?? i;
  for (let i = 0; i + 2 < total; i += 3) {
    // With 4 vertices, the triangle 0, 1, 2 gets the back 4, 6, 5. Swapping two corners turns it
    // the other way.
    indices.push(at(i), at(i + 1), at(i + 2), at(i) + count, at(i + 2) + count, at(i + 1) + count);
  }
  const doubled = new BufferGeometry();
  doubled.setAttribute('position', new BufferAttribute(positions, 3));
  doubled.setAttribute('normal', new BufferAttribute(normals, 3));
  doubled.setIndex(indices);
  return doubled;
}
