import { Color, type IUniform, LinearSRGBColorSpace } from 'three';

/** The colours of a thing that glows: its depths, its body, its hottest places and its ornaments. */
export interface GlowPalette {
  deep: string;
  mid: string;
  bright: string;
  gold: string;
}

/** A material's own copies of the four colours. */
export function paletteUniforms({ deep, mid, bright, gold }: GlowPalette): Record<string, IUniform<Color>> {
  return {
    uColDeep: { value: displayColor(deep) },
    uColMid: { value: displayColor(mid) },
    uColBright: { value: displayColor(bright) },
    uColGold: { value: displayColor(gold) },
  };
}

/** The very numbers that were picked: shaders of the scenery turn them into light themselves. */
export function displayColor(picked: string): Color {
  return new Color().setStyle(picked, LinearSRGBColorSpace);
}

/** How a shader declares them. */
export const PALETTE_INPUTS = /* glsl */ `
uniform vec3 uColDeep;
uniform vec3 uColMid;
uniform vec3 uColBright;
uniform vec3 uColGold;
`;
