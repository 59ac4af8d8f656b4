/**
 * Renders the scene harness in headless Chromium and saves PNG files:
 * `npx tsx tools/scene/screenshots.ts OUT_DIR [shot ...]`. A shot is a place or a line-up with options, such
 * as `ford?fight=2&fog` or `heroes?size=phone`. The option `page` selects other pages:
 * - `teamfight?page=drama&t=2.4&numbers`: a moment of a staged play with health bars and numbers;
 * - `strip?page=drama&hero=4`: the frames of a movement;
 * - `scene?page=file-map`: a small map loaded from a file (see `file-map.ts`);
 * - `bursts?page=sheet&part=2`: a sheet of effects (see `sheet.ts`);
 * - `world_yujing?page=region&look=air`: a place of the adventures (see `region.ts`).
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { createServer } from 'vite';
import { findOrInstallBrowser } from '../run/browser.mjs';

const [outDir = '.cache/scene', ...requested] = process.argv.slice(2);
const shots = requested.length > 0 ? requested : ['heroes', 'minions', 'monsters', 'structures', 'small'];
const SIZES = {
  wide: { width: 1920, height: 1080 },
  draft: { width: 1280, height: 720 },
  phone: { width: 844, height: 390 },
} as const;
/** Options that need a page of their own. */
const PAGE_OPTIONS = ['page', 'size', 'quality', 'variant'];

const server = await createServer({ logLevel: 'error', server: { port: 0, watch: null, hmr: false } });
await server.listen();
const address = server.httpServer?.address();
const port = typeof address === 'object' && address ? address.port : 0;
const browser = await chromium.launch({
  executablePath: findOrInstallBrowser(),
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--no-sandbox'],
});
const pages = new Map<string, Page>();
await mkdir(outDir, { recursive: true });
try {
  for (const shot of shots) {
    const page = await openPage(new URLSearchParams(shot.split('?')[1]));
    const t0 = Date.now();
    const metrics = await page.evaluate((request) => {
      return (window as unknown as { show(request: string): Promise<object> }).show(request);
    }, shot);
    const t1 = Date.now();
    const file = join(outDir, `${shot.replace(/[^\w=.-]+/g, '_')}.png`);
    await page.screenshot({ path: file, timeout: 120_000 });
    console.log(file, JSON.stringify(metrics), t1 - t0, Date.now() - t1);
  }
} finally {
  await browser.close();
  await server.close();
}

/** Shots with the same page options share a page and the map that it has built. */
async function openPage(options: URLSearchParams): Promise<Page> {
  const query = new URLSearchParams(PAGE_OPTIONS.map((key) => [key, options.get(key) ?? '']));
  for (const key of PAGE_OPTIONS) if (!query.get(key)) query.delete(key);
  const known = pages.get(query.toString());
  if (known) return known;
  const viewport = SIZES[(options.get('size') ?? 'wide') as keyof typeof SIZES];
  const page = await browser.newPage({ viewport });
  pages.set(query.toString(), page);
  page.on('console', (message) => {
    if (message.type() !== 'debug') console.log(`[page] ${message.text()}`);
  });
  page.on('pageerror', (error) => console.log(`[page error] ${error.stack}`));
  await page.goto(`http://127.0.0.1:${port}/tools/scene/${options.get('page') ?? 'harness'}.html?${query}`);
  await page.waitForFunction('window.show', undefined, { timeout: 60_000 });
  return page;
}
