/*
 * Plays ten battles in one page and then looks for what they left in memory. Weak references to
 * the battle clients are gathered in the page itself, as they must not keep the clients alive.
 */
import { expect, test } from 'vitest';
import { openGame } from '../../tools/scene/game-page.ts';

test('ten battles in a row, left for the lobby or played again, leave nothing behind', async () => {
  const game = await openGame({ path: '?autostart=1v1&quality=low&seed=2', width: 480, height: 270 });
  const { page, errors } = game;
  const press = (name: RegExp) => page.getByRole('button', { name }).last().click();
  await page.evaluate('window.past = []');
  for (let battle = 0; battle < 10; battle++) {
    await page.waitForFunction('window.battle?.running');
    await page.evaluate('past.push(new WeakRef(battle)); battle.sendCommand({ type: 17, vote: 1 });');
    await press(/直达玉册|跳过直接看战绩/);
    // The first battle is followed directly by another; the later ones lead to the lobby, from
    // which battles 1 to 8 start the next.
    await press(battle === 0 ? /再来一局/ : /返回大厅/);
    if (battle > 0 && battle < 9)
      for (const step of [/开始对战/, /问道台/, /开始匹配/, /确认出战/, /^锁定$/]) await press(step);
  }
  await page.getByRole('button', { name: /开始对战/ }).waitFor();
  const inspector = await page.context().newCDPSession(page);
  // A weak reference is emptied only by a collection, so one is forced before the check.
  await inspector.send('HeapProfiler.collectGarbage');
  expect(await page.evaluate('past.map((client) => Boolean(client.deref()))')).not.toContain(true);
  expect(page.workers()).toHaveLength(0);
  expect(errors).toEqual([]);
  await game.close();
});
