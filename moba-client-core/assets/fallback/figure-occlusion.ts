/** Cells along the longest side of a figure. */
const CELLS = 34;
const STEPS = 7;
/** In cells: rays start slightly above the surface, so that it does not shade itself. */
const LIFT = 1.7;
const FIRST_REACH = 0.6;
const STEP_LENGTH = 1.15;
/** Empty cells around the figure, so that no ray leaves the grid. */
const MARGIN = Math.ceil(LIFT + FIRST_REACH + STEPS * STEP_LENGTH);
const SIDE = CELLS + 1 + 2 * MARGIN;
const RAY_COUNT = 26;
const LEAST_LIGHT = 0.42;

export interface FigureSurfaceData {
  positions: Float32Array;
  normals: Float32Array;
  indices: readonly number[];
}

/**
 * Calculates how much skylight reaches each vertex, from about 0.4 in folds to 1 in the open. The figure is
 * divided into cells, and rays from each vertex check for filled ones. This makes shapes recognisable from
 * a distance. The player is waiting for the battle meanwhile, so the loops are optimised for speed.
 */
export function bakeOcclusion({ positions, normals, indices }: FigureSurfaceData): Float32Array {
  const points = toCellSpace(positions);
  const filled = new Uint8Array(SIDE * SIDE * SIDE);
  for (let i = 0; i + 2 < indices.length; i += 3) {
    fillTriangle(filled, points, indices[i]! * 3, indices[i + 1]! * 3, indices[i + 2]! * 3);
  }
  const light = new Float32Array(points.length / 3);
  for (let at = 0; at < points.length; at += 3) {
    const nx = normals[at]!;
    const ny = normals[at + 1]!;
    const nz = normals[at + 2]!;
    const start = cellAt(points[at]! + nx * LIFT, points[at + 1]! + ny * LIFT, points[at + 2]! + nz * LIFT);
    light[at / 3] = LEAST_LIGHT + (1 - LEAST_LIGHT) * openShare(filled, start, nx, ny, nz);
  }
  return light;
}

function toCellSpace(positions: Float32Array): Float32Array {
  const low = new Float32Array(3).fill(Infinity);
  for (let i = 0; i < positions.length; i += 1) low[i % 3] = Math.min(low[i % 3]!, positions[i]!);
  let extent = 0.01;
  for (let i = 0; i < positions.length; i += 1) extent = Math.max(extent, positions[i]! - low[i % 3]!);
  return positions.map((value, i) => MARGIN + ((value - low[i % 3]!) * CELLS) / extent);
}

function cellAt(x: number, y: number, z: number): number {
  return ((z | 0) * SIDE + (y | 0)) * SIDE + (x | 0);
}

function fillTriangle(filled: Uint8Array, points: Float32Array, a: number, b: number, c: number): void {
  const x = points[a]!;
  const y = points[a + 1]!;
  const z = points[a + 2]!;
  const ux = points[b]! - x;
  const uy = points[b + 1]! - y;
  const uz = points[b + 2]! - z;
  const vx = points[c]! - x;
  const vy = points[c + 1]! - y;
  const vz = points[c + 2]! - z;
  const span = Math.max(
    Math.abs(ux) + Math.abs(uy) + Math.abs(uz),
    Math.abs(vx) + Math.abs(vy) + Math.abs(vz),
  );
  const steps = Math.max(1, Math.ceil(span * 1.1));
  for (let s = 0; s <= steps; s += 1) {
    for (let t = 0; t <= steps - s; t += 1) {
      const u = s / steps;
      const v = t / steps;
      filled[cellAt(x + ux * u + vx * v, y + uy * u + vy * v, z + uz * u + vz * v)] = 1;
    }
  }
}

/** The share of the sky that a surface with the given normal sees from a cell. */
function openShare(filled: Uint8Array, start: number, nx: number, ny: number, nz: number): number {
  let open = 0;
  let total = 0;
  for (let ray = 0; ray < RAY_COUNT; ray += 1) {
    const up = RAYS[ray * 3 + 1]!;
    const facing = RAYS[ray * 3]! * nx + up * ny + RAYS[ray * 3 + 2]! * nz;
    if (facing < 0.2) continue;
    let step = 0;
    while (step < STEPS && filled[start + RAY_CELLS[ray * STEPS + step]!] === 0) step += 1;
    // Light comes from above more than from the ground.
    const weight = facing * (1 + 0.6 * up);
    total += weight;
    open += (weight * step) / STEPS;
  }
  return total > 0 ? open / total : 1;
}

/** Directions spread evenly over a ball. */
const RAYS = Float32Array.from(
  Array.from({ length: RAY_COUNT }, (_, k) => {
    const y = 1 - (2 * (k + 0.5)) / RAY_COUNT;
    const flat = Math.sqrt(1 - y * y);
    const turn = k * 2.39996;
    return [Math.cos(turn) * flat, y, Math.sin(turn) * flat];
  }).flat(),
);

/** The cells that each ray passes, counted from the one it begins in. */
const RAY_CELLS = Int32Array.from({ length: RAY_COUNT * STEPS }, (_, k) => {
  const reach = FIRST_REACH + (k % STEPS) * STEP_LENGTH;
  const along = (axis: number) => Math.round(RAYS[Math.floor(k / STEPS) * 3 + axis]! * reach);
  return cellAt(along(0), along(1), along(2));
});
