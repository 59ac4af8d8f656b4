/*
 * Draws maps from files on a small page of the scene tools, once per quality, with more files in
 * high quality.
 */
import { expect, test } from 'vitest';
import { openGame } from '../../tools/scene/game-page.ts';

test.each([
  ['high', ['scene', 'terrain', 'preview']],
  ['low', ['scene']],
])('draws maps from files in quality "%s"', async (quality, files) => {
  const path = `tools/scene/file-map.html?quality=${quality}`;
  const { page, errors, close } = await openGame({ path, fromSource: true, width: 320, height: 180 });
  // `show` is defined by the page's own script, so it may not exist right after loading.
  await page.waitForFunction('window.show');
  for (const file of files) {
    const { drawCalls } = await page.evaluate<{ drawCalls: number }>(`show('${file}')`);
    // A map that stays almost empty would need fewer calls.
    expect(drawCalls).toBeGreaterThan(4);
  }
  // Shaders that do not compile are reported as errors.
  expect(errors).toEqual([]);
  await close();
});
