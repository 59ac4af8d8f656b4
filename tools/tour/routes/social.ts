/*
 * Brings two guests from empty friend lists to a friendship, a gift and a bond, then shows one the
 * other's profile. Each request is sent from one page and accepted on the other, so the order of
 * the steps across both pages matters. The bond builds on the friendship, and the gift sent
 * earlier is claimed from the mail afterwards. The match in the profile is recorded on the server
 * without being played.
 */
import { recordMatch } from '#server/testing/acquaintances';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/** Two players become friends, chat, send a gift, form a bond, and see each other's last match. */
export const route: Route = {
  async walk(visitor) {
    await arrive(visitor);
    await visitor.stop('no-friends');
    const mate = await visitor.companion();
    await arrive(mate);
    const { server } = visitor.server;
    // The server holds just these two roles, as both visitors have arrived by now.
    const roleIds = server.db
      .all<{ id: string }>('SELECT id FROM roles ORDER BY created_at')
      .map(({ id }) => id);
    await befriend(visitor, mate);
    await formBond(visitor, mate);

    // Recorded before the profile is opened, which is expected to show the win.
    recordMatch(server, roleIds);
    await mate.press('道友录', /^Friends/);
    await mate.press('查看仙友名片', 'Inspect Profile');
    await mate.see('胜利', /^WIN$/);
    await mate.stop('friend-profile');
  },
};

async function arrive(visitor: Visitor): Promise<void> {
  await enterAsGuest(visitor);
  await visitor.press('仙邮', 'Mail');
  await visitor.press('道友录', /^Friends/);
  // Each visitor must see the empty list before befriend runs, since it is no longer empty
  // afterwards.
  await visitor.see('尚无道友', 'No friends yet');
}

async function write(visitor: Visitor, words: string): Promise<void> {
  // Of several open dialogs this takes the last, and in it the last text box.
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
  // The tags are part of the message: the other page must show them as typed instead of turning
  // them into bold text.
  await write(mate, '<b>gg</b>, one more?');
  await mate.press(/^发送$/, /^Send$/);
  await visitor.see('<b>gg</b>, one more?');
  await visitor.press('赠送仙礼', 'Send Gift');
  await visitor.stop('gifts');
  await visitor.press('凤求凰灯', 'Phoenix');
  await visitor.stop('gift-price');
  await visitor.press(/^购买$/, /^Buy$/);
  await mate.see('Lv.2 · 120');
}

async function formBond(visitor: Visitor, mate: Visitor): Promise<void> {
  for (const each of [visitor, mate]) await each.press('仙缘亲密', 'Bonds');
  // The index counts from zero, so this picks the second entry of the list.
  await visitor.page.getByRole('combobox').first().selectOption({ index: 1 });
  await visitor.press('发起结契', 'Propose');
  await mate.press('同意', 'Accept');
  await visitor.see('1 / 5');
  await visitor.stop('bonds');
  await visitor.press('道友录', /^Friends/);
  await visitor.stop('friends');
  // The English pattern needs a digit after the word, as in "Mail 2", so a tab without a number
  // does not match.
  await mate.press('仙邮传书', /^Mail\s*\d/);
  await mate.press('凤求凰灯', 'Phoenix');
  await mate.stop('mail');
  await mate.press('领取附件', 'Claim gift');
  await mate.see('已领取', 'Claimed');
  await mate.press('仙务公告', /^Tasks/);
  await mate.stop('tasks');
}
