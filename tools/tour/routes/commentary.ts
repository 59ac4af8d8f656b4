import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** The casters' welcome in the subtitle of a watched match, and their answer to a viewer. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=spectate&noworker&quality=low&seed=7');
    await page.getByText(/^(玄霄|灵汐|墨渊|Xuanxiao|Lingxi|Moyuan):$/).waitFor({ timeout: 100_000 });
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    await player.play(13);
    await player.draw();
    await visitor.stop('welcome');

    await page.keyboard.press('Enter');
    await player.press(/^(谁能赢？|Who wins\?)$/);
    await player.draw();
    await visitor.stop('question');
  },
};
