/*
 * Breaks parts of the browser or the network and checks that the player gets a message or can play
 * on. Faults are either scripts that run before the page's own, or routes that abort or replace
 * requests. Each test puts its page into the shared `game`, on which the helpers act and which is
 * closed afterwards. So a test must open its page before it uses a helper.
 */
import { afterEach, expect, test } from 'vitest';
import { type GamePage, openGame } from '../../tools/scene/game-page.ts';

let game: GamePage;

afterEach(() => game.close());

async function openBattle(beforeScripts: string) {
  game = await openGame({ path: '?autostart=1v1&quality=low', width: 480, height: 270, beforeScripts });
  return game.page;
}

/**
 * Waits for the match time to pass half a second, which shows that the simulation advances and not
 * merely that a battle exists.
 */
const matchRuns = () => game.page.waitForFunction('window.battle?.session.getMatchTimeSec() > 0.5');
const see = (text: string) => game.page.getByText(text).first().waitFor();
const press = (name: string) => game.page.getByRole('button', { name }).click();

test('without WebGL the player gets a message and can return to the lobby', async () => {
  // Other kinds of context still work, so only the drawing of the battlefield fails.
  await openBattle(`const getContext = HTMLCanvasElement.prototype.getContext;
    HTMLCanvasElement.prototype.getContext = function (kind, ...rest) {
      return kind.startsWith('webgl') ? null : getContext.call(this, kind, ...rest);
    };`);
  await see('无法绘制战场');
  await press('返回大厅');
  await game.page.waitForFunction('!window.battle');
});

test('with damaged settings and a worker that fails before its welcome, the match runs on the page; it pauses while graphics are lost', async () => {
  // The settings hold text where numbers belong and a tiny frame rate. The worker is ended at the
  // moment it should start, so it never answers.
  const page =
    await openBattle(`localStorage.vantor_rift_client_settings_v1 = '{"cameraHeight":"x","cameraSensitivity":"a","fpsCap":1e-9}';
    const post = Worker.prototype.postMessage;
    Worker.prototype.postMessage = function (message, ...rest) {
      if (message.t === 'start') this.terminate();
      else post.call(this, message, ...rest);
    };`);
  await matchRuns();
  // If the damaged settings turned the camera's position into NaN, this comparison would fail.
  expect(await page.evaluate('battle.camera.getFocusCore().x')).toBeGreaterThan(0);

  // The extension object is kept in `window.driver`, because the same object must restore the
  // context later.
  await page.evaluate(
    "window.driver = battle.renderer.renderer.getContext().getExtension('WEBGL_lose_context'); driver.loseContext()",
  );
  await see('画面中断');
  const haltedAt = await page.evaluate<number>('battle.session.getLastServerTick()');
  await page.waitForTimeout(500);
  // Half a second without a new tick shows that the match itself pauses, not just the picture.
  expect(await page.evaluate('battle.session.getLastServerTick()')).toBe(haltedAt);
  await press('返回大厅');
  await see('本局将不作结算');
  // The context returns while the question about leaving is open, and the ticks must then go
  // beyond the halted one.
  await page.evaluate('driver.restoreContext()');
  await page.waitForFunction(`battle.session.getLastServerTick() > ${haltedAt}`);
});

test('a worker that fails during its match is noticed, and the match goes on from there', async () => {
  const page = await openBattle('');
  await matchRuns();
  await page.waitForFunction('battle.session.getMatchTimeSec() > 6');
  await page.evaluate('battle.session.transport.worker.terminate()');
  await see('对局意外中止');
  await press('重返战场');
  await matchRuns();
  // The crash came after second 6. A little may be lost, but a match begun anew would be far below
  // 5.
  expect(await page.evaluate('battle.session.getMatchTimeSec()')).toBeGreaterThanOrEqual(5);
});

// Columns: a name for the title, the script to block, the expected words, and the button that
// leads there, empty if the start itself fails.
test.each([
  ['the app', /index-.*\.js$/, '游戏未能载入', ''],
  ['a screen', /connected-lobby-.*\.js$/, '此界面未能载入', '离线进入'],
])('when the script of %s cannot be fetched, the page says so', async (_, script, words, wayThere) => {
  // A service worker would serve the script from its cache.
  game = await openGame({ beforeScripts: 'delete Navigator.prototype.serviceWorker' });
  // The page has loaded once already, so the block takes effect with the reload.
  await game.page.route(script, (route) => route.abort());
  await game.page.reload();
  if (wayThere) await press(wayThere);
  await see(words);
});

test('a short interruption of the network only delays a window, its styles and its pictures', async () => {
  game = await openGame({ beforeScripts: 'delete Navigator.prototype.serviceWorker' });
  const { page } = game;
  await press('离线进入');
  await see('开始对战');
  // The first request for each address fails and later ones pass, so a file arrives only if the
  // page asks again.
  const requested = new Set<string>();
  await page.route(/\/assets\/.*(watch-center-modal.*|\.webp)$/, (route) => {
    const url = route.request().url();
    const isFirst = !requested.has(url);
    requested.add(url);
    return isFirst ? route.abort() : route.continue();
  });
  await page.getByRole('button', { name: /观战回放/ }).click();
  await see('观战中心');
  // A picture that failed to load has a natural width of 0.
  await page.waitForFunction(`(() => {
    const pictures = [...document.querySelectorAll('[role=dialog] img')];
    return pictures.length > 3 && pictures.every(({ naturalWidth }) => naturalWidth > 0);
  })()`);
  // Compares sheets with the elements that should own one; a link left without its sheet would
  // keep the numbers apart.
  await page.waitForFunction(
    "document.styleSheets.length === document.querySelectorAll('style, link[rel=stylesheet]').length",
  );
});

test('after a long interruption, a lost screen and the lost chat open when the player asks again', async () => {
  game = await openGame({ beforeScripts: 'delete Navigator.prototype.serviceWorker' });
  await press('离线进入');
  await see('开始对战');
  const scripts = /(ranked-hall|social-chat-panel)-.*\.js$/;
  await game.page.route(scripts, (route) => route.abort());
  await press('打开聊天');
  await see('此处出了差错，请检查网络后重试');
  await press('问道排位');
  await see('此界面未能载入');
  await press('返回大厅');

  // From here the network works again. The page is not reloaded, so a failure it remembered would
  // show in the next presses.
  await game.page.unroute(scripts);
  await press('打开聊天');
  await press('关闭');
  await press('问道排位');
  await see('进入排位');
});

// The script arrives, but its body is no valid JavaScript, so the failure is one of syntax and not
// of the connection.
test('a browser that cannot run the scripts gets advice to update, not to check its connection', async () => {
  game = await openGame({
    beforeScripts: 'delete Navigator.prototype.serviceWorker; delete AbortSignal.any',
  });
  await game.page.route(/index-.*\.js$/, (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'a syntax of tomorrow' }),
  );
  await game.page.reload();
  await see('这个浏览器太旧');
});
