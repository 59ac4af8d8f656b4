import { createRequire } from 'node:module';

const LIBRARY: { icons: Record<string, { body: string }> } = createRequire(import.meta.url)(
  '@iconify-json/game-icons/icons.json',
);

/** The map from above: the lane itself is broad, the two others are hairlines. */
const OWN_GLYPHS: Readonly<Record<string, string>> = {
  'lane-top': 'M30 30h420L340 140H140v200L30 450zM200 200h112v112H200zM482 110v372H110l40-40h292V150z',
  'lane-mid':
    'M392 30h90v90L120 482H30v-90zM30 30h290l-40 40H70v210l-40 40zM482 482H192l40-40h210V232l40-40z',
  'lane-bottom': 'M482 482H62l110-110h200V172L482 62zM200 200h112v112H200zM30 402V30h372l-40 40H70v292z',
};

/** The shapes of a glyph in a square of 512 units, without a paint of their own. */
export function glyphShapes(name: string): string {
  if (OWN_GLYPHS[name]) return `<path d="${OWN_GLYPHS[name]}"/>`;
  const glyph = LIBRARY.icons[name];
  if (!glyph) throw new Error(`There is no glyph "${name}".`);
  return glyph.body.replaceAll(' fill="currentColor"', '');
}
