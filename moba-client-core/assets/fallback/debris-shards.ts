/*
 * Builds the geometry of small broken pieces from fixed tables, so that repeated calls give the
 * same form. Stone and crystal are closed shells: shellFaces lists their triangles,
 * pushShardTriangle turns these outward and appends them to flat arrays, and shardGeometry packs
 * the arrays into buffers. The tile takes another way and bends a subdivided box.
 */
import { BoxGeometry, BufferAttribute, BufferGeometry } from 'three';
import type { Triple } from '#client/assets/fallback/figure-sculptor';

/** Positions and texture coordinates of a triangle list that is being built. */
export interface ShardMesh {
  /**
   * Three numbers per corner here and two in uvs. Both lists must grow together, because a corner
   * is found by its index.
   */
  positions: number[];
  uvs: number[];
}

export type TriangleUvs = readonly [
  readonly [number, number],
  readonly [number, number],
  readonly [number, number],
];

/**
 * Adds one triangle that faces away from `centre`. Without texture coordinates, they are taken from the
 * corners' positions, projected along the axis that the triangle faces most.
 */
export function pushShardTriangle(
  mesh: ShardMesh,
  corners: readonly [Triple, Triple, Triple],
  options: { centre?: Triple; uvScale?: number; uvs?: TriangleUvs } = {},
): void {
  const { centre = [0, 0, 0], uvScale = 1, uvs } = options;
  const [a, b, c] = corners;
  // Its length is left as it is, since just its direction and its largest part matter below.
  const normal = cross(subtract(b, a), subtract(c, a));
  const middle: Triple = [(a[0] + b[0] + c[0]) / 3, (a[1] + b[1] + c[1]) / 3, (a[2] + b[2] + c[2]) / 3];
  // The centre must lie inside the body. If a face at x = 1 has the normal (-1, 0, 0), the product
  // is -1 and two corners are swapped. At exactly 0 the given order stays.
  const isInward = dot(normal, subtract(middle, centre)) < 0;
  const order = isInward ? ([0, 2, 1] as const) : ([0, 1, 2] as const);
  for (const index of order) {
    const corner = corners[index];
    mesh.positions.push(...corner);
    // Looked up by the same index as the corner, so that a swapped triangle keeps its texture the
    // right way round.
    mesh.uvs.push(...(uvs ? uvs[index] : projectedUv(corner, normal, uvScale)));
  }
}

/** A rough piece of stone near the origin, about ten centimetres wide. It is scaled up for use. */
export function buildStoneShardGeometry(): BufferGeometry {
  const upperRadii = [0.074, 0.048, 0.068, 0.044, 0.066, 0.054];
  const upperHeights = [0.026, 0.032, 0.018, 0.03, 0.022, 0.034];
  const lowerRadii = [0.06, 0.066, 0.046, 0.064, 0.048, 0.058];
  const lowerHeights = [-0.028, -0.02, -0.032, -0.024, -0.034, -0.022];
  // Sixty degrees apart, shifted in turn by 0.14 and -0.11 radians. The gaps alternate between
  // about 0.80 and 1.30, so the points stay in order around the ring.
  const angles = upperRadii.map((_, k) => (Math.PI * k) / 3 + (k % 2 === 0 ? 0.14 : -0.11));
  const upper = angles.map((angle, k): Triple => {
    const radius = upperRadii[k] ?? 0;
    return [1.14 * radius * Math.cos(angle), upperHeights[k] ?? 0, 0.86 * radius * Math.sin(angle)];
  });
  const lower = angles.map((angle, k): Triple => {
    const radius = lowerRadii[k] ?? 0;
    // The lower ring is twisted against the upper one, so that the sides do not line up like those
    // of a prism.
    const turn = angle + 0.3;
    return [1.06 * radius * Math.cos(turn), lowerHeights[k] ?? 0, 0.88 * radius * Math.sin(turn)];
  });
  const mesh: ShardMesh = { positions: [], uvs: [] };
  const tips = { top: [0.012, 0.038, -0.008], bottom: [-0.01, -0.036, 0.009] } as const;
  for (const corners of shellFaces(upper, lower, tips)) {
    // A corner 0.08 from the middle gets 0.08 × 6.2 + 0.5 = 0.996, so the stone spans about one
    // width of the texture.
    pushShardTriangle(mesh, corners.points, { uvScale: 6.2 });
  }
  return shardGeometry(mesh);
}

/** A splinter of crystal. Its texture wraps around it once, from the lower tip to the upper one. */
export function buildCrystalShardGeometry(): BufferGeometry {
  const upperRadii = [0.032, 0.027, 0.034, 0.026, 0.031, 0.028];
  const upperHeights = [0.03, 0.024, 0.034, 0.026, 0.032, 0.025];
  const lowerRadii = [0.024, 0.03, 0.022, 0.028, 0.023, 0.027];
  const lowerHeights = [-0.044, -0.052, -0.04, -0.048, -0.054, -0.042];
  const angles = upperRadii.map((_, k) => (Math.PI * k) / 3 + (k % 2 === 0 ? 0.06 : -0.05));
  const upper = angles.map((angle, k): Triple => {
    const radius = upperRadii[k] ?? 0;
    return [radius * Math.cos(angle), upperHeights[k] ?? 0, radius * Math.sin(angle)];
  });
  const lower = angles.map((angle, k): Triple => {
    const radius = lowerRadii[k] ?? 0;
    return [radius * Math.cos(angle + 0.12), lowerHeights[k] ?? 0, radius * Math.sin(angle + 0.12)];
  });
  const mesh: ShardMesh = { positions: [], uvs: [] };
  const tips = { top: [0.004, 0.084, -0.003], bottom: [-0.005, -0.072, 0.004] } as const;
  for (const { points, step, kind } of shellFaces(upper, lower, tips)) {
    // Counted without wrapping: the last step runs from 5/6 to 1. The wrapped index of its next
    // point would give 0 and squeeze the texture backwards into one side.
    const a = step / 6;
    const b = (step + 1) / 6;
    const middle = (a + b) / 2;
    // The coordinates follow the order of the points in shellFaces; change both together. The tips
    // lie at 1 and 0, the rings at 0.68 and 0.24.
    const uvs: Record<ShellFace['kind'], TriangleUvs> = {
      top: [
        [middle, 1],
        [b, 0.68],
        [a, 0.68],
      ],
      left: [
        [a, 0.68],
        [b, 0.68],
        [a, 0.24],
      ],
      right: [
        [b, 0.68],
        [b, 0.24],
        [a, 0.24],
      ],
      bottom: [
        [middle, 0],
        [a, 0.24],
        [b, 0.24],
      ],
    };
    pushShardTriangle(mesh, points, { uvs: uvs[kind] });
  }
  return shardGeometry(mesh);
}

