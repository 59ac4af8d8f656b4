/*
 * Shows the training controls in a match with a fixed seed, whose clock the script holds. Time
 * passes only in the stretches played here.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** The controls of the training ground, with a hero at the highest level. */
export const route: Route = {
  async walk(visitor) {
    const player = new ScriptedPlayer(visitor.page);
    await visitor.open('?autostart=training&noworker&quality=low&seed=7');
    await player.takeTheClock();
    // On a phone the controls are behind a button.
    if (visitor.isPhone) await visitor.press('训练指令', 'Practice');
    await visitor.press('满级', 'Max');
    await visitor.press(/^木桩$/, 'Dummy');
    await player.play(0.5);
    await visitor.page.keyboard.press('KeyW');
    await player.play(1);
    // Draws the current state explicitly, so that the picture shows the effect of the key press.
    await player.draw();
    await visitor.stop('drawer');
    await visitor.pressOn(visitor.page.getByTitle(/^(点击切换|Click to switch)/).first());
    await visitor.stop('spells');
  },
};
