/** The seven colours of a drawn icon or emblem. */
export interface IconPalette {
  /** The ground, from the middle outwards. */
  readonly bgInner: string;
  readonly bgMid: string;
  readonly bgOuter: string;
  /** Border, corner brackets and ring. */
  readonly rim: string;
  /** Glow and glyph. */
  readonly accent: string;
  readonly bright: string;
  readonly sub: string;
}
