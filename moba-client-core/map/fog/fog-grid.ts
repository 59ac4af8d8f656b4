/** Texels along a side of a fog texture. The cells of the vision bitmap fill its first rows and columns. */
export const FOG_TEX_SIZE = 256;

export const VISIBLE = 255;
export const SEEN_BEFORE = 128;
export const NEVER_SEEN = 0;
