/*
 * Paints the tiling ground layers on the CPU and packs them into one array texture, with lit
 * colour in RGB and height in alpha. For each layer a painter fills the shared float buffers texel
 * by texel, then the relief is baked into the colours and the bytes go into that layer's part of
 * the texture. The buffers are reused, so a painter has to write a texel before anything reads it.
 * Noise and random values are asked for with fixed seeds. Strokes and lighting wrap at the
 * borders, so that they continue on the neighbouring tile.
 */
import {
  DataArrayTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import { cellNoiseField, fractalNoiseField, randomAt } from '#client/assets/tiling-noise';
import { clamp } from '#core/kernel/geometry';

/** The layers of the ground, in the order of the texture array. */
export const GROUND_LAYERS = ['meadow', 'earth', 'road', 'riverbed', 'jade', 'cinnabar', 'rock'] as const;

export type GroundLayer = (typeof GROUND_LAYERS)[number];

/** One layer being painted: colours from 0 to 255 as shown on screen, heights from 0 to 1. */
interface GroundPaint {
  size: number;
  colors: Float32Array;
  heights: Float32Array;
}

type Rgb = readonly [number, number, number];

/**
 * Tiling grounds, each with its relief lit by the map's fixed sun and its height in alpha. The
 * heights let stones stand out of the grass where two grounds meet.
 */
export function createGroundTextures(size: number, anisotropy: number): DataArrayTexture {
  const texels = new Uint8Array(size * size * 4 * GROUND_LAYERS.length);
  // One set of buffers serves all layers. Floats keep fractions until `writeLayer` turns them into
  // bytes.
  const paint = { size, colors: new Float32Array(size * size * 3), heights: new Float32Array(size * size) };
  for (const [index, layer] of GROUND_LAYERS.entries()) {
    PAINTERS[layer](paint);
    // `subarray` is a view, not a copy, so the writes land in `texels`. With a size of 512, layer
    // 2 starts at byte 2 * 512 * 512 * 4 = 2097152.
    writeLayer(paint, RELIEF[layer], texels.subarray(index * size * size * 4));
  }
  const texture = new DataArrayTexture(texels, size, size, GROUND_LAYERS.length);
  // The painted values are screen colours, so they must be decoded from sRGB when sampled. Alpha
  // is not decoded, which keeps the heights linear.
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = anisotropy;
  texture.needsUpdate = true;
  return texture;
}

/** How deep the lit relief of a layer looks. */
const RELIEF: Readonly<Record<GroundLayer, number>> = {
  meadow: 1.1,
  earth: 1.1,
  road: 1.5,
  riverbed: 0.8,
  jade: 1.4,
  cinnabar: 1.4,
  rock: 2.4,
};

/**
 * A painter must fill both buffers completely, because they still hold the layer painted before.
 */
const PAINTERS: Readonly<Record<GroundLayer, (paint: GroundPaint) => void>> = {
  meadow: (paint) => {
    const patches = fractalNoiseField(paint.size, { frequency: 4, octaves: 4, seed: 3 });
    paintTexels(paint, (at, texel) => {
      const lush = patches[at]!;
      texel.mix([58, 88, 44], [96, 122, 58], lush);
      return 0.25 + 0.3 * lush;
    });
    // The strokes blend with the base colour and height, so they must come after `paintTexels`,
    // which overwrites both.
    drawBlades(paint, patches);
  },
  earth: (paint) => {
    const broad = fractalNoiseField(paint.size, { frequency: 6, octaves: 5, seed: 21 });
    const fine = fractalNoiseField(paint.size, { frequency: 64, octaves: 2, seed: 22 });
    const stones = cellNoiseField(paint.size, { cells: 30, seed: 23, jitter: 0.95 });
    paintTexels(paint, (at, texel) => {
      const tone = 0.6 * broad[at]! + 0.4 * fine[at]!;
      texel.mix([104, 86, 60], [158, 136, 98], tone);
      // Only cells with a tone above 0.88 become stones. Their edge fades in while the border
      // value goes from 0.14 to 0.22; 0.18 gives 0.5.
      const stone = stones.tone[at]! > 0.88 ? clamp((stones.border[at]! - 0.14) / 0.08, 0, 1) : 0;
      texel.towards([150, 144, 128], stone * 0.8);
      return 0.2 + 0.35 * tone + 0.35 * stone;
    });
  },
  road: (paint) => {
    const fine = fractalNoiseField(paint.size, { frequency: 12, octaves: 5, seed: 42 });
    const moss = fractalNoiseField(paint.size, { frequency: 5, octaves: 4, seed: 43 });
    const rows = 11;
    const slabsPerRow = 7;
    paintTexels(paint, (at, texel) => {
      // Courses of hewn slabs, no two of one length, with corners worn round.
      const bend = (fine[at]! - 0.5) * 0.1;
      const v = (Math.floor(at / paint.size) / paint.size) * rows;
      const row = Math.floor(v);
      // Each row is shifted by its own random amount, so that the joints of neighbouring rows do
      // not line up.
      const u = ((at % paint.size) / paint.size + randomAt(45, row)) * slabsPerRow;
      const slab = Math.floor(u);
      // Moves joint k by up to half a slab, which makes the slabs differ in length. Joints at 2.4
      // and 3.1 leave a slab 0.7 wide.
      const joint = (k: number) => k + 0.5 * randomAt(46, row * slabsPerRow + (k % slabsPerRow));
      // A texel before its own cell's joint still belongs to the previous slab. With `u` at 3.05
      // and joint 3 at 3.1, `left` is 2.
      const left = u < joint(slab) ? slab - 1 : slab;
      // Converts slab widths to row heights, so that `across` and `along` share a unit and the
      // corners come out round.
      const across = Math.min(u - joint(left), joint(left + 1) - u) * (rows / slabsPerRow);
      const along = Math.min(v - row, row + 1 - v);
      const corner = Math.hypot(Math.max(0, 0.16 - across), Math.max(0, 0.16 - along));
      // With `fine` at 0.5 and no moss, a texel 0.05 from one joint has a `corner` of 0.11 and an
      // `edge` of (0.16 - 0.11 - 0.02) / 0.05 = 0.6.
      const edge = clamp((0.16 - corner - 0.02 + bend - 0.05 * moss[at]!) / 0.05, 0, 1);
      // The key is the same for all texels of a slab; steps of 40 per row keep the keys of
      // different rows apart.
      const tone = randomAt(47, row * 40 + (left % slabsPerRow));
      texel.mix([134, 124, 106], [182, 172, 148], clamp(0.1 + 0.65 * tone + 0.8 * (fine[at]! - 0.5), 0, 1));
      texel.towards([112, 122, 82], clamp((moss[at]! - 0.55) * 2.2, 0, 0.45));
      texel.towards([92, 86, 62], (1 - edge) * 0.8);
      return 0.2 + edge * (0.5 + 0.25 * (fine[at]! - 0.5) + 0.18 * tone);
    });
  },
  riverbed: (paint) => {
    const pebbles = cellNoiseField(paint.size, { cells: 34, seed: 61, jitter: 0.95 });
    const sand = fractalNoiseField(paint.size, { frequency: 5, octaves: 6, seed: 62 });
    paintTexels(paint, (at, texel) => {
      const tone = pebbles.tone[at]!;
      // Pebbles of all sizes lie in drifts with sand between them.
      const drift = clamp((sand[at]! - 0.36) * 3.2, 0.25, 1);
      // Tone and drift set the radius of a pebble. Tone 1 in full drift gives 0.54, so the pebble
      // is solid up to 0.42 from its middle and gone at 0.54. With a drift of 0.25 the radius is
      // at most 0.075, which leaves mostly sand.
      const stone = clamp((0.62 * tone * drift - 0.08 - pebbles.middle[at]!) / 0.12, 0, 1);
      texel.mix([112, 110, 90], [162, 156, 126], sand[at]!);
      texel.towards(
        tone > 0.9 ? [186, 186, 172] : [96 + 46 * tone, 106 + 42 * tone, 98 + 38 * tone],
        stone * 0.85,
      );
      return 0.25 + 0.3 * sand[at]! + 0.25 * stone;
    });
  },
  jade: (paint) => {
    paintCourtyard(paint, {
      dark: [152, 170, 160],
      light: [196, 206, 192],
      joint: [122, 148, 136],
      inlay: [96, 156, 142],
    });
  },
  cinnabar: (paint) => {
    paintCourtyard(paint, {
      dark: [84, 70, 76],
      light: [120, 102, 104],
      joint: [50, 40, 46],
      inlay: [146, 62, 50],
    });
  },
  rock: (paint) => {
    const broad = fractalNoiseField(paint.size, { frequency: 3, octaves: 6, seed: 81 });
    const strata = fractalNoiseField(paint.size, { frequency: 4, octaves: 3, seed: 83 });
    const cracks = fractalNoiseField(paint.size, { frequency: 6, octaves: 4, seed: 84 });
    paintTexels(paint, (at, texel) => {
      const v = Math.floor(at / paint.size) / paint.size;
      // Eight whole bands fit the texture height, so the layers continue across its border. The
      // noise bends them.
      const layer = (v * 8 + strata[at]! * 2.2) % 1;
      // The profile of a ledge: a steep rise from 0 to 1 over the first 12 percent, then a slow
      // fall to about 0.69 before the next one starts.
      const ledge = layer < 0.12 ? layer / 0.12 : 1 - 0.35 * (layer - 0.12);
      // Cracks follow the lines where the noise passes 0.5: the value is 0 on the line and 1 from
      // 0.016 away.
      const crack = clamp(Math.abs(cracks[at]! - 0.5) / 0.016, 0, 1);
      const tone = clamp(0.1 + 0.6 * broad[at]! + 0.3 * ledge, 0, 1);
      texel.mix([106, 110, 108], [196, 192, 178], tone);
      texel.towards([84, 92, 84], (1 - crack) * 0.55);
      texel.towards([122, 138, 96], clamp((broad[at]! - 0.58) * 2.5, 0, 0.35));
      return 0.2 + 0.35 * broad[at]! + 0.3 * ledge + 0.1 * crack;
    });
  },
};

interface CourtyardLook {
  dark: Rgb;
  light: Rgb;
  joint: Rgb;
  inlay: Rgb;
}

/** Large slabs of cut stone; a fine line is inlaid round every fourth. */
function paintCourtyard(paint: GroundPaint, look: CourtyardLook): void {
  // The seeds are the same for both courtyards, so jade and cinnabar share slabs and veins and
  // differ in colour alone.
  const fine = fractalNoiseField(paint.size, { frequency: 8, octaves: 5, seed: 101 });
  const veins = fractalNoiseField(paint.size, { frequency: 4, octaves: 4, seed: 102 });
  // An even number keeps the alternation of inlaid slabs intact across the border, where column 0
  // follows column 5.
  const slabsAcross = 6;
  paintTexels(paint, (at, texel) => {
    const u = ((at % paint.size) / paint.size) * slabsAcross;
    const v = (Math.floor(at / paint.size) / paint.size) * slabsAcross;
    const column = Math.floor(u);
    const row = Math.floor(v);
    const toEdge = Math.min(u - column, v - row, column + 1 - u, row + 1 - v);
    const tone = 0.2 + 0.5 * randomAt(103, row * slabsAcross + column) + 0.9 * (fine[at]! - 0.5);
    texel.mix(look.dark, look.light, clamp(tone, 0, 1));
    texel.towards(look.joint, clamp(1 - Math.abs(veins[at]! - 0.5) / 0.014, 0, 1) * 0.3);
    const hasInlay = column % 2 === 0 && row % 2 === 0;
    if (hasInlay && Math.abs(toEdge - 0.13) < 0.016) texel.towards(look.inlay, 0.75);
    // Worn corners let the joints widen here and there.
    const edge = clamp((toEdge - 0.008 - 0.02 * fine[at]!) / 0.024, 0, 1);
    // Joints are coloured last, so they cover veins that run into an edge.
    texel.towards(look.joint, (1 - edge) * 0.85);
    return 0.15 + edge * (0.66 + 0.1 * (fine[at]! - 0.5));
  });
}

/** Thousands of short strokes, lighter toward their tips. */
function drawBlades(paint: GroundPaint, patches: Float32Array): void {
  const { size, colors, heights } = paint;
  // One stroke per 30 texels keeps the density independent of the size: 512 gives 8738 strokes,
  // each up to about 18 texels long.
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
    const tip: Rgb = isDry ? [158, 160, 92] : [92 + 34 * lush, 128 + 20 * lush, 62];
    for (let step = 0; step < length; step += 1) {
      // Adding the size before the remainder keeps the index from going negative when a stroke
      // crosses the border at 0; it continues on the opposite side.
      const at = (Math.floor(y + size) % size) * size + (Math.floor(x + size) % size);
      const light = step / length;
      for (let k = 0; k < 3; k += 1) {
        const color = ROOT[k]! + (tip[k]! - ROOT[k]!) * light;
        colors[at * 3 + k] = colors[at * 3 + k]! * 0.5 + color * 0.5;
      }
      // `max` lets a stroke raise the ground but never lower it, so a root does not cut into a
      // blade drawn before.
      heights[at] = Math.max(heights[at]!, 0.3 + 0.35 * light);
      x += dx;
      y += dy;
    }
  }
}

