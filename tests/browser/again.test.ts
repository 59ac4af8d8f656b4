import { expect, test } from 'vitest';
import { openGame } from '../../tools/scene/game-page.ts';

test('five battles in a row leave nothing behind', async () => {
  const game = await openGame({ path: '?quality=low&mode=classic_1v1&seed=2', width: 480, height: 270 });
  const { page, errors } = game;
  await page.evaluate('window.past = []');
  for (let battle = 0; battle < 5; battle++) {
    await page.waitForFunction('!!document.querySelector(".hud .score")', undefined, { timeout: 60_000 });
    await page.evaluate('past.push(new WeakRef(battle)); battle.sendCommand({ type: 17, vote: 1 });');
    await page.waitForFunction('!!document.querySelector(".end button")', undefined, { timeout: 60_000 });
    await page.evaluate('document.querySelector(".end button").click()');
  }
  await page.waitForFunction('!!document.querySelector(".hud .score")', undefined, { timeout: 60_000 });
  const inspector = await page.context().newCDPSession(page);
  await inspector.send('HeapProfiler.collectGarbage');
  expect(await page.evaluate('past.filter((client) => client.deref()).length')).toBe(0);
  expect(page.workers()).toHaveLength(1);
  expect(errors).toEqual([]);
  await game.close();
}, 240_000);
