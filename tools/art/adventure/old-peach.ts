/*
 * Builds an old peach tree from modelled wood and painted blossoms. BOUGHS ties the two together:
 * branches grow towards its first six entries, while each entry gets a solid core with sprays
 * around it. All blossoms are merged into one geometry, whose texture coordinates are handed out
 * along with the function that paints the picture. The ranges DENSE and SPRAY must therefore match
 * the halves drawn by that function.
 */
import sharp from 'sharp';
import {
  BufferAttribute,
  type BufferGeometry,
  Color,
  MathUtils,
  Matrix4,
  PlaneGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, tube } from '#client/assets/fallback/solids';
import { randomAt } from '#client/assets/tiling-noise';
import { range } from '../modelling/shapes';
import { around, BARK, type Prop, polar } from './prop-parts';

const { sin, cos } = Math;

/** The middle and the radius of each bough's blossoms. */
const BOUGHS: readonly (readonly [at: Triple, radius: number])[] = [
  ...range(6).map(
    (k) => [polar(1.05 * k + 0.5, 2.15 + 0.2 * sin(3 * k), 3.35 + 0.35 * (k % 3)), 1.2] as const,
  ),
  ...range(4).map((k) => [polar(1.57 * k + 1, 1.15, 4.55 + 0.25 * (k % 2)), 1.15] as const),
  [[0.1, 5.4, 0], 1.05],
];
const FLATNESS = 0.68;
/** Distance of the sprays from the middle of their bough, as a share of its radius. */
const REACH = new Vector3(0.94, 0.94 * FLATNESS, 0.94);
/**
 * The number of columns must stay even: the first and the last column meet at the seam of the
 * ball, and only then do both take the same edge of the picture.
 */
const [COLUMNS, ROWS] = [8, 5];
const SPRAYS = 30;
/** The two halves of the picture: blossoms without gaps, and a spray with an open rim. */
const [DENSE, SPRAY] = [
  { from: 0.02, to: 0.48 },
  { from: 0.51, to: 0.99 },
];

/**
 * A tree of great age, shown several times larger than others. Its blossoms are painted, since modelled ones would
 * either be as large as people or cost more than a whole grove.
 */
export function oldPeach(): Prop {
  const blossoms = growBlossoms();
  return {
    sculpt(s) {
      addTrunk(s);
      s.add(blossoms, matte(0xffffff));
    },
    picture: { uvs: [...blossoms.getAttribute('uv').array], paint: paintBlossoms },
  };
}

function addTrunk(s: FigureSculptor): void {
  const trunk: Triple[] = [
    [0, -0.3, 0],
    [0.08, 0.9, 0.04],
    [-0.12, 1.8, 0],
    [0.05, 2.8, 0],
    [0.1, 4.8, 0],
  ];
  s.add(
    tube(trunk, 0.46, (t) => 1.15 - 0.9 * t, { along: 6, around: 8, isOpen: true }),
    BARK,
  );
  // The roots leave the trunk above the ground, curl sideways by 0.35 radians and end below it, so
  // that their open tips are hidden.
  around(5, (angle, k) => {
    const root = [
      polar(angle, 0.16, 0.7),
      polar(angle + 0.1, 0.56, 0.2),
      polar(angle + 0.35, 1.05 + 0.1 * (k % 2), -0.12),
    ];
    s.add(
      tube(root, 0.24, (t) => 1 - 0.7 * t, { along: 3, around: 4, isOpen: true }),
      BARK,
    );
  });
  // Only the six outer boughs need wood of their own. The other blossoms sit close around the
  // trunk.
  for (const [k, [[x, y, z]]] of BOUGHS.slice(0, 6).entries()) {
    // The middle point is shifted at right angles to the bough, which bends it. The end lies 0.25
    // below the centre of the blossoms, well inside their core, so the open tip can't be seen.
    const bough: Triple[] = [
      [0, 1.1 + 0.1 * k, 0],
      [0.42 * x + 0.12 * z, 2.2 + 0.1 * k, 0.42 * z - 0.12 * x],
      [0.95 * x, y - 0.25, 0.95 * z],
    ];
    s.add(
      tube(bough, 0.23, (t) => 1 - 0.72 * t, { along: 4, around: 5, isOpen: true }),
      BARK,
    );
  }
}

function growBlossoms(): BufferGeometry {
  const boughs = BOUGHS.flatMap(([at, radius], bough) =>
    [core(radius, bough), ...range(SPRAYS).map((k) => spray(radius, bough, k))].map((solid) =>
      solid.translate(...at),
    ),
  );
  // Merging requires the same attributes on all parts. The colours are added afterwards, when each
  // vertex has its final height.
  const crown = mergeGeometries(boughs);
  const [position, normal] = [crown.getAttribute('position'), crown.getAttribute('normal')];
  const [high, low, tone] = [new Color(0xffe2ea), new Color(0xb07c9c), new Color()];
  const colors = range(position.count).flatMap((k) => {
    // Brighter where the surface faces up and higher in the crown: facing straight up at a height
    // of 5 gives 0.4 + 0.35 + 0.12 = 0.87. The top would exceed 1, hence the clamp.
    const skylight = 0.4 + 0.35 * normal.getY(k) + 0.12 * (position.getY(k) - 4);
    return tone.lerpColors(low, high, MathUtils.clamp(skylight, 0, 1)).toArray();
  });
  return crown.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
}