const ROOT: Rgb = [48, 78, 42];

/** The colour of the texel at hand; one record serves a whole layer. */
class Texel {
  r = 0;
  g = 0;
  b = 0;

  /**
   * Replaces the colour, so it has to be the first call for a texel; otherwise the previous
   * texel's colour would remain. `share` is not clamped here.
   */
  mix(a: Rgb, b: Rgb, share: number): void {
    this.r = a[0] + (b[0] - a[0]) * share;
    this.g = a[1] + (b[1] - a[1]) * share;
    this.b = a[2] + (b[2] - a[2]) * share;
  }

  /**
   * Moves the present colour, so what is applied later covers what came before. A share of 0.8
   * takes 100 to 180 when the target is 200.
   */
  towards(color: Rgb, share: number): void {
    this.r += (color[0] - this.r) * share;
    this.g += (color[1] - this.g) * share;
    this.b += (color[2] - this.b) * share;
  }
}

/** `shade` sets the colour and returns the height. */
function paintTexels(paint: GroundPaint, shade: (at: number, texel: Texel) => number): void {
  const texel = new Texel();
  for (let at = 0; at < paint.heights.length; at += 1) {
    paint.heights[at] = shade(at, texel);
    paint.colors[at * 3] = texel.r;
    paint.colors[at * 3 + 1] = texel.g;
    paint.colors[at * 3 + 2] = texel.b;
  }
}

