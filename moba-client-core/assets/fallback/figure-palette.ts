/*
 * Supplies colours as 0xRRGGBB numbers and surfaces that pair such a colour with a finish. The
 * helpers fix most of the finish, so callers choose mainly the colour.
 */
import type { Surface } from '#client/assets/fallback/figure-shape';

export type FigureSide = 'blue' | 'red' | 'neutral';

/** Jade and azure for blue, cinnabar for red, both trimmed with gold. */
export const SIDE_CLOTH: Readonly<Record<FigureSide, number>> = {
  blue: 0x2f6fb5,
  red: 0xb3202a,
  neutral: 0xd4a64a,
};

export const GOLD: Surface = { color: 0xe3bc5e, roughness: 0.3, metalness: 0.8 };
export const SKIN: Surface = { color: 0xd9b396, roughness: 0.58, metalness: 0.02 };
export const BONE: Surface = { color: 0xeadfc4, roughness: 0.6, metalness: 0 };
export const WOOD: Surface = { color: 0x6b4a2f, roughness: 0.8, metalness: 0 };
export const STEEL: Surface = { color: 0xdfe6ea, roughness: 0.22, metalness: 0.8 };
export const BLACK_HAIR: Surface = { color: 0x1b1920, roughness: 0.45, metalness: 0.05 };

export function matte(color: number, roughness = 0.7): Surface {
  return { color, roughness, metalness: 0.05 };
}

export function metal(color: number, roughness = 0.3): Surface {
  return { color, roughness, metalness: 0.8 };
}

/** Emits light in its own colour. */
export function glowing(color: number, glow: number): Surface {
  // A glow above 0 also exempts the part from the skylight darkening in `FigureSculptor.shape`.
  return { color, roughness: 0.22, metalness: 0.1, glow };
}

/** A colour mixed with another by `share`. */
export function blend(color: number, other: number, share: number): number {
  // Each channel is mixed separately: black and white with a share of 0.5 give 127.5, rounded to
  // 128, so 0x808080. The share must stay within 0 to 1, or a channel can spill into its
  // neighbours.
  let mixed = 0;
  for (const shift of [16, 8, 0]) {
    const a = (color >> shift) & 255;
    const b = (other >> shift) & 255;
    mixed |= Math.round(a + (b - a) * share) << shift;
  }
  return mixed;
}
