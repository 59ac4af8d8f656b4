/*
 * Plays a seeded 5v5 match on a clock that the script controls, has its world declare blue the
 * winner, and walks through the result. The replay is then opened from there and moved to two
 * minutes. Outside a phone, the chat log is also opened and closed by keyboard.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { walkResult } from '../ways-in.ts';

/** A won match, with all stages of its result and its replay. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    const player = new ScriptedPlayer(page);
    await visitor.open('?autostart=5v5&noworker&quality=low&seed=7');
    await player.takeTheClock();
    await player.play(150);
    await page.evaluate("battle.session.transport.host.world.declareWinner('blue', 'nexus_destroyed')");
    await player.play(0.5);
    await walkResult(visitor);

    // The scripts address `battle` by name, so the finished match must not be mistaken for the
    // replay.
    await page.evaluate('delete window.battle');
    await visitor.press('观看回放', 'Watch replay');
    await player.takeTheClock();
    // The slider counts milliseconds: 120000 is the 120 seconds that the match time must pass
    // below.
    await page.getByLabel(visitor.say('时间轴', 'Timeline')).fill('120000');
    await page.getByLabel(visitor.say('时间轴', 'Timeline')).blur();
    await player.playUntil('battle.session.getMatchTimeSec() > 120', 5);
    await player.play(2);
    await player.draw();
    await visitor.stop('replay');
    if (visitor.isPhone) return;
    await page.keyboard.press('Enter');
    await page.getByRole('log').waitFor({ state: 'attached' });
    await page.keyboard.press('Escape');
    await page.getByRole('log').waitFor({ state: 'detached' });
  },
};
