import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** A kill by the player's team that is more than an ordinary one. */
const IS_PRAISED = `({ killerTeam, kind = 'kill', isFirstBlood, multiKill }) =>
  killerTeam === 'blue' && (kind !== 'kill' || isFirstBlood || multiKill > 1)`;

/** Bots of the player's team praise an outstanding kill and reply to a message. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=5v5&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    await player.playUntil(`battle.getHudSnapshot().killFeed.some(${IS_PRAISED})`, 900);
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
    await page.waitForTimeout(3000);
    await player.draw();
    await visitor.stop('answer');
  },
};
