/*
 * Plays scripted matches on the real map and checks the jungler's decisions by orders, blackboard
 * notes and results. Most cases use jungle(), which sets the clock, lets two ticks pass and then
 * adds the bot. play() calls the routine again and again and fails as soon as it does not act. The
 * first and last cases run the bot's turns through the scenario instead of calling the routine
 * themselves.
 */
import { describe, expect, it } from 'vitest';
import { runBuffRaid } from '#core/bots/jungle/buff-raid';
import { findNextCamps } from '#core/bots/jungle/camp-choice';
import { runJungleRoutine } from '#core/bots/jungle/jungle-routine';
import { canTakeEpicMonster } from '#core/bots/jungle/monster-odds';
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
  // The clock is set before the two ticks, so that they already run at the wanted time: 250
  // seconds become tick 7500.
  world.tick = 30 * atSec;
  match.ticks(2);
  // The options come last, so that a case can replace the hero, the spells or any other default.
  const bot = match.bot('blue', { role: 'jungle', tier: 'hard', heroId: 'libai', spells: SMITE, ...options });
  return { match, bot };
}

/**
 * jungle() above reads this constant only when a case runs, and by then it is initialised.
 */
const SMITE = ['s_smite', 's_flash'];

function play(match: BotScenario, bot: Unit, until: () => boolean, maxSeconds: number): number {
  const startedAt = match.world.timeSec;
  // A timeout ends the loop without an error, so the caller has to check the result itself.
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
  // The match starts at 60 seconds, so this run ends at 235, just before four minutes.
  match.run(175);
  expect(bot.alive).toBe(true);
  expect(bot.cs).toBeGreaterThanOrEqual(12);
  expect(bot.level).toBeGreaterThanOrEqual(3);
});

it('finishes a camp before it turns to another one', () => {
  // At 250 seconds and level 4, both limits of the opening clear (245 seconds, level 3) are
  // passed.
  const { match, bot } = jungle(250, { x: 3160, y: 5640, level: 4 });
  const wolves = monstersOf(match, 'camp_wolf');
  play(match, bot, () => wolves.every(({ alive }) => !alive), 40);
  expect(wolves.filter(({ alive }) => alive)).toEqual([]);
  expect(bot.alive).toBe(true);
});

it('takes no camp that a player is clearing, not even by Smite', () => {
  const { match, bot } = jungle(250, { x: 3160, y: 5490, level: 4, profile: { smiteErrorMs: 0 } });
  const player = match.hero('blue', { x: 3160, y: 6300 });
  match.world.ai.trackHumanPlayer(player);
  // The wolves must be the first choice before the player fights them; otherwise the later change
  // would prove nothing.
  expect(findNextCamps(match.context(bot))[0]!.campId).toBe('camp_wolf');
  for (const wolf of monstersOf(match, 'camp_wolf')) {
    wolf.monsterData!.aggroTargetId = player.id;
    wolf.hp = 100;
  }
  runJungleRoutine(match.context(bot));
  // The wolves are down to 100 health, an easy last hit, so the empty list shows that the player's
  // claim holds Smite back.
  expect(match.ordersOf(bot, 'Cast')).toEqual([]);
  expect(findNextCamps(match.context(bot))[0]!.campId).not.toBe('camp_wolf');
  // Beside the jungler, the player is only helping.
  match.world.setUnitPosition(bot.id, 3160, 6000);
  // The wolves still target the player. Only the distance between player and jungler has changed,
  // from 810 to 300.
  expect(findNextCamps(match.context(bot))[0]!.campId).toBe('camp_wolf');
});

it('catches a river crab', () => {
  const { match, bot } = jungle(215, { x: 4180, y: 9300, level: 4 });
  const [crab] = monstersOf(match, 'crab_a');
  // After a timeout, play() returns at least 40, so a value below 30 also proves that the crab
  // died.
  expect(play(match, bot, () => !crab!.alive, 40)).toBeLessThan(30);
});

it('follows a crab into the bush in which it hides', () => {
  // No other jungle() call turns on the fog. Here the crab can drop out of the team's sight, and
  // the empty spell list takes Smite away.
  const { match, bot } = jungle(
    215,
    { x: 10480, y: 5380, level: 4, heroId: 'pk_jianxian', spells: [] },
    true,
  );
  const [crab] = monstersOf(match, 'crab_b');
  // This is about 390 units from the jungler.
  match.world.setUnitPosition(crab!.id, 10690, 5050);
  play(match, bot, () => !crab!.alive, 90);
  expect(crab!.alive).toBe(false);
});

it('attacks a pioneer alone only with its item and enough health', () => {
  const { match, bot } = jungle(490, { level: 8 });
  const pioneer = monstersOf(match, 'pit_baron')[0]!;
  expect(canTakeEpicMonster(pioneer, [bot])).toBe(false);
  // For the odds, the item multiplies damage by 2.2 and toughness by 1.5. Together this gives a
  // factor of up to 3.3; the pioneer's eye damage does not grow with it.
  bot.inventory[0] = { itemId: 'i_jg', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
  expect(canTakeEpicMonster(pioneer, [bot])).toBe(true);
  // Half the health means half the toughness, while the time to kill stays the same, so the odds
  // are halved.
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
    // This is a single decision with no tick after it, so the cases see exactly what the jungler
    // chose in this situation.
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

  // Each row breaks one condition of the handoff and keeps the other: 355 seconds is before the
  // sixth minute, and half health is too much.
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
  // The note is written by hand, because the case tests how a raid is carried out and not how it
  // is chosen.
  blackboard.buffRaid = { campId: camp.id, pos: camp.pos, participants: [bot.id], expiresAt: 300 };
  expect(runBuffRaid(match.context(bot))).toBe(true);
  const goal = bot.moveWaypoints.at(-1)!;
  expect(dist(goal.x, goal.y, camp.pos.x, camp.pos.y)).toBeLessThan(100);

  for (const monster of monstersOf(match, camp.id)) monster.alive = false;
  match.world.setUnitPosition(bot.id, camp.pos.x, camp.pos.y + 100);
  expect(runBuffRaid(match.context(bot))).toBe(false);
  // Returning false is not enough: the note itself must be gone.
  expect(blackboard.buffRaid).toBe(null);
});

it('helps a player with the first buff, but leaves the end of the fight to them', () => {
  const match = botScenario({ map: 'real', spawners: true, isQuiet: true });
  const { world } = match;
  // At 100 seconds, help for players is possible (65 to 136), but help for bot junglers is over
  // (88 to 96). The result therefore depends on the tracked player.
  world.tick = 100 * TICKS_PER_SECOND;
  match.ticks(2);
  const buff = world.units.find(({ monsterData }) => monsterData?.monsterType === 'red_main')!;
  const person = match.hero('blue', { x: buff.x + 100, y: buff.y });
  world.ai.trackHumanPlayer(person, 'jungle', world.timeSec);
  person.autoAttack.targetId = buff.id;
  const helpsAt = (health: number): boolean => {
    buff.hp = health * buff.stats.maxHp;
    // Each call adds a new bot, so nothing remembered from the previous health value can affect
    // the next one.
    const bot = match.bot('blue', { role: 'bot', x: buff.x, y: buff.y + 100 });
    return match.turn(bot).some((order) => order.type === 'AttackUnit' && order.targetId === buff.id);
  };
  // The limit for a player's buff is 0.42 of its health: 0.5 lies above it, 0.4 below.
  expect([0.5, 0.4].map(helpsAt)).toEqual([true, false]);
});
