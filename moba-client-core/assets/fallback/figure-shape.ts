import { BufferAttribute, type BufferGeometry, Color, Sphere, Vector3, type Vector4Tuple } from 'three';
import { FIGURE_ATTRIBUTES } from '#client/render/figure-material';

/** The look of one part of a figure. `glow` multiplies the part's own colour. */
export interface Surface {
  color: number;
  roughness: number;
  metalness: number;
  glow?: number;
  /** Colour of the faces that point downward. */
  under?: number;
}

/** A shape without colours, which figures with different looks can share. */
export interface FigureShape {
  positions: Float32Array;
  normals: Float32Array;
  /** Brightness of each vertex, for the three colour channels. */
  shades: Float32Array;
  /** For each vertex, the index of its surface in the list that the shape is coloured with. */
  surfaceOf: ArrayLike<number>;
  /** For each vertex, how it moves, in the format of the shader: see `FIGURE_ATTRIBUTES`. */
  swings: Float32Array;
  indices: Uint16Array | Uint32Array;
  /** Centre and radius of the bounding sphere. */
  ball: Vector4Tuple;
}

/**
 * Fills a geometry with a shape and its colours. The loading screen waits for it, so it is a single simple
 * loop.
 */
export function colorShape<Geometry extends BufferGeometry>(
  { positions, normals, shades, surfaceOf, swings, indices, ball }: FigureShape,
  surfaces: readonly Surface[],
  geometry: Geometry,
): Geometry {
  const looks = Float32Array.from(surfaces.flatMap(looksOf));
  const colors = new Float32Array(positions.length);
  const finishes = new Float32Array(positions.length);
  for (let i = 0, at = 0; at < positions.length; i += 1, at += 3) {
    const look = surfaceOf[i]! * LOOKS;
    const up = 0.5 + 0.5 * normals[at + 1]!;
    colors[at] = (looks[look]! + looks[look + 3]! * up) * shades[at]!;
    colors[at + 1] = (looks[look + 1]! + looks[look + 4]! * up) * shades[at + 1]!;
    colors[at + 2] = (looks[look + 2]! + looks[look + 5]! * up) * shades[at + 2]!;
    finishes[at] = looks[look + 6]!;
    finishes[at + 1] = looks[look + 7]!;
    finishes[at + 2] = looks[look + 8]!;
  }
  const arrays = { position: positions, normal: normals, color: colors, surface: finishes, limb: swings };
  for (const [name, size] of FIGURE_ATTRIBUTES)
    geometry.setAttribute(name, new BufferAttribute(arrays[name], size));
  geometry.setIndex(new BufferAttribute(indices, 1));
  geometry.boundingSphere = new Sphere(new Vector3(...ball.slice(0, 3)), ball[3]);
  return geometry;
}

const LOOKS = 9;

/** The colour of faces that point down, the difference to those that point up, and the finish. */
function looksOf({ color, under = color, roughness, metalness, glow = 0 }: Surface): number[] {
  const below = new Color(under);
  const top = new Color(color);
  return [
    below.r,
    below.g,
    below.b,
    top.r - below.r,
    top.g - below.g,
    top.b - below.b,
    roughness,
    metalness,
    glow,
  ];
}
