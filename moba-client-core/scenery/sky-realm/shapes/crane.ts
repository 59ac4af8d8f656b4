/*
 * Builds a bird from six loose triangles without an index, so each one gets its own flat normal.
 */
import { BufferGeometry, Float32BufferAttribute } from 'three';

/** A flying crane that faces +z: head, tail, and two feathers for each wing. */
export function createStylizedCraneGeo(): BufferGeometry {
  const crane = new BufferGeometry();
  crane.setAttribute('position', new Float32BufferAttribute([...BODY, ...wing(-1), ...wing(1)], 3));
  crane.computeVertexNormals();
  return crane;
}

const BODY = [0, 0, 1.35, -0.18, 0, 0.2, 0.18, 0, 0.2, -0.18, 0, 0.2, 0, 0, -1.05, 0.18, 0, 0.2];

function wing(side: number): number[] {
  const root = [side * 0.14, 0, 0.35];
  const joint = [side * 0.95, 0.08, 0.12];
  const tail = [side * 0.14, 0, -0.45];
  const tip = [side * 1.65, 0.02, -0.32];
  // Mirroring a triangle reverses its winding. The right wing therefore lists its corners in the
  // other order, and all faces point the same way, downward.
  return side < 0
    ? [...root, ...joint, ...tail, ...joint, ...tip, ...tail]
    : [...root, ...tail, ...joint, ...joint, ...tail, ...tip];
}
