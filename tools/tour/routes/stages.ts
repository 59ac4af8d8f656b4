/*
 * Plays three kinds of trial one after the other: a stage that is won, a floor of the tower, and a
 * daily boss that is lost. Each fight gets its own ArenaPlayer, which is created after the press
 * that starts the fight. A won fight ends in a result that leaveResult closes, and only then can
 * the next tab be chosen. The first stage also loses and regains its graphics context on the way.
 */
import { ASLEEP_MS } from '#ui/controls/use-recent-change';
import { ArenaPlayer } from '../arena-player.ts';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/**
 * Signed in: the first stage from its selection to the confirmed reward, a floor of the tower with its
 * blessings, and a boss.
 */
export const route: Route = {
  async walk(visitor) {
    await visitor.drawLess();
    await enterAsGuest(visitor);
    await visitor.press('渡劫闯关', 'Trials');
    await visitor.see('120/180');
    await visitor.stop('hub');

    await visitor.pressOn(visitor.page.locator('article footer button:visible').first());
    let player = await ArenaPlayer.enter(visitor);
    await visitor.press('补给', 'Shop');
    await visitor.press('购买', 'Buy');
    await player.wait(0.2);
    await player.stop('shop');
    await visitor.press('关闭', 'Close');
    await player.stepAside();
    await player.wait(1);
    await player.stop('arena');
    const context = 'arena.view.renderer.renderer.getContext()';
    // The extension is kept on the window because restoring must go through it as well, and the
    // later call runs as a separate script.
    await visitor.page.evaluate(
      `window.graphicsDriver = ${context}.getExtension('WEBGL_lose_context'), graphicsDriver.loseContext()`,
    );
    await visitor.see('画面中断', 'The picture was lost');
    await visitor.page.evaluate('graphicsDriver.restoreContext()');
    // The fight continues only after the alert about the lost picture is gone.
    await visitor.page.getByRole('alert').waitFor({ state: 'detached' });
    await player.fight();
    await visitor.see('首通 +120', 'First clear +120');
    await visitor.see('首次失误', 'First mistake');
    await visitor.stop('result');
    await leaveResult(visitor);

    await visitor.press('英雄试炼', 'Mastery');
    await visitor.stop('trials');
    await visitor.press('镇妖塔', 'Tower');
    await visitor.press('强化', 'Enhanced');
    await visitor.press('登塔', 'Climb');
    await (await ArenaPlayer.enter(visitor)).fight();
    await visitor.see('择一祝福', 'Take a blessing');
    await visitor.stop('blessing');
    await leaveResult(visitor);
    await visitor.stop('tower');

    await visitor.press('每日秘境', 'Daily');
    await visitor.press('进入秘境', 'Enter');
    player = await ArenaPlayer.enter(visitor);
    // Waits for a telegraph that has already run for more than 0.7, so that the picture shows a
    // boss in the middle of an attack.
    await player.wait(30, 'arena.run.telegraphs.some(({ elapsed }) => elapsed > 0.7)');
    await player.stop('boss');
    // The route gives no orders here, unlike in the other fights, and expects the defeat that
    // follows.
    await player.wait(200);
    await visitor.see('惜败', 'Defeat');
    await visitor.see('无消耗重练', 'Free practice');
    await visitor.stop('defeat');
  },
};

/** At first, a result takes no press, because that was meant for the fight. */
async function leaveResult(visitor: Visitor): Promise<void> {
  // The pause uses the constant of the interface itself, so it stays long enough if that value
  // changes.
  await visitor.page.waitForTimeout(ASLEEP_MS);
  await visitor.press('继续', 'Continue');
}
