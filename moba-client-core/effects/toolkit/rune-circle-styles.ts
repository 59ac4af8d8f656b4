/** The values of `uStyle` for rune circles. */
export const RUNE_CIRCLE_STYLE_INDEX = {
  generic: 0,
  sunfire: 5,
  recall: 6,
  teleport: 7,
  freeze: 9,
  exhaust: 10,
} as const;
