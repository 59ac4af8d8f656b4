import { describe, expect, it } from 'vitest';
import { runBuffRaid } from '#core/bots/jungle/buff-raid';
import { findNextCamps } from '#core/bots/jungle/camp-choice';
import { runJungleRoutine } from '#core/bots/jungle/jungle-routine';
import { canTakeEpicMonster } from '#core/bots/jungle/monster-odds';
import { PingKind } from '#core/bots/people/pings';
import { dist } from '#core/kernel/geometry';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';
import { monstersOf } from '#core/testing/jungle-scenario';

/** The real map with the camps of this match time, and a jungler who only follows its routine. */
function jungle(atSec: number, options: ScenarioBotOptions = {}, fog = false) {
  const match = botScenario({ map: 'real', structures: true, spawners: true, fog, isQuiet: true });
  const { world } = match;
  world.minions.paused = true;
  world.tick = 30 * atSec;
  match.ticks(2);
  const bot = match.bot('blue', { role: 'jungle', tier: 'hard', heroId: 'libai', spells: SMITE, ...options });
  return { match, bot };
}

const SMITE = ['s_smite', 's_flash'];

function play(match: BotScenario, bot: Unit, until: () => boolean, maxSeconds: number): number {
  const startedAt = match.world.timeSec;
  while (!until() && match.world.timeSec - startedAt < maxSeconds) {
    expect(runJungleRoutine(match.context(bot))).toBe(true);
    match.ticks(5);
  }
  return match.world.timeSec - startedAt;
}

it('clears most of its side before four minutes', () => {
  const match = botScenario({ map: 'real', structures: true, spawners: true });
  match.world.minions.paused = true;
  match.world.tick = 30 * 60;
  const { x, y } = match.world.map.fountain.blue;
  const bot = match.bot('blue', { role: 'jungle', tier: 'hard', heroId: 'libai', spells: SMITE, x, y });
  match.run(175);
  expect(bot.alive).toBe(true);
  expect(bot.cs).toBeGreaterThanOrEqual(12);
  expect(bot.level).toBeGreaterThanOrEqual(3);
});

it('finishes a camp before it turns to another one', () => {
  const { match, bot } = jungle(250, { x: 3160, y: 5640, level: 4 });
  const wolves = monstersOf(match, 'camp_wolf');
  play(match, bot, () => wolves.every(({ alive }) => !alive), 40);
  expect(wolves.filter(({ alive }) => alive)).toEqual([]);
  expect(bot.alive).toBe(true);
});

it('leaves a camp to another jungler who is closer to it', () => {
  const { match, bot } = jungle(250, { x: 3160, y: 5640, level: 4 });
  const late = match.bot('blue', { role: 'jungle', tier: 'hard', heroId: 'wukong_jade', x: 3000, y: 5400 });
  const nextOf = (jungler: Unit) => findNextCamps(match.context(jungler))[0]!.campId;
  expect(nextOf(late)).toBe(nextOf(bot));
  runJungleRoutine(match.context(bot));
  expect(nextOf(late)).not.toBe(nextOf(bot));
});

it('takes no camp that a player is clearing, not even by Smite', () => {
  const { match, bot } = jungle(250, { x: 3160, y: 5490, level: 4, profile: { smiteErrorMs: 0 } });
  const player = match.hero('blue', { x: 3160, y: 6300 });
  match.world.ai.trackHumanPlayer(player);
  expect(findNextCamps(match.context(bot))[0]!.campId).toBe('camp_wolf');
  for (const wolf of monstersOf(match, 'camp_wolf')) {
    wolf.monsterData!.aggroTargetId = player.id;
    wolf.hp = 100;
  }
  runJungleRoutine(match.context(bot));
  expect(match.ordersOf(bot, 'Cast')).toEqual([]);
  expect(findNextCamps(match.context(bot))[0]!.campId).not.toBe('camp_wolf');
  // Beside the jungler, the player is only helping.
  match.world.setUnitPosition(bot.id, 3160, 6000);
  expect(findNextCamps(match.context(bot))[0]!.campId).toBe('camp_wolf');
});

it('walks round a corner that hides the monster it wants', () => {
  const { match, bot } = jungle(250, { heroId: 'wukong_jade', x: 2789, y: 6206 }, true);
  const wolves = monstersOf(match, 'camp_wolf');
  const leader = wolves.find(({ monsterData }) => monsterData?.isLarge)!;
  match.ticks(4);
  expect(match.world.vision.getTeamVisibleSet('blue').has(leader.id)).toBe(false);
  play(match, bot, () => leader.hp < leader.stats.maxHp, 6);
  expect(leader.hp).toBeLessThan(leader.stats.maxHp);
});

