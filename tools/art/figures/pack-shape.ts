/*
 * Compresses a sculpted shape into short strings of digits plus small tables. Positions, normals
 * and shades are first rounded to whole steps, and equal vertices are merged. The triangles are
 * then walked from neighbour to neighbour, which fixes the order in which vertices are stored.
 * Finally the vertex columns are written as differences from a guess, so that most numbers stay
 * small. Order of digits, column layout and edge order form a contract with `unpackShape`: a
 * change on one side needs the same change on the other.
 */
import type { SculptedShape } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import {
  COLUMNS,
  DIGITS,
  FULL_SHADE,
  guessAt,
  NORMAL_STEPS,
  ONE_DIGIT,
  type PackedShape,
  RECENT_EDGES,
  TWO_DIGITS,
} from '#client/assets/fallback/packed-shape';

/** Number of steps along the longest side of a shape, to which positions are rounded. */
const GRAIN = 4095;

/** Writes a shape in the format that `unpackShape` reads. Vertices closer than a step are merged. */
export function packShape(shape: SculptedShape): PackedShape {
  const { positions } = shape;
  const corner = [0, 1, 2].map((axis) => positions.reduce(...lowest(axis))) as [number, number, number];
  const extent = positions.reduce((most, value, i) => Math.max(most, value - corner[i % 3]!), 0);
  // Rounded before use, so that positions are divided by exactly the step that is stored. Rounding
  // it at the end would let the error grow with the distance from the corner.
  const step = Number((extent / GRAIN).toPrecision(6));
  const surfaces = new Listed<Surface>();
  const limbs = new Listed<readonly number[]>();
  const vertices = new Listed<readonly number[]>();
  // Maps each original vertex to its merged number. Vertices merge if all eight rounded values
  // agree, so a sharp edge keeps separate vertices for its different normals. The sequence of
  // values in the list is the sequence of columns in `points`.
  const numberOf = Array.from(shape.surfaceOf, (surfaceAt, i) => {
    const place = [0, 1, 2].map((axis) => Math.round((positions[i * 3 + axis]! - corner[axis]!) / step));
    const normal = foldNormal(shape.normals.subarray(i * 3, i * 3 + 3));
    const surface = surfaces.placeOf(shape.surfaces[surfaceAt]!);
    const limb = limbs.placeOf([...shape.swings.subarray(i * 4, i * 4 + 4)]);
    return vertices.placeOf([
      ...place,
      ...normal,
      Math.round(shape.shades[i * 3]! * FULL_SHADE),
      surface,
      limb,
    ]);
  });
  const triangles = trianglesOf(Array.from(shape.indices, (vertex) => numberOf[vertex]!));
  const { joins, corners, order, parents } = writeTriangles(triangles);
  let points = '';
  for (let column = 0; column < COLUMNS; column += 1) {
    // Writes one column at a time in walking order. Positions are stored relative to a guess from
    // the parent vertices, the rest relative to the previous vertex: 5, 5, 7 becomes 5, 0, 2.
    const values = order.map((vertex) => vertices.all[vertex]![column]!);
    for (const [i, value] of values.entries())
      points += writeSigned(value - (column < 3 ? guessAt(values, parents, i) : (values[i - 1] ?? 0)));
  }
  return {
    vertexCount: order.length,
    triangleCount: triangles.length,
    corner: corner.map((value) => Number(value.toFixed(5))) as [number, number, number],
    step,
    ball: shape.ball.map((value) => Number(value.toFixed(4))) as PackedShape['ball'],
    limbs: limbs.all.map((limb) => limb.map((value) => Number(value.toFixed(5)))),
    surfaces: surfaces.all.map(withoutOpen),
    points,
    joins,
    corners,
  };
}

/**
 * Returns both arguments for `reduce`: a function that looks at one axis of the flat x, y, z list,
 * and its starting value.
 */
function lowest(axis: number): [(least: number, value: number, i: number) => number, number] {
  return [(least, value, i) => (i % 3 === axis ? Math.min(least, value) : least), Infinity];
}

/** Stores equal values only once. */
class Listed<T> {
  readonly all: T[] = [];
  private readonly places = new Map<string, number>();

  placeOf(value: T): number {
    // Compares by content. NaN turns into null in the key, so surfaces that leave the same fields
    // open count as equal, although NaN never equals itself. Negative zero also merges with zero.
    const key = JSON.stringify(value);
    const known = this.places.get(key);
    if (known !== undefined) return known;
    this.places.set(key, this.all.length);
    return this.all.push(value) - 1;
  }
}

type Triangle = readonly [number, number, number];

/** Leaves out triangles that have become a line or a point. */
function trianglesOf(indices: readonly number[]): Triangle[] {
  const triangles: Triangle[] = [];
  for (let i = 0; i < indices.length; i += 3) {
    const [a, b, c] = indices.slice(i, i + 3) as unknown as Triangle;
    if (a !== b && b !== c && c !== a) triangles.push([a, b, c]);
  }
  return triangles;
}

