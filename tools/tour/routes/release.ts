import type { Route } from '../route.ts';

/** The start of the game when no release can be downloaded, and the links to the other clients. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    visitor.expectFailure(/asset-manifest/);
    await page.clock.install();
    await page.clock.pauseAt(Date.now() + 1000);
    await page.route('**/asset-manifest.json', (request) => request.abort(), { times: 1 });
    await visitor.open();
    await visitor.see('本次更新未完成', 'Update incomplete');
    await visitor.stop('update-incomplete');
    await page.clock.resume();
    await visitor.press('客户端', 'Apps');
    await visitor.see('Windows 64 位桌面端', 'Windows 64-bit');
    await visitor.stop('native-clients');
    await visitor.press('扫码进微信小游戏', 'WeChat Mini Game');
    await visitor.stop('mini-game');
  },
};
