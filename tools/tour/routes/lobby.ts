/*
 * Starts matches offline in three ways and takes pictures of the steps between the lobby and the
 * battle. A quick match goes as far as its loadout and is left, practice is opened and left, and
 * the last draft is followed through bans, trades and final changes until the battle runs. The
 * first two parts return through the same helper, because the next one begins at the lobby's
 * controls.
 */
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { chooseMode, enterOffline, seeLobby, startMode } from '../ways-in.ts';

/** The lobby without a server, and all steps of starting a match against bots. */
export const route: Route = {
  async walk(visitor) {
    await enterOffline(visitor);
    // The hero's model loads separately from the page, and the picture should include it.
    await visitor.page.locator('[data-hero-loaded="true"]').waitFor();
    await visitor.stop('offline');
    await visitor.press('更多', 'More');
    await visitor.stop('menu');
    await visitor.press('关闭', 'Close');

    await visitor.press('开始对战', /^Play$/);
    await visitor.see('对战模式', 'Game modes');
    await visitor.stop('modes');
    await visitor.press('开始匹配', /^Start$/);
    // Nine of ten places are confirmed and the visitor's own is still open, so the picture has to
    // come before Accept.
    await visitor.see('9/10');
    await visitor.stop('ready-check');
    await visitor.press('确认出战', 'Accept');
    // The lane step ends by itself after a few seconds, possibly before a real press reaches a busy page.
    await visitor.page.getByText(visitor.say('进入禁用环节', 'Ban first')).dispatchEvent('click');
    await visitor.pressOn(visitor.page.getByTitle(visitor.say(/ · 法师$/, / · Mage$/)).first());
    // A fixed pause of 2.4 seconds; nothing on the page is awaited between choosing the hero and
    // the picture.
    await visitor.page.waitForTimeout(2400);
    await visitor.stop('pick');
    await visitor.press('灵技 1', 'Spell 1');
    await visitor.stop('spells');
    await visitor.press('确定', 'Confirm');
    await visitor.press('出装/铭文', 'Loadout');
    await visitor.stop('loadout');
    await visitor.press('关闭', 'Close');
    await goBackToLobby(visitor);
    await chooseMode(visitor, '英雄练习', 'Hero Practice');
    await visitor.see('训练人偶', 'Dummy');
    await visitor.stop('training');
    await goBackToLobby(visitor);

    await startMode(visitor, '奖励赛', 'Reward & Ranked');
    await visitor.see('预选意向英雄', 'Declare your hero');
    await visitor.stop('draft-intent');
    await visitor.see('请您禁用英雄', 'Ban a hero');
    // The ban is passed without naming a hero. Lock in then belongs to the pick that follows, and
    // the trade step appears after it.
    await visitor.press('空禁', 'Pass');
    await visitor.press(/^锁定$/, 'Lock in');
    await visitor.see('交换英雄与确认阵容', 'Trade heroes');
    await visitor.page.locator('[data-hero-loaded="true"]').waitFor();
    await visitor.stop('draft-swap');
    await visitor.press('准备就绪', /^Ready$/);
    await visitor.see('最后调整', 'Last changes');
    await visitor.press('准备就绪', /^Ready$/);
    // The string is evaluated in the page again and again until it is true. The optional chaining
    // covers the time before the battle object exists.
    await visitor.page.waitForFunction('window.battle?.running');
  },
};

/**
 * A phone uses the browser's history instead of a button. Either way, the lobby must be visible
 * before the walk goes on.
 */
async function goBackToLobby(visitor: Visitor): Promise<void> {
  if (visitor.isPhone) await visitor.page.goBack();
  else await visitor.press('返回大厅', 'Back to lobby');
  await seeLobby(visitor);
}
