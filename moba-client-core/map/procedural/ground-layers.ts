import { cellNoiseField, fractalNoiseField, randomAt } from '#client/assets/tiling-noise';
import { clamp, dist } from '#core/kernel/geometry';

/** The layers of the ground, in the order of the texture array. */
export const GROUND_LAYERS = [
  'meadow',
  'earth',
  'road',
  'riverbed',
  'marble',
  'masonry',
  'rock',
  'redMarble',
] as const;

export type GroundLayer = (typeof GROUND_LAYERS)[number];

/** A layer while it is being painted: colours from 0 to 255 as displayed, heights from 0 to 1. */
interface GroundPaint {
  size: number;
  colors: Float32Array;
  heights: Float32Array;
}

type Rgb = readonly [number, number, number];

/**
 * Paints the ground textures, which can be repeated. Each is lit by the map's fixed sun and has its height in
 * the alpha channel, so that stones stick out of the grass where two layers meet.
 */
export function paintGroundLayers(size: number): Uint8Array<ArrayBuffer> {
  const texels = new Uint8Array(size * size * 4 * GROUND_LAYERS.length);
  const paint = { size, colors: new Float32Array(size * size * 3), heights: new Float32Array(size * size) };
  const layerSize = size * size * 4;
  for (const [index, layer] of GROUND_LAYERS.entries()) {
    if (layer === 'redMarble') {
      // Both layers are painted alike. Only the pictures of the map's files differ.
      const marble = GROUND_LAYERS.indexOf('marble') * layerSize;
      texels.copyWithin(index * layerSize, marble, marble + layerSize);
      continue;
    }
    PAINTERS[layer](paint);
    writeLayer(paint, RELIEF[layer], texels.subarray(index * layerSize));
  }
  return texels;
}

type PaintedLayer = Exclude<GroundLayer, 'redMarble'>;

/** How strongly the relief of each layer is lit. */
const RELIEF: Readonly<Record<PaintedLayer, number>> = {
  meadow: 1,
  earth: 0.9,
  road: 1.5,
  riverbed: 0.8,
  marble: 0.5,
  masonry: 1.6,
  rock: 3.4,
};

