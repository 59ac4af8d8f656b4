import {
  BoxGeometry,
  BufferGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  OctahedronGeometry,
  Shape,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';

export const QUARTER = Math.PI / 2;
export const BOTH_SIDES = [1, -1] as const;

export const rod = (top: number, bottom: number, height: number, sides: number) =>
  new CylinderGeometry(top, bottom, height, sides);
export const spike = (radius: number, height: number, sides: number) =>
  new ConeGeometry(radius, height, sides);
export const box = (x: number, y: number, z: number) => new BoxGeometry(x, y, z);
export const gem = (radius: number, level = 0) => new OctahedronGeometry(radius, level);
/** A ring that faces along z. */
export const hoop = (...size: ConstructorParameters<typeof TorusGeometry>) => new TorusGeometry(...size);
/** A ring around the weapon's axis. */
export const band = (...size: Parameters<typeof hoop>) => hoop(...size).rotateX(QUARTER);
/** Rotates a solid that is built along y so that it lies along z, or points downward. */
export const forward = (solid: BufferGeometry) => solid.rotateX(QUARTER);
export const downward = (solid: BufferGeometry) => solid.rotateX(Math.PI);

export function bentRod(points: readonly number[][], segments: number, radius: number): BufferGeometry {
  const curve = new CatmullRomCurve3(points.map((point) => new Vector3().fromArray(point)));
  return new TubeGeometry(curve, segments, radius, 8);
}

/**
 * Starts at the first point. Further entries with two numbers draw a line, those with four a curve with a
 * control point.
 */
export function outline([start, ...strokes]: readonly (readonly number[])[]): Shape {
  const shape = new Shape().moveTo(start![0]!, start![1]!);
  for (const [a = 0, b = 0, x, y = 0] of strokes) {
    if (x === undefined) shape.lineTo(a, b);
    else shape.quadraticCurveTo(a, b, x, y);
  }
  return shape;
}

/** Extrudes an outline by a depth, centred on the outline. */
export function slab(shape: Shape, depth: number, bevel?: readonly [number, number, number]): BufferGeometry {
  const [bevelThickness, bevelSize, bevelSegments] = bevel ?? [0, 0, 0];
  const edge = { bevelEnabled: bevel !== undefined, bevelThickness, bevelSize, bevelSegments };
  return new ExtrudeGeometry(shape, { depth, curveSegments: 8, ...edge }).translate(0, 0, -depth / 2);
}

/** Position along the blade, and its width there, as shares. */
const BLADE_PROFILE = [
  [0, 0.8],
  [0.08, 1],
  [0.82, 0.86],
  [0.94, 0.48],
  [1, 0],
] as const;

/** A position in a blade's cross-section, as shares of half its width and half its thickness. */
type Across = readonly [x: number, z: number];

/**
 * A double-edged blade with a central ridge. It starts at the origin and is wide along x. A blade with ground
 * edges consists of two parts, each with a finish of its own.
 */
export function createBladeGeometry(
  length: number,
  width: number,
  thickness: number,
  part?: 'flats' | 'edges',
): BufferGeometry {
  const bevel: Across = [0.7, 0.6];
  const inner: Across = part === 'edges' ? bevel : [0, 1];
  const outer: Across = part === 'flats' ? bevel : [1, 0];
  const corners: Vector3[] = [];
  for (const [row, upper] of BLADE_PROFILE.slice(1).entries())
    for (const side of BOTH_SIDES)
      for (const face of BOTH_SIDES) {
        const at = ([along, share]: readonly [number, number], [x, z]: Across) =>
          new Vector3((side * x * share * width) / 2, along * length, (face * z * share * thickness) / 2);
        const lower = BLADE_PROFILE[row]!;
        const [a, b, c, d] = [at(lower, inner), at(lower, outer), at(upper, inner), at(upper, outer)];
        corners.push(...(side === face ? [a, b, c, c, b, d] : [a, c, b, b, c, d]));
      }
  const blade = new BufferGeometry().setFromPoints(corners);
  blade.computeVertexNormals();
  return blade;
}

/** A crescent whose outer edge faces +x. */
export function createCrescentBladeGeometry(outer: number, inner: number, thickness: number): BufferGeometry {
  const horn = 0.58 * Math.PI;
  const [x, y] = [outer * Math.cos(horn), outer * Math.sin(horn)];
  const moon = new Shape().absarc(0, 0, outer, -horn, horn);
  const pull = x + (inner - x) * (4 / 3);
  return slab(moon.bezierCurveTo(pull, 0.75 * y, pull, -0.75 * y, x, -y), thickness);
}

/** A sector centred on +y. */
export function createFanLeafGeometry(radius: number, arc: number, thickness: number): BufferGeometry {
  return slab(new Shape().moveTo(0, 0).absarc(0, 0, radius, QUARTER - arc / 2, QUARTER + arc / 2), thickness);
}

/** Evenly spaced angles around a circle. */
export function around(count: number): number[] {
  return Array.from({ length: count }, (_, k) => (2 * Math.PI * k) / count);
}
