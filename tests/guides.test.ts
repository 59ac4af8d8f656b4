import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const { imports } = JSON.parse(readFileSync('package.json', 'utf8')) as { imports: Record<string, string> };
const floors = new Set(Object.values(imports).map((target) => target.split('/')[1]!));
const files = [...floors, 'tools', 'tests', 'docs'].flatMap((folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)),
);
/** Enclosed in slashes, so that only whole names such as `lanes/commander` or `minion-stats` are found. */
const paths = files.map((file) => `/${file.replace(/\.\w+$/, '')}/`).join('\n');

/** Matches `#core/model/runes`, `lanes/commander/` and `minion-stats.ts`, but no commands or settings. */
const FILE_NAME = /`((?:#?[\w-]+\/)*[a-z\d]+(?:-[a-z\d]+)*)(?:\.tsx?|\/)?`/g;
const LINK = /\]\((?!https?:)([^)]+)\)/g;

function unknownFiles(guide: string): string[] {
  const text = readFileSync(guide, 'utf8');
  const names = [...text.matchAll(FILE_NAME)].map(([, name]) => name!);
  const links = [...text.matchAll(LINK)].map(([, link]) => link!);
  return [
    // Some files in `public/` are created by a build.
    ...names.filter((name) => /[-/]/.test(name) && !name.startsWith('public/') && !isKnown(name)),
    ...links.filter((link) => !existsSync(join(dirname(guide), link))),
  ];
}

function isKnown(name: string): boolean {
  const [floor, ...rest] = name.split('/');
  const folder = imports[`${floor}/*`]?.split('/')[1];
  return paths.includes(`/${[folder ?? floor, ...rest].join('/')}/`);
}

test.each(['README.md', ...files.filter((file) => file.endsWith('.md'))])(
  '%s names files that exist',
  (guide) => expect(unknownFiles(guide)).toEqual([]),
);
