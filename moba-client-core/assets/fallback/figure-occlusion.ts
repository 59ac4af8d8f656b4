/** Cells along the longest side of a figure. */
const CELLS = 34;
const STEPS = 7;
const LEAST_LIGHT = 0.42;

export interface FigureSurfaceData {
  positions: readonly number[];
  normals: readonly number[];
  indices: readonly number[];
}

/**
 * How much skylight reaches each vertex, from about 0.4 in folds and under brims to 1 in the open.
 * The figure is cut into cells, and from each vertex some rays look for cells that are filled. This is
 * what makes shapes read from afar; it costs a few milliseconds per figure, once.
 */
export function bakeOcclusion(surface: FigureSurfaceData): Float32Array {
  const { positions, normals } = surface;
  const grid = fillCells(surface);
  const { size, cellSize, origin, filled } = grid;
  const light = new Float32Array(positions.length / 3);
  for (let vertex = 0; vertex < light.length; vertex += 1) {
    const at = vertex * 3;
    const nx = normals[at]!;
    const ny = normals[at + 1]!;
    const nz = normals[at + 2]!;
    // Off the surface, so that it doesn't darken itself.
    const x = (positions[at]! - origin[0]) / cellSize + nx * 1.7;
    const y = (positions[at + 1]! - origin[1]) / cellSize + ny * 1.7;
    const z = (positions[at + 2]! - origin[2]) / cellSize + nz * 1.7;
    let open = 0;
    let total = 0;
    for (let ray = 0; ray < RAYS.length; ray += 3) {
      const rx = RAYS[ray]!;
      const ry = RAYS[ray + 1]!;
      const rz = RAYS[ray + 2]!;
      const facing = rx * nx + ry * ny + rz * nz;
      if (facing < 0.2) continue;
      // Light comes from above more than from the ground.
      const weight = facing * (1 + 0.6 * ry);
      total += weight;
      let passed = 1;
      for (let step = 0; step < STEPS; step += 1) {
        const reach = 0.6 + step * 1.15;
        const cx = Math.floor(x + rx * reach);
        const cy = Math.floor(y + ry * reach);
        const cz = Math.floor(z + rz * reach);
        if (cx < 0 || cy < 0 || cz < 0 || cx >= size[0] || cy >= size[1] || cz >= size[2]) break;
        if (filled[(cz * size[1] + cy) * size[0] + cx] === 0) continue;
        passed = step / STEPS;
        break;
      }
      open += weight * passed;
    }
    light[vertex] = total > 0 ? LEAST_LIGHT + (1 - LEAST_LIGHT) * (open / total) : 1;
  }
  return light;
}

interface FigureCells {
  size: readonly [number, number, number];
  cellSize: number;
  origin: readonly [number, number, number];
  filled: Uint8Array;
}

function fillCells({ positions, indices }: FigureSurfaceData): FigureCells {
  const low: [number, number, number] = [Infinity, Infinity, Infinity];
  const high: [number, number, number] = [-Infinity, -Infinity, -Infinity];
  for (let i = 0; i < positions.length; i += 1) {
    const axis = i % 3;
    low[axis] = Math.min(low[axis]!, positions[i]!);
    high[axis] = Math.max(high[axis]!, positions[i]!);
  }
  const extents = high.map((value, axis) => Math.max(0.01, value - low[axis]!));
  const cellSize = Math.max(...extents) / CELLS;
  const cells = (axis: number) => Math.ceil(extents[axis]! / cellSize) + 1;
  const size = [cells(0), cells(1), cells(2)] as const;
  const filled = new Uint8Array(size[0] * size[1] * size[2]);
  const corner = (index: number, axis: number) => (positions[index * 3 + axis]! - low[axis]!) / cellSize;
  for (let i = 0; i + 2 < indices.length; i += 3) {
    const [a = 0, b = 0, c = 0] = [indices[i], indices[i + 1], indices[i + 2]];
    const [ax, ay, az] = [corner(a, 0), corner(a, 1), corner(a, 2)];
    const [ux, uy, uz] = [corner(b, 0) - ax, corner(b, 1) - ay, corner(b, 2) - az];
    const [vx, vy, vz] = [corner(c, 0) - ax, corner(c, 1) - ay, corner(c, 2) - az];
    const span = Math.max(
      Math.abs(ux) + Math.abs(uy) + Math.abs(uz),
      Math.abs(vx) + Math.abs(vy) + Math.abs(vz),
    );
    const steps = Math.ceil(span * 1.1);
    for (let s = 0; s <= steps; s += 1) {
      for (let t = 0; t <= steps - s; t += 1) {
        const u = steps === 0 ? 0 : s / steps;
        const v = steps === 0 ? 0 : t / steps;
        const x = Math.floor(ax + ux * u + vx * v);
        const y = Math.floor(ay + uy * u + vy * v);
        const z = Math.floor(az + uz * u + vz * v);
        filled[(z * size[1] + y) * size[0] + x] = 1;
      }
    }
  }
  return { size, cellSize, origin: low, filled };
}

/** Directions spread evenly over a ball. */
const RAYS = Float32Array.from(
  Array.from({ length: 26 }, (_, k) => {
    const y = 1 - (2 * (k + 0.5)) / 26;
    const flat = Math.sqrt(1 - y * y);
    const turn = k * 2.39996;
    return [Math.cos(turn) * flat, y, Math.sin(turn) * flat];
  }).flat(),
);
