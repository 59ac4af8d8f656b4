/*
 * Lists the Chinese texts of the code that have no English twin: neither one beside them, as in `say('商城', 'Store')`,
 * `{ nameZh, nameEn }`, `zh ? … : …` and rows that hold both, nor a phrase in `ui/language/phrases/`.
 *
 *   npx tsx tools/untranslated.ts                     how many, by folder
 *   npx tsx tools/untranslated.ts app/social ui       each text of these folders or files, with its line
 *   npx tsx tools/untranslated.ts --joined app        names that an English text takes over as they are
 *
 * Views that show a Chinese name to everybody (`{hero.nameZh}`) are listed too; names of items, runes and spells in
 * `name` are not: those go through `translate`.
 *
 * A text that no player sees (a key, what a pattern looks for) is listed too: leave it. So are, with `--joined`, the
 * names that players typed.
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { PhraseBook } from '#shared/text/phrase-book';
import { PHRASES } from '#ui/language/phrases/all-phrases';
import { SHELL_PHRASES } from '#ui/language/phrases/shell-phrases';
import { print } from './terminal/report-text.ts';
import { chineseTextsAlone } from './untranslated/chinese-texts.ts';
import { namesJoinedAsTheyAre } from './untranslated/joined-names.ts';

// Programs such as `head` stop reading early.
process.stdout.on('error', () => process.exit());

const wantsJoined = process.argv.includes('--joined');
const folders = process.argv.slice(2).filter((option) => option !== '--joined');
const files = execFileSync('git', ['ls-files', ...folders], { encoding: 'utf8' })
  .split('\n')
  .filter(
    (file) => /\.tsx?$/.test(file) && !/\.test\.|^tools\/|^tests\/|\/testing\/|^ui\/language\//.test(file),
  );

if (wantsJoined) {
  for (const file of files) {
    for (const { line, text } of namesJoinedAsTheyAre(file, readFileSync(file, 'utf8')))
      print(`${file}:${line}: ${text}`);
  }
  process.exit();
}

const book = new PhraseBook([...PHRASES, ...SHELL_PHRASES]);
const counts = new Map<string, number>();
for (const file of files) {
  for (const { line, text } of chineseTextsAlone(file, readFileSync(file, 'utf8'))) {
    const english = book.translate(text);
    if (english !== text && !/\p{Script=Han}/u.test(english)) continue;
    if (folders.length > 0) print(`${file}:${line}: ${text}`);
    const folder = file.split('/').slice(0, 2).join('/');
    counts.set(folder, (counts.get(folder) ?? 0) + 1);
  }
}
for (const [folder, count] of [...counts].sort((a, b) => b[1] - a[1])) print(`${count} in ${folder}`);
