/** The glyph of each realm; its colours and wings are the realm's own. */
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
