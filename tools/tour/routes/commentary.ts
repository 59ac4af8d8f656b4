import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

const CASTER = /^(玄霄|灵汐|墨渊|Xuanxiao|Lingxi|Moyuan):$/;

/** The casters' greeting in the subtitles of a watched match, and their reply to a viewer. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=spectate&noworker&quality=low&seed=7');
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    // The casters join after the match has started.
    for (let tries = 0; tries < 20 && !(await page.getByText(CASTER).isVisible()); tries++) {
      await player.play(0.4);
      await page.waitForTimeout(500);
    }
    await player.draw();
    await visitor.stop('welcome');

    await page.keyboard.press('Enter');
    await player.press(/^(谁能赢？|Who wins\?)$/);
    await page.getByText(/^(墨渊|Moyuan):$/).waitFor();
    await player.draw();
    await visitor.stop('question');
  },
};
