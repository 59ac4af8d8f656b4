/*
 * Opens two modes on a phone, each time with the same hero, and compares the running battle with
 * what was chosen. The check reads the battle's own state in the page, because the screen alone
 * would not prove which mode was started.
 */
import assert from 'node:assert/strict';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { chooseMode, enterOffline, lockIn, startMode } from '../ways-in.ts';

/** From the mode selection into running matches: practice with a chosen hero, and a duel. */
export const route: Route = {
  only: 'phone',
  async walk(visitor) {
    await enterOffline(visitor);
    await chooseMode(visitor, '英雄练习', 'Hero Practice');
    await visitor.press('莱拉', 'Lyra');
    await visitor.press('进入测试', 'Begin practice');
    await seeMatch(visitor, 'training');

    // Entering afresh leaves the practice match behind, so the duel starts from the lobby.
    await enterOffline(visitor);
    await startMode(visitor, '问道台', 'Solo Duel');
    await visitor.press(/^莱拉$/, /^Lyra$/);
    await lockIn(visitor);
    await seeMatch(visitor, 'classic_1v1');
  },
};

async function seeMatch(visitor: Visitor, modeId: string): Promise<void> {
  const { page } = visitor;
  await page.waitForFunction('window.battle?.getHudSnapshot()?.self');
  assert.equal(await page.evaluate('battle.getHudSnapshot().modeId'), modeId);
  // Searches the whole snapshot as text, so the check does not depend on which field names the
  // hero.
  assert.match(await page.evaluate<string>('JSON.stringify(battle.getHudSnapshot())'), /lyra/);
  await visitor.stop(modeId);
}