describe('with all its camps cleared', () => {
  /**
   * Whether the jungler walks to its wolves, 2000 away, if it expects them to respawn after this many
   * seconds.
   */
  function setsOut(backInSec: number | undefined, afterSec = 0): boolean {
    const { match, bot } = jungle(150, { x: 3160, y: 3940 });
    const { world } = match;
    const { knownCampAlive, knownCampRespawnAt } = world.vision.teams.blue;
    world.vision.isPointVisibleToTeam = () => false;
    for (const { id } of world.map.camps) {
      knownCampAlive.set(id, false);
      knownCampRespawnAt.set(id, 999);
    }
    knownCampRespawnAt.set('camp_wolf', backInSec && world.timeSec + backInSec);
    findNextCamps(match.context(bot));
    world.tick += 30 * afterSec;
    match.ticks(1);
    return findNextCamps(match.context(bot))[0]?.campId === 'camp_wolf';
  }

  it('sets out in time to arrive when one returns', () => {
    expect([setsOut(30), setsOut(8)]).toEqual([false, true]);
  });

  it('checks again one that the enemy has taken unseen', () => {
    expect([setsOut(undefined, 30), setsOut(undefined, 100)]).toEqual([false, true]);
  });
});

it('catches a river crab', () => {
  const { match, bot } = jungle(215, { x: 4180, y: 9300, level: 4 });
  const [crab] = monstersOf(match, 'crab_a');
  expect(play(match, bot, () => !crab!.alive, 40)).toBeLessThan(30);
});

it('smites the crab that it hunts', () => {
  const { match, bot } = jungle(215, { x: 4180, y: 9500, level: 4, profile: { smiteErrorMs: 0 } });
  const crab = monstersOf(match, 'crab_a')[0]!;
  crab.hp = 500;
  crab.monsterData!.lastAttackerId = bot.id;
  match.turn(bot);
  expect(crab.alive).toBe(false);
});

it('follows a crab into the bush in which it hides', () => {
  const { match, bot } = jungle(
    215,
    { x: 10480, y: 5380, level: 4, heroId: 'pk_jianxian', spells: [] },
    true,
  );
  const [crab] = monstersOf(match, 'crab_b');
  match.world.setUnitPosition(crab!.id, 10690, 5050);
  play(match, bot, () => !crab!.alive, 60);
  expect(crab!.alive).toBe(false);
});

