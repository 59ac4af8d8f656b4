import { Color } from 'three';

/** The kind of rock in the whole realm: pale slate, or green stone with some warm sandstone. */
export type CliffStyle = 'qinglv' | 'slate_cracked';

const SLATE = {
  grassLight: 0x72b86a,
  grassDark: 0x3b7b4c,
  high: 0xf6f9fc,
  middle: 0xdde7f0,
  low: 0xb6cadc,
  fang: 0xdce6f0,
  warmFang: 0xdce6f0,
  islandTop: 0xf8fbff,
  islandMiddle: 0xe4edf5,
  islandLow: 0xb8cade,
  spur: 0xd8e4ee,
  warmSpur: 0xd8e4ee,
  spire: [
    { from: 0, to: 0.45, low: 0xa4b8ca, high: 0xdce6f0 },
    { from: 0.45, to: 1, low: 0xdce6f0, high: 0xf4f8fc },
  ],
} as const;

const QINGLV = {
  grassLight: 0x6cb478,
  grassDark: 0x337054,
  high: 0x6ac8b0,
  middle: 0x3a8d82,
  low: 0x245e66,
  fang: 0x388580,
  warmFang: 0xb48a78,
  islandTop: 0x65c0aa,
  islandMiddle: 0x3a8a82,
  islandLow: 0x245e66,
  spur: 0x3b8c84,
  warmSpur: 0xb48a78,
  spire: [
    { from: 0, to: 0.42, low: 0x1f6b64, high: 0x2f947c },
    { from: 0.42, to: 1, low: 0x2f947c, high: 0x74cb8c },
  ],
} as const;

export const WARM_ROCK = { high: 0xe2c4aa, low: 0xb88f7b, sand: 0xd2bfa8, paleJade: 0xa6d6c8 } as const;

/** All styles except slate are green. */
export function rockColoursOf(style: CliffStyle) {
  return style === 'slate_cracked' ? SLATE : QINGLV;
}

export function blend(from: number, to: number, share: number): Color {
  return colourOf(from).clone().lerp(colourOf(to), share);
}

/** The result is shared and must not be changed, because thousands of points use the same few colours. */
function colourOf(hex: number): Color {
  let colour = known.get(hex);
  if (!colour) {
    colour = new Color(hex);
    known.set(hex, colour);
  }
  return colour;
}

const known = new Map<number, Color>();
