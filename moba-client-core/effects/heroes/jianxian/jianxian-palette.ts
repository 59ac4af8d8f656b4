/** Crimson and imperial gold. */
export const JianxianPalette = {
  coreHex: 0xfff3d1,
  brightGoldHex: 0xfbbf24,
  goldHex: 0xf59e0b,
  crimsonHex: 0xdc2626,
  scarletHex: 0xef4444,
  deepHex: 0x450a0a,
  cyanAccentHex: 0x38bdf8,
} as const;