it('attacks a pioneer alone only with its item and enough health', () => {
  const { match, bot } = jungle(490, { level: 8 });
  const pioneer = monstersOf(match, 'pit_baron')[0]!;
  expect(canTakeEpicMonster(pioneer, [bot])).toBe(false);
  bot.inventory[0] = { itemId: 'i_jg', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
  expect(canTakeEpicMonster(pioneer, [bot])).toBe(true);
  bot.hp *= 0.5;
  expect(canTakeEpicMonster(pioneer, [bot])).toBe(false);
});

describe('a buff', () => {
  /**
   * The jungler fights its red buff, which has the given share of health left, and a marksman is approaching.
   */
  function share(atSec: number, health: number) {
    const { match, bot } = jungle(atSec, { x: 7600, y: 3000, level: 6 });
    const carry = match.hero('blue', { heroId: 'aeria_frost_archer', x: 7000, y: 3000, level: 6 });
    const [buff] = monstersOf(match, 'camp_red');
    buff!.hp = health * buff!.stats.maxHp;
    runJungleRoutine(match.context(bot));
    return { match, bot, carry, buff: buff! };
  }

  it('is left to the marksman from the sixth minute on', () => {
    const { match, bot, carry, buff } = share(361, 0.25);
    expect(match.ordersOf(bot, 'AttackUnit')).toEqual([]);
    expect(match.context(bot).tactical.blackboard.buffHandoff).toMatchObject({ recipientId: carry.id });
    // The jungler does not wait forever.
    play(match, bot, () => bot.autoAttack.targetId === buff.id, 5);
    expect(bot.autoAttack.targetId).toBe(buff.id);
  });

  it('is offered to a player by a ping', () => {
    const { match, bot } = jungle(361, { x: 7600, y: 3000, level: 6 });
    match.world.ai.trackHumanPlayer(match.hero('blue', { x: 7000, y: 3000 }));
    runJungleRoutine(match.context(bot));
    expect(match.ordersOf(bot, 'Ping')).toHaveLength(1);
  });

  it('is left alone while a player is on the way to it', () => {
    const { match, bot } = jungle(250, { x: 7600, y: 3000, level: 6 });
    const player = match.hero('blue', { x: 5000, y: 5000 });
    match.world.ai.trackHumanPlayer(player);
    const nextCamp = () => findNextCamps(match.context(bot))[0]!.campId;
    expect(nextCamp()).toBe('camp_red');
    const { x, y } = match.world.map.camps.find(({ id }) => id === 'camp_red')!.pos;
    match.world.applyCommand(player.playerId!, { type: 'Ping', pingType: PingKind.onMyWay, x, y });
    expect(nextCamp()).not.toBe('camp_red');
    match.world.timeSec += 15;
    expect(nextCamp()).toBe('camp_red');
    // Who asks for a dead one gets the other.
    match.world.vision.teams.blue.knownCampAlive.set('camp_blue', false);
    const dead = match.world.map.camps.find(({ id }) => id === 'camp_blue')!.pos;
    match.world.applyCommand(player.playerId!, { type: 'Ping', pingType: PingKind.onMyWay, ...dead });
    expect(nextCamp()).not.toBe('camp_red');
  });

  it('is kept for a player who says that he is coming while the jungler fights it', () => {
    const { match, bot, carry, buff } = share(250, 0.5);
    play(match, bot, () => buff.monsterData!.aggroTargetId === bot.id, 5);
    match.world.ai.trackHumanPlayer(carry);
    match.world.setUnitPosition(carry.id, 5600, 3600);
    match.world.applyCommand(carry.playerId!, {
      type: 'Ping',
      pingType: PingKind.onMyWay,
      x: buff.x,
      y: buff.y,
    });
    play(match, bot, () => !buff.alive, 13);
    expect(buff.alive).toBe(true);
    expect(buff.monsterData!.aggroTargetId, 'the jungler would be struck while it waits').not.toBe(bot.id);
  });

  it.each([
    ['earlier', 355, 0.25],
    ['with much of its health', 361, 0.5],
  ])('is fought %s', (_, atSec, health) => {
    const { match, bot } = share(atSec, health);
    expect([...match.ordersOf(bot, 'AttackUnit'), ...match.ordersOf(bot, 'Cast')]).not.toEqual([]);
  });
});

it('raids an enemy buff, and gives up an empty camp', () => {
  const { match, bot } = jungle(250, { x: 9500, y: 7000, level: 5 });
  const { blackboard } = match.context(bot).tactical;
  const camp = match.world.map.camps.find(({ id }) => id === 'camp_blue_r')!;
  blackboard.buffRaid = { campId: camp.id, pos: camp.pos, participants: [bot.id], expiresAt: 300 };
  expect(runBuffRaid(match.context(bot))).toBe(true);
  const goal = bot.moveWaypoints.at(-1)!;
  expect(dist(goal.x, goal.y, camp.pos.x, camp.pos.y)).toBeLessThan(100);

  for (const monster of monstersOf(match, camp.id)) monster.alive = false;
  match.world.setUnitPosition(bot.id, camp.pos.x, camp.pos.y + 100);
  expect(runBuffRaid(match.context(bot))).toBe(false);
  expect(blackboard.buffRaid).toBe(null);
});

it('gives up a crab that it cannot find, and goes back to its camps', () => {
  const { match, bot } = jungle(215, { x: 10480, y: 5380, level: 4 }, true);
  bot.cs = 16;
  const [crab] = monstersOf(match, 'crab_b');
  const hasGivenUp = () => {
    match.world.setUnitPosition(crab!.id, 13000, 13000);
    return findNextCamps(match.context(bot))[0]?.campId !== 'crab_b';
  };
  expect(hasGivenUp()).toBe(false);
  expect(play(match, bot, hasGivenUp, 30)).toBeLessThan(15);
});

it('helps a player with the first buff, but leaves the end of the fight to them', () => {
  const match = botScenario({ map: 'real', spawners: true, isQuiet: true });
  const { world } = match;
  world.tick = 100 * TICKS_PER_SECOND;
  match.ticks(2);
  const buff = world.units.find(({ monsterData }) => monsterData?.monsterType === 'red_main')!;
  const person = match.hero('blue', { x: buff.x + 100, y: buff.y });
  world.ai.trackHumanPlayer(person, 'jungle', world.timeSec);
  person.autoAttack.targetId = buff.id;
  const helpsAt = (health: number): boolean => {
    buff.hp = health * buff.stats.maxHp;
    const bot = match.bot('blue', { role: 'bot', x: buff.x, y: buff.y + 100 });
    return match.turn(bot).some((order) => order.type === 'AttackUnit' && order.targetId === buff.id);
  };
  expect([0.5, 0.4].map(helpsAt)).toEqual([true, false]);
});
