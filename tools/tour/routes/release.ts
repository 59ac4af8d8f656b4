import type { Route } from '../route.ts';

/** A player returns without a network, cannot update the game, and is warned before deleting it. Then, the links to the other clients. */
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
    await visitor.see('本次更新未完成', 'Update incomplete');
    await visitor.stop('update-incomplete');
    await page.clock.resume();
    await visitor.press('换区', 'Change region');
    await visitor.press('清理缓存', 'Clear Cache');
    await visitor.see('仍要清理', 'Clear anyway');
    await visitor.stop('clear-offline');
    await visitor.press('取消', 'Cancel');
    await page.keyboard.press('Escape');
    await page.context().setOffline(false);
    await visitor.press('客户端', 'Apps');
    await visitor.see('Windows 64 位桌面端', 'Windows 64-bit');
    await visitor.stop('native-clients');
    await visitor.press('扫码进微信小游戏', 'WeChat Mini Game');
    await visitor.stop('mini-game');
  },
};
