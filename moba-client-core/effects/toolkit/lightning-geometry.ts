import type { BufferGeometry } from 'three';
import { createSurface, type Point, stripIndices } from '#client/effects/toolkit/strip-geometries';

const { cos, floor, max, sin, PI } = Math;

const TRUNK_STEPS = 24;
const BRANCH_STEPS = 4;
/**
 * `fork` is the index of a point on the main bolt, counted from the top. `turn` is relative to the lean of
 * the bolt.
 */
const BRANCHES = [
  { fork: 13, turn: 1.35, span: 0.62, drop: 1.55 },
  { fork: 17, turn: -1.55, span: 0.52, drop: 1.25 },
  { fork: 20, turn: 2.6, span: 0.44, drop: 0.85 },
];
/** Each path consists of three crossed ribbons, so that it looks equally wide from all sides. */
const RIBBON_DIRECTIONS = [0, PI / 3, (2 * PI) / 3];

interface Path {
  points: Point[];
  width: number;
  taper: number;
}

/** A jagged bolt from the height `length` down to the origin. `uv.x` runs across it, `uv.y` downward. */
export function createLightningBoltGeometry(length = 9, width = 0.22, seed = 1): BufferGeometry {
  const lean = (seed % 4) * 1.57 + 0.65;
  const jag = (k: number) => {
    const scrambled = sin(127.1 * k + 311.7 * seed) * 43758.5453;
    return scrambled - floor(scrambled) - 0.5;
  };
  const trunk = Array.from({ length: TRUNK_STEPS + 1 }, (_, k): Point => {
    const up = 1 - k / TRUNK_STEPS;
    const swing = k % TRUNK_STEPS === 0 ? 0 : 2 * sin(PI * up) * (0.14 + 0.14 * up);
    const off = 0.055 * length * up;
    return [cos(lean) * off + swing * jag(5 * k + 1), up * length, sin(lean) * off + swing * jag(5 * k + 2)];
  });
  const branches = BRANCHES.map(({ fork, turn, span, drop }): Path => {
    const [x, y, z] = trunk[fork]!;
    const points = Array.from({ length: BRANCH_STEPS + 1 }, (_, m): Point => {
      if (m === 0) return [x, y, z];
      const out = m / BRANCH_STEPS;
      return [
        x + cos(lean + turn) * out * span + 0.14 * jag(10 * fork + m),
        max(0.08, y - out * drop),
        z + sin(lean + turn) * out * span + 0.14 * jag(10 * fork + m + 5),
      ];
    });
    return { points, width: 0.22 * width, taper: 0.85 };
  });
  return createRibbons([{ points: trunk, width, taper: 0.78 }, ...branches]);
}

function createRibbons(paths: readonly Path[]): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  const indices: number[] = [];
  for (const { points, width, taper } of paths) {
    for (const direction of RIBBON_DIRECTIONS) {
      indices.push(...stripIndices(points.length - 1, positions.length / 3));
      for (const [m, [x, y, z]] of points.entries()) {
        const along = m / (points.length - 1);
        const half = max(0.018, width * (1 - taper * along));
        const [dx, dz] = [half * cos(direction), half * sin(direction)];
        positions.push(x - dx, y, z - dz, x + dx, y, z + dz);
        uvs.push(0, along, 1, along);
      }
    }
  }
  return createSurface(positions, uvs, indices);
}
