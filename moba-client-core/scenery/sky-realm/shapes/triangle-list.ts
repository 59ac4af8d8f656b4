/*
 * Turns loose corners into one non-indexed geometry: positions and texture coordinates grow in two
 * parallel lists, which become attributes at the end.
 */
import { BufferGeometry, Float32BufferAttribute } from 'three';

/** A corner with its texture coordinates. */
export type Corner = readonly [x: number, y: number, z: number, u: number, v: number];

/** Collects a few flat-shaded triangles corner by corner. */
export class TriangleList {
  private readonly positions: number[] = [];
  private readonly uvs: number[] = [];

  add(...corners: readonly [Corner, Corner, Corner]): void {
    for (const [x, y, z, u, v] of corners) {
      this.positions.push(x, y, z);
      this.uvs.push(u, v);
    }
  }

  build(): BufferGeometry {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new Float32BufferAttribute(this.positions, 3));
    geometry.setAttribute('uv', new Float32BufferAttribute(this.uvs, 2));
    // No vertex is shared between triangles, so each corner gets its own triangle's normal, which
    // keeps the edges hard.
    geometry.computeVertexNormals();
    return geometry;
  }
}
