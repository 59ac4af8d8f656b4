/*
 * Goes through one offline match from hero choice to result, with two interruptions: a pause, and
 * a lost graphics context. After each one the walk waits until the dialog has left the page, since
 * an open dialog would still cover the battle.
 */
import type { Route } from '../route.ts';
import { enterOffline, lockIn, seeLobby, startMode, walkResult } from '../ways-in.ts';

/** From the gate into a match against bots, to its result and back, without any server. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await enterOffline(visitor);
    await startMode(visitor, '穹沙仙谷', 'Celestial Rift');
    await lockIn(visitor);
    await visitor.stop('battle');

    if (visitor.isPhone) await visitor.press('设置与暂停', 'Settings & Pause');
    else await page.keyboard.press('Escape');
    await visitor.see('继续征战', 'Resume Battle');
    await visitor.stop('pause');
    await visitor.press('查看功法与技能详情', 'View Skill Codex');
    await visitor.see('天生被动', 'Passive');
    await visitor.stop('skills');
    await visitor.press('关闭技能详情', 'Close Skill Details');
    await visitor.press('继续征战', 'Resume Battle');
    await visitor.page.getByRole('dialog').waitFor({ state: 'detached' });

    // The extension makes the browser drop the WebGL context on demand. It is kept in a global,
    // because the same object has to restore the context in a later call.
    await page.evaluate(
      "window.driver = battle.renderer.renderer.getContext().getExtension('WEBGL_lose_context'); driver.loseContext()",
    );
    await visitor.see('画面中断', 'The picture was lost');
    await visitor.stop('picture-lost');
    await page.evaluate('driver.restoreContext()');
    await page.getByRole('dialog').waitFor({ state: 'detached' });

    // Sends a vote straight to the battle. The result is expected next, so the match need not be
    // played out.
    await page.evaluate('battle.sendCommand({ type: 17, vote: 1 })');
    await walkResult(visitor);
    await visitor.press('返回大厅', 'Back to lobby');
    await seeLobby(visitor);
  },
};
