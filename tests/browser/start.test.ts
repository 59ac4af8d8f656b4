import { expect, test } from 'vitest';
import { openGame } from '../../tools/scene/game-page.ts';

/** As text: the page's own battle answers. */
const hero = (field: string): string => `window.battle.getLocalHeroRenderState()?.${field}`;

test('a match starts by itself and obeys mouse and keyboard', async () => {
  const game = await openGame({ path: '?quality=low&seed=5&hero=pk_jianxian', width: 640, height: 360 });
  const { page, errors } = game;
  await page.waitForSelector('.hud .score', { timeout: 100_000 });
  await page.waitForFunction('window.battle.session.getMatchTimeSec() > 0', undefined, { timeout: 60_000 });

  const startX = await page.evaluate<number>(hero('x'));
  await page.mouse.click(420, 150, { button: 'right' });
  await page.waitForFunction(`${hero('x')} > ${startX} + 40`, undefined, { timeout: 60_000 });

  await page.keyboard.press('Control+KeyQ');
  await page.waitForFunction('window.battle.session.getSelfHeroHudDetail()?.skillLevels[0] === 1');
  await page.keyboard.press('KeyQ');
  await page.waitForFunction('window.battle.session.getSelfHeroHudDetail()?.cooldownsSec[0] > 0');

  await page.keyboard.press('KeyP');
  await page.click('.shop .ware:not([disabled])');
  await page.waitForFunction('window.battle.session.getSelfHeroHudDetail()?.items.slice(0, 6).some(Boolean)');
  expect(errors).toEqual([]);
  await game.close();
}, 240_000);
