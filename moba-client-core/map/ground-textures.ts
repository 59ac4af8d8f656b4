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
  for (const [index, layer] of GROUND_LAYERS.entries()) {
    const paint = { size, colors: new Float32Array(size * size * 3), heights: new Float32Array(size * size) };
    PAINTERS[layer](paint);
    writeLayer(paint, RELIEF[layer], texels.subarray(index * size * size * 4));
  }
  const texture = new DataArrayTexture(texels, size, size, GROUND_LAYERS.length);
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
  meadow: 1.2,
  earth: 1.3,
  road: 2.2,
  riverbed: 2,
  jade: 1.6,
  cinnabar: 1.6,
  rock: 2.6,
};

const PAINTERS: Readonly<Record<GroundLayer, (paint: GroundPaint) => void>> = {
  meadow: (paint) => {
    const patches = fractalNoiseField(paint.size, { frequency: 4, octaves: 4, seed: 3 });
    fill(paint, (at) => {
      const lush = patches[at]!;
      return { color: mix([62, 96, 46], [104, 134, 62], lush), height: 0.25 + 0.3 * lush };
    });
    drawBlades(paint, patches);
  },
  earth: (paint) => {
    const broad = fractalNoiseField(paint.size, { frequency: 6, octaves: 4, seed: 21 });
    const fine = fractalNoiseField(paint.size, { frequency: 48, octaves: 2, seed: 22 });
    const stones = cellNoiseField(paint.size, { cells: 22, seed: 23, jitter: 0.95 });
    fill(paint, (at) => {
      const tone = 0.65 * broad[at]! + 0.35 * fine[at]!;
      const isStone = stones.tone[at]! > 0.84 && stones.border[at]! > 0.16;
      const color = isStone
        ? mix([132, 122, 104], [160, 150, 130], fine[at]!)
        : mix([96, 74, 50], [142, 114, 78], tone);
      return { color, height: isStone ? 0.75 : 0.2 + 0.4 * tone };
    });
  },
  road: (paint) => {
    const slabs = cellNoiseField(paint.size, { cells: 9, seed: 41, jitter: 0.62 });
    const fine = fractalNoiseField(paint.size, { frequency: 16, octaves: 4, seed: 42 });
    const moss = fractalNoiseField(paint.size, { frequency: 5, octaves: 3, seed: 43 });
    fill(paint, (at) => {
      const worn = fine[at]!;
      const edge = clamp((slabs.border[at]! - 0.035 - 0.05 * worn) / 0.07, 0, 1);
      const tone = clamp(0.3 + 0.5 * slabs.tone[at]! + 0.5 * (worn - 0.5), 0, 1);
      const slab = mix([146, 136, 116], [196, 186, 160], tone);
      const joint = mix([84, 78, 58], [88, 104, 58], moss[at]!);
      return {
        color: mix(joint, slab, edge),
        height: 0.12 + edge * (0.62 + 0.2 * (worn - 0.5) + 0.12 * slabs.tone[at]!),
      };
    });
  },
  riverbed: (paint) => {
    const pebbles = cellNoiseField(paint.size, { cells: 26, seed: 61, jitter: 0.9 });
    const fine = fractalNoiseField(paint.size, { frequency: 8, octaves: 4, seed: 62 });
    fill(paint, (at) => {
      const round = clamp(pebbles.border[at]! / 0.3, 0, 1);
      const tone = pebbles.tone[at]!;
      const pebble =
        tone > 0.8
          ? mix([170, 176, 164], [198, 200, 184], fine[at]!)
          : mix([78, 98, 98], [128, 142, 132], tone);
      return { color: mix([58, 74, 70], pebble, Math.sqrt(round)), height: 0.15 + 0.7 * Math.sqrt(round) };
    });
  },
  jade: (paint) =>
    paintCourtyard(paint, {
      dark: [176, 190, 182],
      light: [222, 228, 216],
      joint: [112, 142, 128],
      inlay: [58, 142, 124],
    }),
  cinnabar: (paint) =>
    paintCourtyard(paint, {
      dark: [70, 58, 66],
      light: [104, 88, 94],
      joint: [38, 30, 36],
      inlay: [150, 46, 36],
    }),
  rock: (paint) => {
    const broad = fractalNoiseField(paint.size, { frequency: 4, octaves: 5, seed: 81 });
    const cracks = cellNoiseField(paint.size, { cells: 7, seed: 82, jitter: 0.95 });
    const strata = fractalNoiseField(paint.size, { frequency: 3, octaves: 3, seed: 83 });
    fill(paint, (at) => {
      const v = Math.floor(at / paint.size) / paint.size;
      const band = 0.5 + 0.5 * Math.sin((v * 9 + strata[at]! * 2.4) * Math.PI * 2);
      const crack = clamp(cracks.border[at]! / 0.05, 0, 1);
      const tone = clamp(0.2 + 0.55 * broad[at]! + 0.2 * band + 0.2 * (cracks.tone[at]! - 0.5), 0, 1);
      const height = 0.2 + 0.45 * broad[at]! + 0.15 * band + 0.15 * crack;
      return {
        color: mix(mix([72, 78, 80], [176, 174, 164], tone), [58, 62, 62], (1 - crack) * 0.6),
        height,
      };
    });
  },
};

