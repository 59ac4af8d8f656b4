/*
 * Builds one indexed mesh for a fish from two tables: rings joined into a tube and closed by a
 * nose point, then loose triangles as fins. All parts write to the same growing lists, so each new
 * part takes its first index from the number of points so far.
 */
import { BufferAttribute, BufferGeometry } from 'three';

type Triple = readonly [number, number, number];

const SIDES = 6;

/** Cross-sections from the nose to the tail: position along the body, half width, half height and colour. */
const RINGS = [
  [0.34, 0.012, 0.012, 1, 0.96, 0.92],
  [0.25, 0.072, 0.044, 1, 0.88, 0.82],
  [0.12, 0.105, 0.062, 1, 0.98, 0.94],
  [-0.02, 0.086, 0.056, 0.96, 0.84, 0.78],
  [-0.15, 0.044, 0.036, 1, 0.94, 0.88],
  [-0.24, 0.018, 0.022, 0.98, 0.92, 0.86],
] as const;

/**
 * Each fin is a triangle with its root and two tips: both halves of the tail and its lower fin, the breast
 * fins and the back fin.
 */
const FINS: readonly (readonly [Triple, Triple, Triple])[] = [
  [
    [0, 0.01, -0.22],
    [-0.085, 0.032, -0.45],
    [0, 0.012, -0.35],
  ],
  [
    [0, 0.01, -0.22],
    [0, 0.012, -0.35],
    [0.085, 0.032, -0.45],
  ],
  [
    [0, -0.01, -0.22],
    [-0.055, -0.012, -0.42],
    [0.055, -0.012, -0.42],
  ],
  [
    [0.078, -0.008, 0.14],
    [0.22, -0.018, 0.04],
    [0.14, -0.015, -0.04],
  ],
  [
    [-0.078, -0.008, 0.14],
    [-0.14, -0.015, -0.04],
    [-0.22, -0.018, 0.04],
  ],
  [
    [0, 0.058, 0.1],
    [0, 0.115, -0.06],
    [0, 0.038, -0.14],
  ],
];

/** A koi in metres. Its nose points toward +z. */
export function createSpiritFishGeometry(): BufferGeometry {
  const positions: number[] = [];
  const normals: number[] = [];
  const colors: number[] = [];
  const indices: number[] = [];
  // Adds to all three lists at once; they must stay equally long, because one index addresses all
  // of them.
  const addPoint = (position: Triple, normal: Triple, color: Triple) => {
    positions.push(...position);
    normals.push(...normal);
    colors.push(...color);
  };
  for (const [ring, [z, halfWidth, halfHeight, red, green, blue]] of RINGS.entries()) {
    for (let side = 0; side < SIDES; side += 1) {
      const angle = (2 * Math.PI * side) / SIDES;
      const [c, s] = [Math.cos(angle), Math.sin(angle)];
      // Dividing by the half axes gives the direction perpendicular to an ellipse, which this
      // length normalises. The fixed 0.12 tilts the normals a little toward the nose.
      const length = Math.hypot(c / halfWidth, s / halfHeight);
      // The two lower points of a ring, at 240 and 300 degrees, are 8 percent darker.
      const shade = s < 0 ? 0.92 : 1;
      addPoint(
        [c * halfWidth, s * halfHeight, z],
        [c / halfWidth / length, s / halfHeight / length, 0.12],
        [red * shade, green * shade, blue * shade],
      );
      // The last ring has no successor to be joined to.
      if (ring === RINGS.length - 1) continue;
      const here = ring * SIDES + side;
      // Wraps around, so side 5 is joined to side 0: in the first ring the triangles are 5, 11, 0
      // and 0, 11, 6.
      const next = ring * SIDES + ((side + 1) % SIDES);
      indices.push(here, here + SIDES, next, next, here + SIDES, next + SIDES);
    }
  }
  // Index 36, after six rings of six points.
  const nose = positions.length / 3;
  addPoint([0, 0, 0.37], [0, 0.2, 1], [1, 0.98, 0.94]);
  for (let side = 0; side < SIDES; side += 1) indices.push(nose, side, (side + 1) % SIDES);
  for (const [root, one, other] of FINS) {
    const first = positions.length / 3;
    addPoint(root, [0, 1, 0], [1, 0.98, 0.96]);
    addPoint(one, [0, 1, 0], [1, 0.99, 0.95]);
    addPoint(other, [0, 1, 0], [1, 0.99, 0.95]);
    // The vertical part of the triangle's normal. If it is negative, the tips are swapped so that
    // the front faces up, like the normals. The first fin gives -0.23 * 0 - 0.085 * 0.13, about
    // -0.011, and is swapped; the upright back fin gives 0 and keeps its order.
    const facing = (one[2] - root[2]) * (other[0] - root[0]) - (one[0] - root[0]) * (other[2] - root[2]);
    indices.push(first, ...(facing >= 0 ? [first + 1, first + 2] : [first + 2, first + 1]));
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('normal', new BufferAttribute(new Float32Array(normals), 3))
    .setAttribute('color', new BufferAttribute(new Float32Array(colors), 3))
    .setIndex(indices);
}
