/*
 * Walks a seeded 5v5 match from the loading screen to the player's death, stopping at each window
 * on the way. Once takeTheClock has run, play and playUntil move the match on, and draw comes
 * before the stops that show the battle itself. Phones use thumbs where desktops use keys.
 */
import type { Page } from 'playwright-core';
import { BUY, ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';

/** A match against bots: the loading screen, all windows of a player, and a death. */
export const route: Route = {
  async walk(visitor) {
    const { page, isPhone } = visitor;
    const player = new ScriptedPlayer(page);
    await visitor.open('?autostart=5v5&hero=lyra&noworker&quality=low&seed=7');
    await page.getByRole('progressbar').waitFor();
    await visitor.stop('loading');
    await player.takeTheClock();
    await player.play(8);
    await player.draw();
    await visitor.stop('fountain');

    // This is false on a desktop, so the same value later chooses between touch and keys or mouse.
    const thumbs = isPhone && (await Thumbs.on(page));
    await (thumbs ? thumbs.tap('shopBtn') : page.keyboard.press('KeyP'));
    await player.play(0.3);
    for (const [zh, en] of SHELVES) {
      await visitor.press(zh, en);
      await visitor.stop(`shop-${en}`);
    }
    // Only phones rearrange the bag: the pill just bought is dragged from slot 0, and an item in
    // slot 3 proves that the drop worked.
    if (thumbs) {
      await visitor.press(/回春丹/, /Vitality Pill/);
      await player.press(BUY);
      await dragFirstItem(page, thumbs);
      await player.playUntil('self.items[3]', 2);
    }
    await page.keyboard.press('Escape');

    await visitor.press('功法', 'Skills');
    await visitor.see('连招', 'Combos');
    await visitor.stop('codex');
    await page.keyboard.press('Escape');
    await (thumbs ? thumbs.tap('scoreboardBtn') : page.getByTitle('[Tab]').click());
    await player.play(0.3);
    await visitor.stop('board');
    await visitor.press('关闭', 'Close');

    await player.playUntil('battle.session.getMatchTimeSec() > 30', 20);
    // The hero is carried to the red fountain and left there until it is no longer alive.
    await player.carryTo(await player.read('battle.mapScene.riftMap.fountain.red'));
    await player.playUntil('!hero.alive', 20);
    await player.play(1);
    await player.draw();
    await visitor.stop('death');
    if (isPhone) await visitor.press('设置与暂停', 'Settings & Pause');
    else await page.keyboard.press('Escape');
    await visitor.stop('menu');
  },
};

async function dragFirstItem(page: Page, thumbs: Thumbs): Promise<void> {
  const [from, to] = await Promise.all(
    [0, 3].map(async (slot) => (await page.locator(`[data-bag-slot="${slot}"]`).boundingBox())!),
  );
  const { x, y, width, height } = from!;
  // The last argument is an offset from the start, not a position. With left edges at 100 and 280
  // the thumb moves 180 to the right; the zero for y relies on both slots being in one row.
  await thumbs.hold(1, { x: x + width / 2, y: y + height / 2 }, { x: to!.x - x, y: 0 });
  await thumbs.lift(1);
}

/**
 * The English word also names the stop, as in shop-Rec.
 */
const SHELVES = [
  ['推荐', 'Rec'],
  ['消耗', 'Items'],
] as const;
