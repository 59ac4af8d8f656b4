/*
 * Builds a stylized pine from a few tapered cylinders and a dozen lumpy balls. Two tables describe
 * a tree with a scale of 1, and each call converts their positions with the place, scale and yaw
 * of the tree. Wood goes through the piece table, while foliage is shaped and coloured here,
 * vertex by vertex. The finished clumps are remembered, so trees of the same colour reuse them at
 * different sizes.
 */
import { type BufferGeometry, Color, Float32BufferAttribute, IcosahedronGeometry, type Matrix4 } from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';
import { remembered } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { clamp01 } from '#core/kernel/geometry';

export interface CliffPine {
  /**
   * Foot of the tree.
   */
  at: readonly [x: number, y: number, z: number];
  scale: number;
  yaw: number;
  /** Colour of the needles or blossoms. */
  colour: number;
}

/** A pine that leans over the edge of a rock. The list for the foliage must keep colours. */
export function buildCliffPineGeos(
  { at: [x, y, z], scale, yaw, colour }: CliffPine,
  lists: { trunk: PieceList; foliage: PieceList },
  place?: Matrix4,
): void {
  const cos = Math.cos(yaw);
  const sin = Math.sin(yaw);
  // Converts a position along the lean, upward and across. With a yaw of 0, `u` runs along x and
  // `w` along z; with a quarter turn, `u` runs along z and `w` along -x.
  const anchor = (u: number, up: number, w: number) =>
    [x + scale * (u * cos - w * sin), y + up * scale, z + scale * (u * sin + w * cos)] as const;
  // Radii and length grow with the tree, but the number of sides must stay as it is.
  const wood: PieceRow<'trunk'>[] = WOOD.map(({ at, sizes, tilt, turn = 0 }) => {
    const [top, foot, length, sides] = sizes;
    return {
      list: 'trunk',
      shape: 'cylinder',
      sizes: [top * scale, foot * scale, length * scale, sides],
      at: anchor(...at),
      turn: { z: tilt, y: yaw + turn },
    };
  });
  writePieces(wood, lists, place);
  for (const [index, { at }] of CLUMPS.entries()) {
    // Only the position of a clump follows the yaw; the clump itself isn't turned. The matrix also
    // holds the scale, which is why the remembered shape doesn't depend on it.
    const spot = placedAt(...anchor(...at), 0, scale);
    // `premultiply` applies `place` last, after the clump has been put in its position on the
    // tree.
    lists.foliage.add(clumpOf(index, colour), place ? spot.premultiply(place) : spot);
  }
}

/** Height in metres of a tree with a scale of 1. */
const HEIGHT = 5;
/**
 * The lower trunk piece is 2.7 long and the upper one 2.8. Upright, they would cover about -0.1 to
 * 2.6 and 2.2 to 5.0, so they overlap at the joint, where both have a radius of 0.22.
 */
const LOWER = 0.54 * HEIGHT;
const UPPER = 0.56 * HEIGHT;

/** `at` is the position along the lean, upward and across, for a tree with a scale of 1. */
interface Wood {
  at: readonly [number, number, number];
  /** Radius at the end and at the base, length, number of sides. */
  sizes: readonly [number, number, number, number];
  /**
   * Angle around z in radians. A negative value moves the upper end forward along the lean.
   */
  tilt: number;
  turn?: number;
}

const WOOD: readonly Wood[] = [
  { at: [0.22, 0.46 * LOWER, 0], sizes: [0.22, 0.38, LOWER, 7], tilt: -0.16 },
  { at: [0.28, 0.88 * LOWER + 0.44 * UPPER, 0.04], sizes: [0.1, 0.22, UPPER, 7], tilt: 0.22 },
  { at: [0.52, 0.62 * HEIGHT, 0.16], sizes: [0.06, 0.13, 1.85, 5], tilt: -1.05, turn: 0.25 },
  { at: [-0.45, 0.74 * HEIGHT, 0.38], sizes: [0.06, 0.13, 1.55, 5], tilt: 1.08, turn: -0.55 },
  { at: [0.35, 0.84 * HEIGHT, -0.45], sizes: [0.06, 0.13, 1.4, 5], tilt: -0.95, turn: 1.25 },
];

