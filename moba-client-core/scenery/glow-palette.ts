import { Color, type IUniform, LinearSRGBColorSpace } from 'three';

/**
 * The colours of something that glows: its dark parts, its main colour, its brightest parts and its
 * ornaments.
 */
export interface GlowPalette {
  deep: string;
  mid: string;
  bright: string;
  gold: string;
}

/** Separate copies of the four colours for one material. */
export function paletteUniforms({ deep, mid, bright, gold }: GlowPalette): Record<string, IUniform<Color>> {
  return {
    uColDeep: { value: displayColor(deep) },
    uColMid: { value: displayColor(mid) },
    uColBright: { value: displayColor(bright) },
    uColGold: { value: displayColor(gold) },
  };
}

/**
 * Keeps the numbers of the displayed colour, because the scenery's shaders convert it to linear light
 * themselves.
 */
export function displayColor(picked: string): Color {
  return new Color().setStyle(picked, LinearSRGBColorSpace);
}

/** Declares these colours in a shader. */
export const PALETTE_INPUTS = /* glsl */ `
uniform vec3 uColDeep;
uniform vec3 uColMid;
uniform vec3 uColBright;
uniform vec3 uColGold;
`;
