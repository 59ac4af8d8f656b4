import assert from 'node:assert/strict';
import type { Route } from '../route.ts';
import { enterOffline, lockIn, startMode } from '../ways-in.ts';

/** From the hub into running matches, and what a phone says in them. */
export const route: Route = {
  only: 'phone',
  async walk(visitor) {
    visitor.expectFailure(/404 for .*manifest\.json/);
    await enterOffline(visitor);
    await startMode(visitor, '英雄练习', 'Hero Practice');
    await visitor.press('莱拉', 'Lyra');
    await visitor.press('进入测试', 'Begin practice');
    await visitor.page.waitForFunction('window.battle?.getHudSnapshot() && battle.running');
    assert.match(await visitor.page.evaluate<string>('JSON.stringify(battle.getHudSnapshot())'), /lyra/);
    await visitor.stop('training');

    await enterOffline(visitor);
    await startMode(visitor, '大乱斗', 'ARAM');
    await lockIn(visitor);
    await visitor.press('快捷聊天', 'Quick Chat');
    await visitor.stop('quick-chat');
    await visitor.press('表情轮盘', 'Emotes');
    await visitor.stop('emotes');
  },
};
