/*
 * Lays patterns and paving on level ground. Flat figures are drawn upright in the xy plane, and
 * `layFlat` tips them over and gives them a colour and a height; slabs and flagstones are real
 * solids. Heights differ by a few millimetres or centimetres because surfaces at the same height
 * would flicker through one another, so they form a fixed stack that has to be kept when something
 * is added. `wearAt` stands apart as a plain function of position.
 */
import {
  BufferAttribute,
  BufferGeometry,
  CircleGeometry,
  Color,
  PlaneGeometry,
  RingGeometry,
  Shape,
  ShapeGeometry,
} from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { turned } from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import { around, polar, shaded } from './prop-parts';

const { PI, sin, cos } = Math;

interface Inlay {
  color: number;
  /** Number of points of the star in the centre. */
  points: number;
  /** Circles around the pattern: radius and width. */
  rims: readonly (readonly [radius: number, width: number])[];
  /** Distance between the centre and the trigrams. */
  trigramsM?: number;
}

/** Lines set into a level floor: a star inside the eight trigrams. */
export function addInlay(s: FigureSculptor, { color, points, rims, trigramsM = 10 }: Inlay): void {
  const lay = (shape: BufferGeometry) => layFlat(s, shape, color);
  // The order matters: the bar is first moved out by `radius` and then rotated, which swings it
  // around the centre of the floor. `shift` slides it along its own length.
  const bar = (length: number, radius: number, angle: number, shift = 0) =>
    new PlaneGeometry(length, 0.14).translate(shift, radius, 0).rotateZ(angle);
  for (const [radius, width] of [[1.6, 0.12], [5.6, 0.12], [14.6, 0.12], ...rims] as const)
    lay(new RingGeometry(radius - width, radius, 72));
  // Half the angle that one line of the star spans, for chords in a circle of radius 5.5. Eight
  // points join each to the third next: `half` is 3 * PI / 8, the length 10.2 and the distance
  // from the centre 2.1.
  const half = (PI * Math.max(1, Math.ceil(points / 3))) / points;
  for (const k of range(points)) lay(bar(11 * sin(half), 5.5 * cos(half), (2 * PI * k) / points));
  // The numbers 0 to 7 cover the eight combinations of three lines. Bit 0 is the innermost line
  // and a set bit means unbroken, so 5 gives solid, broken, solid.
  for (const trigram of range(8)) {
    for (const line of range(3)) {
      const [radius, angle] = [trigramsM + 0.5 * line, (PI * (trigram + 0.5)) / 4];
      if ((trigram >> line) & 1) lay(bar(2.2, radius, angle));
      else for (const shift of [-0.65, 0.65]) lay(bar(0.9, radius, angle, shift));
    }
  }
}

interface Medallion {
  radius: number;
  /**
   * Use an even number, because with an odd one the last petal has the same colour as the first
   * beside it.
   */
  petals: number;
  /** The petals alternate between these colours. */
  colors: readonly [number, number];
  gilt: number;
  stone: Surface;
  /** Circles around the flower: radius and width. */
  rims: Inlay['rims'];
}

/** A flower of coloured stone with gilded outlines, surrounded by a kerb of stone slabs. */
export function addMedallion(s: FigureSculptor, medallion: Medallion): void {
  const { radius, petals, colors, gilt, stone, rims } = medallion;
  // `grown` pushes the outline out at the tips and sides, and a larger gilded copy beneath the
  // coloured petal becomes its border. `width` is only where the curves are pulled to: the petal
  // reaches three quarters of it on either side.
  const petal = (grown: number) => {
    const [from, to, width] = [0.2 * radius - grown, 0.8 * radius + grown, (1.5 * radius) / petals + grown];
    const outline = new Shape();
    outline.moveTo(0, from);
    outline.bezierCurveTo(width, from + 0.35 * (to - from), width, from + 0.7 * (to - from), 0, to);
    outline.bezierCurveTo(-width, from + 0.7 * (to - from), -width, from + 0.35 * (to - from), 0, from);
    return new ShapeGeometry(outline, 7);
  };
  for (const k of range(petals)) {
    const angle = (2 * PI * k) / petals;
    layFlat(s, petal(0.07).rotateZ(angle), gilt, 0.014);
    layFlat(s, petal(0).rotateZ(angle), colors[k % 2]!, 0.024);
  }
  layFlat(s, new CircleGeometry(0.17 * radius, 32), gilt, 0.028);
  layFlat(s, new CircleGeometry(0.12 * radius, 32), colors[0], 0.036);
  for (const [rim, width] of [[0.88 * radius, 0.12], [radius, 0.1], ...rims] as const)
    layFlat(s, new RingGeometry(rim - width, rim, 96), gilt);
  // Fits whole slabs to about 1.5 metres of kerb apiece. A radius of 10 gives 65.97 / 1.5, rounded
  // to 44, and slabs of 1.36 leave narrow joints.
  const slabs = Math.round(((radius + 0.5) * 2 * PI) / 1.5);
  for (const k of range(slabs)) {
    const angle = (2 * PI * k) / slabs;
    // Even at the smallest value the inner edge stays 0.09 outside `radius`, clear of the
    // outermost standard rim.
    const out = radius + 0.56 + 0.04 * sin(5 * k);
    const tone = 0.86 + 0.14 * sin(11 * k);
    s.add(slab(1.36, 0.86), shadeOf(stone, tone), {
      at: [out * sin(angle), 0.035, out * cos(angle)],
      turn: [0, angle + 0.02 * sin(7 * k), 0],
    });
  }
}

