import { BufferAttribute, BufferGeometry, MathUtils } from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { cone, sweptRoof, tube } from '#client/assets/fallback/solids';
import { twoSided } from '#client/assets/two-sided';
import { range } from '../modelling/shapes';
import { partOf, writeRigidGlb } from './rigid-models';

/** In metres; a prop stands on the origin and faces +z. Its glowing parts are sculpted on `light`. */
export interface Prop {
  glow?: string;
  /** Up to this height, its folds and its foot are darkened. */
  shadeM?: number;
  sculpt(s: FigureSculptor, light: FigureSculptor): void;
  /** For what is too small to be modelled. What it leaves transparent is cut out. */
  picture?: {
    /** Texture coordinates of the solid that is sculpted last; all others show the picture's upper left corner. */
    uvs: readonly number[];
    paint(): Promise<Uint8Array>;
  };
}

const { PI, sin, cos } = Math;
export const shaded = (color: number, under: number): Surface => ({ ...matte(color), under });
export const STONE = shaded(0x9a9c94, 0x55595a);
/** Not white, or its edges would drown in the sunlight. */
export const PALE_STONE = shaded(0xb8b6a8, 0x6c7074);
export const BASALT = shaded(0x4a4048, 0x1c181e);
export const BRONZE = shaded(0x4f8a78, 0x24423c);
export const LACQUER = matte(0xa82c22);
export const BARK = shaded(0x5a4232, 0x30241c);
/** Weathered; fresh bones would shine like lamps in the dark wastes. */
export const OLD_BONE = shaded(0x94826a, 0x3e302a);
export const LIGHT = matte(0x202020);

export const around = (count: number, place: (angle: number, k: number) => void) => {
  for (const k of range(count)) place((2 * PI * k) / count, k);
};
export const polar = (angle: number, radius: number, y: number): Triple => [
  sin(angle) * radius,
  y,
  cos(angle) * radius,
];

export function addBranches(
  s: FigureSculptor,
  bark: Surface,
  atTip?: (tip: Triple, k: number) => void,
): void {
  s.add(
    tube(
      [
        [0, -0.3, 0],
        [0.25, 1.2, 0.1],
        [-0.1, 2.4, 0],
      ],
      0.42,
      (t) => 1 - 0.45 * t,
      { along: 5, around: 6, isOpen: true },
    ),
    bark,
  );
  around(5, (angle, k) => {
    const tip = polar(angle + 0.5, 2.1 - 0.3 * k, 3.1 + 0.45 * k);
    s.add(
      tube([[0, 1.7 + 0.15 * k, 0], polar(angle, 1.1, 2.5 + 0.25 * k), tip], 0.2, (t) => 1 - 0.85 * t, {
        along: 4,
        around: 5,
        isOpen: true,
      }),
      bark,
    );
    atTip?.(tip, k);
  });
}

export function addRoof(s: FigureSculptor, radius: number, y: number, { sides = 4, depth = 1 } = {}): void {
  const roof = sweptRoof({
    sides,
    innerRadius: 0.08 * radius,
    outerRadius: radius,
    height: 0.5 * radius,
    lift: 0.14 * radius,
  });
  s.within({ at: [0, y, 0], scale: [1, Math.sqrt(depth), depth] }, () =>
    s.add(roof, shaded(0x2f6468, 0x1a3438)),
  );
}

export interface HipRoof {
  width: number;
  depth: number;
  height: number;
  /** The ridge's length as a share of the width. */
  ridge?: number;
  /** How far the corners curve upwards. */
  lift?: number;
}

/** A tiled roof over a rectangle. Its eaves lie at height 0 between the corners. */
export function hipRoof({
  width,
  depth,
  height,
  ridge = 0.55,
  lift = 0.16 * height,
}: HipRoof): BufferGeometry {
  const [perSide, rows] = [10, 4];
  const columns = 4 * perSide + 1;
  const positions: number[] = [];
  const shades: number[] = [];
  const indices: number[] = [];
  for (const row of range(rows + 1)) {
    const out = row / rows;
    for (const column of range(columns)) {
      const side = Math.floor(column / perSide) % 4;
      const along = 2 * ((column % perSide) / perSide) - 1;
      const [x, z] = [
        [along, 1],
        [1, -along],
        [-along, -1],
        [-1, along],
      ][side]!;
      const corner = Math.abs(x! * z!) ** 5;
      const reach = 1 + 0.06 * corner;
      positions.push(
        MathUtils.lerp(MathUtils.clamp(x!, -ridge, ridge), x! * reach, out) * (width / 2),
        height * (1 - out) * (1 - 0.42 * out) + lift * corner * out ** 3,
        z! * reach * out * (depth / 2),
      );
      shades.push(...Array(3).fill(column % 2 ? 0.7 : 1.12));
      const at = row * columns + column;
      if (row < rows && column + 1 < columns)
        indices.push(at, at + columns, at + 1, at + 1, at + columns, at + columns + 1);
    }
  }
  const sheet = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setIndex(indices);
  sheet.computeVertexNormals();
  const underside = shades.map(() => 0.4);
  return twoSided(sheet).setAttribute(
    'color',
    new BufferAttribute(new Float32Array([...shades, ...underside]), 3),
  );
}

export function addFlame(light: FigureSculptor, y: number, size: number): void {
  light.add(cone(0.5 * size, 1.7 * size, 5), LIGHT, { at: [0, y + 0.8 * size, 0] });
  around(4, (angle) =>
    light.add(cone(0.3 * size, size, 4), LIGHT, { at: polar(angle, 0.4 * size, y + 0.45 * size) }),
  );
}

export async function writePropGlb(
  name: string,
  { sculpt, glow, shadeM, picture }: Prop,
): Promise<Uint8Array> {
  const [body, light] = [new FigureSculptor(), new FigureSculptor()];
  sculpt(body, light);
  const solid = body.build(shadeM);
  if (picture) {
    const uvs = new Float32Array(2 * solid.getAttribute('position').count).fill(0.008);
    uvs.set(picture.uvs, uvs.length - picture.uvs.length);
    solid.setAttribute('uv', new BufferAttribute(uvs, 2));
  }
  const parts = [
    partOf(solid, { name: 'solid', isCutOut: Boolean(picture) }),
    partOf(light.build(), { name: 'light', emissive: glow }),
  ];
  return writeRigidGlb(
    name,
    parts.filter(({ indices }) => indices.length > 0),
    [],
    picture && { base: await picture.paint() },
  );
}
