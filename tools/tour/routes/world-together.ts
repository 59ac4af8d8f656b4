/*
 * Runs two browsers against one server and checks that what one player does reaches the other.
 * They meet, hit the same boss, trade a herb, chat and fight in a realm, in that order, because
 * each part starts from the windows that the previous one left open. `together` keeps both pages
 * running in real time between steps and holds the walk until both agree. Clicks go through the
 * visitors, scripts and pictures through their `WorldPlayer`s, with the same person first in both
 * lists.
 */
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';
import { WorldPlayer } from '../world-player.ts';

/**
 * This is source text, not a value: each script that contains it looks the boss up anew in its own
 * page.
 */
const BOSS = `openWorld.world.mobs.find(({ isWorldBoss }) => isWorldBoss)`;

/** Two players meet in the open world, attack the same boss, trade, and fight in a realm. */
export const route: Route = {
  only: 'desktop',
  async walk(visitor) {
    const friend = await visitor.companion();
    const [seller, buyer] = [visitor, friend];
    const players = [await enterWorld(visitor), await enterWorld(friend)];
    const [first, second] = players as [WorldPlayer, WorldPlayer];
    // Each page counts the other player, not itself, so both must read 1.
    await together(players, 'openWorld.socket.getStatus().realPeerCount === 1');
    await first.stop('met');
    // The first player lands at +2 and the second at -2 beside the boss, both 3 away in depth, so
    // each is about 3.6 from it.
    for (const [index, player] of players.entries())
      await player.ask(`openWorld.world.teleportTo('taoyuan', ${BOSS}.x + ${2 - 4 * index}, ${BOSS}.z + 3)`);
    // Each page must have received the other's new position, not just have moved its own player.
    await together(
      players,
      `Math.hypot(openWorld.socket.getVisiblePeers()[0].x - ${BOSS}.x, openWorld.socket.getVisiblePeers()[0].z - ${BOSS}.z) < 8`,
    );
    // On a busy machine, the boss would soon kill them.
    let health = [1];
    // The starting value of 1 lets the first turn begin. The attacks go on while either page still
    // shows full health, for 12 turns at most.
    for (let turn = 0; turn < 12 && health.includes(1); turn++) {
      for (const player of players) await player.press('attack', 'KeyJ');
      await together(players);
      // Each page reports the health that it knows itself, so the two numbers can differ for a
      // while.
      health = await Promise.all(players.map((player) => player.ask<number>(`${BOSS}.hp / ${BOSS}.maxHp`)));
    }
    await first.stop('one-boss');
    await first.ask(`openWorld.showPanel('pavilion')`);
    await seller.press('受限拍卖行', 'Auction House');
    await seller.press(/^上架 1 件/, /^List ×1/);
    // The first offer is withdrawn and the same item listed again, which tries out both buttons
    // and leaves one offer for the buyer.
    await seller.press('下架', 'Cancel');
    await seller.press(/^上架 1 件/, /^List ×1/);
    // A visible button for withdrawal shows that the second offer stands before the buyer looks
    // for it.
    await seller.see('下架', 'Cancel');
    await second.ask(`openWorld.world.player.spiritStones = 100, openWorld.showPanel('pavilion')`);
    await buyer.press('受限拍卖行', 'Auction House');
    await buyer.press(/^购入/, /^Buy/);
    await buyer.see('购入成功', 'Auction Purchase Complete');
    await second.stop('bought');
    const herbs = await second.ask<number>('openWorld.world.player.materials.spirit_herb');
    await talk(seller, players);
    await enterRealm([seller, buyer], players);
    // The trade and the boss are judged only here, after the last picture, so a wrong number does
    // not cost the pictures of the realm.
    if (herbs !== 4) throw new Error(`the buyer has ${herbs} herbs, not 4`);
    // Both pages must show damage: shares of 0.9 and 1 would fail, because one player would not
    // have seen the hit.
    if (!health.every((share) => share < 1))
      throw new Error(`the boss has ${health.join(' and ')} of its health`);
  },
};

