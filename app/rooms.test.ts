/*
 * Reads the order of the rooms from the README and checks the quoted `#app/` paths in the sources
 * against it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

test('a room imports only rooms that stand above it in the table of the README', () => {
  const table = readFileSync('app/README.md', 'utf8').matchAll(/^\| `([a-z]+)\/` /gm);
  const order = Array.from(table, ([, room]) => room);
  const files = readdirSync('app', { recursive: true, encoding: 'utf8' });
  const wrong = files.flatMap((file) => {
    if (!/\.tsx?$/.test(file) || /\.test\./.test(file)) return [];
    // The slice includes the room itself. A folder missing from the table gives index -1, hence an
    // empty list, and its `#app/` imports are reported.
    const known = order.slice(0, order.indexOf(file.split('/')[0]) + 1);
    const imports = readFileSync(`app/${file}`, 'utf8').matchAll(/'#app\/([^/']+)\/.*'/g);
    return Array.from(imports, ([path, room]) => (known.includes(room) ? [] : `${file}: ${path}`)).flat();
  });
  expect(wrong).toEqual([]);
});
