/*
 * Follows one enemy through being noticed, lost and noticed again, next to a dead ally who must
 * not be listed. Looking is not passive: each look updates the sighting times in the seat.
 */
import { expect, it } from 'vitest';
import { perceiveHeroes } from '#core/bots/awareness/enemies/perception';
import { botScenario } from '#core/testing/bot-scenario';

it('notices an enemy after the reaction time, anew after every absence, and remembers the place', () => {
  const match = botScenario({ map: 'real', fog: true });
  const bot = match.bot('blue', { x: 7000, y: 7000 });
  const fallen = match.hero('blue', { x: 7000, y: 7000, set: { alive: false } });
  const foe = match.hero('red', { x: 7300, y: 7300 });
  const seat = match.seat(bot);
  match.world.ai.step = () => {};
  const tier = { ...match.context(bot).tier, reactionMs: 100 };
  seat.enemyFirstSeenAt.clear();
  seat.enemyLastSeenAt.clear();
  const look = () => {
    const { allies, enemies } = perceiveHeroes(match.world, seat, bot, tier);
    expect(allies).toEqual([bot]);
    return enemies.includes(foe);
  };
  // Counts the ticks between the first look and the notice, or gives -1 after ten looks.
  const seenAfter = () => {
    for (let tick = 0; tick < 10; tick++) {
      if (look()) return tick;
      match.ticks(1);
    }
    return -1;
  };
  expect(fallen.alive).toBe(false);
  // Three ticks cover the 100 ms, two do not.
  expect(seenAfter()).toBe(3);

  Object.assign(foe, { x: 13000, y: 13000 });
  match.run(1);
  // This look also deletes the stored times, so the return starts a new reaction time.
  expect(look()).toBe(false);
  expect(seat.fogMemory.get(foe.id)).toMatchObject({ x: 7300, y: 7300 });
  Object.assign(foe, { x: 7300, y: 7300 });
  match.run(1);
  expect(seenAfter()).toBe(3);

  // After a longer time without looking, the bot notices the enemy anew.
  match.run(2);
  expect(look()).toBe(false);
});
