import type { ViewShieldType } from '#shared/view/interpolated-unit';

export const SHIELD_PALETTE = {
  universal: 0xf3e7b0,
  physical: 0xfb923c,
  magic: 0xc084fc,
  /** Differs from the magic shield, because enemies have to react differently to the two. */
  spell: 0x3b4bff,
  invulnerable: 0xffa200,
} as const;

export function shieldTypeColorHex(type: ViewShieldType): number {
  return SHIELD_PALETTE[type === 'none' ? 'universal' : type];
}
