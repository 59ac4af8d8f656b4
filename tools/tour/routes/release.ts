import type { Route } from '../route.ts';

/** A player returns without a network and cannot update the game. Then, the links to the other clients. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open();
    await page.evaluate('navigator.serviceWorker.ready');
    visitor.expectFailure(/net::ERR_/);
    await page.context().setOffline(true);
    // The screen disappears by itself after a moment.
    await page.clock.install();
    await page.clock.pauseAt(Date.now() + 1000);
    await page.reload();
    await visitor.see('本次更新未完成', "The update didn't finish");
    await visitor.stop('update-incomplete');
    await page.clock.resume();
    await page.context().setOffline(false);
    await visitor.press('客户端', 'Apps');
    await visitor.see('Windows 64 位桌面端', 'Windows 64-bit');
    await visitor.stop('native-clients');
    await visitor.press('扫码进微信小游戏', 'WeChat Mini Game');
    await visitor.stop('mini-game');
  },
};
