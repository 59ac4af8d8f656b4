import { chromium } from 'playwright-core';
import { createServer } from 'vite';

/*
 * Opens the game as a player would and takes pictures of it:
 *
 *   npx tsx tools/play-shots.ts FOLDER [--size 1920x1080] [--query "hero=lyra&seed=3"] [--at 5,30,90]
 *
 * `--at` are seconds after the battle has appeared. What the page logs is printed.
 */

const [folder = '/tmp', ...rest] = process.argv.slice(2);
const option = (name: string, fallback: string): string => {
  const index = rest.indexOf(`--${name}`);
  return index < 0 ? fallback : (rest[index + 1] ?? fallback);
};
const [width = 1280, height = 720] = option('size', '1280x720').split('x').map(Number);
const moments = option('at', '3').split(',').map(Number);

const server = await createServer({ logLevel: 'error', server: { port: 0, host: '127.0.0.1', hmr: false } });
await server.listen();
const { port } = server.httpServer!.address() as { port: number };
const browser = await chromium.launch({
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
});
const page = await browser.newPage({ viewport: { width, height }, locale: option('locale', 'zh-CN') });
page.on('console', (message) => console.log(`[${message.type()}] ${message.text()}`));
page.on('pageerror', (error) => console.log(`[thrown] ${error.stack ?? error}`));

const openedAt = Date.now();
await page.goto(`http://127.0.0.1:${port}/?${option('query', '')}`);
await page
  .waitForSelector('.hud .score', { timeout: 90_000 })
  .catch(() => console.log('The HUD did not appear.'));
const shownAt = Date.now();
console.log(`the battle appeared after ${shownAt - openedAt} ms`);
for (const moment of moments) {
  await page.waitForTimeout(Math.max(0, shownAt + moment * 1000 - Date.now()));
  const path = `${folder}/play-${width}x${height}-${moment}s.png`;
  await page.screenshot({ path });
  console.log(path);
}
await browser.close();
await server.close();