/** The two halves of the world in one circle, inlaid in the paving. */
export function addTaiji(
  s: FigureSculptor,
  { radius, colors, gilt }: Pick<Medallion, 'radius' | 'colors' | 'gilt'>,
): void {
  const [light, dark] = colors;
  // Goes down the right side of the large circle, then back up through the middle in two half
  // circles. The lower one cuts into the dark half, the upper one adds to it. The light half is
  // not drawn, so whatever lies beneath shows there.
  const half = new Shape();
  half.absarc(0, 0, radius, PI / 2, -PI / 2, true);
  half.absarc(0, -radius / 2, radius / 2, -PI / 2, PI / 2, false);
  half.absarc(0, radius / 2, radius / 2, -PI / 2, PI / 2, true);
  layFlat(s, new ShapeGeometry(half, 24), dark, 0.03);
  // Before tipping, +y is where the dark half bulges, so the light eye goes there and the dark one
  // opposite.
  for (const [z, color] of [
    [1, light],
    [-1, dark],
  ] as const)
    layFlat(s, new CircleGeometry(0.15 * radius, 24).translate(0, (z * radius) / 2, 0), color, 0.04);
  for (const [rim, width] of [
    [radius + 0.16, 0.16],
    [radius + 1.5, 0.12],
  ] as const)
    layFlat(s, new RingGeometry(rim - width, rim, 96), gilt, 0.04);
}

/** Flagstones that many feet have sunk into the grass, below the shadows and rings of whoever stands on them. */
export function addFlagstones(s: FigureSculptor): void {
  for (const [count, radius, size] of [
    [1, 0, 0.8],
    [6, 1.55, 0.72],
    [12, 3, 0.72],
    [17, 4.45, 0.72],
  ] as const)
    around(count, (angle, k) => {
      // Rises only from 0.008 at the edge to 0.014 in the middle, under the default height of 0.02
      // for flat figures. The foot at -0.1 hides the side. Stones have six, seven or eight
      // corners.
      const stone = turned(
        [
          [size, -0.1],
          [0.94 * size, 0.008],
          [0, 0.014],
        ],
        6 + (k % 3),
      );
      // Dividing by the radius turns a shift of at most 0.1 metres into an angle. The lower limit
      // of 1 prevents a division by zero for the stone in the centre.
      s.add(stone, shaded([0xb4b0a0, 0xc8c4b4, 0xa4a498][k % 3]!, 0x60645c), {
        at: polar(angle + (0.1 * sin(9 * k)) / Math.max(1, radius), radius + 0.08 * sin(5 * k), 0),
        turn: [0, 2.3 * k, 0],
        scale: [1, 1, 0.85 + 0.1 * sin(4 * k)],
      });
    });
}

/** With bevelled edges. */
function slab(width: number, depth: number): BufferGeometry {
  // The corners run anticlockwise seen from above. The faces below rely on this order to point
  // outwards.
  const half = (inset: number, y: number): Triple[] =>
    [
      [-1, 1],
      [1, 1],
      [1, -1],
      [-1, -1],
    ].map(([x, z]) => [x! * (width / 2 - inset), y, z! * (depth / 2 - inset)]);
  const [foot, rim, top] = [half(0, -0.1), half(0, 0.02), half(0.07, 0.06)];
  const faces = range(4).flatMap((k) => {
    const next = (k + 1) % 4;
    return [
      [foot[k]!, foot[next]!, rim[next]!],
      [foot[k]!, rim[next]!, rim[k]!],
      [rim[k]!, rim[next]!, top[next]!],
      [rim[k]!, top[next]!, top[k]!],
    ];
  });
  faces.push([top[0]!, top[1]!, top[2]!], [top[0]!, top[2]!, top[3]!]);
  // Triangles don't share vertices here, so the computed normals stay flat per face and the bevel
  // keeps crisp edges. There is no underside.
  const solid = new BufferGeometry().setAttribute(
    'position',
    new BufferAttribute(new Float32Array(faces.flat(2)), 3),
  );
  solid.computeVertexNormals();
  return solid;
}

const shadeOf = (stone: Surface, share: number): Surface => ({
  ...stone,
  color: new Color(stone.color).multiplyScalar(share).getHex(),
});

/** Marks the area in which players may shop. Above the kerb of a medallion and the bumps of a meadow. */
export function addSupplyRing(
  s: FigureSculptor,
  { x, z, radius }: { x: number; z: number; radius: number },
): void {
  for (const k of range(16)) {
    // Dashes start every PI / 8 and cover PI / 12, which leaves a third of the circle open.
    const dash = new RingGeometry(radius - 0.14, radius, 3, 1, (PI * k) / 8, PI / 12);
    // `z` is negated because tipping the figure over maps +y to -z. The height clears the slabs of
    // a kerb, which end at 0.095.
    layFlat(s, dash.translate(x, -z, 0), 0x60e0b0, 0.105);
  }
}

/**
 * `rotateX` changes the geometry it is called on, so a shape may be laid only once; build a new
 * one for a second layer.
 */
function layFlat(s: FigureSculptor, shape: BufferGeometry, color: number, y = 0.02): void {
  s.add(shape.rotateX(-PI / 2), matte(color), { at: [0, y, 0] });
}

/** Slow noise around 0 that makes floors and paths look worn. */
export function wearAt(x: number, z: number): number {
  // Depends on nothing but the position and stays within ±0.9, the sum of the two weights.
  return (
    0.6 * sin(0.31 * x + 1.7 * sin(0.23 * z)) * cos(0.27 * z + 1.3 * sin(0.19 * x)) +
    0.3 * sin(0.9 * x + z) * sin(0.8 * z - 0.5 * x)
  );
}
