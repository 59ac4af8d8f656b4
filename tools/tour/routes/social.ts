import { recordMatch } from '#server/testing/acquaintances';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/** Two players become friends, talk, give a gift and form a bond; then profile, feedback and tribunal after a match of theirs. */
export const route: Route = {
  async walk(visitor) {
    await arrive(visitor);
    await visitor.stop('no-friends');
    const mate = await visitor.companion();
    await arrive(mate);
    const { server } = visitor.server;
    const roleIds = server.db
      .all<{ id: string }>('SELECT id FROM roles ORDER BY created_at')
      .map(({ id }) => id);
    await befriend(visitor, mate);
    await formBond(visitor, mate);

    const matchId = recordMatch(server, roleIds);
    await mate.press('道友录', /^Friends/);
    await mate.press('查看仙友名片', 'Inspect Profile');
    await mate.see('胜利', 'WIN');
    await mate.stop('friend-profile');
    await mate.page.close();
    server.db.run(
      "INSERT INTO match_reports VALUES (NULL, ?, 'another', ?, 'afk', '', 'auto', ?)",
      matchId,
      roleIds[0]!,
      server.clock.now(),
    );
    await visitor.press(/^关闭$/, /^Close$/);
    await seeProfile(visitor);
    await seekRedress(visitor);
  },
};

async function arrive(visitor: Visitor): Promise<void> {
  await enterAsGuest(visitor);
  await visitor.press('仙邮', 'Mail');
  await visitor.press('道友录', /^Friends/);
  await visitor.see('尚无道友', 'No friends yet');
}

async function write(visitor: Visitor, words: string): Promise<void> {
  await visitor.page.getByRole('dialog').last().getByRole('textbox').last().fill(words);
}

async function befriend(visitor: Visitor, mate: Visitor): Promise<void> {
  await visitor.press('寻访道友', 'Find players');
  await visitor.press('加好友', /^Add$/);
  await visitor.stop('search');
  await visitor.press('我的道友', 'My friends');
  await mate.see('同意', 'Accept');
  await mate.stop('request');
  await mate.press('同意', 'Accept');
  await mate.see('此处尚无人传音', 'Nothing has been said');
  await write(mate, '<b>gg</b>, one more?');
  await mate.press(/^发送$/, /^Send$/);
  await visitor.see('<b>gg</b>, one more?');
  await visitor.press('赠送仙礼', 'Send Gift');
  await visitor.stop('gifts');
  await visitor.press('凤求凰灯', 'Phoenix');
  await mate.see('Lv.2 · 120');
}

async function formBond(visitor: Visitor, mate: Visitor): Promise<void> {
  for (const each of [visitor, mate]) await each.press('仙缘亲密', 'Bonds');
  await visitor.page.getByRole('combobox').first().selectOption({ index: 1 });
  await visitor.press('发起结契', 'Propose');
  await mate.press('同意', 'Accept');
  await visitor.see('1 / 5');
  await visitor.stop('bonds');
  await visitor.press('道友录', /^Friends/);
  await visitor.stop('friends');
  await mate.press('仙邮传书', /^Mail\s*\d/);
  await mate.press('凤求凰灯', 'Phoenix');
  await mate.stop('mail');
  await mate.press('领取附件', 'Claim gift');
  await mate.see('已领取', 'Claimed');
  await mate.press('仙务公告', /^Tasks/);
  await mate.stop('tasks');
}

async function seeProfile(visitor: Visitor): Promise<void> {
  await visitor.pressOn(visitor.page.getByTitle(visitor.say('个人主页', 'Profile'), { exact: true }));
  await visitor.see('100%');
  if (!visitor.isPhone) await visitor.page.getByRole('dialog').locator('[data-hero-loaded="true"]').waitFor();
  await visitor.stop('home');
  for (const [zh, en] of [
    ['游戏', 'Heroes'],
    ['荣誉', 'Honors'],
    ['名片', 'Card'],
    ['装扮', 'Style'],
    ['战绩', 'History'],
  ] as const) {
    await visitor.pressOn(
      visitor.page.getByRole('dialog').getByRole('tab', { name: visitor.say<string>(zh, en) }),
    );
    if (en === 'History') await visitor.press('胜利', 'WIN');
    await visitor.stop(en.toLowerCase());
  }
}

async function seekRedress(visitor: Visitor): Promise<void> {
  await visitor.press('反馈 BUG', 'Report a bug');
  await visitor.page.locator('textarea').fill('The dragon walked through a wall.');
  await visitor.stop('feedback');
  await visitor.press('提交反馈', /^Submit$/);
  await visitor.see('待受理', 'Bug · Open');
  await visitor.stop('tickets');
  await visitor.page.keyboard.press('Escape');
  await visitor.press('天衡司', 'Tribunal');
  await visitor.press('我有异议', 'Submit Appeal');
  await write(visitor, 'My line was down.');
  await visitor.press('提交申诉', 'Confirm Appeal');
  await visitor.see('申诉待复核', 'Pending Review');
  await visitor.stop('tribunal');
}
