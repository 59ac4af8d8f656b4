import type { Route } from '../route.ts';

/**
 * On a phone that is turned upright, the player is asked to turn it back, or can rotate the app instead. A match
 * against bots waits meanwhile.
 */
export const route: Route = {
  only: 'phone',
  async walk(visitor) {
    const { page } = visitor;
    const across = page.viewportSize()!;
    const [short, long] = [across.width, across.height].sort((a, b) => a - b) as [number, number];
    const turn = (isUpright: boolean) =>
      page.setViewportSize(isUpright ? { width: short, height: long } : { width: long, height: short });
    await turn(false);
    await visitor.open();
    await visitor.press('离线进入', 'Play offline');
    await turn(true);
    await visitor.see('检测到竖屏显示', 'PORTRAIT DETECTED');
    await visitor.stop('prompt');
    await visitor.press('强制横置画面', 'Force Rotate View');
    await page.locator('[data-turned="true"]').waitFor();
    await visitor.stop('turned');

    await turn(false);
    await visitor.open('?autostart=1v1&tier=novice&quality=low');
    await page.waitForFunction('window.battle?.getHudSnapshot() && battle.running');
    await turn(true);
    await visitor.see('检测到竖屏显示', 'PORTRAIT DETECTED');
    await turn(false);
    await visitor.see('战局暂歇', 'BATTLE PAUSED');
    await visitor.stop('match-waited');
  },
};
