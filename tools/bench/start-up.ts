import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import { openGame } from '../scene/game-page.ts';

/*
 * How long a newly started browser takes to show a battle of the built game, and which steps take the time:
 *
 *   npx vite build && npx tsx tools/bench/start-up.ts [--runs 5] [--size 1280x720] [--query "quality=high"]
 *
 * The time runs from the request of the page until the HUD is there, one frame of the running match has been
 * shown with it, and the graphics card has finished the next. Each run uses a new browser with empty caches.
 * On a busy machine, the driver's processor time is more reliable than the total time.
 */

const LIMIT_MS = 4000;

/**
 * Runs in the page before its own scripts, hence as text. Reading a pixel waits until everything has been
 * drawn.
 */
const WATCH = `window.shown = new Promise((resolve) => {
  const observer = new MutationObserver(async () => {
    if (!document.querySelector('[role=timer]')) return;
    observer.disconnect();
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
    const gl = battle.renderer.renderer.getContext();
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    resolve({ ...battle.loader.timeline, shownMs: performance.now(), programs: battle.renderer.renderer.info.programs.length });
  });
  observer.observe(document, { childList: true, subtree: true });
});`;

const COLUMNS = [
  'initStartMs',
  'terrainDoneMs',
  'connectDoneMs',
  'modelsDoneMs',
  'visualsReadyMs',
  'shadersCompiledMs',
  'shownMs',
  'programs',
  'driverSec',
] as const;
type Run = Record<(typeof COLUMNS)[number], number>;

const { values } = parseArgs({
  options: {
    runs: { type: 'string', default: '5' },
    size: { type: 'string', default: '1280x720' },
    query: { type: 'string', default: '' },
  },
});
const [width, height] = values.size.split('x').map(Number);

const runs: Run[] = [];
for (let count = 0; count < Number(values.runs); count++) {
  const game = await openGame({
    path: `?autostart=5v5&${values.query}`,
    width,
    height,
    beforeScripts: WATCH,
  });
  const run = await game.page
    .evaluate<Run>('window.shown')
    .then(async (times) => ({ ...times, driverSec: await driverSeconds(game.page) }))
    .finally(game.close);
  runs.push(Object.fromEntries(COLUMNS.map((column) => [column, Math.round(run[column])])) as Run);
}
console.table(runs);
const times = runs.map(({ shownMs }) => shownMs).sort((a, b) => a - b);
console.log(
  `the battle is shown after ${times[times.length >> 1]} ms in the median, ${times.at(-1)} ms at worst`,
);
if (times.at(-1)! >= LIMIT_MS) process.exitCode = 1;

async function driverSeconds(page: Page): Promise<number> {
  const session = await page.context().browser()!.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  return processInfo.find(({ type }) => type === 'GPU')?.cpuTime ?? 0;
}