/** Lights the relief from the sun's side: towards smaller columns and smaller rows. */
function writeLayer({ size, colors, heights }: GroundPaint, relief: number, texels: Uint8Array): void {
  // Height steps between neighbours shrink as the texture grows, so the factor grows with the size
  // and the relief looks equally deep.
  const scale = (relief * size) / 256;
  for (let row = 0, at = 0; row < size; row += 1) {
    const above = ((row + 1) % size) * size;
    for (let column = 0; column < size; column += 1, at += 1) {
      const slopeX = heights[row * size + ((column + 1) % size)]! - heights[at]!;
      const slopeY = heights[above + column]! - heights[at]!;
      // Ground that rises toward larger columns or rows faces the sun and gets brighter. Relief
      // 1.4 at size 512 gives a scale of 2.8, so a `slopeX` of 0.1 alone gives 1.17.
      const light = clamp(1 + scale * (0.62 * slopeX + 0.68 * slopeY), 0.6, 1.4);
      // A `Uint8Array` would wrap values past 255 round to dark ones, so the clamp must come
      // first.
      for (let k = 0; k < 3; k += 1) texels[at * 4 + k] = clamp(colors[at * 3 + k]! * light, 0, 255);
      texels[at * 4 + 3] = clamp(heights[at]!, 0, 1) * 255;
    }
  }
}