/** What shows between the sprays. The picture is mirrored from cell to cell, so that it has no seams. */
function core(radius: number, seed: number): BufferGeometry {
  const solid = ball(0.84 * radius, COLUMNS, ROWS).scale(1, FLATNESS, 1);
  const uv = solid.getAttribute('uv');
  for (const k of range(uv.count)) {
    // The vertices come row by row, with one more than COLUMNS in each. Vertex 10 is in column 1
    // and row 1, so it gets (0.48, 0.96), while its neighbours get the opposite edges.
    const [column, row] = [k % (COLUMNS + 1), Math.floor(k / (COLUMNS + 1))];
    uv.setXY(k, column % 2 ? DENSE.to : DENSE.from, row % 2 ? 0.96 : 0.04);
  }
  return solid.rotateY(seed);
}

/** A picture of blossoms that hangs down over the core. */
function spray(radius: number, bough: number, k: number): BufferGeometry {
  // Runs from 0.97 down to -0.91 and never reaches a pole, where `level` would be 0 and the spray
  // would have no direction to hang in.
  const up = 1 - (1.94 * (k + 0.5)) / SPRAYS;
  const level = Math.sqrt(1 - up * up);
  // Each spray is turned by about 137.5 degrees from the one before, so they spiral down without
  // forming columns.
  const turn = 2.39996 * k + bough;
  const facing = new Vector3(level * sin(turn), up, level * cos(turn));
  const lift = level * (0.15 + 0.4 * randomAt(70 + bough, k));
  // Roughly down the slope of the bough, then tilted outwards by `lift`, so that the lower ends
  // stand off from the core.
  const along = new Vector3(facing.x * up, -level, facing.z * up).addScaledVector(facing, lift).normalize();
  const across = along.clone().cross(facing).normalize();
  const size = radius * (0.8 + 0.24 * randomAt(90 + bough, k));
  // The third axis is the cross product of the first two and points outwards, so the front of the
  // card is the side that is seen.
  const solid = new PlaneGeometry(size, size)
    .applyMatrix4(new Matrix4().makeBasis(across, along, across.clone().cross(along)))
    .translate(...facing.clone().multiply(REACH).multiplyScalar(radius).toArray());
  const [uv, normal] = [solid.getAttribute('uv'), solid.getAttribute('normal')];
  for (const corner of range(uv.count)) {
    uv.setX(corner, MathUtils.lerp(SPRAY.from, SPRAY.to, uv.getX(corner)));
    // Lit like the bough as a whole.
    normal.setXYZ(corner, facing.x, facing.y + 0.35, facing.z);
  }
  return solid;
}

/** Petals like those of smaller trees. The corner is left white for the bark. */
function paintBlossoms(): Promise<Uint8Array> {
  const washes = [
    ['#a8527a', '#e08cac'],
    ['#c87898', '#ffb4cc'],
    ['#dc94ac', '#ffd4e2'],
    ['#e8a0b8', '#ffe4ec'],
  ].map(
    ([foot, tip], k) =>
      `<linearGradient id="p${k}" x2="0" y2="1"><stop stop-color="${foot}"/><stop offset="1" stop-color="${tip}"/></linearGradient>`,
  );
  const petals = (count: number, middle: number, reach: (k: number) => readonly [number, number]) =>
    range(count).map((k) => {
      const [x, y] = reach(k);
      // Later petals are lighter and are drawn over the darker ones. The random part blurs the
      // steps and can give -1, which is raised to 0 below.
      const tint = Math.min(3, Math.floor((4 * k) / count + 1.4 * randomAt(5, k) - 0.4));
      const turn = 360 * randomAt(6, k);
      const size = 0.56 + 0.34 * randomAt(7, k);
      return `<path d="M0-13L8 3 0 17-8 3Z" fill="url(#p${Math.max(0, tint)})" transform="translate(${(middle + x).toFixed(1)} ${(128 + y).toFixed(1)}) rotate(${turn.toFixed(0)}) scale(${size.toFixed(2)})"/>`;
    });
  // The centres reach 3 pixels beyond the half on all sides, so its edges are covered, too. The
  // clip path keeps these petals out of the spray.
  const dense = petals(1200, 128, (k) => [262 * (randomAt(1, k) - 0.5), 262 * (randomAt(2, k) - 0.5)]);
  const spray = petals(460, 384, (k) => {
    // The root spreads the petals evenly over the disc. A petal reaches at most 17 * 0.9 = 15.3
    // from its centre, so the spray stays within 128 and needs no clipping.
    const r = 112 * Math.sqrt(randomAt(3, k));
    return [r * sin(2.4 * k), r * cos(2.4 * k)];
  });
  // The dark ground fills any gaps between the dense petals. The white corner comes last, so no
  // petal can cover it. It is 8 pixels wide, and the core starts at 0.02 * 512, just beyond it.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="512" height="256"><defs>${washes.join('')}<clipPath id="left"><path d="M0 0H256V256H0Z"/></clipPath></defs>
    <g clip-path="url(#left)"><path d="M0 0H256V256H0Z" fill="#8c3c64"/>${dense.join('')}</g>${spray.join('')}<path d="M0 0H8V8H0Z" fill="#fff"/></svg>`;
  return sharp(Buffer.from(svg)).webp({ quality: 80, alphaQuality: 70 }).toBuffer();
}
