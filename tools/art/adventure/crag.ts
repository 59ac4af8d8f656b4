import { BufferAttribute, BufferGeometry, Color, MathUtils, Vector3 } from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import { randomAt } from '#client/assets/tiling-noise';
import { range } from '../modelling/shapes';

export interface CragLook {
  /** Colour of ledges that are level enough for plants. */
  top: number;
  rock: number;
  /** The radius as a share of the height. */
  girth: number;
}

interface Crag {
  at: Triple;
  tall: number;
  seed: number;
  look: CragLook;
}

const SIDES = 17;
const ROWS = 12;

/** Steep walls in steps, with plants on all level ledges. */
export function addCrag(s: FigureSculptor, { at, tall, seed, look }: Crag): void {
  const random = (k: number) => randomAt(seed + 977, k);
  const radius = look.girth * tall;
  const point = (row: number, side: number): Vector3 => {
    const column = side % SIDES;
    const up = row / ROWS;
    const angle = (2 * Math.PI * (side + 0.5 * (random(column) - 0.5))) / SIDES;
    // Steps in the wall, and grooves over its full height.
    const step = 1 + 0.09 * Math.sin(2.2 * row + 3 * random(column));
    const cleft = 0.8 + 0.34 * random(column + 60);
    const r = row === ROWS ? 0 : radius * (1 - up ** 3) * (1.16 - 0.2 * up) * step * cleft;
    const lift = row === 0 || row === ROWS ? 0 : 0.7 * (random(31 * row + column + 7) - 0.5);
    return new Vector3(r * Math.sin(angle), (tall * (row + lift)) / ROWS, r * Math.cos(angle));
  };
  const [top, rock] = [new Color(look.top), new Color(look.rock)];
  const positions: number[] = [];
  const colors: number[] = [];
  const normal = new Vector3();
  const tone = new Color();
  const addFace = (a: Vector3, b: Vector3, c: Vector3) => {
    normal.subVectors(b, a).cross(c.clone().sub(a)).normalize();
    const height = (a.y + b.y + c.y) / (3 * tall);
    const green = MathUtils.smoothstep(normal.y + 0.5 * Math.abs(height - 0.45) ** 1.5, 0.3, 0.62);
    tone.lerpColors(rock, top, green).multiplyScalar(0.9 + 0.2 * random(positions.length));
    for (const corner of [a, b, c]) {
      positions.push(...corner.toArray());
      colors.push(...tone.toArray());
    }
  };
  for (const row of range(ROWS)) {
    for (const side of range(SIDES)) {
      const [a, b] = [point(row, side), point(row, side + 1)];
      const [c, d] = [point(row + 1, side), point(row + 1, side + 1)];
      addFace(a, b, c);
      if (row + 1 < ROWS) addFace(b, d, c);
    }
  }
  const solid = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
  solid.computeVertexNormals();
  s.add(solid, matte(0xffffff), { at });
}
