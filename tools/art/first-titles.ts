import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import subsetFont from 'subset-font';
import { openGame } from '../scene/game-page.ts';

/*
 * Writes the brush face's characters of the first screens into one small style sheet, so that a first visit fetches
 * neither a dozen slices of the whole face nor their list before its titles stand. A title that has changed since then
 * only fetches its slice.
 *
 *   npx vite build && npx tsx tools/art/first-titles.ts
 */

const FACE = 'Ma Shan Zheng';
const SLICES = 'node_modules/@fontsource/ma-shan-zheng';
const SHEET = 'ui/theme/first-titles.css';

const ROAD_TO_BATTLE = ['离线进入', '开始对战', '开始匹配', '确认出战', '进入选将', /^锁定/];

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
console.log(`${characters.length} characters in ${faces.length} faces`);

/** "U+4e00-4e05" */
function codesIn(range: string): number[] {
  const [first, last = first] = range.trim().slice(2).split('-');
  const from = Number.parseInt(first!, 16);
  return Array.from({ length: Number.parseInt(last!, 16) - from + 1 }, (_, i) => from + i);
}

/** From the gate to the battle's loading screen, on a desktop and on a phone. */
async function readTitles(): Promise<string[]> {
  const found = new Set<string>();
  for (const screen of [
    { width: 1280, height: 720 },
    { width: 844, height: 390, isPhone: true },
  ]) {
    const { page, close } = await openGame(screen);
    for (const name of ROAD_TO_BATTLE) {
      const button = page.getByRole('button', { name }).first();
      await button.waitFor();
      await readScreen(page, found);
      await button.click();
    }
    await page.getByRole('progressbar').first().waitFor();
    await readScreen(page, found);
    await close();
  }
  return [...found].sort();
}

async function readScreen(page: Page, found: Set<string>): Promise<void> {
  const text = await page.evaluate(`[...document.querySelectorAll('body *')]
    .filter((element) => getComputedStyle(element).fontFamily.includes('${FACE}'))
    .flatMap((element) => [...element.childNodes].filter(({ nodeType }) => nodeType === Node.TEXT_NODE))
    .map(({ data }) => data).join('')`);
  for (const character of String(text).match(/\p{Script=Han}|[，。、·！？：]/gu) ?? []) found.add(character);
}
