/*
 * Drives bots through single decisions in a scripted match and checks when they retreat, rest at
 * the fountain and recall. Each test places heroes by hand, overwrites health or position between
 * turns, and then reads the seat's retreat flag, the issued orders or the bot's memory. State
 * carries over from turn to turn, so the order of steps within a test matters.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

const HOME = { x: 400, y: 400 };

function hurt(hero: Unit, share: number): void {
  hero.hp = share * hero.stats.maxHp;
}

/** Bots that decide only when they are asked to. */
function quietScenario(options = {}): BotScenario {
  const match = botScenario(options);
  // Without this, `run` could let the bots decide between two checked turns and change the very
  // state under test.
  match.world.ai.step = () => {};
  return match;
}

describe('a retreat', () => {
  it('begins when a hero is hurt, and ends at home, not before', () => {
    const match = quietScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000, tier: 'hard' });
    const foe = match.hero('red', { x: 3400, y: 3400 });
    const seat = match.seat(bot);
    match.turn(bot);
    expect(seat.retreating).toBe(false);
    hurt(bot, 0.2);
    match.turn(bot);
    expect(seat.retreating).toBe(true);
    const goal = bot.moveWaypoints.at(-1)!;
    // The foe is about 566 away, so the retreat must lead to a point more than 866 from it.
    expect(dist(goal.x, goal.y, foe.x, foe.y)).toBeGreaterThan(dist(bot.x, bot.y, foe.x, foe.y) + 300);

    // A little more health and an enemy out of sight are no reason to turn round.
    hurt(bot, 0.4);
    Object.assign(foe, { x: 5500, y: 5500 });
    match.run(1).turn(bot);
    expect(seat.retreating).toBe(true);
    // No time passes before the next turn, so arriving near home is what ends the retreat, not
    // healing. Assigning a position does not end a channel, hence the reset.
    Object.assign(bot, { x: 900, y: 900, channelState: null });
    match.turn(bot);
    expect(seat.retreating).toBe(false);
  });

  it('gives way to numbers, and ends with them', () => {
    const match = quietScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000, tier: 'hard' });
    const foes = [1, 2, 3].map((i) => match.hero('red', { x: 3300 + 100 * i, y: 3300 }));
    match.turn(bot);
    expect(match.seat(bot).retreating).toBe(true);
    for (const foe of foes) Object.assign(foe, { x: 5500, y: 5500 });
    match.run(1).turn(bot);
    expect(match.seat(bot).retreating).toBe(true);
    // The first turn without foes still retreats; only the second one ends it.
    match.run(1).turn(bot);
    expect(match.seat(bot).retreating).toBe(false);
  });
});

it('rests in the fountain until it is healed, and never recalls there', () => {
  const match = quietScenario();
  const bot = match.bot('blue', { ...HOME, x: 1500 });
  hurt(bot, 0.3);
  expect(match.turn(bot).at(-1)).toEqual({ type: 'Move', ...HOME });
  match.run(5);
  hurt(bot, 0.6);
  expect(match.turn(bot)).toEqual([]);
  // The way out heals the rest.
  hurt(bot, 0.8);
  match.turn(bot);
  // One move in and one out: the turn at 60% health added none.
  expect(match.ordersOf(bot, 'Move')).toHaveLength(2);
  expect(match.ordersOf(bot, 'Recall')).toEqual([]);
});

it('finishes a recall unless somebody comes who would end it', () => {
  const match = quietScenario();
  const bot = match.bot('blue', { x: 2000, y: 3000 });
  const foe = match.hero('red', { x: 3600, y: 3000 });
  match.turn(bot);
  match.order(bot, { type: 'Recall' });
  expect(match.turn(bot)).toEqual([]);
  foe.x = 2900;
  match.turn(bot);
  expect(botMemory(bot)._recallAbortUntil).toBeGreaterThan(match.world.timeSec);

  // At the last moment only an enemy in reach matters.
  foe.x = 3600;
  match.order(bot, { type: 'Recall' });
  match.run(7.8);
  // The same distance of 900 that broke off the first recall.
  foe.x = 2900;
  expect(match.turn(bot)).toEqual([]);
});
