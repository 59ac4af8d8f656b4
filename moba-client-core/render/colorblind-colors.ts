/** What colour-blind players see in place of red, green and yellow: orange against blue, and white between them. */
export const COLORBLIND_COLORS = { enemy: 0xff8a00, ally: 0x3f8cff, neutral: 0xf2f2f2 };
