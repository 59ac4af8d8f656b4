/** The seven colours of an icon or emblem. */
export interface IconPalette {
  /** Background gradient from the centre to the edge. */
  readonly bgInner: string;
  readonly bgMid: string;
  readonly bgOuter: string;
  /** Colour of the border, the corner brackets and the ring. */
  readonly rim: string;
  /** Colour of the glow and the symbol. */
  readonly accent: string;
  readonly bright: string;
  readonly sub: string;
}
