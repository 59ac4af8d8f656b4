/*
 * Shapes one petal as a strip of eight rows with a left edge, a middle line and a right edge, then
 * repeats it at equal angles around the y axis. Each corner is computed from its row and side
 * alone, so neighbouring cells meet exactly.
 */
import type { BufferGeometry } from 'three';
import { type Corner, TriangleList } from '#client/scenery/sky-realm/shapes/triangle-list';

const PETAL_ROWS = 8;

/** A ring of curved petals that rise from the level of its centre and are visible from both sides. */
export function createLotusPetalRingGeo(
  innerRadius: number,
  spread: number,
  petalWidth: number,
  petalCount: number,
  height: number,
  tilt: number,
  startAngle = 0,
): BufferGeometry {
  const triangles = new TriangleList();
  for (let petal = 0; petal < petalCount; petal += 1) {
    const angle = startAngle + (2 * Math.PI * petal) / petalCount;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    /** `side` is -1 or 1 for the edges, and 0 for the line in the middle. */
    const cornerAt = (row: number, side: number): Corner => {
      const s = row / (PETAL_ROWS - 1);
      // Zero at the root and practically zero at the tip, widest near s = 0.39. The minimum half
      // width below keeps both ends from collapsing to a point.
      const width = Math.sin(Math.PI * s ** 0.74) * (1 - 0.08 * s);
      const halfWidth = Math.max(0.03, 0.5 * petalWidth * width);
      const cup = 0.16 * petalWidth * width;
      const out = innerRadius + spread * Math.sin(0.55 * Math.PI * s) * Math.cos(tilt);
      const rise = height * s ** 1.38 + 0.24 * spread * s * Math.sin(tilt) - 0.14 * height * s ** 3.2;
      // Edges are lifted by `cup` and the middle is pushed outward, which hollows the petal.
      const reach = side === 0 ? out + 0.48 * cup : out;
      const x = reach * cos - side * halfWidth * sin;
      const z = reach * sin + side * halfWidth * cos;
      return [x, side === 0 ? rise : rise + cup, z, (side + 1) / 2, s];
    };
    for (let row = 0; row + 1 < PETAL_ROWS; row += 1) {
      for (const side of [-1, 0]) {
        const a = cornerAt(row, side);
        const b = cornerAt(row, side + 1);
        const c = cornerAt(row + 1, side);
        const d = cornerAt(row + 1, side + 1);
        triangles.add(a, b, d);
        triangles.add(a, d, c);
        // The same two triangles in reverse order, so that the petal also shows from behind.
        triangles.add(a, d, b);
        triangles.add(a, c, d);
      }
    }
  }
  return triangles.build();
}
