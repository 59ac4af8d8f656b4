import { BufferAttribute, BufferGeometry, Color } from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import { randomAt } from '#client/assets/tiling-noise';
import { range } from '../modelling/shapes';
import type { StoneLook } from './weathering';

export interface CragLook extends StoneLook {
  /** The radius as a share of the height. */
  girth: number;
  /** The colour that it rises out of, and up to which share of its height. */
  foot?: readonly [color: number, upTo: number];
}

interface Crag {
  at: Triple;
  tall: number;
  seed: number;
  look: CragLook;
}

const SIDES = 16;
const TIERS = 4;
/** The rings of each tier: its foot, below its brow, and its brow, where a ledge with plants begins. */
const RINGS = [
  { up: 0, out: 1.06, green: 0.7 },
  { up: 0.78, out: 1, green: 0 },
  { up: 0.98, out: 0.95, green: 1 },
];

/** Steep walls in steps, with plants on all ledges. */
export function addCrag(s: FigureSculptor, { at, tall, seed, look }: Crag): void {
  const random = (k: number) => randomAt(seed + 977, k);
  const positions: number[] = [];
  const colors: number[] = [];
  const corners: number[] = [];
  const [top, rock, tone] = [new Color(look.top), new Color(look.rock), new Color()];
  const rows = RINGS.length * TIERS + 1;
  // Broad mountains are pointed, slender ones columns.
  const taper = 0.17 + 0.13 * look.girth;
  for (const row of range(rows)) {
    const isTop = row === rows - 1;
    const tier = Math.floor(row / RINGS.length);
    const { up, out, green } = RINGS[row % RINGS.length]!;
    for (const side of range(SIDES)) {
      const angle = (2 * Math.PI * (side + 0.6 * (random(side) - 0.5))) / SIDES;
      // Grooves divide the whole wall, and the ledges are not level all the way round.
      const cleft = 0.72 + 0.4 * random(side + 60);
      const level = tier + up;
      // Nothing rises above the peak.
      const jag = row === 0 ? 0 : level > TIERS - 0.5 ? 0.2 : 0.7;
      const lift = jag * (random(side + 31 * Math.round(level)) - 0.5);
      const r = isTop ? 0 : look.girth * tall * (out - taper * tier) * cleft;
      positions.push(
        r * Math.sin(angle),
        (tall * (isTop ? (1 + 0.15 * look.girth) * TIERS : level + lift)) / TIERS,
        r * Math.cos(angle),
      );
      const cover = isTop ? 1 : row === 0 ? 0 : green * (0.5 + 0.6 * random(7 * row + side));
      tone
        .lerpColors(rock, top, Math.min(1, cover))
        .multiplyScalar(0.7 + 0.4 * cleft + 0.1 * random(row + side));
      if (look.foot)
        tone.lerp(new Color(look.foot[0]), Math.max(0, 1 - positions.at(-2)! / (look.foot[1] * tall)));
      colors.push(...tone.toArray());
      const [a, b] = [row * SIDES + side, row * SIDES + ((side + 1) % SIDES)];
      if (!isTop) corners.push(a, b, a + SIDES, b, b + SIDES, a + SIDES);
    }
  }
  const solid = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('color', new BufferAttribute(new Float32Array(colors), 3))
    .setIndex(corners);
  solid.computeVertexNormals();
  s.add(solid, matte(0xffffff), { at });
}
