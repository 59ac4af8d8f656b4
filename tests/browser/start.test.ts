import { expect, test } from 'vitest';
import { openGame } from '../../tools/scene/game-page.ts';
import { BUY, RANK_UP, ScriptedPlayer } from '../../tools/scene/scripted-player.ts';

/**
 * Number of shader programs that may have to be built before a battle is visible. New effects should share
 * existing programs.
 */
const MOST_PROGRAMS = 25;
/** Runs in the page, hence as text: records when each shader program was created. */
const NOTE_PROGRAMS = `window.programTimes = [];
  const link = WebGL2RenderingContext.prototype.linkProgram;
  WebGL2RenderingContext.prototype.linkProgram = function (program) {
    programTimes.push(performance.now());
    link.call(this, program);
  };`;

/** Evaluated in the page, hence as text: a field of the player's hero. */
const hero = (field: string): string => `window.battle.getLocalHeroRenderState()?.${field}`;

test('a match starts by itself, with few shader programs, obeys mouse and keyboard, and outlives its page', async () => {
  const game = await openGame({
    path: '?autostart=5v5&quality=low&seed=5&hero=pk_jianxian',
    width: 640,
    height: 360,
    beforeScripts: NOTE_PROGRAMS,
  });
  const { page, errors } = game;
  await page.getByRole('timer').waitFor();
  await page.waitForFunction('window.battle.session.getMatchTimeSec() > 0');
  const isBeforeFirstFrame = '(at) => at < battle.loader.timeline.firstFrameMs';
  const programs = await page.evaluate<number>(`programTimes.filter(${isBeforeFirstFrame}).length`);
  expect(programs).toBeGreaterThan(0);
  expect(programs).toBeLessThanOrEqual(MOST_PROGRAMS);
  // At first, the camera follows the heroes as they fall from the sky.
  await page.waitForFunction('!window.battle.mapScene.openingMeteorIntro?.isActive()');

  // Comes first: a bot that takes over from a player who has been slow would spend the gold.
  await page.keyboard.press('KeyP');
  await page.getByRole('button', { name: BUY }).click();
  await page.waitForFunction('window.battle.session.getSelfHeroHudDetail()?.items.slice(0, 6).some(Boolean)');
  await page.keyboard.press('KeyP');

  const startX = await page.evaluate<number>(hero('x'));
  await page.keyboard.press('Enter');
  await page.keyboard.type('on my ');
  await page.mouse.click(420, 150, { button: 'right' });
  await page.keyboard.type('way');
  expect(await page.getByRole('textbox').inputValue()).toBe('on my way');
  await page.keyboard.press('Escape');
  await page.waitForFunction(`${hero('x')} > ${startX} + 40`);

  await page.keyboard.press('Control+KeyQ');
  await page.waitForFunction('window.battle.session.getSelfHeroHudDetail()?.skillLevels[0] === 1');
  // The cooldown is short, so the page must already be looking when the skill is cast.
  await Promise.all([
    page.waitForFunction('window.battle.session.getSelfHeroHudDetail()?.cooldownsSec[0] > 0'),
    page.keyboard.press('KeyQ'),
  ]);

  // Phones end pages whenever they need their memory.
  const isLater = `window.battle?.session.getMatchTimeSec() > ${await page.evaluate('battle.session.getMatchTimeSec()')}`;
  await page.goto(new URL('/', page.url()).href);
  for (const name of ['离线进入', '重返战场']) await page.getByRole('button', { name }).click();
  await page.waitForFunction(isLater);
  expect(errors).toEqual([]);
  await game.close();
});

test('an English player recalls, fights, dies and returns without seeing Chinese texts or needing a new shader', async () => {
  const game = await openGame({
    path: '?autostart=5v5&noworker&quality=low&seed=5&hero=lyra',
    width: 640,
    height: 360,
    locale: 'en-US',
  });
  const { page, errors } = game;
  const player = new ScriptedPlayer(page);
  await player.takeTheClock();
  const newestProgram = 'Math.max(...battle.renderer.renderer.info.programs.map(({ id }) => id))';
  const newestAtStart = await player.read(newestProgram);
  await page.evaluate(`window.painted = new Set();
    battle.overlayCtx.fillText = (text) => painted.add(text);`);
  const look = async (): Promise<string> => {
    await player.draw();
    return player.read<string>(`document.querySelector('main').textContent + [...painted].join(' ')`);
  };

  await player.press(RANK_UP);
  // In the base, where no enemy can interrupt the recall.
  await player.walkTo({ x: 2600, y: 2600 });
  await page.keyboard.press('KeyB');
  await player.play(1);
  const seen = [await look()];
  await page.getByText('Recall', { exact: true }).waitFor();
  await player.playUntil('self.inShopZone', 30);

  await player.walkTo({ x: 6900, y: 6900 });
  const focusX = 'battle.camera.getFocusCore().x - hero.x';
  await page.keyboard.press('KeyY');
  await page.mouse.move(639, 100);
  await player.playUntil(`${focusX} > 500`, 3);
  await page.mouse.move(320, 100);
  await page.keyboard.press('KeyY');
  await player.playUntil(`${focusX} < 50`, 3);
  await player.fightUntil('battle.overlay3d.getActiveFloatingTextCount() > 0');
  seen.push(await look());

  await player.walkTo({ x: 14000, y: 14000 });
  await player.playUntil('self.respawnSec > 0', 30);
  await player.play(1);
  await player.draw();
  await page.getByText('Respawn in').waitFor();
  seen.push(await look());
  await player.playUntil('hero.alive && self.inShopZone', 60);
  seen.push(await look());

  expect(seen.join()).toContain('Riftblade');
  expect(seen.join()).not.toMatch(/\p{Script=Han}/u);
  expect(await player.read(newestProgram)).toBe(newestAtStart);
  expect(errors).toEqual([]);
  await game.close();
});
