/*
 * Plays a seeded match and photographs its shop, doctrine panel and scoreboard; desktops also show
 * the skill tooltip, the chat and a later fight. The local stop helper draws the battle before
 * each picture, so that the scene behind a panel is current. The desktop part must finish its
 * typing and clicks before the scoreboard opens.
 */
import { BUY, RANK_UP, ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** The frame of a crowded battle, and the panels that open over it. */
export const route: Route = {
  async walk(visitor) {
    const { page, isPhone } = visitor;
    const player = new ScriptedPlayer(page);
    const stop = async (name: string): Promise<void> => {
      await player.draw();
      await visitor.stop(name);
    };
    await visitor.open(`?autostart=${isPhone ? '5v5' : '10v10'}&noworker&quality=low&seed=7`);
    await player.takeTheClock();
    await player.play(6);

    // Calling the handler opens the shop in the same way on phones and desktops.
    await page.evaluate('battle.mobileUiHandlers.onOpenShop()');
    await visitor.press(BUY);
    await player.play(0.5);
    // Counting starts at 0, so this is the eighth item in the dialog.
    await visitor.pressOn(page.getByRole('dialog').getByRole('listitem').nth(7));
    await stop('shop');
    await visitor.press(/^全部/, 'All');
    await visitor.press('列表', 'List');
    await stop('shop-list');
    await visitor.press('关闭', 'Close');
    await visitor.press(/司阵/, /Doctrine|Wave/);
    await visitor.see(/^(本路已选出战|已出战)/, /^Active/);
    await stop('doctrine');
    await visitor.press('关闭', 'Close');

    if (!isPhone) {
      await page.keyboard.press('KeyC');
      await page.getByRole('button', { name: /^(技能|Skill) Q/ }).hover();
      await page.getByRole('tooltip').waitFor();
      await stop('fountain');
      await page.keyboard.press('KeyC');
      await player.press(RANK_UP);
      await player.play(125);
      // The first Enter opens the chat line, and the second sends what was typed.
      await page.keyboard.press('Enter');
      await page.keyboard.type('go mid');
      await page.keyboard.press('Enter');
      await player.play(0.5);
      // Clicks 20 pixels above the centre: at 1280 by 720 that is 640, 340.
      await page.mouse.click(page.viewportSize()!.width / 2, page.viewportSize()!.height / 2 - 20);
      await stop('fight');
    }
    await page.evaluate('battle.mobileUiHandlers.onToggleScoreboard()');
    await stop('scoreboard');
    await visitor.press('经济', 'Gold');
    await stop('scoreboard-gold');
  },
};
