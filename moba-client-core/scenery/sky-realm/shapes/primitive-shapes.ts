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

/** What pieces are made of. The comments name the sizes. */
const SHAPES = {
  /** Width along x, height along y, depth along z. */
  box: (width: number, height: number, depth: number) => new BoxGeometry(width, height, depth),
  /** Radius on top and at the foot, height, sides. */
  cylinder: (top: number, foot: number, height: number, sides: number) =>
    new CylinderGeometry(top, foot, height, sides),
  /** Radius at the foot, height, sides; the tip is up. */
  cone: (foot: number, height: number, sides: number) => new ConeGeometry(foot, height, sides),
  /** Radius, segments around and from pole to pole. */
  sphere: (radius: number, around: number, down: number) => new SphereGeometry(radius, around, down),
  /** Radius of the ring and of its tube, segments around the tube and around the ring; upright, facing +z. */
  torus: (ring: number, tube: number, aroundTube: number, aroundRing: number) =>
    new TorusGeometry(ring, tube, aroundTube, aroundRing),
  /** Radius, and how often its faces are split. */
  octahedron: (radius: number, level = 0) => new OctahedronGeometry(radius, level),
  icosahedron: (radius: number, level = 0) => new IcosahedronGeometry(radius, level),
  /** Width and height; upright, facing +z. */
  plane: (width: number, height: number) => new PlaneGeometry(width, height),
  /** Width, depth, rise, flare, corner lift. */
  hallRoof: createChineseHallRoofGeo,
  /** Radius, height, sides, corner lift. */
  eavesRoof: createOctagonalEavesRoofGeo,
  /** Inner radius, spread, petal width, petals, height, tilt, start angle. */
  lotusRing: createLotusPetalRingGeo,
} satisfies Record<string, (...sizes: never[]) => BufferGeometry>;

export type ShapeName = keyof typeof SHAPES;

/** Equal pieces share one geometry, which nobody may change. */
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

/** Once the realm is sculpted. */
export function forgetShapes(): void {
  known.clear();
}

const known = new Map<string, BufferGeometry>();
