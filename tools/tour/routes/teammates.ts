import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** Bots of the player's team cheer a first kill, and answer a word to the team. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=5v5&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    await player.playUntil(
      'battle.getHudSnapshot().killFeed.some(({ killerTeam }) => killerTeam === "blue")',
      900,
    );
    await player.play(1);
    await player.draw();
    await visitor.stop('cheer');
    await page.keyboard.press('Enter');
    await page.keyboard.type(visitor.say('集合', 'group up'));
    await page.keyboard.press('Enter');
    await page.waitForTimeout(3000);
    await player.draw();
    await visitor.stop('answer');
  },
};
