/*
 * Plays two short matches against bots in one visitor's page while a friend stays in the lobby on
 * a second page. During the first match the friend books the visitor, who joins the party from the
 * result screen. The second match is played as a member of that party, so asking for another one
 * raises the question about those who wait.
 */
import { lobbyOf } from '#server/lobby/lobby';
import { reservePlayer } from '#server/lobby/parties';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest, walkResult } from '../ways-in.ts';

/** Friends who want the next match: one books it during a match against bots, and then waits during another one. */
export const route: Route = {
  async walk(visitor) {
    // Nobody else finishes two matches within minutes, so the server may put off the second.
    visitor.expectFailure(/429 for .*\/on-device$/);
    const friend = await visitor.companion();
    for (const each of [visitor, friend]) {
      await each.drawLess();
      await enterAsGuest(each);
    }
    await friend.press('组队开黑', /^Party/);
    await friend.see('开始匹配', 'Find match');

    await winAgainstBots(visitor, () => {
      // Relies on the order in which the lobby lists its players: the first is booked, the second
      // does the booking.
      const [guest, host] = [...lobbyOf(visitor.server.server).players.values()];
      reservePlayer(host!, guest!.roleId);
    });
    await visitor.see('预约了你的下一局', 'waits for your next match');
    await walkResult(visitor);
    await visitor.press('加入', 'Join');
    await visitor.see('准备就绪', /^Ready$/);

    await winAgainstBots(visitor);
    await visitor.press(/直达玉册|跳过/, /Chronicle|Skip/);
    await visitor.press('再来一局', 'Play again');
    await visitor.see('有人在等你', 'Others are waiting');
    await visitor.stop('mates-question');
    await visitor.press('一起对战', 'Play together');
    await visitor.see('准备就绪', /^Ready$/);
  },
};

/**
 * The fixed seed makes the match repeatable. `meanwhile` runs after the clock has been taken and
 * before any play, so whatever it does falls within the match.
 */
async function winAgainstBots(visitor: Visitor, meanwhile = () => {}): Promise<void> {
  const player = new ScriptedPlayer(visitor.page);
  await visitor.open('?autostart=5v5&noworker&quality=low&seed=7');
  await player.takeTheClock();
  meanwhile();
  await player.play(60);
  // Ends the match inside the page's own world instead of playing it out. The short play
  // afterwards gives the game time to react to the winner.
  await visitor.page.evaluate("battle.session.transport.host.world.declareWinner('blue', 'nexus_destroyed')");
  await player.play(0.5);
}
