import sharp from 'sharp';
import { BufferAttribute, type BufferGeometry, Matrix4, PlaneGeometry, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, tube } from '#client/assets/fallback/solids';
import { randomAt } from '#client/assets/tiling-noise';
import { addCrowns } from '#client/map/procedural/flora-shapes';
import { range } from '../modelling/shapes';
import { BARK, type Prop, shaded } from './prop-parts';

/** The middle and the radius of each layer of needles. */
const LAYERS: readonly (readonly [at: Triple, radius: number])[] = [
  [[1.5, 3.3, 0.5], 1.55],
  [[-1.65, 4.2, -0.3], 1.75],
  [[0.9, 5.3, -1], 1.5],
  [[-0.1, 6.6, 0.2], 1.8],
];
const FLATNESS = 0.34;
/** Twigs on each layer. */
const TWIGS = 40;

/** Bent by the wind, with needles in flat layers. They are painted, since modelled ones would be as large as hands. */
export function pine(): Prop {
  const twigs = mergeGeometries(
    LAYERS.flatMap(([at, radius], layer) => range(TWIGS).map((k) => twig(radius, layer, k).translate(...at))),
  );
  return {
    sculpt(s) {
      addTrunk(s);
      for (const [at, radius] of LAYERS)
        s.add(ball(0.82 * radius, 8, 4), shaded(0x2c5c3c, 0x143c30), { at, scale: [1, 0.5 * FLATNESS, 1] });
      s.add(twigs, matte(0xffffff));
    },
    picture: { uvs: [...twigs.getAttribute('uv').array], paint: paintTwig },
  };
}

/** As it looks from far away. */
export const farPine: Prop = {
  sculpt(s) {
    addTrunk(s);
    addCrowns(s, 0, { light: 0x4c8848, dark: 0x143c30, flatness: FLATNESS, leaf: [0.46, 0.126] }, LAYERS);
  },
};

function addTrunk(s: FigureSculptor): void {
  const trunk: Triple[] = [
    [0, -0.4, 0],
    [0.34, 2.1, 0.1],
    [-0.42, 4.2, 0],
    [0.16, 6.4, -0.1],
  ];
  s.add(
    tube(trunk, 0.3, (t) => 1.2 - 0.75 * t, { along: 6, around: 6 }),
    BARK,
  );
}

/** Twigs overlap like shingles on the upper side, and point outwards. Those at the rim are seen from below, too. */
function twig(radius: number, layer: number, k: number): BufferGeometry {
  const up = 1 - (1.25 * (k + 0.5)) / TWIGS;
  const level = Math.sqrt(1 - up * up);
  const turn = 2.39996 * k + layer;
  const facing = new Vector3(level * Math.sin(turn), up, level * Math.cos(turn));
  const roll = randomAt(40 + layer, k);
  const along = new Vector3(facing.x * up, -level, facing.z * up).addScaledVector(facing, 0.4 + 0.5 * roll);
  along.x += 0.5 * (randomAt(50 + layer, k) - 0.5);
  along.normalize();
  const across = along.clone().cross(facing).normalize();
  const size = radius * (0.42 + 0.22 * roll);
  const solid = new PlaneGeometry(0.75 * size, size)
    .applyMatrix4(new Matrix4().makeBasis(across, along, across.clone().cross(along)))
    .translate(radius * facing.x, FLATNESS * radius * facing.y, radius * facing.z);
  const [uv, normal] = [solid.getAttribute('uv'), solid.getAttribute('normal')];
  for (const corner of range(4)) {
    uv.setX(corner, Math.max(0.05, uv.getX(corner)));
    // Lit like the layer as a whole.
    normal.setXYZ(corner, facing.x, facing.y + 0.35, facing.z);
  }
  const faces = [...solid.index!.array];
  if (up < 0.4) solid.setIndex([...faces, ...faces.toReversed()]);
  const shades = Array(12).fill(0.62 + 0.2 * up + 0.18 * roll);
  return solid.setAttribute('color', new BufferAttribute(new Float32Array(shades), 3));
}

/** Needles on both sides of a twig that points downwards. The corner is left white for the bark. */
function paintTwig(): Promise<Uint8Array> {
  const greens = ['#1f5232', '#2c6438', '#3c783e', '#528c48'];
  const needles = range(110).map((k) => {
    const along = (k % 37) / 37;
    const turn = (k % 2 ? -1 : 1) * (66 - 50 * along + 24 * (randomAt(1, k) - 0.5));
    const green = greens[Math.floor(4 * randomAt(2, k))];
    return `<path d="M0 0C6 20 5 60 0 92-5 60-6 20 0 0Z" fill="${green}" transform="translate(96 ${(4 + 150 * along).toFixed(0)}) rotate(${turn.toFixed(0)}) scale(${(0.7 + 0.4 * randomAt(3, k)).toFixed(2)})"/>`;
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="192" height="256">${needles.join('')}<path d="M0 0H5V5H0Z" fill="#fff"/></svg>`;
  return sharp(Buffer.from(svg)).webp({ quality: 80, alphaQuality: 70 }).toBuffer();
}
