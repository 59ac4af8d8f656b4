/**
 * Side length of a fog texture in texels. The cells of the vision bitmap occupy its first rows and columns.
 */
export const FOG_TEX_SIZE = 256;

export const VISIBLE = 255;
export const SEEN_BEFORE = 128;
export const NEVER_SEEN = 0;
