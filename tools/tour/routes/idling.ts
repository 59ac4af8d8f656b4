import type { Route } from '../route.ts';

/**
 * A player writes to the team, then gives no orders, gets a warning, and takes the hero back from the bot.
 */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=3v3&seed=4');
    await page.waitForFunction('window.battle?.getHudSnapshot() && battle.running');
    if (visitor.isPhone) {
      await page.evaluate("battle.sendChat('team', 'gg'); battle.mobileUiHandlers.onToggleQuickChat()");
      await visitor.see('gg');
      await visitor.stop('quick-chat');
      await visitor.press('速速撤退', 'Get out');
      await visitor.see('收到，立即后撤', 'Got it, backing off');
      // A picture may take so long that the bot would take over without being seen.
      await page.evaluate('battle.session.transport.setPaused(true)');
      await visitor.stop('answered');
      await page.evaluate('battle.session.transport.setPaused(false)');
    }

    await page.evaluate('battle.session.transport.setPlaybackRate(4)');
    await visitor.see('即将由 AI 托管', 'Autopilot soon');
    await page.evaluate('battle.session.transport.setPaused(true)');
    await visitor.stop('warned');
    await page.evaluate('battle.session.transport.setPaused(false)');
    await visitor.see('AI 托管中', /^AI TAKEOVER$/);
    await visitor.stop('taken-over');
    await visitor.press('立即接管', 'Resume');
    await page
      .getByText(visitor.say('任意操作或点击接管', 'Act or click to resume'))
      .waitFor({ state: 'detached' });
  },
};
