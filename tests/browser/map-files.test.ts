import { expect, onTestFinished, test } from 'vitest';
import { launchBrowser } from '../../tools/scene/launch-browser.ts';
import { servePages } from '../../tools/scene/page-server.ts';

test.each([
  ['high', ['scene', 'terrain', 'preview']],
  ['low', ['scene']],
])('draws maps from files in quality "%s"', async (quality, files) => {
  const [server, browser] = await Promise.all([servePages(), launchBrowser()]);
  onTestFinished(async () => {
    await browser.close();
    await server.close();
  });
  const page = await browser.newPage({ viewport: { width: 480, height: 300 } });
  await page.goto(`${server.url}/file-map.html?quality=${quality}`);
  await page.waitForFunction('window.show');
  for (const file of files) {
    const { errors, programs } = await page.evaluate<{ errors: string[]; programs: number }>(
      `show('${file}')`,
    );
    expect(errors).toEqual([]);
    expect(programs).toBeGreaterThan(3);
  }
});
