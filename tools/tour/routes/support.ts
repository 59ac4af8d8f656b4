/*
 * Plays a support in a 5v5 battle whose time the route advances itself. Each action on the page is
 * followed by playUntil, which checks its effect in the state of the battle and not just in the
 * window. The bag comes first, then the doctrine of the waves, then the scoreboard, and each
 * window is opened and used on its own.
 */
import { BUY, ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

const DOCTRINE = 'battle.getHudSnapshot().minionDoctrine';

/** A support at the fountain: buying, selling and undoing, commanding the waves, and muting a teammate. */
export const route: Route = {
  only: 'desktop',
  async walk(visitor) {
    const { page } = visitor;
    const player = new ScriptedPlayer(page);
    // Slots count from zero. The locator is looked up again at each use, so it still fits after
    // the bag has changed.
    const bagSlot = (index: number) => page.getByRole('dialog').locator('footer button').nth(index);
    await visitor.open('?autostart=5v5&noworker&quality=low&seed=7&hero=orik');
    await player.takeTheClock();
    await player.play(6);

    await page.keyboard.press('KeyP');
    await visitor.press(BUY);
    await player.playUntil('self.items[0] > 0', 1);
    await player.play(0.3);
    await bagSlot(0).dragTo(bagSlot(3));
    // Both conditions are needed: the item must have left slot 0 and arrived in slot 3, not been
    // copied.
    await player.playUntil('self.items[0] === 0 && self.items[3] > 0', 1);
    await player.play(0.3);
    await bagSlot(3).click();
    await visitor.press(/^出售/, /^Sell/);
    await player.playUntil('self.items[3] === 0', 1);
    await player.play(0.3);
    await visitor.press('撤销', 'Undo');
    // Undoing the sale returns the item to slot 3, where it was sold, and not to the first free
    // slot.
    await player.playUntil('self.items[3] > 0', 1);
    await player.draw();
    await visitor.stop('undone');
    await page.keyboard.press('KeyP');

    await page.keyboard.press('KeyO');
    await visitor.see('保存本路阵容', 'Save lane');
    await visitor.press('增加数量', 'Increase count');
    await visitor.press('选用出战', /^Select$/);
    await visitor.press('保存本路阵容', 'Save lane');
    // A running cooldown of the middle lane shows that the battle has accepted the saved scheme.
    await player.playUntil(`${DOCTRINE}.laneSchemeCooldownRemainSec.mid > 0`, 1);
    await visitor.press('强化 破坚', 'Upgrade Attack');
    await player.playUntil(`${DOCTRINE}.units.melee.stats.attack === 1`, 1);
    await visitor.stop('doctrine');
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });

    await visitor.press(/^战绩$/, /^Board$/);
    await visitor.press('屏蔽信号', 'Mute Ping');
    // The button must be in its pressed state, since its name alone would match before the press
    // as well.
    await page.getByRole('button', { name: visitor.say('屏蔽信号', 'Mute Ping'), pressed: true }).waitFor();
    await visitor.stop('muted');
  },
};
