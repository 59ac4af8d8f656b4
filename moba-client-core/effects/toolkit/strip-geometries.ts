import { BufferGeometry, Float32BufferAttribute } from 'three';

/**
 * Strips between two edges. `uv.x` runs along them, `uv.y` from the inner or lower edge to the other. The
 * caller owns them.
 */

const { cos, max, min, sin, PI } = Math;

export type Point = readonly [x: number, y: number, z: number];

/** A crescent-shaped blade around the origin, centred on +z. Its end is on the side of -x. */
export function createSlashArcGeometry(
  innerRadius: number,
  outerRadius: number,
  arc = 0.96 * PI,
  segments = 56,
  lift = 0.14,
): BufferGeometry {
  const width = max(0.08, outerRadius - innerRadius);
  return createStrip(segments, (t) => {
    const angle = PI / 2 - arc * (t - 0.5);
    const taper = max(0, 1 - max(0, (t - 0.72) / 0.28) ** 1.85) ** 0.72;
    const thickness = max(0.03, taper * min(1, t / 0.74) ** 0.78);
    const edge = outerRadius - 0.06 * width * (1 - thickness);
    const height = lift * sin(PI * t);
    return [around(angle, edge - width * thickness, 0.35 * height), around(angle, edge, height)];
  });
}

/**
 * A ribbon that winds up around the y axis and is thin at both ends. Negative turns wind in the other
 * direction.
 */
export function createSpiralRibbonGeometry(
  bottomRadius: number,
  topRadius: number,
  height: number,
  turns = 1.15,
  width = 0.42,
  segments = 48,
  phase = 0,
): BufferGeometry {
  return createStrip(segments, (t) => {
    const angle = phase + 2 * PI * turns * t;
    const radius =
      bottomRadius + (topRadius - bottomRadius) * t ** 0.82 + 0.28 * width * sin(3 * PI * t + phase);
    const half = 0.5 * width * max(0.015, max(0, sin(PI * t ** 0.72)) ** 1.48);
    return [
      around(angle, max(0.05, radius - 0.28 * half), max(0.02, height * t - 0.75 * half)),
      around(angle, radius + 0.52 * half, height * t + 0.75 * half),
    ];
  });
}

/** A ring of nine tongues of flame that stand on the ground and lean outward. */
export function createFlameCrownGeometry(
  innerRadius: number,
  outerRadius: number,
  height: number,
  segments = 64,
): BufferGeometry {
  return createStrip(segments, (t) => {
    const angle = 2 * PI * t;
    const tongue = max(0, 0.5 + 0.5 * sin(9 * angle + 0.4)) ** 1.55;
    const reach = 0.12 + 0.88 * tongue * (0.62 + 0.38 * sin(4 * angle - 0.8));
    const radius = innerRadius + (outerRadius - innerRadius) * (0.48 + 0.52 * reach);
    return [around(angle, innerRadius, 0.04), around(angle, radius, max(0.08, height * reach))];
  });
}

/** An upright band along an arc that is centred on +x. It rises by `rise` from one end to the other. */
export function createCurvedBandGeometry(
  radius: number,
  height: number,
  arc = 1.45 * PI,
  segments = 44,
  rise = 0,
): BufferGeometry {
  return createStrip(segments, (t) => {
    const angle = arc * (t - 0.5);
    const half = 0.5 * height * (0.18 + 0.82 * max(0, sin(PI * t)) ** 0.65);
    const middle = (t - 0.5) * rise;
    return [around(angle, radius, middle - half), around(angle, radius, middle + half)];
  });
}

/** A point at an angle from +x toward +z. */
export function around(angle: number, radius: number, y: number): Point {
  return [radius * cos(angle), y, radius * sin(angle)];
}

/** The triangles of a strip whose vertices are stored in pairs, starting with the vertex `first`. */
export function stripIndices(segments: number, first = 0): number[] {
  return Array.from({ length: segments }, (_, k) =>
    [0, 1, 2, 1, 3, 2].map((corner) => first + 2 * k + corner),
  ).flat();
}

/**
 * Geometries without normals would need separate shader programs, so these have empty normals until real ones
 * are computed.
 */
export function createSurface(positions: number[], uvs: number[], indices: number[]): BufferGeometry {
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2))
    .setAttribute('normal', new Float32BufferAttribute(positions.length, 3))
    .setIndex(indices);
}

function createStrip(segments: number, edgesAt: (t: number) => [Point, Point]): BufferGeometry {
  const stations = Array.from({ length: segments + 1 }, (_, k) => k / segments);
  const uvs = stations.flatMap((t) => [t, 0, t, 1]);
  const edges = stations.map(edgesAt);
  const geometry = createSurface(edges.flat(2), uvs, stripIndices(segments));
  // The direction from the middle of the strip to its second edge, for materials that widen the strip.
  const across = edges.map(([first, second]) => second.map((to, axis) => (to - first[axis]!) / 2));
  geometry.setAttribute(
    'aAcross',
    new Float32BufferAttribute(
      across.flatMap((way) => [...way, ...way]),
      3,
    ),
  );
  geometry.computeVertexNormals();
  return geometry;
}
