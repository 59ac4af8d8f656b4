import { CatmullRomCurve3, MathUtils, Vector3 } from 'three';

export type Triple = readonly [number, number, number];

/** A surface over the unit square. Seen from outside, u runs to the right and v down, as in its texture. */
export interface Shape {
  at(u: number, v: number): Vector3;
  columns: number;
  rows: number;
  /** Texture coordinates of a point; u and v when absent. */
  uv?(u: number, v: number, point: Vector3): [number, number];
  isFaceted?: boolean;
}

export const sin = (degrees: number) => Math.sin(MathUtils.degToRad(degrees));
export const cos = (degrees: number) => Math.cos(MathUtils.degToRad(degrees));
export const vector = (point: Triple | Vector3) => new Vector3(...(point as Triple));
export const range = (count: number) => Array.from({ length: count }, (_, k) => k);

/** A smooth line through values at even distances, for `t` from 0 to 1. */
export function spline(values: readonly number[], t: number): number {
  const last = values.length - 1;
  const k = MathUtils.clamp(Math.floor(t * last), 0, Math.max(0, last - 1));
  const s = t * last - k;
  const b = values[k]!;
  const c = values[k + 1] ?? b;
  const a = values[k - 1] ?? 2 * b - c;
  const d = values[k + 2] ?? 2 * c - b;
  return b + 0.5 * s * (c - a + s * (2 * a - 5 * b + 4 * c - d + s * (3 * (b - c) + d - a)));
}

/** Height, half width, half depth (equal to the width when absent) and forward offset. */
export type Ring = readonly [y: number, x: number, z?: number, forward?: number];

/**
 * A point on a stack of rings: `angle` is measured from the front towards +x, `v` is the share of the way
 * down.
 */
export function onRings(rings: readonly Ring[], angle: number, v: number, lift = 0): Vector3 {
  const along = (pick: (ring: Ring) => number) => spline(rings.map(pick), v);
  return new Vector3(
    sin(angle) * (along((ring) => ring[1]) + lift),
    along((ring) => ring[0]),
    cos(angle) * (along((ring) => ring[2] ?? ring[1]) + lift) + along((ring) => ring[3] ?? 0),
  );
}

export interface LatheCut {
  /** Degrees from the front. */
  arc?: readonly [number, number];
  columns?: number;
  rows?: number;
  /**
   * How often the texture is repeated around the shape, mirrored every second time. Must divide `columns`.
   */
  repeat?: number;
  /** Added to the radius, in metres. */
  relief?(u: number, v: number): number;
  /** The share of the height at which a column ends, or begins. */
  hem?(u: number): number;
  top?(u: number): number;
}

/** Rings are listed from top to bottom. */
export function lathe(rings: readonly Ring[], cut: LatheCut = {}): Shape {
  const { arc = [-180, 180], columns = 12, rows = 2 * (rings.length - 1), repeat = 2 } = cut;
  return {
    columns,
    rows,
    at(u, v) {
      const down = MathUtils.lerp(cut.top?.(u) ?? 0, cut.hem?.(u) ?? 1, v);
      return onRings(rings, MathUtils.lerp(arc[0], arc[1], u), down, cut.relief?.(u, down));
    },
    uv: mirrored(repeat),
  };
}

export function mirrored(repeat: number): NonNullable<Shape['uv']> {
  return (u, v) => [MathUtils.pingpong(u * repeat, 1), v];
}

export interface StrandCut {
  /** Half widths from the root to the tip. */
  widths: readonly number[];
  /** Thickness as a share of the width. */
  flat?: number;
  /** Direction of the broad side. */
  facing?: Triple | ((point: Vector3) => Vector3);
  columns?: number;
  rows?: number;
}

/** A lock, a ribbon, a horn or a tail along a smooth line. */
export function strand(points: readonly (Triple | Vector3)[], cut: StrandCut): Shape {
  const { widths, flat = 1, facing = [0.02, 0.01, 1], columns = 6, rows = 2 * points.length } = cut;
  const curve = new CatmullRomCurve3(points.map(vector));
  return {
    columns,
    rows,
    at(u, v) {
      const centre = curve.getPoint(v);
      const along = curve.getTangent(v);
      const across = (typeof facing === 'function' ? facing(centre) : vector(facing))
        .cross(along)
        .normalize();
      const out = along.clone().cross(across);
      const width = Math.max(0.0004, spline(widths, v));
      const angle = 360 * u - 90;
      return centre
        .addScaledVector(across, width * sin(angle))
        .addScaledVector(out, width * flat * cos(angle));
    },
    uv: (u, v) => [MathUtils.pingpong(2 * u, 1), v],
  };
}

export function ball(x: number, y = x, z = x, columns = 10): Shape {
  return {
    columns,
    rows: Math.ceil(0.6 * columns),
    at: (u, v) =>
      new Vector3(x * sin(180 * v) * sin(360 * u), y * cos(180 * v), z * sin(180 * v) * cos(360 * u)),
    uv: mirrored(2),
  };
}

/** A cut stone with a point at either end. */
export function crystal(x: number, y: number, z = x, columns = 4): Shape {
  return { ...ball(x, y, z, columns), rows: 2, isFaceted: true };
}

/** A box with soft edges, by its half sizes. */
export function block(x: number, y: number, z: number): Shape {
  const square = (value: number) => Math.sign(value) * Math.abs(value) ** 0.35;
  const round = ball(1, 1, 1, 12);
  return {
    ...round,
    rows: 6,
    at: (u, v) =>
      new Vector3(
        ...round
          .at(u + 1 / 24, v)
          .toArray()
          .map(square),
      ).multiply(new Vector3(x, y, z)),
  };
}

/** A ring that faces along z. */
export function hoop(
  radius: number,
  girth: number,
  rows = 20,
  arc: readonly [number, number] = [0, 360],
): Shape {
  return {
    columns: 4,
    rows,
    at(u, v) {
      const angle = MathUtils.lerp(arc[0], arc[1], v);
      const reach = radius + girth * sin(360 * u);
      return new Vector3(reach * sin(angle), reach * cos(angle), girth * cos(360 * u));
    },
    uv: (u, v) => [v, MathUtils.pingpong(2 * u, 1)],
  };
}

/**
 * A curved plate that faces +z. `halfWidths` describe its outline from top to bottom. Its texture is
 * mirrored.
 */
export function plate(halfWidths: readonly number[], height: number, dome: number, columns = 6): Shape {
  return {
    columns,
    rows: Math.max(4, 2 * (halfWidths.length - 1)),
    at(u, v) {
      const x = 2 * u - 1;
      const bulge = (1 - x * x) * (0.45 + 0.55 * sin(180 * v));
      return new Vector3(x * Math.max(0.0005, spline(halfWidths, v)), height * (0.5 - v), dome * bulge);
    },
    uv: mirrored(2),
  };
}
