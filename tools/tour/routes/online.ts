import { setTimeout as sleep } from 'node:timers/promises';
import { arenaOf } from '#server/battles/arena';
import { WireCommandType } from '#shared/wire/wire-enums';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest, walkResult } from '../ways-in.ts';

const BATTLE_RUNS = 'window.battle?.getHudSnapshot()?.self && battle.running';
const WALK_TO_THE_MIDDLE = `battle.session.sendCommand({ type: ${WireCommandType.Move}, x: 7400, y: 7400, flags: 0 })`;
const ONE_WAY_MS = 60;
const OUTAGE_MS = 10_000;

/**
 * A party of two plays a match: one loses the connection, the other reloads, a third player watches, and all
 * see the same end.
 */
export const route: Route = {
  async walk(leader) {
    const mate = await leader.companion();
    const both = [leader, mate];
    const watcher = await leader.companion();
    for (const each of [...both, watcher]) await each.drawLess();
    const cutLink = await delayBattleLink(leader);
    // Messages held back by the delay may find the connection closed.
    leader.expectFailure(/already in CLOSING or CLOSED state/);
    await Promise.all(both.map(enterAsGuest));
    await queueTogether(leader, mate);
    const { server } = leader.server;
    const arena = arenaOf(server);
    // Nobody picks a hero, so the draft continues when its timer runs out. The timer runs slowly enough for
    // the pages to show each pick.
    for (; arena.running.length === 0; server.clock.advance(4000))
      await Promise.all(both.map(({ page }) => page.evaluate('new Promise(requestAnimationFrame)')));
    const battle = arena.running[0]!;
    await leader.see('实战攻略', 'How to play');
    await leader.stop('loading');
    await Promise.all(both.map(({ page }) => page.waitForFunction(BATTLE_RUNS)));

    // Frames still arrive, but drawing them in software would slow down the other page too much.
    await rest(leader);
    await Promise.all([cutLink(), reloadAndRejoin(mate)]);
    while (battle.players.some(({ epoch, line }) => epoch < 2 || !line)) await sleep(100);
    // Advances until the fountain's barrier has opened and the spectators' delay has passed.
    for (; battle.world.timeSec < 45; await sleep(5)) battle.step(0.2);
    for (const { page } of both) await page.evaluate(WALK_TO_THE_MIDDLE);
    const homes = battle.players.map(({ hero }) => ({ hero, x: hero.x }));
    while (homes.some(({ hero, x }) => Math.abs(hero.x - x) < 200)) await sleep(100);
    await watch(watcher);

    for (const { page } of both) await page.evaluate('battle.session.transport.sendVote(1)');
    await mate.see('点击屏幕继续', 'anywhere to continue');
    await walkResult(leader);
    await leader.press(/^战绩$/, /^Scores$/);
    await leader.press('天衡司举报违规', 'Report to Tianheng Tribunal');
    await leader.stop('report');
    await leader.press('提交举报', 'Send report');
    await leader.see('TH-000001');
    await watcher.see(/红方）?获胜/, /(Red|Demon Alliance) wins/);
    await watcher.stop('watched-to-the-end');
  },
};

/** Returns a function that interrupts the connection for a while. */
async function delayBattleLink({ page }: Visitor): Promise<() => Promise<void>> {
  let isCut = false;
  let closeLink = async () => {};
  await page.routeWebSocket(/ws\/battle/, (near) => {
    if (isCut) return near.close();
    const far = near.connectToServer();
    near.onMessage((message) => setTimeout(() => far.send(message), ONE_WAY_MS));
    far.onMessage((message) => setTimeout(() => near.send(message), ONE_WAY_MS));
    far.onClose((code) => setTimeout(() => near.close({ code }), ONE_WAY_MS));
    closeLink = () => far.close();
  });
  return async () => {
    isCut = true;
    await closeLink();
    await sleep(OUTAGE_MS);
    isCut = false;
  };
}

async function reloadAndRejoin(visitor: Visitor): Promise<void> {
  await visitor.page.reload();
  await visitor.press(/继续游客|进入游戏/, /^Enter|^Continue/);
  await visitor.press('重返战场', 'Rejoin');
  await visitor.page.waitForFunction(BATTLE_RUNS);
  await rest(visitor);
}

/** Frames still arrive, but drawing them in software would slow down the other pages too much. */
async function rest({ page }: Visitor): Promise<void> {
  await page.evaluate('battle.stop()');
  await page.addStyleTag({ content: '*, ::before, ::after { animation-play-state: paused !important; }' });
}

async function watch(visitor: Visitor): Promise<void> {
  await enterAsGuest(visitor);
  await visitor.press('更多', 'More');
  await visitor.press('自定义房间', 'Custom rooms');
  await visitor.see('加入房间', 'Join room');
  await visitor.stop('rooms');
  await visitor.press(/^观战$/, /^Live$/);
  await visitor.see('LIVE');
  await visitor.stop('live-matches');
  await visitor.press('实时（延迟', 'Live (-');
  await visitor.page.waitForFunction('window.battle?.running && battle.session.matchTimeSec > 15');
  if (visitor.isPhone) await visitor.press('更多', 'More');
  await visitor.press('弹幕', /^Chat$/);
  if (visitor.isPhone) await visitor.press('更多', 'More');
  await visitor.page.getByRole('textbox').fill('gg');
  await visitor.page.keyboard.press('Enter');
  await visitor.see(/ gg$/);
  await visitor.stop('watching');
  await rest(visitor);
}

async function queueTogether(leader: Visitor, mate: Visitor): Promise<void> {
  await leader.press('问道排位', 'Ranked');
  await leader.press('进入排位', 'Play ranked');
  await mate.press('打开聊天', 'Open chat');
  await mate.see('此处尚无人传音', 'Nothing has been said');
  await mate.press('招募', 'Recruit');
  await leader.press('发布招募', 'Recruit');
  await mate.press('一键入队', 'Join Party');
  await mate.page.getByRole('dialog').waitFor({ state: 'detached' });
  await mate.press('准备就绪', /^Ready$/);
  await leader.press('开始匹配', 'Find match');
  await Promise.all([leader, mate].map((each) => each.press('确认出战', 'Accept')));
  await leader.see('预选意向英雄', 'Declare your hero');
}
