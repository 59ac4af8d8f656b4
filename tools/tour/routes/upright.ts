import type { Route } from '../route.ts';

/** A phone in portrait orientation asks the player to rotate it, or rotates the app instead. */
export const route: Route = {
  only: 'phone',
  async walk(visitor) {
    const { page } = visitor;
    const across = page.viewportSize()!;
    const [short, long] = [across.width, across.height].sort((a, b) => a - b) as [number, number];
    await page.setViewportSize({ width: long, height: short });
    await visitor.open();
    await visitor.press('离线进入', 'Play offline');
    await page.setViewportSize({ width: short, height: long });
    await visitor.see('检测到竖屏显示', 'PORTRAIT DETECTED');
    await visitor.stop('prompt');
    await visitor.press('强制横置画面', 'Force Rotate View');
    await page.locator('[data-turned="true"]').waitFor();
    await visitor.stop('turned');
  },
};
