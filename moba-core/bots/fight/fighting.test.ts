/*
 * These tests let time pass in a scenario and check how soon bots of different difficulty react to
 * an enemy, and when a badly hurt bot stops retreating. One helper sets up the meeting; the other
 * alternates decisions of the bot with a few ticks until something happens.
 */
import { expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

const HERE = { x: 3000, y: 3000 };

/** A bot that decides only when the test asks it to, on its way past an enemy. */
function meeting(options: ScenarioBotOptions, foeAt: number, foeLevel: number, modeId?: string) {
  const match = botScenario({ modeId, isQuiet: true });
  // The options come last, so a test can override the hero, the level or even the place.
  const bot = match.bot('blue', { ...HERE, heroId: 'kazar', level: 6, ...options });
  // The value is used for both axes: 3800 means 800 on each, about 1131 from the bot.
  const foe = match.hero('red', { x: foeAt, y: foeAt, heroId: 'kazar', level: foeLevel });
  match.assign(bot, { order: 'GROUP_FIGHT', anchor: { x: 4500, y: 4500 } });
  return { match, bot, foe };
}

/** Returns the seconds until the condition is met. The bot decides on every third tick. */
function secondsUntil(match: BotScenario, bot: Unit, holds: () => boolean): number {
  const start = match.world.timeSec;
  // The bot decides before the first check, so the result can be 0. After ten seconds the loop
  // gives up, and a condition that is never met shows as about 10 instead of hanging the test.
  for (match.turn(bot); !holds() && match.world.timeSec < start + 10; match.turn(bot)) match.ticks(3);
  return match.world.timeSec - start;
}

it('notices after its response time that an enemy is too strong', () => {
  const seconds = (['doom', 'nightmare', 'hard'] as const).map((tier) => {
    const { match, bot } = meeting({ tier }, 3800, 16);
    const late = secondsUntil(match, bot, () => {
      // Puts the bot back before every check; otherwise its walking would change the distance to
      // the enemy while the response time runs.
      Object.assign(bot, HERE);
      return botMemory(bot)._stance === 'flee';
    });
    return Math.round(late);
  });
  expect(seconds).toEqual([1, 2, 4]);
});

it('hits back on an empty lane, a weak bot later', () => {
  const seconds = (['novice', 'normal', 'hard'] as const).map((tier) => {
    const { match, bot, foe } = meeting({ tier }, 3300, 6);
    match.assign(bot, { order: 'LANING' });
    // The enemy strikes first, so the measured time includes its approach as well as the bot's
    // response.
    match.order(foe, { type: 'AttackUnit', targetId: bot.id });
    return Math.round(secondsUntil(match, bot, () => bot.lastHeroDamageDealtAt > 0));
  });
  expect(seconds).toEqual([6, 4, 2]);
});

it('makes a last stand at its base where nobody can go home to heal', () => {
  const { match, bot } = meeting({ tier: 'hard' }, 3400, 6, 'aram');
  bot.hp = 0.1 * bot.stats.maxHp;
  match.turn(bot);
  expect(match.seat(bot).retreating).toBe(true);
  match.assign(bot, { order: 'DEFEND_BASE' });
  secondsUntil(match, bot, () => !match.seat(bot).retreating);
  // Health may have changed during the ticks, so it is lowered again: the same share that caused
  // the retreat above must not cause one now.
  bot.hp = 0.1 * bot.stats.maxHp;
  match.turn(bot);
  expect(match.seat(bot).retreating).toBe(false);
});

it('fights to the end where only the dead can shop, once it has the gold for an item', () => {
  // Both runs differ only in gold; health is a tenth in each.
  const retreats = [0, 5000].map((gold) => {
    const { match, bot } = meeting({ tier: 'hard' }, 3400, 6, 'aram');
    Object.assign(bot, { gold, hp: 0.1 * bot.stats.maxHp });
    match.turn(bot);
    return match.seat(bot).retreating;
  });
  expect(retreats).toEqual([true, false]);
});
