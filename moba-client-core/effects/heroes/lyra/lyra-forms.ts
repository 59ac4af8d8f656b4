/*
 * Builds the geometry behind each form name. The simple forms are three.js primitives, while the
 * wing, the two bolts and the silk are collected strip by strip in a `LyraStripBuilder`, which
 * merges them into one surface. The wing follows curves from a table of feathers, and the bolts
 * mirror a table of facets. Nothing is cached here, so each call of `createLyraForm` makes a new
 * geometry.
 */
import { type BufferGeometry, CubicBezierCurve, OctahedronGeometry, PlaneGeometry, Vector2 } from 'three';
import { createSurface, type Point } from '#client/effects/toolkit/strip-geometries';
import { lerp } from '#core/kernel/geometry';

/**
 * The entries are functions so that nothing is built on import. `LANCE`, `SHUTTLE` and the builder
 * class are declared further down, and reading them while this table is created would throw.
 */
const FORMS = {
  quad: () => new PlaneGeometry(2, 2),
  // Only a carrier of coordinates: the thread shader takes the length from `uv.x` and the width
  // from `position.y`, which runs from -0.5 to 0.5.
  thread: () => new PlaneGeometry(1, 1),
  jewel: () => new OctahedronGeometry(1),
  wing: createLyraWingGeometry,
  lance: () => createLyraBoltGeometry(LANCE),
  shuttle: () => createLyraBoltGeometry(SHUTTLE),
  /**
   * Two cords along the z axis, which the shader winds around each other. The second one has u coordinates
   * from 2 on.
   */
  silk: () =>
    new LyraStripBuilder()
      .strip(60, 1, (u) => [0, 0, u])
      .strip(60, 1, (u) => [0, 0, u], 2)
      .build(),
};

export type LyraForm = keyof typeof FORMS;

export function createLyraForm(form: LyraForm): BufferGeometry {
  return FORMS[form]();
}

class LyraStripBuilder {
  private readonly positions: number[] = [];
  private readonly uvs: number[] = [];
  private readonly indices: number[] = [];

  /**
   * Adds a grid of (nu + 1) * (nv + 1) vertices, with two triangles per cell. `strip(1, 2, ...)`
   * gives 6 vertices and 4 triangles. Indices count from the vertices already stored, so strips
   * can follow one another, but they share no vertices and their normals are not smoothed across
   * the seam.
   */
  strip(nu: number, nv: number, pointAt: (u: number, v: number) => Point, uOffset = 0): this {
    for (let i = 0; i <= nu; i += 1) {
      for (let j = 0; j <= nv; j += 1) {
        const here = this.positions.length / 3;
        const next = here + nv + 1;
        this.positions.push(...pointAt(i / nu, j / nv));
        this.uvs.push(i / nu + uOffset, j / nv);
        if (i < nu && j < nv) this.indices.push(here, next, here + 1, here + 1, next, next + 1);
      }
    }
    return this;
  }

  build(): BufferGeometry {
    const surface = createSurface(this.positions, this.uvs, this.indices);
    surface.computeVertexNormals();
    return surface;
  }
}

/**
 * `z` must match the depth formula of the wing at the end of the first feather: -0.04 - 0.06 -
 * 0.156 = -0.256. Change it along with that formula or the height of that feather's root.
 */
export const WING_TIP = { x: 1.89, y: 1.43, z: -0.256 };

/** For each feather: height of its root, two control points, its tip, and its greatest half width. */
const FEATHERS = [
  [0.06, 0.57, 0.81, 1.53, 0.73, WING_TIP.x, WING_TIP.y, 0.217],
  [0.04, 0.61, 0.64, 1.33, 0.46, 1.82, 0.936, 0.215],
  [0.018, 0.42, 0.424, 1.15, 0.28, 1.57, 0.531, 0.188],
  [-0.005, 0.42, 0.298, 0.85, 0.04, 1.31, 0.202, 0.16],
  [-0.018, 0.57, 0.172, 0.64, -0.136, 0.98, -0.093, 0.135],
  [-0.034, 0.52, 0.08, 0.47, -0.23, 0.725, -0.267, 0.105],
] as const;

function createLyraWingGeometry(): BufferGeometry {
  const wing = new LyraStripBuilder();
  for (const [y0, x1, y1, x2, y2, x3, y3, width] of FEATHERS) {
    const quill = new CubicBezierCurve(
      new Vector2(0.125, y0),
      new Vector2(x1, y1),
      new Vector2(x2, y2),
      new Vector2(x3, y3),
    );
    // `u` runs along the quill and `v` across it, offset along the curve's normal. The width is
    // zero at both ends, so each feather closes to a point.
    wing.strip(32, 4, (u, v) => {
      const { x, y } = quill.getPoint(u);
      const along = quill.getTangent(u);
      // A negative base would turn `** 0.8` into NaN, so rounding must not take the sine below
      // zero.
      const belly = Math.max(0, Math.sin(Math.PI * u));
      const half = width * belly ** 0.8 * (1 - 0.25 * u * u);
      const aside = (2 * v - 1) * half;
      const depth = -0.04 - y0 - 0.156 * u - 0.19 * belly + 0.35 * half * Math.sin(Math.PI * v);
      return [x - along.y * aside, y + along.x * aside, depth];
    });
  }
  return wing.build();
}

/** The four corners of a facet on the right half, each as x and z. The nose points toward +z. */
type Facet = readonly [number, number, number, number, number, number, number, number];

const LANCE: readonly Facet[] = [
  [0, 0.52, 0.113, 0.128, 0.085, 0.115, 0, 0.397],
  [0.113, 0.128, 0.095, 0.023, 0, -0.34, 0.052, 0.056],
];

/**
 * Practically the same fore and aft, unlike the lance, whose nose reaches 0.52 but whose tail only
 * 0.34.
 */
const SHUTTLE: readonly Facet[] = [
  [0, 0.56, 0.157, 0.216, 0.119, 0.215, 0, 0.438],
  [0.157, 0.216, 0.157, -0.216, 0.119, -0.216, 0.119, 0.215],
  [0.157, -0.216, 0, -0.56, 0, -0.438, 0.119, -0.215],
  [0.113, 0.297, 0.038, 0.186, 0.06, 0.165, 0.146, 0.21],
  [0.113, -0.297, 0.038, -0.186, 0.06, -0.165, 0.146, -0.21],
  [0, 0.43, 0.039, 0.335, 0, 0.265, -0.004, 0.361],
  [0, -0.43, 0.039, -0.335, 0, -0.265, -0.004, -0.361],
];

/**
 * Each facet becomes four strips, for left and right, top and bottom, so the lance's 2 facets give
 * 8 strips and 32 triangles. With two steps across, `v` is exactly 0.5 in the middle, which raises
 * a ridge of 0.028 between edges of 0.002; another step count could lose that ridge. Mirrored
 * copies wind the other way, which the metal shader evens out by taking absolute values of its dot
 * products.
 */
function createLyraBoltGeometry(facets: readonly Facet[]): BufferGeometry {
  const bolt = new LyraStripBuilder();
  for (const [ex, ez, ix, iz, ax, az, ox, oz] of facets) {
    for (const side of [1, -1]) {
      for (const face of [1, -1]) {
        bolt.strip(1, 2, (u, v) => [
          side * lerp(lerp(ex, ix, u), lerp(ox, ax, u), v),
          face * (v === 0.5 ? 0.028 : 0.002),
          lerp(lerp(ez, iz, u), lerp(oz, az, u), v),
        ]);
      }
    }
  }
  // The normals are already computed, so splitting the vertices keeps their smoothing.
  return bolt.build().toNonIndexed();
}