/** All players see the message, including its author. */
async function talk(speaker: Visitor, players: readonly WorldPlayer[]): Promise<void> {
  // The auction window is still open at this point and would keep the press from reaching the
  // menu.
  await speaker.press('关闭', 'Close');
  await speaker.press('菜单', 'Menu');
  await speaker.press('九州传音', 'Chat');
  await speaker.page.getByRole('textbox').fill('2-4, anyone?');
  await speaker.press('发送', 'Send');
  await together(players, `openWorld.world.chatMessages.some(({ text }) => text === '2-4, anyone?')`);
  await players[0]!.stop('chat');
}

/** One player opens a realm, the other joins and waits with the panel closed, and both take part in the fight. */
async function enterRealm(
  [leader, friend]: readonly [Visitor, Visitor],
  players: readonly WorldPlayer[],
): Promise<void> {
  // Until the server has sent a state with a realm in it, this yields undefined instead of
  // failing.
  const status = 'openWorld.realm.state?.instance?.status';
  for (const visitor of [leader, friend]) {
    // The leader still has the chat open and the friend the auction house, so each has one window
    // to close.
    await visitor.press('关闭', 'Close');
    await visitor.press('菜单', 'Menu');
    await visitor.press('组队秘境', 'Co-op realms');
  }
  await together(players, 'openWorld.realm.state !== undefined');
  await leader.press('创建 · 双门守炉', 'Create · Two Gates');
  // The friend can join only a room that has reached the friend's page.
  await together(players, 'openWorld.realm.state?.rooms.length === 1');
  await players[1]!.stop('realm-rooms');
  await friend.press('加入 · 双门守炉', 'Join · Two Gates');
  await together(players, 'openWorld.realm.state?.instance?.members.length === 2');
  await players[0]!.stop('realm-lobby');
  // No requests are sent while a picture is taken, so the server assumes that the friend has left.
  await together(players, 'openWorld.realm.state.instance.members.every(({ connected }) => connected)');
  // With the panel closed, the friend has to learn of the start from the notice in the world.
  await friend.press('关闭', 'Close');
  await leader.press('开启秘境', 'Start');
  await together(players, `${status} === 'active'`);
  await players[1]!.wait(0.1);
  await friend.see('组队秘境已开启', 'Your realm has begun');
  await players[1]!.stop('realm-begins');
  // The attack buttons are in the panel, so the friend opens it again.
  await friend.press('菜单', 'Menu');
  await friend.press('组队秘境', 'Co-op realms');
  await leader.press('普攻 · 北门', 'Attack north');
  await friend.press('普攻 · 南门', 'Attack south');
  await together(players, 'openWorld.realm.state.instance.elapsedSec > 3');
  await players[0]!.stop('realm-fight');
  // The fight must continue without the leader's panel, which the last picture shows.
  await leader.press('关闭', 'Close');
  await players[0]!.stop('realm-goes-on');
}

async function enterWorld(visitor: Visitor): Promise<WorldPlayer> {
  // The setting applies only to pages opened afterwards, so it comes before the guest enters.
  await visitor.drawLess();
  await enterAsGuest(visitor);
  await visitor.press('九州世界', 'World');
  return WorldPlayer.enter(visitor);
}

/** The server uses real time, so the pages do too. */
async function together(players: readonly WorldPlayer[], until = 'true'): Promise<void> {
  // Each round lasts at least 0.3 seconds of real time, so the 300 rounds give the pages 90
  // seconds or more. The first round is never checked, so even the default condition lets about
  // 0.6 seconds pass.
  for (let turn = 0; turn < 300; turn++) {
    await Promise.all([
      new Promise((resolve) => setTimeout(resolve, 300)),
      ...players.map((player) => player.wait(0.3)),
    ]);
    // The condition has to hold on all pages in the same round; holding on one after the other is
    // not enough.
    if (turn > 0 && (await Promise.all(players.map((player) => player.ask<boolean>(until)))).every(Boolean))
      return;
  }
  throw new Error(`it never came about for all that ${until}`);
}