/** Square slabs with inlaid lines, as in a palace yard. */
function paintCourtyard(paint: GroundPaint, look: { dark: Rgb; light: Rgb; joint: Rgb; inlay: Rgb }): void {
  const fine = fractalNoiseField(paint.size, { frequency: 8, octaves: 5, seed: 101 });
  const veins = fractalNoiseField(paint.size, { frequency: 4, octaves: 4, seed: 102 });
  const slabsAcross = 5;
  fill(paint, (at) => {
    const u = ((at % paint.size) / paint.size) * slabsAcross;
    const v = (Math.floor(at / paint.size) / paint.size) * slabsAcross;
    const column = Math.floor(u);
    const row = Math.floor(v);
    const toEdge = Math.min(u - column, v - row, column + 1 - u, row + 1 - v);
    const tone = clamp(
      0.25 + 0.45 * randomAt(103, row * slabsAcross + column) + 0.7 * (fine[at]! - 0.5),
      0,
      1,
    );
    const vein = clamp(1 - Math.abs(veins[at]! - 0.5) / 0.02, 0, 1);
    const slab = mix(mix(look.dark, look.light, tone), look.joint, vein * 0.22);
    const isInlay = (column + row) % 2 === 0 && Math.abs(toEdge - 0.15) < 0.018;
    const edge = clamp((toEdge - 0.012) / 0.022, 0, 1);
    return {
      color: mix(look.joint, isInlay ? look.inlay : slab, edge),
      height: 0.15 + edge * (isInlay ? 0.62 : 0.7 + 0.1 * (fine[at]! - 0.5)),
    };
  });
}

/** Thousands of short strokes, lighter toward their tips. */
function drawBlades(paint: GroundPaint, patches: Float32Array): void {
  const { size, colors, heights } = paint;
  const count = Math.round((size * size) / 26);
  const longest = size / 26;
  for (let blade = 0; blade < count; blade += 1) {
    let x = randomAt(5, blade) * size;
    let y = randomAt(6, blade) * size;
    const angle = randomAt(7, blade) * Math.PI * 2;
    const length = longest * (0.4 + 0.6 * randomAt(8, blade));
    const warmth = randomAt(9, blade);
    const lush = patches[Math.floor(y) * size + Math.floor(x)] ?? 0.5;
    for (let step = 0; step < length; step += 1) {
      const at = (Math.floor((y + size) % size) * size + Math.floor((x + size) % size)) % heights.length;
      const light = step / length;
      const tip: Rgb = warmth > 0.9 ? [164, 170, 92] : [102 + 34 * lush, 144 + 22 * lush, 64];
      const color = mix([46, 78, 40], tip, light);
      for (let k = 0; k < 3; k += 1) colors[at * 3 + k] = colors[at * 3 + k]! * 0.45 + color[k]! * 0.55;
      heights[at] = Math.max(heights[at]!, 0.3 + 0.35 * light);
      x += Math.cos(angle);
      y += Math.sin(angle);
    }
  }
}

function fill(paint: GroundPaint, shade: (at: number) => { color: Rgb; height: number }): void {
  for (let at = 0; at < paint.heights.length; at += 1) {
    const { color, height } = shade(at);
    paint.colors.set(color, at * 3);
    paint.heights[at] = height;
  }
}

/** Lights the relief from the sun's side: towards smaller columns and larger rows. */
function writeLayer({ size, colors, heights }: GroundPaint, relief: number, texels: Uint8Array): void {
  const scale = (relief * size) / 256;
  for (let row = 0, at = 0; row < size; row += 1) {
    const above = ((row + 1) % size) * size;
    for (let column = 0; column < size; column += 1, at += 1) {
      const slopeX = heights[row * size + ((column + 1) % size)]! - heights[at]!;
      const slopeY = heights[above + column]! - heights[at]!;
      const light = clamp(1 + scale * (0.62 * slopeX + 0.68 * slopeY), 0.55, 1.45);
      for (let k = 0; k < 3; k += 1)
        texels[at * 4 + k] = clamp(Math.round(colors[at * 3 + k]! * light), 0, 255);
      texels[at * 4 + 3] = Math.round(clamp(heights[at]!, 0, 1) * 255);
    }
  }
}

function mix(a: Rgb, b: Rgb, share: number): Rgb {
  return [a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share, a[2] + (b[2] - a[2]) * share];
}
