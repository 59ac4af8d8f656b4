/*
 * Drives two visitors through a custom room into a 1v1 battle and on to its result. They enter in
 * parallel, but from then on the steps alternate between their pages, because each one changes
 * what the other player may do next. The room code is carried from the host's page to the rival's
 * by the route itself. Movement is checked on the server's arena, not on the pages, and the
 * surrender comes after both heroes have moved.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { arenaOf } from '#server/battles/arena';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest, giveUp } from '../ways-in.ts';

/**
 * Two players with separate browsers meet in a room and play a duel on the server. One surrenders, and both
 * see the end.
 */
export const route: Route = {
  only: 'desktop',
  async walk(host) {
    const rival = await host.companion();
    const both = [host, rival];
    await Promise.all(both.map(enterRooms));
    await host.page.getByLabel(host.say('地图', 'Map')).selectOption('1v1');
    await host.press('创建房间', 'Create room');
    const code = await host.page.getByText(host.say(/房间号 \w+/, /Room code \w+/)).textContent();
    // The pattern takes the word after 号 or code and a space, so "Room code AB12" yields AB12.
    await rival.page.getByRole('textbox').fill(/(?:号|code) (\w+)/.exec(code!)![1]!);
    await rival.press('加入房间', 'Join room');
    await rival.see('离开房间', 'Leave');
    await rival.press('关闭', 'Close');
    await rival.press('开始对战', /^Play$/);
    await rival.press('开始匹配', /^Start$/);
    await rival.see('有人在等你', 'Others are waiting');
    await rival.stop('question');
    await rival.press('返回房间', 'Back to the room');
    // Pressed before the rival is ready, so the host gets a message instead of a battle. The same
    // button is pressed again after the rival is ready and the swap is settled.
    await host.press('开始对局', 'Start match');
    await host.see('还有人未准备', "Some players aren't ready");
    await host.stop('late');
    await host.press('取消', 'Cancel');
    await rival.press('准备就绪', /^Ready$/);
    await host.press('申请换边', 'Ask to swap');
    await host.see('取消换边', 'Cancel swap');
    await host.stop('room');
    // The Chinese pattern is anchored because 申请换边 also contains 换边. Once the rival agrees, the
    // host's button goes back from cancelling to asking.
    await rival.press(/^换边/, 'Swap sides');
    await host.see('申请换边', 'Ask to swap');
    await host.press('开始对局', 'Start match');

    await Promise.all(both.map(({ page }) => page.waitForFunction('window.battle?.running')));
    // The first running battle is this one as long as the server runs no other.
    const { players } = arenaOf(host.server.server).running[0]!;
    const homes = players.map(({ hero }) => hero.x);
    // Repeats the order until both heroes are at least 200 away from their starting x; a hero who
    // went from 1000 to 1150 keeps the loop going. Distance along y does not count.
    while (players.some(({ hero }, index) => Math.abs(hero.x - homes[index]!) < 200)) {
      for (const { page } of both) await page.mouse.click(800, 200, { button: 'right' });
      await sleep(200);
    }
    await host.stop('battle');
    await giveUp(host);
    await host.see('虽败犹荣', 'DEFEAT');
    await rival.see('点击屏幕继续', 'anywhere to continue');
    await rival.stop('won');
  },
};

async function enterRooms(visitor: Visitor): Promise<void> {
  await visitor.drawLess();
  await enterAsGuest(visitor);
  await visitor.press('更多', 'More');
  await visitor.press('自定义房间', 'Custom rooms');
}
