/*
 * Lets a 5v5 battle run for a while, forces a kill and then writes to the team, with a picture of
 * what the bots say each time. Phone and desktop differ only in how the message is entered.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** Bots of the player's team praise the first kill and reply to a message. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=5v5&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    await player.play(60);
    // A single hit of 100,000 true damage kills at once, so the route need not wait for a fight.
    await player.read(`(() => {
      const [killer, victim] = ['blue', 'red'].map((side) => world.heroes.findLast(({ team }) => team === side));
      world.dealDamage({ source: killer, target: victim, amount: 1e5, damageType: 'true' });
    })()`);
    await player.play(1);
    await player.draw();
    await visitor.stop('cheer');
    const words = visitor.say('集合', 'group up');
    if (visitor.isPhone) {
      await page.evaluate('battle.mobileUiHandlers.onToggleQuickChat()');
      await visitor.stop('quick-chat');
      await page.getByRole('textbox').fill(words);
      await visitor.press('发送', 'Send');
    } else {
      await page.keyboard.press('Enter');
      await page.keyboard.type(words);
      await page.keyboard.press('Enter');
    }
    // This waits in real time instead of advancing the battle with play.
    await page.waitForTimeout(3000);
    await player.draw();
    await visitor.stop('answer');
  },
};
