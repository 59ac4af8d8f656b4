import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

test.each(['app', 'adventure'])('a room of %s imports only rooms above it in the README', (floor) => {
  const table = readFileSync(`${floor}/README.md`, 'utf8').matchAll(/^\| `([a-z-]+)\/` /gm);
  const order = Array.from(table, ([, room]) => room);
  const files = readdirSync(floor, { recursive: true, encoding: 'utf8' });
  const imported = new RegExp(`'#${floor}/([^/']+)/.*'`, 'g');
  const wrong = files.flatMap((file) => {
    if (!/\/.*\.tsx?$/.test(file) || /\.test\./.test(file)) return [];
    const known = order.slice(0, order.indexOf(file.split('/')[0]) + 1);
    const imports = readFileSync(`${floor}/${file}`, 'utf8').matchAll(imported);
    return Array.from(imports, ([path, room]) => (known.includes(room) ? [] : `${file}: ${path}`)).flat();
  });
  expect(wrong).toEqual([]);
});
