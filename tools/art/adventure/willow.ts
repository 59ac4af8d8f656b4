import sharp from 'sharp';
import { BufferAttribute, type BufferGeometry, CylinderGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import { randomAt } from '#client/assets/tiling-noise';
import { addCrowns } from '#client/map/procedural/flora-shapes';
import { range } from '../modelling/shapes';
import { addBranches, BARK, type Prop } from './prop-parts';

const COLUMNS = 14;

/** Painted twigs hang from its crowns like curtains. */
export function willow(): Prop {
  const crowns: Triple[] = [];
  addBranches(new FigureSculptor(), BARK, (tip) => crowns.push([1.25 * tip[0], tip[1] + 1, 1.25 * tip[2]]));
  const curtains = mergeGeometries(crowns.flatMap((at, k) => [hang(at, k, 1), hang(at, k, -1)]));
  return {
    shadeM: 9,
    sculpt(s) {
      addBranches(s, BARK);
      const look = { light: 0x98bc60, dark: 0x3c6c38, flatness: 0.7, leaf: [0.6, 0.19] } as const;
      addCrowns(
        s,
        1,
        look,
        crowns.map((at) => [at, 1.6]),
      );
      s.add(curtains, matte(0xffffff));
    },
    picture: { uvs: [...curtains.getAttribute('uv').array], paint: paintTwigs },
  };
}

/** One side of a curtain; `side` is 1 for the outer one. Its picture is mirrored from fold to fold. */
function hang(at: Triple, crown: number, side: 1 | -1): BufferGeometry {
  const curtain = new CylinderGeometry(1, 1, 1, COLUMNS, 2, true);
  const { position, normal, uv } = curtain.attributes as Record<string, BufferAttribute>;
  const colors: number[] = [];
  for (const k of range(position!.count)) {
    const column = k % (COLUMNS + 1);
    const down = 0.5 - position!.getY(k);
    const length = 1.9 + 2.1 * randomAt(crown, column % COLUMNS);
    const reach = 1.32 + 0.75 * down * (1 - 0.75 * down) + (column % 2 ? 0.1 : -0.1);
    position!.setXYZ(k, reach * position!.getX(k), 0.25 - length * down, reach * position!.getZ(k));
    normal!.setY(k, 0.5);
    uv!.setXY(k, column % 2 ? 0.96 : 0.04, 0.04 + 0.95 * down);
    colors.push(...Array(3).fill((side > 0 ? 1 : 0.62) * (0.72 + 0.28 * down)));
  }
  curtain.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
  if (side < 0) curtain.setIndex([...curtain.index!.array].toReversed());
  return curtain.translate(...at);
}

/** The corner is left white for bark and crowns. */
function paintTwigs(): Promise<Uint8Array> {
  const greens = ['#3c6a30', '#5c8c40', '#7cac50', '#98c464'];
  const twigs = range(5).map((twig) => {
    const [x, end] = [14 + 25 * twig, 256 - 62 * randomAt(2, twig)];
    const leaves = range(Math.floor(end / 7)).map((k) => {
      const turn = (k % 2 ? 1 : -1) * (18 + 22 * randomAt(twig, k));
      const color = greens[Math.floor(4 * randomAt(twig + 9, k))];
      return `<path d="M0 0C7 7 6 19 0 30-6 19-7 7 0 0Z" fill="${color}" transform="translate(${x + 3 * Math.sin(0.2 * k + twig)} ${7 * k - 14}) rotate(${turn.toFixed(0)})"/>`;
    });
    return leaves.join('');
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="256">${twigs.join('')}<path d="M0 0H5V8H0Z" fill="#fff"/></svg>`;
  return sharp(Buffer.from(svg)).webp({ quality: 80, alphaQuality: 70 }).toBuffer();
}
