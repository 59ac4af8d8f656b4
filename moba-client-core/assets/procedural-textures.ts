/*
 * Paints the colour, normal and optional roughness textures of stone, tile and crystal from noise
 * and periodic functions. Each painter prepares its noise fields and hands paintSurface a function
 * that describes one texel. paintSurface calls it for the whole square, stores the clamped values
 * as bytes, and derives the normals from the finished heights. Fixed seeds are passed to the
 * noise, and the painters share no state between calls.
 */
import { type CellField, cellNoiseField, fractalNoiseField } from '#client/assets/tiling-noise';
import { clamp01 } from '#core/kernel/geometry';

/**
 * Generated, repeating textures of one material: texels row by row, in four channels. This is slow enough to
 * be noticed and therefore done in a worker.
 */
export interface PaintedSurface {
  size: number;
  albedo: Uint8Array<ArrayBuffer>;
  normal: Uint8Array<ArrayBuffer>;
  roughness?: Uint8Array<ArrayBuffer>;
}

/** The material at one point. Values are from 0 to 1, and the colour is as displayed. */
interface Texel {
  height: number;
  roughness: number;
  red: number;
  green: number;
  blue: number;
}

/**
 * Both u and v run from 0 to just below 1, and index is the texel's place in the noise fields. The
 * same texel object is passed each time, so a field that a painter does not set keeps its former
 * value.
 */
type Painter = (u: number, v: number, index: number, texel: Texel) => void;

const TURN = 2 * Math.PI;

export type DebrisStuff = 'stone' | 'tile' | 'crystal';

/** The textures of fragments that break off buildings. */
export function paintDebris(stuff: DebrisStuff): PaintedSurface {
  // Called without a size, so stone and tile get 256 texels a side and crystal 128.
  return { stone: paintStone, tile: paintTile, crystal: paintCrystal }[stuff]();
}

/** Stone with veins and cracks, and two pairs of chiselled grooves. */
export function paintStone(size = 256): PaintedSurface {
  const coarse = noise(size, 4, 4, 11);
  const fine = noise(size, 16, 3, 47);
  const warp = noise(size, 4, 2, 83);
  const cells = cellDistance(size, 5, 103);
  return paintSurface(size, { strength: 2.5, hasRoughness: true }, (u, v, k, texel) => {
    const c = coarse[k]!;
    const l = fine[k]!;
    // The veins lie where the sine is 0, and the fourth power makes them thin. The factors 3 and 2
    // must be whole numbers, or the veins would break at the texture's edges.
    const vein = Math.max(0, 1 - Math.abs(Math.sin(TURN * (3 * u + 2 * v + 1.1 * warp[k]!)))) ** 4;
    const p = cells[k]!;
    // A crack is deepest on the border between cells and ends at a distance of 0.065. The raised
    // rim beside it is highest at 0.085 and reaches from 0.04 to 0.13.
    const crack = clamp01(1 - p / 0.065);
    const rim = 0.35 * clamp01(1 - Math.abs(p - 0.085) / 0.045);
    // Measuring from the middle turns each bell into two grooves: at v = 0.14 and 0.86, and
    // fainter ones at 0.08 and 0.92.
    const groove = 0.42 * bell(Math.abs(v - 0.5), 0.36, 0.014) + 0.28 * bell(Math.abs(v - 0.5), 0.42, 0.011);
    texel.height = 0.52 + 0.34 * (c - 0.5) + 0.18 * (l - 0.5) + 0.24 * rim - 0.48 * crack - 0.28 * groove;
    const worn = 0.08 * vein + 0.11 * rim - 0.28 * crack - 0.14 * groove;
    const tone = clamp01(0.84 + 0.16 * (c - 0.5) + 0.08 * (l - 0.5) + worn);
    const tint = (8 * (c - 0.5)) / 255;
    texel.red = tone + tint;
    texel.green = tone + 0.015 * vein;
    texel.blue = tone - tint;
    texel.roughness = 0.54 + 0.16 * (1 - c) + 0.08 * l + 0.3 * crack + 0.16 * groove - 0.1 * vein;
  });
}

/** Three rounded ridges that are worn along two edges. */
export function paintTile(size = 256): PaintedSurface {
  const fine = noise(size, 12, 3, 211);
  const wear = noise(size, 8, 2, 241);
  return paintSurface(size, { strength: 2.2, hasRoughness: true }, (u, v, k, texel) => {
    // The ridges are highest at u = 0, 1/3 and 2/3, so the first one continues across the seam.
    const ridge = 0.5 + 0.5 * Math.cos(3 * TURN * u);
    const l = fine[k]!;
    const scroll = Math.sin(4 * TURN * u + 1.15 * Math.sin(6 * TURN * v));
    const pattern = 0.42 * bell(v, 0.5, 0.16) * clamp01(0.5 + 0.5 * scroll);
    // With wear at 0.5, a chip is complete up to 0.03 from the upper and lower edges and gone at
    // 0.11. The noise moves this limit and makes the edge ragged.
    const chip = clamp01((0.11 + 0.08 * (wear[k]! - 0.5) - Math.min(v, 1 - v)) / 0.08);
    texel.height = 0.45 + 0.3 * ridge + 0.25 * pattern + 0.14 * (l - 0.5) - 0.26 * chip;
    const tone = clamp01(0.82 + 0.14 * ridge + 0.08 * pattern + 0.08 * (l - 0.5) - 0.08 * chip);
    const warm = 0.12 * chip;
    texel.red = tone + warm;
    texel.green = tone + 0.92 * warm;
    texel.blue = 0.97 * tone + 0.85 * warm;
    texel.roughness = 0.32 + 0.14 * (1 - ridge) + 0.1 * l + 0.46 * chip;
  });
}

