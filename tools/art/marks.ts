import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import subsetFont from 'subset-font';
import { runTool } from '../run/prepare.mjs';
import { fail } from '../terminal/cli-options.ts';
import { print } from '../terminal/report-text.ts';

/*
 * Writes the small font with the pictures of stickers and notices, for devices that have no emoji of their
 * own. Run it when a text uses a new one.
 *
 *   npm pack @fontsource/noto-emoji && tar xf fontsource-noto-emoji-*.tgz
 *   npx tsx tools/art/marks.ts package/files/noto-emoji-emoji-700-normal.woff2
 */

const FONT = 'ui/theme/marks.woff2';
const SHEET = 'ui/theme/marks.css';
const OF_DEVICES = ['Apple Color Emoji', 'Segoe UI Emoji', 'Noto Color Emoji'];
const EMOJI = /\p{Emoji_Presentation}|\p{Emoji}\u{fe0f}/gu;

const source = process.argv[2] ?? fail('name the file of the whole font');
const scripts = execFileSync('git', ['ls-files', '*.ts', '*.tsx', ':!*.test.ts'], { encoding: 'utf8' });
const texts = scripts
  .trim()
  .split('\n')
  .map((file) => readFileSync(file, 'utf8'));
const marks = new Set(texts.flatMap((text) => text.match(EMOJI) ?? []).join(''));
const codes = [...marks].map((mark) => mark.codePointAt(0)!).sort((a, b) => a - b);
const font = await subsetFont(readFileSync(source), [...marks].join(''), { targetFormat: 'woff2' });
writeFileSync(FONT, font);
writeFileSync(
  SHEET,
  `/* Made by tools/art/marks.ts. */
@font-face {
  font-family: "Marks";
  src: ${OF_DEVICES.map((name) => `local("${name}")`).join(', ')}, url("./marks.woff2") format("woff2");
  unicode-range: ${codes.map((code) => `U+${code.toString(16)}`).join(', ')};
}
`,
);
runTool('biome', ['format', '--write', SHEET]);
print(`${codes.length} characters in ${font.length} bytes`);
