/*
 * Visits the tabs of the preparation window offline, with the page's clock under the script's
 * control. The parts build on each other: the events come first and include a change of day, the
 * heroes' part ends inside a hero's pages, and the last part starts there and returns to the
 * events through the store.
 */
import { DAY_MS } from '#shared/economy/economy-day';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterOffline } from '../ways-in.ts';

/** All tabs of the preparation window, without a server. The day turns while the events are open. */
export const route: Route = {
  async walk(visitor) {
    // Installed before the page is entered, so that the game's dates and timers use this clock
    // from the start. The jump of a day further down depends on it.
    await visitor.page.clock.install();
    await enterOffline(visitor);
    await visitor.press(/^(仙途)?活动/, /^Events/);
    await walkEvents(visitor);
    await visitor.press(/^背包$/, /^Bag$/);
    await visitor.page.getByLabel(visitor.say('选择英雄', 'Choose a hero')).selectOption('orik');
    await visitor.press(/^使用$/, /^Use$/);
    await visitor.stop('bag');
    await visitor.press(/^宗门$/, /^Sect$/);
    await visitor.press('快速加入', 'Quick join');
    await visitor.stop('sects');
    await visitor.press(/^战绩$/, /^History$/);
    await visitor.press('本地录影', 'Replays');
    await visitor.stop('vault');
    await walkHeroes(visitor);
    await returnToEvents(visitor);
  },
};

async function walkEvents(visitor: Visitor): Promise<void> {
  await visitor.see('一键领取', 'Claim all');
  await visitor.stop('bounties');
  const views = [
    ['活跃等级', 'Activity'],
    ['每日签到', 'Check-in'],
    ['英雄狂欢', 'Hero Party'],
    ['礼包口令', 'Gift codes'],
    ['皮肤票选', 'Skin vote'],
    ['本周限免', 'Free heroes'],
    ['周末增益', 'Buffs'],
  ] as const;
  for (const [zh, en] of views) {
    await visitor.press(zh, en);
    // Turns the English label into the name of the stop: 'Hero Party' becomes 'hero-party'. Only
    // the first space is replaced, which is enough because no label in the list has two.
    await visitor.stop(en.toLowerCase().replace(' ', '-'));
  }
  // The loop ended on another view, so the vote has to be opened again.
  await visitor.press('皮肤票选', 'Skin vote');
  await visitor.press(/^投票$/, /^Vote$/);
  await visitor.see('剩余票数：2', 'Votes Left: 2');
  // One vote has been used, leaving 2. After a jump of one day the count must be 3 again, without
  // a reload.
  await visitor.page.clock.fastForward(DAY_MS);
  await visitor.see('剩余票数：3', 'Votes Left: 3');
}

async function walkHeroes(visitor: Visitor): Promise<void> {
  await visitor.press(/^仙将$/, /^Heroes$/);
  await visitor.press('莱拉', 'Lyra');
  await visitor.press(/^列传$/, /^Lore$/);
  await visitor.see('籍贯', /^Born:/);
  await visitor.stop('lore');
  await visitor.press(/^出装$/, /^Builds$/);
  await visitor.press('第 2 件装备', 'Item 2');
  await visitor.stop('items');
  // The build is saved with the item taken out, after a picture of the gap.
  await visitor.press('卸下', 'Remove');
  await visitor.stop('builds');
  await visitor.press('保存方案', /^Save$/);
  await visitor.press('灵纹工坊', /^Runes$/);
  await visitor.see('铭文等级', /^ARCANA$/);
  await visitor.page.keyboard.press('Escape');
  // The pattern accepts the Chinese label with or without its last character.
  await visitor.press(/^仙将录?$/, /^Heroes$/);
  await visitor.press(/^皮肤$/, /^Skins$/);
  await visitor.stop('skins');
  await visitor.press(/^技能$/, /^Skills$/);
  await visitor.stop('skills');
}

/** A hero's skins lead to the store, and the store's advice back to the events. */
async function returnToEvents(visitor: Visitor): Promise<void> {
  // Needs the hero's pages still open, as `walkHeroes` leaves them.
  await visitor.press(/^皮肤$/, /^Skins$/);
  await visitor.press('前往仙宝阁', 'Visit the store');
  await visitor.press(/^福利$/, /^Rewards$/);
  await visitor.press('货币获取', 'How to earn');
  await visitor.press('去签到/在线领', 'Claim Daily');
  await visitor.see('七日签到', 'Seven days');
}
