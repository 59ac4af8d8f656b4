/*
 * Builds two kinds of plant ornament: a vase turned from an outline, with a table of rings and
 * sprigs, and a clump of bamboo computed stalk by stalk. Both are modelled in their own space and
 * moved by `place`, which the bamboo can do without. Leaves carry their tint as a colour passed
 * along with the shape, so different greens can share one list.
 */
import {
  CatmullRomCurve3,
  Color,
  ConeGeometry,
  LatheGeometry,
  type Matrix4,
  TubeGeometry,
  Vector2,
  Vector3,
  type Vector3Tuple,
} from 'three';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { type PieceRow, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

/**
 * A vase with three sprigs of willow, with its base at the origin. The list for the leaves must keep colours.
 */
export function buildWillowVaseGeos(
  lists: Record<'body' | 'ring' | 'glow' | 'leaf', PieceList>,
  place: Matrix4,
): void {
  const outline = VASE_OUTLINE.map(([radius, height]) => new Vector2(radius, height));
  lists.body.add(new LatheGeometry(outline, 16), place);
  writePieces(VASE, lists, place);
}

/**
 * Radius and height, from the bottom up. It starts at radius 0, which closes the bottom. The last
 * point lies below the rim, 11.4 against 12.1, so the lip turns inward and the mouth stays open.
 */
const VASE_OUTLINE = [
  [0, 0],
  [1.9, 0],
  [2.2, 0.7],
  [1.4, 1.5],
  [2.8, 3.4],
  [3.1, 5.2],
  [2.2, 7.1],
  [0.95, 8.6],
  [0.88, 10.6],
  [1.48, 11.7],
  [1.12, 12.1],
  [0.65, 11.4],
] as const;

/**
 * A torus stands upright in the xy plane, so a quarter turn around x lays it flat around the vase.
 */
const LYING = { x: Math.PI / 2 };

const VASE: PieceRow<'ring' | 'glow' | 'leaf'>[] = [
  { list: 'ring', shape: 'torus', sizes: [1.52, 0.14, 6, 16], turn: LYING, at: [0, 1.45, 0] },
  { list: 'ring', shape: 'torus', sizes: [3.12, 0.14, 6, 16], turn: LYING, at: [0, 5, 0] },
  { list: 'ring', shape: 'torus', sizes: [1.02, 0.14, 6, 16], turn: LYING, at: [0, 8.8, 0] },
  { list: 'glow', shape: 'octahedron', sizes: [1.15, 1], at: [0, 12.8, 0] },
  ...[0, 1, 2].map((sprig): PieceRow<'leaf'> => {
    const angle = (2 * Math.PI * sprig) / 3 + 0.4;
    const at: Vector3Tuple = [1.4 * Math.cos(angle), 13.4, 1.4 * Math.sin(angle)];
    return {
      list: 'leaf',
      shape: 'cone',
      sizes: [0.55, 5.2, 5],
      turn: { z: 0.45, y: angle },
      at,
      tint: 0x56d49e,
    };
  }),
];

interface BambooClump {
  at: Readonly<Vector3Tuple>;
  scale: number;
  /**
   * Turns the clump by 1.3 radians per unit. Nothing else varies, so equal seeds give equal
   * clumps.
   */
  seed: number;
}

/** Five stalks that lean outward. The list for the leaves must keep colours. */
export function buildBambooClumpGeos(
  lists: Record<'stalk' | 'leaf', PieceList>,
  { at, scale, seed }: BambooClump,
  place?: Matrix4,
): void {
  for (let stalk = 0; stalk < 5; stalk += 1) {
    const angle = (2 * Math.PI * stalk) / 5 + 1.3 * seed;
    const out = new Vector3(Math.cos(angle), 0, Math.sin(angle));
    // Even stalks start 0.45 from the middle and odd ones 1.3, before scaling, so that the roots
    // do not form a regular ring.
    const root = new Vector3(...at).addScaledVector(out, (0.45 + 0.85 * (stalk % 2)) * scale);
    const height = (7.2 + 2.2 * (stalk % 3)) * scale;
    const lean = (1.35 + 0.75 * (stalk % 2)) * scale;
    const bend = STALK_BEND.map(({ outward, up }) => {
      return root
        .clone()
        .addScaledVector(out, outward * lean)
        .setY(root.y + up * height);
    });
    const curve = new CatmullRomCurve3(bend);
    lists.stalk.add(new TubeGeometry(curve, 8, 0.13 * scale, 5), place);
    for (const { along, count, tint } of LEAF_WHORLS) {
      // `along` is the curve's own parameter from root (0) to tip (1), not a share of the height.
      const joint = curve.getPoint(along);
      for (let leaf = 0; leaf < count; leaf += 1) {
        // Fans the leaves evenly around the stalk's direction: three leaves get -0.95, 0 and 0.95
        // radians.
        const facing = angle + 0.95 * (leaf - (count - 1) / 2);
        const blade = new ConeGeometry(0.42 * scale, 2.35 * scale, 4).scale(0.55, 1, 1.45);
        // The tilt has to come before the turn, and both before the move to the joint, because
        // each of them acts around the origin.
        blade.rotateZ(1.05 + 0.18 * (leaf % 2)).rotateY(facing);
        const reach = 0.85 * scale;
        blade.translate(
          joint.x + reach * Math.cos(facing),
          joint.y - 0.15 * scale,
          joint.z + reach * Math.sin(facing),
        );
        lists.leaf.add(blade, place, new Color(tint));
      }
    }
  }
}

/**
 * `outward` is multiplied by the stalk's lean and `up` by its height. The outward steps grow
 * towards the tip, which makes the stalk droop.
 */
const STALK_BEND = [
  { outward: 0, up: 0 },
  { outward: 0.22, up: 0.42 },
  { outward: 0.68, up: 0.78 },
  { outward: 1.25, up: 1 },
];
const LEAF_WHORLS = [
  { along: 0.68, count: 3, tint: 0x2f8f72 },
  { along: 0.88, count: 4, tint: 0x52c896 },
  { along: 1, count: 4, tint: 0x52c896 },
];
