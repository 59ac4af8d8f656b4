import type { FigureShape, Surface } from '#client/assets/fallback/figure-shape';

/** The surfaces that a figure defines for its shape, by name. */
export type SurfacesByName = Readonly<Record<string, Surface>>;

/**
 * A complete shape stored as text in a script. After compression it is as small as binary data. `points`
 * holds the vertices column by column (see `COLUMNS`), `joins` and `corners` the triangles.
 */
export interface PackedShape {
  vertexCount: number;
  triangleCount: number;
  /** The lowest corner, and the size of one step from there; in metres. */
  corner: readonly [number, number, number];
  step: number;
  ball: FigureShape['ball'];
  limbs: readonly (readonly number[])[];
  /** Values that a surface with a `dye` leaves out are defined by the figure. */
  surfaces: readonly (Partial<Surface> & { dye?: string })[];
  points: string;
  joins: string;
  corners: string;
}

/** By name. */
export type ShapePack = Readonly<Record<string, PackedShape>>;

/** Three for the position, two for the normal, then the shade, the surface and the limb. */
export const COLUMNS = 8;
export const FULL_SHADE = 200;
/** Number of steps for the coordinates of a normal, which are mapped onto a square. */
export const NORMAL_STEPS = 127;
/** A triangle can share one of this many recent edges. */
export const RECENT_EDGES = 24;

/** All characters that need no escaping in a script. */
export const DIGITS = Array.from({ length: 92 }, (_, k) => String.fromCharCode(35 + k))
  .join('')
  .replace(/['\\`]/g, '');
/** Numbers up to these limits take one or two digits. The first digit tells how many follow. */
export const ONE_DIGIT = 64;
export const TWO_DIGITS = 80;

const DIGIT_OF = new Uint8Array(128);
for (let digit = 0; digit < DIGITS.length; digit += 1) DIGIT_OF[DIGITS.charCodeAt(digit)] = digit;

class NumberText {
  private at = 0;

  constructor(private readonly text: string) {}

  next(): number {
    const first = this.digit();
    if (first < ONE_DIGIT) return first;
    const second = (first - ONE_DIGIT) * DIGITS.length + this.digit();
    if (first < TWO_DIGITS) return ONE_DIGIT + second;
    const rest = second - (TWO_DIGITS - ONE_DIGIT) * DIGITS.length;
    return ONE_DIGIT + (TWO_DIGITS - ONE_DIGIT) * DIGITS.length + rest * DIGITS.length + this.digit();
  }

  /** Small positive and negative numbers take few digits. */
  nextSigned(): number {
    const value = this.next();
    return value & 1 ? -(value + 1) / 2 : value / 2;
  }

  private digit(): number {
    return DIGIT_OF[this.text.charCodeAt(this.at++)]!;
  }
}

/**
 * Called while a battle loads. Simple loops over typed arrays are fast even before the script engine has
 * optimised them.
 */
export function unpackShape(packed: PackedShape): FigureShape {
  const { vertexCount: count, corner, step, limbs, ball } = packed;
  const { indices, parents } = readTriangles(packed);
  const text = new NumberText(packed.points);
  const positions = new Float32Array(count * 3);
  const column = new Int16Array(count);
  for (let axis = 0; axis < 3; axis += 1) {
    for (let i = 0; i < count; i += 1) {
      column[i] = guessAt(column, parents, i) + text.nextSigned();
      positions[i * 3 + axis] = corner[axis]! + column[i]! * step;
    }
  }
  const readColumn = (): Int16Array => {
    const values = new Int16Array(count);
    for (let i = 0, value = 0; i < count; i += 1) {
      value += text.nextSigned();
      values[i] = value;
    }
    return values;
  };
  const normals = unfoldNormals(readColumn(), readColumn());
  const light = readColumn();
  const shades = new Float32Array(count * 3);
  for (let k = 0; k < shades.length; k += 1) shades[k] = light[(k / 3) | 0]! / FULL_SHADE;
  const surfaceOf = readColumn();
  const limbOf = readColumn();
  const table = limbs.flat();
  const swings = new Float32Array(count * 4);
  for (let k = 0; k < swings.length; k += 1) swings[k] = table[limbOf[k >> 2]! * 4 + (k & 3)]!;
  return { positions, normals, shades, surfaceOf, swings, indices, ball };
}

/**
 * For a vertex that continues a surface, the expected position on that surface; for any other, the previous
 * vertex.
 */
export function guessAt(values: ArrayLike<number>, parents: ArrayLike<number>, vertex: number): number {
  const a = parents[vertex * 3]!;
  if (a < 0) return vertex === 0 ? 0 : values[vertex - 1]!;
  return values[a]! + values[parents[vertex * 3 + 1]!]! - values[parents[vertex * 3 + 2]!]!;
}

/**
 * `parents` holds three vertices for each one: the two that it was connected to, and the one opposite to it.
 * -1 if it started a new surface.
 */
function readTriangles({ vertexCount, triangleCount, joins, corners }: PackedShape) {
  const indices = new Uint16Array(triangleCount * 3);
  const parents = new Int16Array(vertexCount * 3).fill(-1);
  const joinText = new NumberText(joins);
  const cornerText = new NumberText(corners);
  // For each edge: its start and end in the direction of the next triangle, and the opposite corner.
  const edges = new Int16Array(RECENT_EDGES * 3);
  let written = 0;
  const remember = (from: number, to: number, across: number): void => {
    const at = (written % RECENT_EDGES) * 3;
    edges[at] = from;
    edges[at + 1] = to;
    edges[at + 2] = across;
    written += 1;
  };
  let known = 0;
  const nextCorner = (): number => {
    const back = cornerText.next();
    return back === 0 ? known++ : known - back;
  };
  for (let at = 0; at < indices.length; at += 3) {
    const join = joinText.next();
    const isJoined = join < RECENT_EDGES;
    const edge = isJoined ? ((written - 1 - join) % RECENT_EDGES) * 3 : 0;
    const a = isJoined ? edges[edge]! : nextCorner();
    const b = isJoined ? edges[edge + 1]! : nextCorner();
    const before = known;
    const c = nextCorner();
    if (isJoined && c === before) {
      parents[c * 3] = a;
      parents[c * 3 + 1] = b;
      parents[c * 3 + 2] = edges[edge + 2]!;
    }
    indices[at] = a;
    indices[at + 1] = b;
    indices[at + 2] = c;
    if (!isJoined) remember(b, a, c);
    remember(a, c, b);
    remember(c, b, a);
  }
  return { indices, parents };
}

/** Converts directions back from the square onto which they were mapped. */
function unfoldNormals(across: Int16Array, along: Int16Array): Float32Array {
  const normals = new Float32Array(across.length * 3);
  for (let i = 0; i < across.length; i += 1) {
    const u = across[i]! / NORMAL_STEPS;
    const v = along[i]! / NORMAL_STEPS;
    const z = 1 - Math.abs(u) - Math.abs(v);
    const x = z < 0 ? (1 - Math.abs(v)) * (u < 0 ? -1 : 1) : u;
    const y = z < 0 ? (1 - Math.abs(u)) * (v < 0 ? -1 : 1) : v;
    const length = Math.sqrt(x * x + y * y + z * z);
    normals[i * 3] = x / length;
    normals[i * 3 + 1] = y / length;
    normals[i * 3 + 2] = z / length;
  }
  return normals;
}
