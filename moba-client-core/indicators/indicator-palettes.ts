/*
 * Supplies the four colours that an aim is painted with, either from a fixed table by tone or
 * derived from a single ring colour.
 */
import { Color } from 'three';
import type { IndicatorSpec } from '#shared/view/aim-indicator';

/**
 * The tone is optional in a spec; without `undefined` in the type, the table below must cover all
 * tones.
 */
export type IndicatorTone = NonNullable<IndicatorSpec['tone']>;

/** Colours of the body, the halo, the bright lines and the darker fill. */
export type IndicatorPalette = Readonly<Record<'primary' | 'glow' | 'core' | 'deep', Color>>;

export const INDICATOR_TONE_PALETTES: Readonly<Record<IndicatorTone, IndicatorPalette>> = {
  self: palette(0x0ea5e9, 0x38bdf8, 0xe0f7ff, 0x053a5c),
  ally: palette(0x10b981, 0x34d399, 0xd1fae5, 0x064e3b),
  enemy: palette(0xef4444, 0xff6b57, 0xffe4e6, 0x6b0f14),
  neutral: palette(0xf59e0b, 0xfde047, 0xfffbeb, 0x6b3a06),
  disabled: palette(0x64748b, 0x94a3b8, 0xe2e8f0, 0x1e293b),
};

export const OWN_RANGE_HEX = 0x8fe9ff;
/**
 * These blues get the hand-picked `self` palette instead of a derived one, so the hero's own ring
 * matches the hero's aims.
 */
const OWN_BLUES: ReadonlySet<number> = new Set([OWN_RANGE_HEX, 0x38bdf8, 0x0ea5e9]);
const WHITE = new Color(0xffffff);

/**
 * A channel of 0.5 becomes 0.64 for glow, 0.89 for core and 0.16 for deep. The clones are needed
 * because `lerp` and `multiplyScalar` change a colour in place.
 */
export function paletteForRingColor(colorHex: number): IndicatorPalette {
  if (OWN_BLUES.has(colorHex)) return INDICATOR_TONE_PALETTES.self;
  const primary = new Color(colorHex);
  return {
    primary,
    glow: primary.clone().lerp(WHITE, 0.28),
    core: primary.clone().lerp(WHITE, 0.78),
    deep: primary.clone().multiplyScalar(0.32),
  };
}

function palette(primary: number, glow: number, core: number, deep: number): IndicatorPalette {
  return { primary: new Color(primary), glow: new Color(glow), core: new Color(core), deep: new Color(deep) };
}