interface Clump {
  at: readonly [number, number, number];
  size: readonly [number, number, number];
}

/**
 * The index of a clump is part of its cache key and also shapes its bumps, so a new order changes
 * how the clumps look.
 */
const CLUMPS: readonly Clump[] = [
  { at: [0.12, 1.06 * HEIGHT, -0.05], size: [1.45, 0.68, 1.28] },
  { at: [0.68, 0.98 * HEIGHT, 0.22], size: [1.15, 0.56, 1.05] },
  { at: [-0.55, 0.96 * HEIGHT, -0.2], size: [1.08, 0.54, 1] },
  { at: [1.15, 0.74 * HEIGHT, 0.32], size: [1.38, 0.6, 1.18] },
  { at: [1.68, 0.68 * HEIGHT, 0.45], size: [0.96, 0.46, 0.88] },
  { at: [-1.02, 0.8 * HEIGHT, 0.62], size: [1.26, 0.56, 1.12] },
  { at: [-1.48, 0.74 * HEIGHT, 0.85], size: [0.88, 0.44, 0.82] },
  { at: [0.75, 0.86 * HEIGHT, -0.92], size: [1.18, 0.54, 1.06] },
  { at: [1.12, 0.8 * HEIGHT, -1.25], size: [0.84, 0.42, 0.78] },
  { at: [0.92, 0.56 * HEIGHT, -0.35], size: [1.05, 0.48, 0.94] },
  { at: [-0.42, 0.62 * HEIGHT, -0.58], size: [0.95, 0.46, 0.86] },
  { at: [0.05, 1.18 * HEIGHT, 0.02], size: [0.88, 0.48, 0.82] },
];

/** The material computes flat facets itself, so neighbouring faces can share vertices. */
function createBall(): BufferGeometry {
  // `mergeVertices` joins only vertices that agree in every attribute. Normals or texture
  // coordinates would keep corners apart, so they are deleted first.
  return mergeVertices(new IcosahedronGeometry(1, 1).deleteAttribute('normal').deleteAttribute('uv'));
}

/** Flat below, irregular above, and lighter toward the top. */
function clumpOf(index: number, colour: number): BufferGeometry {
  return remembered(`pine clump ${index} ${colour}`, () => {
    // The loop below overwrites positions, so it needs a copy. Otherwise each clump would deform
    // the shared ball.
    const clump = remembered('pine ball', createBall).clone();
    const { position } = clump.attributes;
    const [sx, sy, sz] = CLUMPS[index]!.size;
    const light = new Color(colour).lerp(new Color(0xc8ee96), 0.32);
    const dark = new Color(colour).multiplyScalar(0.56);
    const shade = new Color();
    const colours: number[] = [];
    for (let k = 0; k < position!.count; k += 1) {
      const x = position!.getX(k);
      const y = position!.getY(k);
      const z = position!.getZ(k);
      // Stays between 0.66 and 1.1, so a bump can't turn the clump inside out. The index shifts
      // both waves and gives each clump its own outline.
      const lump = 0.88 + 0.22 * Math.sin(3.7 * x + 1.9 * index) * Math.cos(3.3 * z - 1.3 * index);
      position!.setXYZ(k, x * sx * lump, y * (y < 0 ? 0.62 : 1.05) * sy * lump, z * sz * lump);
      // Uses the height on the original ball, not the flattened one: dark up to y = -0.85, an even
      // mix at 0, light from 0.85.
      shade.lerpColors(dark, light, clamp01((y + 0.85) / 1.7)).toArray(colours, k * 3);
    }
    clump.setAttribute('color', new Float32BufferAttribute(colours, 3));
    clump.computeVertexNormals();
    return clump;
  });
}
