import sharp from 'sharp';
import { BufferAttribute, type BufferGeometry, PlaneGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import { ball } from '#client/assets/fallback/solids';
import { randomAt } from '#client/assets/tiling-noise';
import { range } from '../modelling/shapes';
import { addBranches, BARK, type Prop, shaded } from './prop-parts';

/** Bundles of twigs on each crown. The first cover its top, the others hang from its rim. */
const BUNDLES = 19;
const ON_TOP = 7;

/** Painted twigs fall from its crowns in bundles of all lengths, with air between them. */
export function willow(): Prop {
  const crowns: Triple[] = [];
  addBranches(new FigureSculptor(), BARK, (tip) => crowns.push([1.1 * tip[0], tip[1] + 0.7, 1.1 * tip[2]]));
  const twigs = mergeGeometries(
    crowns.flatMap((at, crown) => range(BUNDLES).map((k) => bundle(at, crown, k).translate(...at))),
  );
  return {
    shadeM: 9,
    sculpt(s) {
      addBranches(s, BARK);
      for (const at of crowns)
        s.add(ball(0.95, 7, 4), shaded(0x5c8c40, 0x2c4c28), { at, scale: [1, 0.6, 1] });
      s.add(twigs, matte(0xffffff));
    },
    picture: { uvs: [...twigs.getAttribute('uv').array], paint: paintTwigs },
  };
}

/** A strip of the picture that arches outwards and then hangs, visible from both sides. */
function bundle([x, , z]: Triple, crown: number, k: number): BufferGeometry {
  const random = (n: number) => randomAt(10 * crown + n, k);
  const isOnTop = k < ON_TOP;
  const fall = isOnTop ? 0.4 + 0.9 * random(1) : 0.7 + 3.3 * random(1) ** 1.3;
  const course = isOnTop
    ? ([
        [0, 0.66],
        [0.7, 0.66],
        [1.2, 0.1],
        [1.35, -fall],
      ] as const)
    : ([
        [0.6, 0.55],
        [1.15, 0.25],
        [1.35 + 0.3 * random(5), -0.4 * fall],
        [1.3, -fall],
      ] as const);
  const strip = new PlaneGeometry(0.8 + 0.3 * random(2), 1, 1, course.length - 1);
  const { position, normal, uv } = strip.attributes as Record<string, BufferAttribute>;
  const shade = 0.7 + 0.3 * random(3);
  const colors: number[] = [];
  for (const corner of range(position!.count)) {
    const row = Math.floor(corner / 2);
    const [reach, y] = course[row]!;
    position!.setXYZ(corner, position!.getX(corner), y, reach);
    normal!.setXYZ(corner, 0, 0.9 - 0.2 * row, 0.3 + 0.2 * row);
    uv!.setXY(corner, k % 2 ? 1 - uv!.getX(corner) : uv!.getX(corner), 0.04 + 0.32 * row);
    colors.push(...Array(3).fill(shade * (1 - 0.1 * row)));
  }
  strip.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
  const faces = [...strip.index!.array];
  strip.setIndex([...faces, ...faces.toReversed()]);
  // None hang inside the tree, where they would hide its trunk.
  const aside = isOnTop ? 2.4 * k : 4.2 * ((0.618 * k) % 1) - 2.1;
  return strip.rotateY(Math.atan2(x, z) + aside + 0.3 * random(4));
}

/** Twigs of different lengths, dense where they begin. The corner is left white for bark and crowns. */
function paintTwigs(): Promise<Uint8Array> {
  const greens = ['#4c7c38', '#6c9c48', '#88b454', '#a4cc68'];
  const twigs = range(9).map((twig) => {
    const isLong = twig % 2 === 0;
    const x = 12 + 13 * twig;
    const end = isLong ? 256 - 70 * randomAt(2, twig) : 90 + 50 * randomAt(2, twig);
    const leaves = range(Math.floor(end / 6)).map((k) => {
      const turn = (k % 2 ? 1 : -1) * (14 + 20 * randomAt(twig, k));
      const color = greens[Math.floor(4 * randomAt(twig + 9, k))];
      return `<path d="M0 0C5 7 5 17 0 27-5 17-5 7 0 0Z" fill="${color}" transform="translate(${(x + 4 * Math.sin(0.15 * k + twig)).toFixed(1)} ${6 * k - 14}) rotate(${turn.toFixed(0)})"/>`;
    });
    return leaves.join('');
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="256">${twigs.join('')}<path d="M0 0H5V8H0Z" fill="#fff"/></svg>`;
  return sharp(Buffer.from(svg)).webp({ quality: 80, alphaQuality: 70 }).toBuffer();
}
