import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  OctahedronGeometry,
  PlaneGeometry,
  SphereGeometry,
  TorusGeometry,
} from 'three';
import { createLotusPetalRingGeo } from '#client/scenery/sky-realm/shapes/lotus-ring';
import {
  createChineseHallRoofGeo,
  createOctagonalEavesRoofGeo,
} from '#client/scenery/sky-realm/shapes/roofs';

/** The basic shapes of all pieces. The comments list the sizes that each one takes. */
const SHAPES = {
  /** Width along x, height along y, depth along z. */
  box: (width: number, height: number, depth: number) => new BoxGeometry(width, height, depth),
  /** Radius at the top and at the bottom, height, number of sides. */
  cylinder: (top: number, foot: number, height: number, sides: number) =>
    new CylinderGeometry(top, foot, height, sides),
  /** Radius at the bottom, height, number of sides. The tip points up. */
  cone: (foot: number, height: number, sides: number) => new ConeGeometry(foot, height, sides),
  /** Radius, segments around the axis and from pole to pole. */
  sphere: (radius: number, around: number, down: number) => new SphereGeometry(radius, around, down),
  /** Radius of the ring and of its tube, segments around the tube and around the ring. Upright, facing +z. */
  torus: (ring: number, tube: number, aroundTube: number, aroundRing: number) =>
    new TorusGeometry(ring, tube, aroundTube, aroundRing),
  /** Radius, and how often the faces are subdivided. */
  octahedron: (radius: number, level = 0) => new OctahedronGeometry(radius, level),
  icosahedron: (radius: number, level = 0) => new IcosahedronGeometry(radius, level),
  /** Width and height; upright, facing +z. */
  plane: (width: number, height: number) => new PlaneGeometry(width, height),
  /** Width, depth, height, curve of the slope, height of the corners. */
  hallRoof: createChineseHallRoofGeo,
  /** Radius, height, number of sides, height of the corners. */
  eavesRoof: createOctagonalEavesRoofGeo,
  /** Inner radius, length of the petals, their width and number, height, tilt, start angle. */
  lotusRing: createLotusPetalRingGeo,
} satisfies Record<string, (...sizes: never[]) => BufferGeometry>;

export type ShapeName = keyof typeof SHAPES;

/** Equal pieces share one geometry, which must not be changed. */
export function sharedShape(name: ShapeName, sizes: readonly number[]): BufferGeometry {
  const build = SHAPES[name] as (...sizes: number[]) => BufferGeometry;
  return remembered(`${name} ${sizes.join()}`, () => build(...sizes));
}

export function remembered(key: string, build: () => BufferGeometry): BufferGeometry {
  let shape = known.get(key);
  if (!shape) {
    shape = build();
    known.set(key, shape);
  }
  return shape;
}

/** Call it when the realm is complete. */
export function forgetShapes(): void {
  known.clear();
}

const known = new Map<string, BufferGeometry>();
