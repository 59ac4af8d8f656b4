/*
 * Builds the geometries of flames, smoke and braziers from formulas. Flames and smoke go through
 * Sheet, which samples a function over a grid and joins several such surfaces in one indexed
 * geometry; their second texture coordinate runs from base to top, as the fire shaders expect. The
 * brazier consists of a lathed body, hand-placed petals and a flattened cap of coal. Each call
 * creates new geometries, which the caller has to dispose.
 */
import { BufferAttribute, BufferGeometry, LatheGeometry, SphereGeometry, Vector2 } from 'three';

/* The shapes of flames and braziers, in metres. */

const FLAME_HEIGHT = 1.48;
/**
 * Angles are in half turns, so 0.25 is 45 degrees. A blade reaches to both sides of the axis, so
 * half a turn covers all directions.
 */
const BLADE = { angles: [0, 0.25, 0.5, 0.75], rows: 10, columns: 4 };
const CORE = { rings: 7, sides: 12 };

/** Four crossed blades around a core. The second texture coordinate runs up the flame. */
export function createFlameGeometry(): BufferGeometry {
  const sheet = new Sheet();
  for (const [blade, halfTurns] of BLADE.angles.entries()) {
    const [c, s] = [Math.cos(halfTurns * Math.PI), Math.sin(halfTurns * Math.PI)];
    const bow = blade % 2 === 0 ? 0.06 : -0.06;
    sheet.add(BLADE.columns, BLADE.rows, (u, v) => {
      // The width is 0.24 at the base and 0 at the tip. The exponent moves the peak of the sine
      // down from half the height to about a third, as 0.33 ** 0.62 is about 0.5.
      const width = 0.92 * Math.sin(Math.PI * v ** 0.62) + 0.24 * (1 - v);
      const across = 0.88 * width * (u - 0.5);
      const depth = bow * Math.sin(Math.PI * v) + 0.04 * Math.cos(Math.PI * (u - 0.5)) * (1 - v);
      return [across * c - depth * s, FLAME_HEIGHT * v, across * s + depth * c, u, v];
    });
  }
  sheet.add(CORE.sides, CORE.rings, (u, v) => {
    const angle = 2 * Math.PI * u;
    const radius = (0.3 * Math.sin(Math.PI * v ** 0.58) + 0.08 * (1 - v)) * (v > 0.96 ? 0.02 : 1);
    const height = FLAME_HEIGHT * 0.86 * v + 0.02;
    // The first texture coordinate swings between 0.22 and 0.78, which keeps the core in the hot
    // middle of the flame. It is equal at both ends of the ring, so no seam shows.
    return [Math.cos(angle) * radius, height, Math.sin(angle) * radius, 0.5 + 0.28 * Math.sin(angle), v];
  });
  return sheet.build();
}

/** Two upright sheets, a cross when seen from above. */
export function createSmokeGeometry(): BufferGeometry {
  // The six rows give the shader vertices at which it can bend the smoke.
  const sheet = new Sheet();
  sheet.add(2, 6, (u, v) => [0.95 * (u - 0.5), 1.35 * v, 0, u, v]);
  sheet.add(2, 6, (u, v) => [0, 1.35 * v, 0.95 * (0.5 - u), u, v]);
  return sheet.build();
}

/** Cross-section of a brazier: a foot, a thin stem and a bowl. */
const BRAZIER_PROFILE = [
  [0, 0],
  [0.42, 0],
  [0.39, 0.14],
  [0.32, 0.22],
  [0.3, 0.32],
  [0.18, 0.42],
  [0.14, 0.78],
  [0.22, 0.9],
  [0.38, 1.04],
  [0.46, 1.18],
  [0.42, 1.24],
  [0.34, 1.12],
  [0, 1.04],
] as const;

const PETALS = 8;

export interface BrazierShapes {
  body: BufferGeometry;
  petals: BufferGeometry;
  coal: BufferGeometry;
}

export function createBrazierShapes(): BrazierShapes {
  const profile = BRAZIER_PROFILE.map(([radius, height]) => new Vector2(radius, height));
  // The coal is flattened before it is raised, otherwise its height would shrink too. Its top is
  // at 1.07 + 0.32 * 0.48 = 1.22, just below the rim at 1.24.
  return {
    body: new LatheGeometry(profile, 12),
    petals: createLotusPetals(),
    coal: new SphereGeometry(0.32, 12, 8, 0, 2 * Math.PI, 0, 0.55 * Math.PI)
      .scale(1, 0.48, 1)
      .translate(0, 1.07, 0),
  };
}

/** Eight petals around the rim of the bowl, with five faces each. */
function createLotusPetals(): BufferGeometry {
  const positions: number[] = [];
  for (let petal = 0; petal < PETALS; petal += 1) {
    const angle = (2 * Math.PI * petal) / PETALS;
    const [c, s] = [Math.cos(angle), Math.sin(angle)];
    // Turns a point given relative to the petal into the brazier's space. For petal 2, at 90
    // degrees, (0.34, 0.14) becomes x = -0.14, z = 0.34.
    const at = (out: number, aside: number, height: number) => [
      c * out - s * aside,
      height,
      s * out + c * aside,
    ];
    const [baseRight, baseLeft] = [at(0.34, 0.14, 0.98), at(0.34, -0.14, 0.98)];
    const [middleRight, middleLeft] = [at(0.49, 0.17, 1.16), at(0.49, -0.17, 1.16)];
    const tip = at(0.52, 0, 1.32);
    const centre = at(0.45, 0, 1.14);
    for (const face of [
      [baseRight, centre, middleRight],
      [baseRight, baseLeft, centre],
      [baseLeft, middleLeft, centre],
      [middleRight, centre, tip],
      [centre, middleLeft, tip],
    ])
      positions.push(...face.flat());
  }
  // No vertices are shared between faces, so the computed normals are flat and the petals look
  // faceted.
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.computeVertexNormals();
  return geometry;
}

/** Collects curved surfaces of quads in one geometry. */
class Sheet {
  private readonly positions: number[] = [];
  private readonly uvs: number[] = [];
  private readonly indices: number[] = [];

  /**
   * Samples (columns + 1) * (rows + 1) points, with u and v from 0 to 1 inclusive. The callback
   * returns x, y, z and the two texture coordinates.
   */
  add(columns: number, rows: number, at: (u: number, v: number) => readonly number[]): void {
    // Indices continue after the vertices of earlier surfaces.
    const first = this.positions.length / 3;
    for (let row = 0; row <= rows; row += 1) {
      for (let column = 0; column <= columns; column += 1) {
        const [x, y, z, u, v] = at(column / columns, row / rows) as [number, number, number, number, number];
        this.positions.push(x, y, z);
        this.uvs.push(u, v);
        // The last row and column only close the quads before them.
        if (row === rows || column === columns) continue;
        const here = first + row * (columns + 1) + column;
        const above = here + columns + 1;
        // With 2 columns, the first quad has here = 0 and above = 3, which gives the triangles 0,
        // 1, 3 and 1, 4, 3.
        this.indices.push(here, here + 1, above, here + 1, above + 1, above);
      }
    }
  }

  build(): BufferGeometry {
    const geometry = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(new Float32Array(this.positions), 3))
      .setAttribute('uv', new BufferAttribute(new Float32Array(this.uvs), 2))
      .setIndex(this.indices);
    geometry.computeVertexNormals();
    return geometry;
  }
}
