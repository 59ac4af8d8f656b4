/*
 * Checks the order of imports inside each floor, a folder that an entry of `imports` in
 * package.json maps to a prefix. The first column of the floor's README gives the order of its
 * rooms; a file may use its own room and those listed before it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const { imports } = JSON.parse(readFileSync('package.json', 'utf8')) as { imports: Record<string, string> };
const floors = new Map(
  Object.entries(imports).map(([name, files]) => [files.split('/')[1]!, name.split('/')[0]!]),
);
/** Types may come from any room, but what `import()` loads later counts, too. */
const VALUE_IMPORT = /(?<!^\w+ type [^;]*)(?:from |import[ (])'([^']+)'/gm;

test.each([...floors])('a room of %s imports only rooms above it in the README', (floor, prefix) => {
  const table = readFileSync(`${floor}/README.md`, 'utf8').matchAll(/^\| `([a-z-]+)\//gm);
  const order = Array.from(table, ([, room]) => room);
  const files = readdirSync(floor, { recursive: true, encoding: 'utf8' });
  const wrong = files.flatMap((file) => {
    if (!/\/.*\.tsx?$/.test(file) || /\.test\./.test(file)) return [];
    // An unlisted room has index -1, which leaves this list empty; the first room gets only
    // itself.
    const known = order.slice(0, order.indexOf(file.split('/')[0]) + 1);
    if (known.length === 0) return `${file} is in a room that the README does not list`;
    const isWrong = (path: string) => {
      // In `a/x.ts`, the path `../b/y` becomes `prefix/b/y`, which compares like an aliased one.
      const place = path.startsWith('.') ? join(prefix, dirname(file), path) : path;
      const [start, room, inside] = place.split('/');
      return start === prefix && inside && !known.includes(room);
    };
    const text = readFileSync(`${floor}/${file}`, 'utf8');
    const paths = Array.from(text.matchAll(VALUE_IMPORT), ([, path]) => path!);
    return paths.filter(isWrong).map((path) => `${file} imports ${path}`);
  });
  expect(wrong).toEqual([]);
});