/** A piece of a roof tile: curved, tapered, and broken at both ends. */
export function buildTileShardGeometry(): BufferGeometry {
  const startChips = [-0.022, 0.008, -0.006, 0.018, 0.004];
  const endChips = [0.016, -0.008, 0.014, -0.014, -0.022];
  // Four segments across give the five columns that the chip tables have entries for.
  const geometry = new BoxGeometry(2, 0.017, 1, 4, 1, 3);
  const corners = geometry.getAttribute('position');
  const normals = geometry.getAttribute('normal');
  const uvs = geometry.getAttribute('uv');
  for (let k = 0; k < corners.count; k += 1) {
    const across = corners.getX(k);
    const along = corners.getZ(k) + 0.5;
    const isUpper = corners.getY(k) > 0;
    // Has to happen before the normals are computed anew, because rimUv needs the box's exact 0, 1
    // and -1.
    uvs.setXY(
      k,
      rimUv(normals.getX(k), (across + 1) / 2, isUpper ? 0.02 : 0),
      rimUv(normals.getZ(k), along, isUpper ? 0.04 : 0),
    );
    // Turns -1, -0.5, 0, 0.5 and 1 into 0 to 4: -0.5 gives 2 × -0.5 + 2 = 1.
    const column = Math.round(2 * across + 2);
    // Blends from the chipped start to the chipped end. Column 0 runs from -0.092 to 0.086.
    const z = (startChips[column]! - 0.07) * (1 - along) + (endChips[column]! + 0.07) * along;
    // The half width shrinks from 0.068 to about 0.049 along the tile. The middle is raised by
    // 0.0121 and the sides are lowered by 0.0099, which makes the curve.
    corners.setXYZ(
      k,
      0.068 * across * (1 - 0.28 * along),
      corners.getY(k) + 0.022 * (0.55 - across * across),
      z,
    );
  }
  // The box has separate vertices for its six sides, so the edges stay sharp while the curved
  // faces are shaded smoothly.
  geometry.computeVertexNormals();
  return geometry;
}

/** The narrow sides of a tile use the worn edge of its texture. */
function rimUv(facing: number, share: number, inset: number): number {
  // Zero means that the vertex does not belong to a side facing this way. On the side facing +x,
  // the lower vertices get 1 and the upper ones 0.98, a thin strip at the texture's edge.
  if (facing === 0) return share;
  return facing < 0 ? inset : 1 - inset;
}

interface ShellFace {
  points: readonly [Triple, Triple, Triple];
  step: number;
  kind: 'top' | 'left' | 'right' | 'bottom';
}

/** The faces of a body that consists of two rings of six points and a tip at either end. */
function shellFaces(
  upper: readonly Triple[],
  lower: readonly Triple[],
  tips: { top: Triple; bottom: Triple },
): ShellFace[] {
  // Four triangles per step, 24 for six points. Both rings need the same number of points; the
  // fallbacks merely satisfy the type checker. The winding is free, as pushShardTriangle corrects
  // it.
  return upper.flatMap((upperHere, step): ShellFace[] => {
    const next = (step + 1) % upper.length;
    const upperNext = upper[next] ?? upperHere;
    const lowerHere = lower[step] ?? upperHere;
    const lowerNext = lower[next] ?? lowerHere;
    return [
      { points: [tips.top, upperNext, upperHere], step, kind: 'top' },
      { points: [upperHere, upperNext, lowerHere], step, kind: 'left' },
      { points: [upperNext, lowerNext, lowerHere], step, kind: 'right' },
      { points: [tips.bottom, lowerHere, lowerNext], step, kind: 'bottom' },
    ];
  });
}

function shardGeometry({ positions, uvs }: ShardMesh): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
  // Without an index no vertices are shared, so that each triangle gets its own normal and looks
  // flat.
  geometry.computeVertexNormals();
  return geometry;
}

function projectedUv([x, y, z]: Triple, normal: Triple, scale: number): [number, number] {
  const [nx, ny, nz] = [Math.abs(normal[0]), Math.abs(normal[1]), Math.abs(normal[2])];
  // Leaves out the axis with the largest part of the normal, which stretches the texture least. A
  // normal (0.2, 0.9, 0.1) takes x and z. On a tie, y goes before x and x before z.
  const [u, v] = ny >= nx && ny >= nz ? [x, z] : nx >= nz ? [z, y] : [x, y];
  return [u * scale + 0.5, v * scale + 0.5];
}

function subtract(a: Triple, b: Triple): Triple {
  return [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
}

function cross(a: Triple, b: Triple): Triple {
  return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
}

function dot(a: Triple, b: Triple): number {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
