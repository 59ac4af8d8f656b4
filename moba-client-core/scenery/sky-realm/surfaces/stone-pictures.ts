import {
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
} from 'three';
import { cellNoiseField, fractalNoiseField, randomAt } from '#client/assets/tiling-noise';
import { clamp01 } from '#core/kernel/geometry';

/**
 * Repeating textures of stone and grass for maps without their own, as rows of texels. They only add light
 * and shadow; the colours come from the pieces.
 */
export interface StonePictures {
  rock: Uint8Array;
  masonry: Uint8Array;
  turf: Uint8Array;
}

export type StonePicture = keyof StonePictures;

const SIDE = 256;

export function paintStonePictures(): StonePictures {
  return { rock: paintRock(), masonry: paintMasonry(), turf: paintTurf() };
}

/** White until the textures are painted, so that materials have a texture from the start. */
export function createStoneTexture(): DataTexture {
  const texture = whiteTexture(SIDE);
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = 4;
  texture.needsUpdate = true;
  return texture;
}

/** For materials without a texture. */
export function createPlainTexture(): DataTexture {
  return whiteTexture(1);
}

function whiteTexture(side: number): DataTexture {
  const texture = new DataTexture(new Uint8Array(side * side * 4).fill(255), side, side);
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  return texture;
}

export function fillTexture(texture: Texture, texels: Uint8Array): void {
  (texture as DataTexture).image.data!.set(texels);
  texture.needsUpdate = true;
}

/** Layers of rock with vertical cracks. */
function paintRock(): Uint8Array {
  const slabs = cellNoiseField(SIDE, { cells: 6, seed: 811, jitter: 0.95 });
  const grain = fractalNoiseField(SIDE, { frequency: 4, octaves: 6, seed: 839 });
  return paint((x, y) => {
    const at = y * SIDE + x;
    const rough = clamp01(0.5 + 2.2 * (grain[at]! - 0.5));
    const layers = 0.5 + 0.5 * Math.sin(2 * Math.PI * ((7 * y) / SIDE + 2.4 * grain[at]!));
    const crack = 1 - 0.2 * (1 - clamp01(slabs.border[at]! * 14)) * rough;
    const light = (0.6 + 0.3 * rough + 0.12 * layers + 0.08 * slabs.tone[at]!) * crack;
    return [light, 0.05 * (layers - 0.5)];
  });
}

const COURSES = 8;
const BLOCKS = 4;

/** Rows of cut blocks with slightly different brightness. */
function paintMasonry(): Uint8Array {
  const grain = fractalNoiseField(SIDE, { frequency: 6, octaves: 5, seed: 857 });
  return paint((x, y) => {
    const v = (y / SIDE) * COURSES;
    const course = Math.floor(v);
    const u = (x / SIDE) * BLOCKS + (course % 2) / 2;
    const block = Math.floor(u) % BLOCKS;
    const toJoint = Math.min(v - course, course + 1 - v, 2 * Math.min(u % 1, 1 - (u % 1)));
    const tone = randomAt(863 + course, block);
    const joint = 0.3 * (1 - clamp01(toJoint * 11));
    return [0.78 + 0.12 * tone + 0.2 * (grain[y * SIDE + x]! - 0.5) - joint, 0.04 * (tone - 0.5)];
  });
}

/** Blades of grass over lighter and darker tufts, with patches of dry grass. */
function paintTurf(): Uint8Array {
  const tufts = fractalNoiseField(SIDE, { frequency: 24, octaves: 3, seed: 877 });
  const patches = fractalNoiseField(SIDE, { frequency: 3, octaves: 2, seed: 881 });
  const blades = drawBlades();
  return paint((x, y) => {
    const at = y * SIDE + x;
    const light = 0.7 + 0.3 * (tufts[at]! - 0.5) + 0.2 * (patches[at]! - 0.5) + 0.34 * blades[at]!;
    return [light, 0.16 * (patches[at]! - 0.5)];
  });
}

/** Short strokes in all directions, from 0 at their roots to 1 at their tips. */
function drawBlades(): Float32Array {
  const light = new Float32Array(SIDE * SIDE);
  for (let blade = 0; blade < (SIDE * SIDE) / 24; blade += 1) {
    const [x, y] = [randomAt(883, blade) * SIDE, randomAt(887, blade) * SIDE];
    const angle = 2 * Math.PI * randomAt(907, blade);
    const length = 5 + 6 * randomAt(911, blade);
    for (let step = 0; step < length; step += 1) {
      const column = Math.floor(x + step * Math.cos(angle) + SIDE) % SIDE;
      const row = Math.floor(y + step * Math.sin(angle) + SIDE) % SIDE;
      light[row * SIDE + column] = step / length;
    }
  }
  return light;
}

/** `shade` returns the brightness of a texel and how warm its colour is. */
function paint(shade: (x: number, y: number) => readonly [light: number, warmth: number]): Uint8Array {
  const texels = new Uint8ClampedArray(SIDE * SIDE * 4);
  for (let y = 0, at = 0; y < SIDE; y += 1) {
    for (let x = 0; x < SIDE; x += 1, at += 4) {
      const [light, warmth] = shade(x, y);
      texels[at] = 255 * (light + warmth);
      texels[at + 1] = 255 * light;
      texels[at + 2] = 255 * (light - warmth);
      texels[at + 3] = 255;
    }
  }
  return new Uint8Array(texels.buffer);
}
