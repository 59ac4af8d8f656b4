/*
 * Checks that file names, code names and relative links in the Markdown guides still refer to
 * something that exists. The folders and the sources are read once, and `unknownNames` then
 * returns what a guide mentions in vain.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const { imports } = JSON.parse(readFileSync('package.json', 'utf8')) as { imports: Record<string, string> };
/**
 * The second part of an import target is its folder: one that begins with `./moba-core/` gives
 * `moba-core`. The set drops repetitions.
 */
const floors = new Set(Object.values(imports).map((target) => target.split('/')[1]!));
const files = [...floors, 'tools', 'tests', 'docs'].flatMap((folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)),
);
/** Enclosed in slashes, so that only whole names such as `lanes/commander` or `minion-stats` are found. */
const paths = files.map((file) => `/${file.replace(/\.\w+$/, '')}/`).join('\n');

const code = files.filter((file) => /\.tsx?$/.test(file)).map((file) => readFileSync(file, 'utf8'));

/** Matches `#core/model/runes`, `lanes/commander/` and `minion-stats.ts`, but no commands or settings. */
const FILE_NAME = /`((?:#?[\w-]+\/)*[a-z\d]+(?:-[a-z\d]+)*)(?:\.tsx?|\/)?`/g;
/** Matches `MatchWorld`, `applyBuff` and `openPanel('store')`. */
const CODE_NAME = /`([A-Za-z]+[A-Z][A-Za-z]*)(?:\([^`]*\))?`/g;
/**
 * Web addresses are skipped, so no test needs the network.
 */
const LINK = /\]\((?!https?:)([^)]+)\)/g;

function unknownNames(guide: string): string[] {
  const text = readFileSync(guide, 'utf8');
  const names = [...text.matchAll(FILE_NAME)].map(([, name]) => name!);
  const codeNames = [...text.matchAll(CODE_NAME)].map(([, name]) => name!);
  const links = [...text.matchAll(LINK)].map(([, link]) => link!);
  // A name with neither hyphen nor slash may be an ordinary word and is ignored. A code name
  // counts as known if it occurs anywhere in the sources, even inside a longer one.
  return [
    // Some files in `public/` are created by a build.
    ...names.filter((name) => /[-/]/.test(name) && !name.startsWith('public/') && !isKnown(name)),
    ...codeNames.filter((name) => !code.some((source) => source.includes(name))),
    ...links.filter((link) => !existsSync(join(dirname(guide), link))),
  ];
}

/**
 * `#core/model/runes` becomes `/moba-core/model/runes/`. A name without an alias keeps its first
 * part and may match in the middle of a path.
 */
function isKnown(name: string): boolean {
  const [floor, ...rest] = name.split('/');
  const folder = imports[`${floor}/*`]?.split('/')[1];
  return paths.includes(`/${[folder ?? floor, ...rest].join('/')}/`);
}

test.each(['README.md', ...files.filter((file) => file.endsWith('.md'))])(
  '%s names only files and code that exist',
  (guide) => expect(unknownNames(guide)).toEqual([]),
);
