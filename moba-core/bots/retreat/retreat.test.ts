/*
 * Checks when a bot's retreat starts and stops, and which point the wall-aware routing picks. The
 * first group plays whole bot turns in a scenario and reads the seat's retreating flag, moving
 * units and changing health by hand between turns. The second group calls
 * resolveWallSafeRetreatPoint directly with a fixed goal, so the decision to retreat plays no part
 * there.
 */
import { describe, expect, it } from 'vitest';
import { resolveWallSafeRetreatPoint } from '#core/bots/retreat/wall-safe-retreat';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { botScenario } from '#core/testing/bot-scenario';

function hurt(hero: Unit, share: number): void {
  hero.hp = share * hero.stats.maxHp;
}

describe('a retreat', () => {
  it('begins when a hero is injured, and ends in the base, not before', () => {
    const match = botScenario({ isQuiet: true });
    const bot = match.bot('blue', { x: 3000, y: 3000, tier: 'hard' });
    const foe = match.hero('red', { x: 3400, y: 3400 });
    const seat = match.seat(bot);
    // A foe about 566 away does not start a retreat while the bot is healthy; the drop to 20%
    // health below does.
    match.turn(bot);
    expect(seat.retreating).toBe(false);
    hurt(bot, 0.2);
    match.turn(bot);
    expect(seat.retreating).toBe(true);
    // The last waypoint is where the ordered path ends, and it must be at least 300 farther from
    // the foe than the bot is now.
    const goal = bot.moveWaypoints.at(-1)!;
    expect(dist(goal.x, goal.y, foe.x, foe.y)).toBeGreaterThan(dist(bot.x, bot.y, foe.x, foe.y) + 300);

    // Slightly more health, or losing sight of the enemy, is no reason to turn around.
    hurt(bot, 0.4);
    Object.assign(foe, { x: 5500, y: 5500 });
    match.run(1).turn(bot);
    expect(seat.retreating).toBe(true);
    // The bot is put into its base by hand, and a channel that may be running is cleared with it.
    Object.assign(bot, { x: 900, y: 900, channelState: null });
    match.turn(bot);
    expect(seat.retreating).toBe(false);
  });

  it('begins when the bot is outnumbered, and ends a moment after that', () => {
    const match = botScenario({ isQuiet: true });
    const bot = match.bot('blue', { x: 3000, y: 3000, tier: 'hard' });
    // The foes stand at x 3400, 3500 and 3600, and the bot keeps its full health, so their number
    // is what triggers the retreat.
    const foes = [1, 2, 3].map((i) => match.hero('red', { x: 3300 + 100 * i, y: 3300 }));
    match.turn(bot);
    expect(match.seat(bot).retreating).toBe(true);
    for (const foe of foes) Object.assign(foe, { x: 5500, y: 5500 });
    // After the first run the retreat must still be on; it may end after the second.
    match.run(1).turn(bot);
    expect(match.seat(bot).retreating).toBe(true);
    match.run(1).turn(bot);
    expect(match.seat(bot).retreating).toBe(false);
    // Whoever is unhurt doesn't go home for that.
    expect(match.ordersOf(bot, 'Recall')).toEqual([]);
  });
});

describe('a way to flee', () => {
  const home = { x: 400, y: 400 };

  it('is straight if nobody is in the way', () => {
    const match = botScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000 });
    const behind = match.hero('red', { x: 3500, y: 3500 });
    // This foe is 1600 away, just outside the 1550 within which visible enemies count when the
    // flight is not urgent.
    const far = match.hero('red', { x: 3000, y: 4600 });
    const flee = (enemies: Unit[]) =>
      resolveWallSafeRetreatPoint(match.world, bot, 'blue', home, undefined, enemies, false);
    // toBe compares identity, so the goal object itself must come back and not an equal copy.
    expect(flee([])).toBe(home);
    expect(flee([far])).toBe(home);
    expect(flee([behind])).toBe(home);
  });

  it('avoids whoever stands in it, and prefers the shadow of a wall', () => {
    const wall = [
      { x: 2240, y: 3040 },
      { x: 2360, y: 3040 },
      { x: 2360, y: 3170 },
      { x: 2240, y: 3170 },
    ];
    const match = botScenario({ walls: [wall] });
    const bot = match.bot('blue', { x: 2150, y: 3300 });
    // The foe is about 531 from the bot and almost exactly in the direction of the goal, so the
    // direct way must be refused.
    const foe = match.hero('red', { x: 1800, y: 2900 });
    const goal = { x: 1450, y: 2400 };
    const { x, y } = resolveWallSafeRetreatPoint(match.world, bot, 'blue', goal, foe, [foe], false);
    expect(dist(x, y, foe.x, foe.y)).toBeGreaterThan(dist(bot.x, bot.y, foe.x, foe.y) + 300);
    // A wall hit on the line to the foe shows that the chosen point is hidden from it.
    expect(match.world.navGrid.raycastWall(x, y, foe.x, foe.y, 'blue').hit).toBe(true);
  });
});