/** Diagonal facets with sparkling points between them. */
export function paintCrystal(size = 128): PaintedSurface {
  const soft = noise(size, 8, 2, 331);
  const cells = cellDistance(size, 4, 307);
  return paintSurface(size, { strength: 1.9, hasRoughness: false }, (u, v, k, texel) => {
    const facet = 0.5 + 0.5 * Math.sin(TURN * (5 * u - 2 * v));
    // Brightest on the cell borders, and fades out at a distance of 0.09.
    const spark = clamp01(1 - cells[k]! / 0.09);
    texel.height = 0.5 + 0.28 * (facet - 0.5) + 0.18 * (soft[k]! - 0.5) + 0.22 * spark;
    const tone = clamp01(0.84 + 0.08 * facet + 0.14 * spark + 0.14 * clamp01((v - 0.55) / 0.45));
    texel.red = tone;
    texel.green = tone + 0.02;
    texel.blue = tone + 0.04;
  });
}

/** A single white pixel that is replaced later by a complete texture, using the same shader. */
export function paintPlain(hasRoughness: boolean): PaintedSurface {
  // The pixel is its own neighbour on all sides, so its normal is level whatever the strength.
  return paintSurface(1, { strength: 1, hasRoughness }, (_u, _v, _k, texel) => {
    texel.red = 1;
    texel.green = 1;
    texel.blue = 1;
    texel.roughness = 1;
  });
}

/**
 * `heights` are stored row by row, like the resulting texels. If the heights repeat without a seam, so does
 * the result.
 */
export function computeNormalMapFromHeights(
  heights: ArrayLike<number>,
  size: number,
  strength: number,
): Uint8Array<ArrayBuffer> {
  const texels = new Uint8Array(size * size * 4);
  for (let y = 0, at = 0; y < size; y += 1) {
    const row = y * size;
    // Adding size - 1 instead of subtracting 1 keeps the remainder from being negative in the
    // first row, which thus takes the last row as its neighbour.
    const above = ((y + size - 1) % size) * size;
    const below = ((y + 1) % size) * size;
    for (let x = 0; x < size; x += 1, at += 4) {
      const left = (x + size - 1) % size;
      const right = (x + 1) % size;
      const upLeft = heights[above + left]!;
      const upRight = heights[above + right]!;
      const downLeft = heights[below + left]!;
      const downRight = heights[below + right]!;
      // The direct neighbours count twice and the diagonal ones once, which smooths the slope over
      // three rows. The next line does the same over three columns.
      const across = 2 * (heights[row + right]! - heights[row + left]!);
      const along = 2 * (heights[below + x]! - heights[above + x]!);
      const slopeX = strength * (upRight + across + downRight - upLeft - downLeft);
      const slopeY = strength * (downLeft + along + downRight - upLeft - upRight);
      // Scales the vector to unit length and to half the byte range at once. With slopes of 1 and
      // 0 it is about 90.2, which gives red 37, green 128 and blue 218.
      const half = 127.5 / Math.sqrt(slopeX * slopeX + slopeY * slopeY + 1);
      texels[at] = Math.round(127.5 - slopeX * half);
      texels[at + 1] = Math.round(127.5 - slopeY * half);
      texels[at + 2] = Math.round(127.5 + half);
      texels[at + 3] = 255;
    }
  }
  return texels;
}

function paintSurface(
  size: number,
  { strength, hasRoughness }: { strength: number; hasRoughness: boolean },
  paint: Painter,
): PaintedSurface {
  // The heights are collected for the whole square first, because the normals of the first row
  // need those of the last.
  const heights = new Float32Array(size * size);
  const colors = new Uint8Array(size * size * 4);
  const greys = new Uint8Array(hasRoughness ? size * size * 4 : 0);
  const texel: Texel = { height: 0, roughness: 0, red: 0, green: 0, blue: 0 };
  for (let k = 0; k < heights.length; k += 1) {
    paint((k % size) / size, Math.floor(k / size) / size, k, texel);
    heights[k] = clamp01(texel.height);
    writeTexel(colors, k, texel.red, texel.green, texel.blue);
    if (hasRoughness) writeTexel(greys, k, texel.roughness, texel.roughness, texel.roughness);
  }
  const normal = computeNormalMapFromHeights(heights, size, strength);
  // Without roughness the property is absent, rather than present with an empty array.
  return { size, albedo: colors, normal, ...(hasRoughness && { roughness: greys }) };
}

function writeTexel(texels: Uint8Array, index: number, red: number, green: number, blue: number): void {
  // Clamping matters because painters may exceed 1, and a byte array wraps around: 1.04 would be
  // stored as 9 instead of 255.
  texels[4 * index] = Math.round(255 * clamp01(red));
  texels[4 * index + 1] = Math.round(255 * clamp01(green));
  texels[4 * index + 2] = Math.round(255 * clamp01(blue));
  texels[4 * index + 3] = 255;
}

function noise(size: number, frequency: number, octaves: number, seed: number): Float32Array {
  return fractalNoiseField(size, { frequency, octaves, seed });
}

/** Distance to the nearest border between cells, relative to the width of the texture. */
function cellDistance(size: number, cells: number, seed: number): Float32Array {
  const { border }: CellField = cellNoiseField(size, { cells, seed });
  // Converts from cell widths to texture widths, in the received array itself. With 5 cells, 0.325
  // becomes 0.065, so the painters' limits do not depend on the number of cells.
  for (let k = 0; k < border.length; k += 1) border[k] = border[k]! / cells;
  return border;
}

/**
 * Is 1 at the middle, about 0.37 one width away and 0.02 at two. The width must not be 0.
 */
function bell(at: number, middle: number, width: number): number {
  return Math.exp(-(((at - middle) / width) ** 2));
}
