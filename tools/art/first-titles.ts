import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import subsetFont from 'subset-font';
import { runTool } from '../run/prepare.mjs';
import type { Visitor } from '../tour/visitor.ts';
import { walkTour } from '../tour/walk.ts';
import { enterAsGuest, lockIn, startMode } from '../tour/ways-in.ts';

/*
 * Writes the characters that titles of the first screens need from the brush font into a small style sheet. A
 * first visit then shows its titles without downloading a dozen parts of the font and their index. A title
 * that has changed since then only loads its part of the font. Characters already in the sheet are kept:
 * delete the file to start afresh.
 *
 *   npx vite build && npx tsx tools/art/first-titles.ts
 */

const FACE = 'Ma Shan Zheng';
const SLICES = 'node_modules/@fontsource/ma-shan-zheng';
const SHEET = 'ui/theme/first-titles.css';
/** Runs in the page, hence as text: collects all characters that the page ever shows in this font. */
const COLLECT = `window.titles = new Set();
  setInterval(() => {
    for (const element of document.querySelectorAll('body *')) {
      if (!getComputedStyle(element).fontFamily.includes('${FACE}')) continue;
      for (const { nodeType, data } of element.childNodes)
        if (nodeType === Node.TEXT_NODE) for (const character of data) titles.add(character);
    }
  }, 400);`;

const characters = await readTitles();
const sheet = readFileSync(join(SLICES, '400.css'), 'utf8');
const faces: string[] = [];
for (const [, file, range] of sheet.matchAll(/url\(\.\/(files\/\S+\.woff2)\)[^}]*unicode-range: ([^;]+);/g)) {
  const codes = new Set(range!.split(',').flatMap(codesIn));
  const text = characters.filter((character) => codes.has(character.codePointAt(0)!));
  if (text.length === 0) continue;
  const font = await subsetFont(readFileSync(join(SLICES, file!)), text.join(''), { targetFormat: 'woff2' });
  faces.push(`@font-face {
  font-family: "First Titles";
  font-display: swap;
  src: url(data:font/woff2;base64,${font.toString('base64')}) format("woff2");
  unicode-range: ${text.map((one) => `U+${one.codePointAt(0)!.toString(16)}`).join(', ')};
}
`);
}
writeFileSync(SHEET, `/* Made by tools/art/first-titles.ts: ${characters.join('')} */\n${faces.join('')}`);
runTool('biome', ['format', '--write', SHEET]);
console.log(`${characters.length} characters in ${faces.length} faces`);

/** Reads a range such as "U+4e00-4e05". */
function codesIn(range: string): number[] {
  const [first, last = first] = range.trim().slice(2).split('-');
  const from = Number.parseInt(first!, 16);
  return Array.from({ length: Number.parseInt(last!, 16) - from + 1 }, (_, i) => from + i);
}

/** Walks from the gate to a battle, on a desktop and on a phone. */
async function readTitles(): Promise<string[]> {
  let found = existsSync(SHEET) ? readFileSync(SHEET, 'utf8').split('*/')[0]! : '';
  const walk = async (visitor: Visitor): Promise<void> => {
    await visitor.page.addInitScript(COLLECT);
    await enterAsGuest(visitor);
    await startMode(visitor, '问道台', 'Solo Duel');
    await lockIn(visitor);
    found += await visitor.page.evaluate<string>(`[...titles].join('')`);
  };
  const faults = await walkTour([{ name: 'first-titles', walk }], ['desktop-zh', 'phone-zh']);
  if (faults.length > 0) throw new Error(faults.join('\n'));
  return [...new Set(found.match(/\p{Script=Han}|[，。、·！？：]/gu))].sort();
}
