/*
 * Tries bots under the rules of two modes, a duel of one against one and a royale with a closing
 * ring. The helper closing moves only the ring forward, before any hero is placed, so the time
 * that passes costs nobody health. After that a test either runs the match and judges by place,
 * damage and health, or asks a single turn or helper for its answer.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { pullIntoRing, staysInRing } from '#core/bots/awareness/places/ring-sense';
import { shouldCastUltimate } from '#core/bots/skills/ultimate';
import { dist } from '#core/kernel/geometry';
import { stepRoyaleZone } from '#core/map/royale-ring';
import { TICK_DT } from '#core/model/basics';
import { botScenario } from '#core/testing/bot-scenario';

it('waits for minions and skills in a duel, and then looks for the kill', () => {
  const duel = (level: number) => {
    const match = botScenario({ map: 'real', modeId: 'classic_1v1', structures: true, spawners: true });
    const bots = (['blue', 'red'] as const).map((team) =>
      match.bot(team, {
        role: 'top',
        tier: 'hard',
        heroId: 'kazar',
        level,
        x: 7435,
        y: team === 'blue' ? 6900 : 7900,
      }),
    );
    match.run(60);
    return bots.map(({ hp, stats }) => hp / stats.maxHp > 0.9);
  };
  expect(duel(1)).toEqual([true, true]);
  // One false is enough: after 60 s at least one of the two, whichever it is, must be down to 90 %
  // of its health or less.
  expect(duel(6)).toContain(false);
});

describe('in the closing ring', () => {
  const closing = (seconds: number) => {
    const match = botScenario({ map: 'real', modeId: 'royale', spawners: true });
    const { world } = match;
    for (let i = 0; i < seconds / TICK_DT; i++) stepRoyaleZone(world.royaleZone!, TICK_DT);
    // The loop moves the ring but not the world, so the tick count is brought level with it.
    world.tick = Math.round(seconds / TICK_DT);
    return match;
  };

  it('walks inwards before it comes', () => {
    const match = closing(80);
    const { centerX, centerY } = match.world.royaleZone!;
    const bot = match.bot('blue', { role: 'top', x: 400, y: 400 });
    match.run(25);
    // The radius is read anew after the 25 s, so the bot is measured against the ring as it is by
    // then.
    expect(dist(bot.x, bot.y, centerX, centerY)).toBeLessThan(match.world.royaleZone!.currentRadius);
    expect(match.eventsOf('Damage').some(({ targetId }) => targetId === bot.id)).toBe(false);
  });

  it('backs off to a place that it need not leave at once', () => {
    const { world } = closing(325);
    const place = { x: 9500, y: 9500 };
    // The point is changed in place, which is why the same object is tested below.
    pullIntoRing(world, place);
    // Two more seconds of closing, so that a point only just inside the ring would not do.
    stepRoyaleZone(world.royaleZone!, 2);
    expect(staysInRing(world, place.x, place.y)).toBe(true);
  });

  it('waits after a retreat while the enemies are near, and then comes back', () => {
    const comes = (secondsAgo: number) => {
      const match = closing(330);
      const bot = match.bot('blue', { x: 7400, y: 6200 });
      match.hero('red', { x: 7400, y: 7350 });
      // The regrouping is already over in both calls, by 5 s or by 20 s, with the enemy 1150 units
      // away. Only the longer wait lets the bot come back.
      botMemory(bot)._regroupUntil = match.world.timeSec - secondsAgo;
      // The bot stands at y 6200, so only a move of more than 200 units towards the enemy counts
      // as coming back.
      return match.turn(bot).some((order) => order.type === 'Move' && order.y > 6400);
    };
    expect([comes(5), comes(20)]).toEqual([false, true]);
  });

  it('saves no ultimate for a dragon that nobody can reach', () => {
    const match = closing(330);
    match.run(1);
    const bot = match.bot('blue', { tier: 'hard', x: 7000, y: 7900 });
    bot.skills!.R.rank = 1;
    const foe = match.hero('red', { x: 7500, y: 7900, set: { hp: 600 } });
    expect(shouldCastUltimate(match.fight(bot, foe))).toBe(true);
  });

  it('avoids camps that would kill a jungler', () => {
    const match = closing(95);
    const { pos } = match.world.map.camps.find(
      ({ campType, team }) => campType === 'red' && team === 'blue',
    )!;
    const bot = match.bot('blue', {
      role: 'jungle',
      tier: 'hard',
      heroId: 'libai',
      level: 3,
      x: pos.x,
      y: pos.y - 900,
    });
    bot.hp *= 0.5;
    match.run(20);
    // Staying alive is not enough: from half its health the bot may drop only a little, so a
    // costly fight at the camp fails too.
    expect(bot.alive && bot.hp > 0.45 * bot.stats.maxHp).toBe(true);
  });
});
