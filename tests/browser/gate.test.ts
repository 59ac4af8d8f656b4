/*
 * Measures what the page fetches before the player enters, and fails if the scripts grow too large
 * or a worker starts.
 */
import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { openGame } from '../../tools/scene/game-page.ts';

test('the gate needs under 250 KB of script, and no worker, even with an empty autostart', async () => {
  // The lobby is loaded in advance as soon as the gate's pictures are there. Here, they never are.
  const beforeScripts = 'HTMLImageElement.prototype.decode = () => new Promise(() => {})';
  const game = await openGame({ path: '?autostart=', beforeScripts });
  await game.page.getByRole('button', { name: '离线进入' }).waitFor();
  // The browser's own list of fetched resources gives the paths, which are then found in the built
  // `dist` folder.
  const fetched = await game.page.evaluate<string[]>(
    "performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)",
  );
  const workers = game.page.workers();
  await game.close();
  const scripts = fetched.filter((path) => path.endsWith('.js')).map((path) => readFileSync(`dist${path}`));
  // Files are compressed one by one and their sizes added.
  expect(scripts.reduce((bytes, script) => bytes + gzipSync(script).length, 0)).toBeLessThan(250_000);
  expect(workers).toEqual([]);
});
