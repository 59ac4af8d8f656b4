/*
 * Stages moments of two battles by changing the world directly, and takes a picture of each. The
 * first is a 5v5 battle, where the player's hero is carried to a fixed place and a friend is put
 * beside him. The second, on the bridge, starts with a fresh page and its own ScriptedPlayer, so
 * nothing of the first remains. Time moves by the calls to play, whose lengths decide which moment
 * a picture catches.
 */
import type { Vec2 } from '#core/model/basics';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';
import type { Visitor } from '../visitor.ts';

const OWN = `world.getUnit(hero.id)`;
/**
 * These constants hold source text that is evaluated in the page, not heroes. The search therefore
 * runs anew at each use and also finds the right heroes in the second battle. The player's own
 * hero is left out, or he could be taken for his friend.
 */
const heroOf = (isFriend: boolean) =>
  `battle.getMatchHeroes().find(({ id, team }) => (team === hero.team) === ${isFriend} && id !== hero.id)`;
const [FRIEND, FOE] = [heroOf(true), heroOf(false)];
const PLACE = { x: 4600, y: 5600 };

/** Shows what the battle tells of its heroes: emotes, praise, lanes, a flash, and the bridge's relics. */
export const route: Route = {
  async walk(visitor) {
    const player = await startBattle(visitor, '5v5', 'libai');
    await player.carryTo(PLACE);
    await meetFriends(visitor, player);
    await crossBridge(visitor);
  },
};

async function startBattle(visitor: Visitor, mode: string, heroId: string): Promise<ScriptedPlayer> {
  await visitor.open(`?autostart=${mode}&hero=${heroId}&tier=novice&seed=1&quality=low&noworker`);
  const player = new ScriptedPlayer(visitor.page);
  await player.takeTheClock();
  await player.play(26);
  return player;
}

async function stop(visitor: Visitor, player: ScriptedPlayer, name: string): Promise<void> {
  // The picture is drawn first, so that it shows the state after the latest step.
  await player.draw();
  await visitor.stop(name);
}

/** Puts a friend beside the player's hero and holds him there. */
async function gather(player: ScriptedPlayer): Promise<void> {
  // The friend lands at 4340, 5640, which is beside the player's hero only because carryTo came
  // first. With void the expression returns nothing, so the unit itself is not sent back from the
  // page.
  await player.read(
    `void Object.assign(world.getUnit(${FRIEND}.id), { x: ${PLACE.x - 260}, y: ${PLACE.y + 40} })`,
  );
  await player.control(`world.getUnit(${FRIEND}.id)`, 'root', 30);
  await player.play(0.5);
}

async function meetFriends(visitor: Visitor, player: ScriptedPlayer): Promise<void> {
  const { page, isPhone } = visitor;
  await gather(player);
  // The friend's emote goes through the world as a command of his own player, while the player's
  // own is triggered on the battle.
  const emote = (emoteId: number) =>
    player.read(
      `void world.applyCommand(world.getUnit(${FRIEND}.id).playerId, { type: 'Emote', emoteId: ${emoteId} })`,
    );
  await emote(6);
  await player.read('void battle.triggerLocalEmote(5)');
  await player.play(0.7);
  await stop(visitor, player, 'stickers');
  await emote(3);
  await player.play(0.8);
  await stop(visitor, player, 'cheer');

  // The praise belongs to the touch controls, so a desktop visitor skips it.
  if (isPhone) {
    await player.read(`void battle.mobileHud.notifyTeammateHighlight('李白')`);
    await player.play(0.2);
    await (await Thumbs.on(page)).tap('praise_handshake');
    await player.play(0.3);
    await stop(visitor, player, 'praise');
  }

  // Summoner spells follow four other slots: index 0 gives slot 4 and index 1 gives slot 5. The
  // hero must carry s_flash, because a failed search returns -1 and would give slot 3.
  const slot = await player.read<number>(
    `4 + ${OWN}.spells.findIndex(({ spellId }) => spellId === 's_flash')`,
  );
  await player.read(
    `void battle.sendCommand({ type: 6, slot: ${slot}, flags: 0, target: { kind: 3, angle: 2.4 } })`,
  );
  await player.play(0.3);
  await stop(visitor, player, 'flash');

  await player.play(5);
  await page.evaluate('battle.mobileUiHandlers.onToggleScoreboard()');
  for (const [zh, en] of [
    ['经济', 'Gold'],
    ['经验', 'EXP'],
  ] as const) {
    await visitor.press(zh, en);
    await stop(visitor, player, `lanes-${en}`);
  }
}

async function crossBridge(visitor: Visitor): Promise<void> {
  const player = await startBattle(visitor, 'aram', 'lan_zephyr');
  // Copies the two coordinates into a plain object, which can be returned from the page and later
  // written back as JSON.
  const relic = await player.read<Vec2>(`(({ x, y }) => ({ x, y }))(world.healthRelicStates[1])`);
  await player.carryTo({ x: relic.x - 260, y: relic.y });
  await stop(visitor, player, 'no-relic');
  // The relic is made available after the picture without it, so the two pictures differ in just
  // this.
  await player.read(`void (world.healthRelicStates[1].available = true)`);
  await player.play(0.5);
  await stop(visitor, player, 'relic');
  // The opponent is put exactly on the relic, while the player's hero stands 260 to the side and
  // watches.
  await player.read(`void Object.assign(world.getUnit(${FOE}.id), ${JSON.stringify(relic)})`);
  await player.play(2.2);
  await stop(visitor, player, 'healing-light');
}
