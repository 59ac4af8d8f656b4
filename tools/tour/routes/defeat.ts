/*
 * Opens the pause menu of a seeded 5v5 match, visits the settings tabs, resumes, and then ends the
 * match with a win for red, so that walkResult can go through the result.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { walkResult } from '../ways-in.ts';

/** A lost match, from the settings during the match to the scorecard. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    const player = new ScriptedPlayer(page);
    await visitor.open('?autostart=5v5&noworker&quality=low&seed=7');
    await player.takeTheClock();
    if (visitor.isPhone) await visitor.press('设置与暂停', 'Settings & Pause');
    else await page.keyboard.press('Escape');
    await visitor.stop('pause');
    await visitor.press('画质与音效', /Settings/);
    // The English label gives the stop its name in lower case: Battle becomes settings-battle.
    for (const [zh, en] of TABS) {
      await visitor.press(zh, en);
      await visitor.stop(`settings-${en.toLowerCase()}`);
    }
    await visitor.press('关闭', 'Close');
    await visitor.press('继续征战', 'Resume');
    await player.play(90);
    // Ends the match at once in the host's world; the half second played next comes before the
    // result is walked.
    await page.evaluate("battle.session.transport.host.world.declareWinner('red', 'nexus_destroyed')");
    await player.play(0.5);
    await walkResult(visitor);
  },
};

const TABS = [
  ['战斗', 'Battle'],
  ['操作', 'Controls'],
  ['声音', 'Audio'],
] as const;