/** Marble, masonry and rock are nearly white, because the materials that use them add their own tint. */
const PAINTERS: Readonly<Record<PaintedLayer, (paint: GroundPaint) => void>> = {
  meadow: (paint) => {
    const patches = fractalNoiseField(paint.size, { frequency: 4, octaves: 4, seed: 3 });
    paintTexels(paint, (at, texel) => {
      const lush = patches[at]!;
      texel.mix([62, 98, 44], [104, 138, 58], lush);
      return 0.25 + 0.3 * lush;
    });
    drawBlades(paint, patches);
  },
  earth: (paint) => {
    const broad = fractalNoiseField(paint.size, { frequency: 5, octaves: 5, seed: 21 });
    const tufts = fractalNoiseField(paint.size, { frequency: 14, octaves: 3, seed: 24 });
    const stones = cellNoiseField(paint.size, { cells: 18, seed: 23, jitter: 0.95 });
    paintTexels(paint, (at, texel) => {
      const tone = broad[at]!;
      texel.mix([142, 108, 68], [204, 172, 118], clamp(1.7 * tone - 0.35, 0, 1));
      texel.towards([128, 134, 66], clamp((tufts[at]! - 0.62) * 5, 0, 0.6));
      // Only a few stones, in different sizes.
      const size = 8 * (stones.tone[at]! - 0.9) - 0.12;
      const stone = clamp((0.55 * size - stones.middle[at]!) / 0.07, 0, 1);
      texel.towards([196, 188, 164], stone * 0.8);
      return 0.2 + 0.35 * tone + 0.3 * stone;
    });
  },
  road: (paint) => {
    const fine = fractalNoiseField(paint.size, { frequency: 8, octaves: 4, seed: 42 });
    const moss = fractalNoiseField(paint.size, { frequency: 4, octaves: 3, seed: 43 });
    const courses = layCourses(11, 7);
    paintTexels(paint, (at, texel) => {
      // Rows of cut slabs with different lengths and worn corners.
      const down = Math.floor(at / paint.size) / paint.size;
      const { tone, across, along } = courses.slabAt((at % paint.size) / paint.size, down, moss[at]! - 0.5);
      const corner = dist(0, 0, Math.max(0, 0.2 - across), Math.max(0, 0.2 - along));
      const edge = clamp((0.2 - corner - 0.012 - 0.05 * fine[at]!) / 0.05, 0, 1);
      texel.mix([168, 154, 128], [212, 200, 170], clamp(0.1 + 0.6 * tone + 1.1 * (fine[at]! - 0.5), 0, 1));
      texel.towards(tone > 0.5 ? [178, 184, 172] : [200, 168, 130], 0.32 * Math.abs(2 * tone - 1));
      texel.towards([146, 156, 98], clamp((moss[at]! - 0.55) * 2, 0, 0.4));
      texel.towards([116, 106, 70], (1 - edge) * 0.7);
      return 0.2 + edge * (0.5 + 0.2 * (fine[at]! - 0.5) + 0.16 * tone);
    });
  },
  riverbed: (paint) => {
    const pebbles = cellNoiseField(paint.size, { cells: 26, seed: 61, jitter: 0.95 });
    const sand = fractalNoiseField(paint.size, { frequency: 4, octaves: 5, seed: 62 });
    paintTexels(paint, (at, texel) => {
      const tone = pebbles.tone[at]!;
      // Pebbles of all sizes in patches, with sand between them.
      const drift = clamp((sand[at]! - 0.42) * 4, 0, 1);
      const stone = clamp((0.66 * tone * drift - 0.06 - pebbles.middle[at]!) / 0.1, 0, 1);
      texel.mix([188, 168, 122], [226, 208, 160], sand[at]!);
      texel.towards([130 + 90 * tone, 138 + 70 * tone, 128 + 62 * tone], stone * 0.8);
      return 0.25 + 0.2 * sand[at]! + 0.3 * stone;
    });
  },
  marble: paintMarble,
  masonry: (paint) => {
    const fine = fractalNoiseField(paint.size, { frequency: 10, octaves: 4, seed: 111 });
    const courses = 14;
    const blocks = 8;
    paintTexels(paint, (at, texel) => {
      const v = (Math.floor(at / paint.size) / paint.size) * courses;
      const row = Math.floor(v);
      const u = ((at % paint.size) / paint.size) * blocks + (row % 2) * 0.5;
      const block = Math.floor(u);
      const across = Math.min(u - block, block + 1 - u) * (courses / blocks);
      const edge = clamp((Math.min(across, v - row, row + 1 - v) - 0.03 - 0.05 * fine[at]!) / 0.06, 0, 1);
      const tone = randomAt(113, row * 20 + (block % blocks));
      texel.mix([196, 194, 186], [238, 234, 222], clamp(tone + 0.8 * (fine[at]! - 0.5), 0, 1));
      texel.towards([128, 126, 122], (1 - edge) * 0.8);
      return 0.2 + edge * (0.5 + 0.2 * tone + 0.2 * (fine[at]! - 0.5));
    });
  },
  rock: (paint) => {
    const broad = fractalNoiseField(paint.size, { frequency: 3, octaves: 5, seed: 81 });
    const chips = cellNoiseField(paint.size, { cells: 7, seed: 82, jitter: 0.9 });
    const small = cellNoiseField(paint.size, { cells: 15, seed: 85, jitter: 0.9 });
    paintTexels(paint, (at, texel) => {
      // Flat chips in different directions, so that their edges catch the light.
      const plane = 0.5 * chips.tone[at]! + 0.25 * small.tone[at]!;
      const rim = clamp(1 - chips.border[at]! / 0.05, 0, 1);
      const tone = clamp(0.15 + 0.5 * broad[at]! + 0.5 * plane, 0, 1);
      texel.mix([122, 122, 120], [244, 240, 226], tone);
      texel.towards([255, 252, 238], rim * 0.18);
      return clamp(0.25 + 0.3 * broad[at]! + 0.5 * plane * (1 - chips.middle[at]! * 0.4), 0, 1);
    });
  },
};

function paintMarble(paint: GroundPaint): void {
  const clouds = fractalNoiseField(paint.size, { frequency: 3, octaves: 5, seed: 101 });
  const veins = fractalNoiseField(paint.size, { frequency: 4, octaves: 4, seed: 102 });
  paintTexels(paint, (at, texel) => {
    texel.mix([206, 206, 200], [244, 242, 234], clamp(1.6 * clouds[at]! - 0.3, 0, 1));
    texel.towards([178, 184, 180], clamp(1 - Math.abs(veins[at]! - 0.5) / 0.012, 0, 1) * 0.3);
    return 0.6 + 0.2 * (clouds[at]! - 0.5);
  });
}

interface SlabPoint {
  /** A random number that is the same for the whole slab. */
  tone: number;
  /** Distances to the nearest joint across and along the rows, relative to the height of a row. */
  across: number;
  along: number;
}

