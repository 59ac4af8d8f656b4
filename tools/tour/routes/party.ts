/*
 * Begins with one guest, who opens a custom room and the ranked screens, and then brings in a
 * second one to form a party. The two pages take turns: the leader's recruiting message reaches
 * the mate's chat, the mate joins and gets ready, and only then does the leader search. Before the
 * real queue, the leader tries two modes that raise questions because of the party.
 */
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/** Signed in: custom rooms and the ranked screen, then a party of two that chats and queues for a draft. */
export const route: Route = {
  async walk(visitor) {
    await enterAsGuest(visitor);
    await visitor.page.locator('[data-hero-loaded="true"]').waitFor();
    // Holds only while the visitor is alone, which is why the companion is created at the end of
    // this walk.
    await visitor.see('1 位真人在线', '1 real player online');
    await visitor.stop('lobby');
    await visitor.press('更多', 'More');
    await visitor.press('自定义房间', 'Custom rooms');
    await visitor.see('加入房间', 'Join room');
    await visitor.press('创建房间', 'Create room');
    await visitor.see('蓝方阵营', 'Blue Team');
    await visitor.press('打野', 'Jungle');
    await visitor.stop('custom-room');
    await visitor.press('关闭', 'Close');
    await visitor.see('自定义房间中', 'In a room');
    // The closed window left the visitor in the room. It is reopened and left here, so that the
    // ranked part starts without a room.
    await visitor.press('组队开黑', /^Party/);
    await visitor.press('离开房间', 'Leave');
    await visitor.press('关闭', 'Close');

    await visitor.press('问道排位', 'Ranked');
    await visitor.see('进入排位', 'Play ranked');
    await visitor.page.locator('[data-hero-loaded="true"]').waitFor();
    await visitor.stop('ranked-hall');
    await visitor.press('境界', 'Ranks');
    await visitor.stop('realms');
    await visitor.press('规则', 'Rules');
    await visitor.stop('ladder-rules');
    await visitor.press('关闭', 'Close');
    await visitor.press('进入排位', 'Play ranked');
    await queueTogether(visitor, await visitor.companion());
  },
};

async function queueTogether(leader: Visitor, mate: Visitor): Promise<void> {
  await enterAsGuest(mate);
  await mate.press('打开聊天', 'Open chat');
  await mate.see('此处尚无人传音', 'Nothing has been said');
  // The mate is already on the recruiting tab when the leader posts, so the invitation has to
  // arrive while the chat is open.
  await mate.press('招募', 'Recruit');
  await leader.press('发布招募', 'Recruit');
  await mate.see('一键入队', 'Join Party');
  await mate.stop('chat');
  await mate.press('一键入队', 'Join Party');
  await mate.page.getByRole('dialog').waitFor({ state: 'detached' });
  // The leader's button to find a match is awaited only after the mate is ready.
  await mate.press('准备就绪', /^Ready$/);
  await leader.see('开始匹配', 'Find match');
  await leader.press('闭麦', /^Off$/);
  await leader.see('语音已关', 'Voice off');
  await leader.stop('room');
  await leader.press('仅收听', 'Listening');
  await leader.press('关闭语音设置', 'Close voice settings');
  await leader.press('离开队伍', 'Leave the party');
  await leader.see('道友将留在房间', 'The others stay');
  await leader.stop('leaving');
  // Cancelling keeps the party together; the count of 2/5 in the lobby confirms it.
  await leader.press('取消', 'Cancel');
  await leader.press('返回', 'Back');
  await leader.see('组队中 2/5', 'In party 2/5');
  await leader.stop('lobby-in-party');
  await leader.press('开始对战', /^Play$/);
  await leader.press('开始匹配', /^Start$/);
  await leader.see('有人在等你', 'Others are waiting');
  await leader.stop('mates-question');
  // Closes only the question. The mode window below it stays open, and the duel is chosen there.
  await leader.press('关闭', 'Close');
  await leader.press('问道台', 'Solo Duel');
  await leader.press('开始匹配', /^Start$/);
  await leader.see('想与道友对决', 'To fight your friends');
  await leader.stop('duel-question');
  // Two windows are open, the question and the mode window, so Close is pressed twice.
  await leader.press('关闭', 'Close');
  await leader.press('关闭', 'Close');
  await leader.press('组队开黑', /^Party/);
  await leader.press('开始匹配', 'Find match');
  await leader.see('取消匹配', /^Cancel$/);
  await leader.stop('queue');
  for (const each of [leader, mate]) await each.press('确认出战', 'Accept');
  await leader.see('预选意向英雄', 'Declare your hero');
  await leader.stop('draft');
}
