/**
 * Renders the scene harness in headless Chromium and saves PNG files:
 * `npx tsx tools/scene/screenshots.ts OUT_DIR [shot ...]`; a shot is `name` or `name?key=value&...`.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { createServer } from 'vite';
import { findOrInstallBrowser } from '../run/browser.mjs';

const [outDir = '.cache/scene', ...requested] = process.argv.slice(2);
const shots = requested.length > 0 ? requested : ['heroes', 'minions', 'monsters', 'structures', 'small'];
const SIZES = { wide: { width: 1920, height: 1080 }, phone: { width: 844, height: 390 } } as const;

const server = await createServer({ logLevel: 'error', server: { port: 0, watch: null, hmr: false } });
await server.listen();
const address = server.httpServer?.address();
const port = typeof address === 'object' && address ? address.port : 0;
const browser = await chromium.launch({
  executablePath: findOrInstallBrowser(),
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--no-sandbox'],
});
await mkdir(outDir, { recursive: true });
try {
  for (const request of shots) {
    const [name = '', search = ''] = request.split('?');
    const options = new URLSearchParams(search);
    const size = SIZES[(options.get('size') ?? 'wide') as keyof typeof SIZES];
    options.set('shot', name);
    const page = await browser.newPage({ viewport: size });
    page.on('console', (message) => {
      if (message.type() !== 'debug') console.log(`[page] ${message.text()}`);
    });
    page.on('pageerror', (error) => console.log(`[page error] ${error.stack}`));
    await page.goto(`http://127.0.0.1:${port}/tools/scene/harness.html?${options}`);
    await page.waitForFunction('window.sceneReady', undefined, { timeout: 180_000 });
    const file = join(outDir, `${request.replace(/[^\w=-]+/g, '_')}.png`);
    await page.screenshot({ path: file, timeout: 120_000 });
    console.log(file, JSON.stringify(await page.evaluate('window.sceneReady')));
    await page.close();
  }
} finally {
  await browser.close();
  await server.close();
}