/** Rows of slabs with random lengths. The pattern repeats without a seam. */
function layCourses(rows: number, slabs: number): { slabAt(u: number, v: number, bend: number): SlabPoint } {
  // The joints of each row. The last slab is repeated before the first one.
  const joints = new Float32Array(rows * (slabs + 3));
  for (let row = 0; row < rows; row += 1) {
    for (let k = -1; k < slabs + 2; k += 1) {
      const slab = (k + slabs) % slabs;
      joints[row * (slabs + 3) + k + 1] = k + 0.55 * randomAt(46, row * 40 + slab);
    }
  }
  const point: SlabPoint = { tone: 0, across: 0, along: 0 };
  return {
    slabAt(u, v, bend) {
      const y = v * rows + 0.35 * bend;
      const row = (Math.floor(y) + rows) % rows;
      const x = ((u + randomAt(45, row)) % 1) * slabs;
      const first = row * (slabs + 3) + Math.floor(x) + 1;
      const left = x < joints[first]! ? first - 1 : first;
      const down = y - Math.floor(y);
      const slab = (left - row * (slabs + 3) - 1 + slabs) % slabs;
      point.tone = randomAt(47, row * 40 + slab);
      point.across = Math.min(x - joints[left]!, joints[left + 1]! - x) * (rows / slabs);
      point.along = Math.min(down, 1 - down);
      return point;
    },
  };
}

/** Thousands of short strokes that get lighter toward their tips. */
function drawBlades(paint: GroundPaint, patches: Float32Array): void {
  const { size, colors, heights } = paint;
  const count = Math.round((size * size) / 30);
  const longest = size / 28;
  for (let blade = 0; blade < count; blade += 1) {
    let x = randomAt(5, blade) * size;
    let y = randomAt(6, blade) * size;
    const angle = randomAt(7, blade) * Math.PI * 2;
    const [dx, dy] = [Math.cos(angle), Math.sin(angle)];
    const length = longest * (0.4 + 0.6 * randomAt(8, blade));
    const isDry = randomAt(9, blade) > 0.92;
    const lush = patches[Math.floor(y) * size + Math.floor(x)]!;
    const tip: Rgb = isDry ? [172, 176, 92] : [98 + 40 * lush, 146 + 22 * lush, 62];
    for (let step = 0; step < length; step += 1) {
      const at = (Math.floor(y + size) % size) * size + (Math.floor(x + size) % size);
      const light = step / length;
      for (let k = 0; k < 3; k += 1) {
        const color = ROOT[k]! + (tip[k]! - ROOT[k]!) * light;
        colors[at * 3 + k] = colors[at * 3 + k]! * 0.5 + color * 0.5;
      }
      heights[at] = Math.max(heights[at]!, 0.3 + 0.35 * light);
      x += dx;
      y += dy;
    }
  }
}

const ROOT: Rgb = [50, 86, 42];

/** The colour of the current texel. One record is reused for a whole layer. */
class Texel {
  r = 0;
  g = 0;
  b = 0;

  mix(a: Rgb, b: Rgb, share: number): void {
    this.r = a[0] + (b[0] - a[0]) * share;
    this.g = a[1] + (b[1] - a[1]) * share;
    this.b = a[2] + (b[2] - a[2]) * share;
  }

  towards(color: Rgb, share: number): void {
    this.r += (color[0] - this.r) * share;
    this.g += (color[1] - this.g) * share;
    this.b += (color[2] - this.b) * share;
  }
}

/** `shade` sets the colour of a texel and returns its height. */
function paintTexels(paint: GroundPaint, shade: (at: number, texel: Texel) => number): void {
  const texel = new Texel();
  for (let at = 0; at < paint.heights.length; at += 1) {
    paint.heights[at] = shade(at, texel);
    paint.colors[at * 3] = texel.r;
    paint.colors[at * 3 + 1] = texel.g;
    paint.colors[at * 3 + 2] = texel.b;
  }
}

/** Lights the relief. The sun is in the direction of smaller columns and rows. */
function writeLayer({ size, colors, heights }: GroundPaint, relief: number, texels: Uint8Array): void {
  const scale = (relief * size) / 256;
  for (let row = 0, at = 0; row < size; row += 1) {
    const above = ((row + 1) % size) * size;
    for (let column = 0; column < size; column += 1, at += 1) {
      const slopeX = heights[row * size + ((column + 1) % size)]! - heights[at]!;
      const slopeY = heights[above + column]! - heights[at]!;
      const light = clamp(1 + scale * (0.62 * slopeX + 0.68 * slopeY), 0.6, 1.4);
      for (let k = 0; k < 3; k += 1) texels[at * 4 + k] = clamp(colors[at * 3 + k]! * light, 0, 255);
      texels[at * 4 + 3] = clamp(heights[at]!, 0, 1) * 255;
    }
  }
}