/** Continues with a neighbouring triangle if there is one, because neighbours share most of their data. */
function writeTriangles(triangles: readonly Triangle[]) {
  // Finds triangles by a directed edge. Each triangle is entered under its three edges, rotated so
  // that the edge comes first and the remaining corner last.
  const turnsOf = new Map<string, { triangle: number; turn: Triangle }[]>();
  for (const [triangle, [a, b, c]] of triangles.entries()) {
    for (const turn of [
      [a, b, c],
      [b, c, a],
      [c, a, b],
    ] as const) {
      const edge = `${turn[0]},${turn[1]}`;
      turnsOf.set(edge, [...(turnsOf.get(edge) ?? []), { triangle, turn }]);
    }
  }
  const isWritten = new Set<number>();
  // `order` lists vertices by place of first use, and `placeOf` is its inverse. `parents` holds
  // three places for each entry of `order`, or -1 where there are none.
  const order: number[] = [];
  const placeOf = new Map<number, number>();
  const parents: number[] = [];
  /** Edges as seen from the triangle on the other side: start, end, and the opposite corner. */
  const edges: Triangle[] = [];
  let joins = '';
  let corners = '';
  const writeCorner = (vertex: number): number => {
    const known = placeOf.get(vertex);
    // Zero announces a new vertex; otherwise the number counts back from the end. With five
    // vertices written, place 4 gives 1 and place 0 gives 5, so a known vertex can never produce
    // zero.
    corners += writeNumber(known === undefined ? 0 : order.length - known);
    if (known !== undefined) return known;
    placeOf.set(vertex, order.length);
    parents.push(-1, -1, -1);
    return order.push(vertex) - 1;
  };
  for (let first = 0; isWritten.size < triangles.length; ) {
    let back = 0;
    let next: { triangle: number; turn: Triangle } | undefined;
    for (; back < Math.min(RECENT_EDGES, edges.length) && !next; back += 1) {
      const [from, to] = edges[edges.length - 1 - back]!;
      // Edges hold places, whereas the map uses vertex numbers, hence the detour through `order`.
      next = turnsOf.get(`${order[from]},${order[to]}`)?.find(({ triangle }) => !isWritten.has(triangle));
    }
    if (next) {
      // The loop increases `back` once more after a hit, so the newest edge leaves it at 1 and is
      // written as 0.
      joins += writeNumber(back - 1);
      const edge = edges[edges.length - back]!;
      const before = order.length;
      const c = writeCorner(next.turn[2]);
      // Only a vertex that is new here gets parents: the shared edge and the corner opposite to
      // it.
      if (c === before) parents.splice(c * 3, 3, ...edge);
      // Both open sides are stored reversed, because a neighbour with the same winding runs along
      // them the other way.
      edges.push([edge[0], c, edge[1]], [c, edge[1], edge[0]]);
    } else {
      while (isWritten.has(first)) first += 1;
      next = { triangle: first, turn: triangles[first]! };
      // Valid distances end at `RECENT_EDGES` - 1, so this number is free to mean a fresh start
      // with three corners.
      joins += writeNumber(RECENT_EDGES);
      const [a, b, c] = next.turn.map(writeCorner) as unknown as Triangle;
      edges.push([b, a, c], [a, c, b], [c, b, a]);
    }
    isWritten.add(next.triangle);
  }
  return { joins, corners, order, parents };
}

/**
 * Takes whole numbers from zero. The range of the first digit tells the reader whether one, two or
 * three digits belong together; each range starts counting where the previous one ended. The value
 * `ONE_DIGIT` itself becomes the digit at that index followed by the digit for 0.
 */
function writeNumber(value: number): string {
  const base = DIGITS.length;
  if (value < ONE_DIGIT) return DIGITS[value]!;
  const second = value - ONE_DIGIT;
  const last = DIGITS[second % base]!;
  const twoDigits = (TWO_DIGITS - ONE_DIGIT) * base;
  if (second < twoDigits) return DIGITS[ONE_DIGIT + Math.floor(second / base)] + last;
  const third = second - twoDigits;
  const rest = Math.floor(third / base);
  return DIGITS[TWO_DIGITS + Math.floor(rest / base)]! + DIGITS[rest % base] + DIGITS[third % base];
}

function writeSigned(value: number): string {
  // Interleaves the signs so that small differences stay short: 0, -1, 1, -2 become 0, 1, 2, 3.
  return writeNumber(value < 0 ? -2 * value - 1 : 2 * value);
}

/** Projects directions onto a square (octahedral mapping), so that two numbers are enough. */
function foldNormal(normal: Float32Array): [number, number] {
  const [x = 0, y = 0, z = 0] = normal;
  // A normal of length zero is divided by 1 and gives 0, 0 instead of NaN.
  const size = Math.abs(x) + Math.abs(y) + Math.abs(z) || 1;
  const [u, v] = [x / size, y / size];
  // Directions with negative z are folded over the diagonals into the corners of the square: (0.6,
  // 0, -0.8) has u = 0.43, v = 0 and lands at (1, 0.57).
  const folded =
    z < 0 ? [(1 - Math.abs(v)) * (u < 0 ? -1 : 1), (1 - Math.abs(u)) * (v < 0 ? -1 : 1)] : [u, v];
  return folded.map((value) => Math.round(value * NORMAL_STEPS)) as [number, number];
}

/** Keeps only the fields that the figure's designer has set. The game fills in the others. */
function withoutOpen(surface: Surface): Partial<Surface> & { dye?: string } {
  return Object.fromEntries(
    Object.entries(surface).filter(([, value]) => typeof value !== 'number' || Number.isFinite(value)),
  );
}
