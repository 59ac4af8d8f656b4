/** The glyph of each rank; its colours and wings come from the rank. */
export const RANK_GLYPHS: Readonly<Record<string, string>> = {
  fanchen: 'bamboo',
  lianqi: 'ink-swirl',
  zhuji: 'pagoda',
  jindan: 'ball-glow',
  yuanying: 'meditation',
  huashen: 'lotus',
  lianxu: 'yin-yang',
  dujie: 'lightning-trio',
  dacheng: 'heraldic-sun',
  xianzun: 'sea-dragon',
  zhizun: 'crown',
};
