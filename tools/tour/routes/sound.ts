import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** Counts the sounds that the page starts. This browser has no voices, so the announcer has subtitles. */
const COUNT_NOTES = `window.notes = 0;
  const { start } = OscillatorNode.prototype;
  OscillatorNode.prototype.start = function (when) { notes++; start.call(this, when); };`;

/** The first touch enables sound, at the gate and in a battle. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await page.addInitScript(COUNT_NOTES);
    await visitor.open('');
    await page.getByRole('button').first().waitFor();
    await page.keyboard.press('KeyJ');
    await page.waitForFunction('notes > 6');

    const player = new ScriptedPlayer(page);
    await visitor.open('?autostart=1v1&noworker&quality=low&seed=7');
    await player.takeTheClock();
    await page.keyboard.press('KeyJ');
    await page.waitForFunction('battle.audio.isAudioUnlocked() && notes > 6');
    await player.play(12);
    await player.draw();
    await page.evaluate(`battle.audio.enqueueAnnouncement('thirty_seconds_to_minions', 9)`);
    await visitor.see('三十秒', 'Thirty seconds');
    await visitor.stop('subtitle');
  },
};
