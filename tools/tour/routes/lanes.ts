/*
 * Takes an offline visitor through a mode's draft, where a chat line is sent and the quick lines
 * are opened, then back to the lobby. From there the Play button starts a second match, which is
 * followed up to the lane choice before the bans.
 */
import type { Route } from '../route.ts';
import { enterOffline, seeLobby, startMode } from '../ways-in.ts';

/** A team's arrangements before a match: who plays which lane, and chat during the draft. */
export const route: Route = {
  async walk(visitor) {
    await enterOffline(visitor);
    await startMode(visitor, '奖励赛', 'Reward & Ranked');
    await visitor.see('分路', 'Lanes');
    await visitor.stop('draft-lanes');
    await visitor.see('预选意向英雄', 'Declare your hero');
    await visitor.press('队伍聊天', 'Team chat');
    await visitor.page.getByRole('dialog').getByRole('textbox').fill('gg');
    await visitor.press('发送', 'Send');
    // Looks in the log, not in the text box that was just filled, so the walk continues only when
    // the line has been posted.
    await visitor.page.getByRole('log').getByText('gg').waitFor();
    await visitor.press('快捷语', 'Quick lines');
    await visitor.see('大家稳住发育，能赢！', 'Farm up, we can win this!');
    await visitor.stop('draft-chat');
    await visitor.press('关闭', 'Close');
    // The dialog is closed by now, so the line has to show on the draft screen itself.
    await visitor.see('gg');
    await visitor.stop('draft-footer');
    await visitor.press('退出选将', 'Leave the draft');
    await seeLobby(visitor);

    await visitor.press('开始对战', /^Play$/);
    await visitor.see('对战模式', 'Game modes');
    await visitor.press('开始匹配', /^Start$/);
    await visitor.press('确认出战', 'Accept');
    await visitor.see('进入禁用环节', 'Ban first');
    await visitor.press('打野', 'Jungle');
    await visitor.stop('picker');
  },
};
