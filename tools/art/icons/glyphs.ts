import { createRequire } from 'node:module';

const LIBRARY: { icons: Record<string, { body: string }> } = createRequire(import.meta.url)(
  '@iconify-json/game-icons/icons.json',
);

const OWN_GLYPHS: Readonly<Record<string, string>> = {
  'round-lantern':
    'M248 10h16v44h-16zM186 58h140v36H186zM196 104C10 120 10 330 196 346 120 290 120 160 196 104M316 104c186 16 186 226 0 242 76-56 76-186 0-242M226 104h60c88 50 88 192 0 242h-60c-88-50-88-192 0-242M186 356h140v34H186zM248 396h16l22 108h-60z',
  'blink-star':
    'M310 10q22 170 192 192-170 22-192 192-22-170-192-192Q288 180 310 10M230 290 20 492l160-240zM260 350 130 492l100-170zM160 250 10 370l120-150z',
  // The map seen from above: a broad line for the lane itself, thin ones for the others.
  'lane-top': 'M30 30h420L340 140H140v200L30 450zM200 200h112v112H200zM482 110v372H110l40-40h292V150z',
  'lane-mid':
    'M392 30h90v90L120 482H30v-90zM30 30h290l-40 40H70v210l-40 40zM482 482H192l40-40h210V232l40-40z',
  'lane-bottom': 'M482 482H62l110-110h200V172L482 62zM200 200h112v112H200zM30 402V30h372l-40 40H70v292z',
};

/** The shapes of a glyph in a square of 512 units, without a colour. */
export function glyphShapes(name: string): string {
  if (OWN_GLYPHS[name]) return `<path d="${OWN_GLYPHS[name]}"/>`;
  const glyph = LIBRARY.icons[name];
  if (!glyph) throw new Error(`There is no glyph "${name}".`);
  return glyph.body.replaceAll(' fill="currentColor"', '');
}
