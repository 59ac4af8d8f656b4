import { describe, expect, it, test } from 'vitest';
import {
  evaluateTakeover,
  TAKEOVER_THRESHOLDS,
  type TakeoverCheckInput,
} from '#core/bots/people/human-takeover';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

// At second 100, a player is idle after 30 seconds without input, or after 60 while configuring
// minions; a disconnection counts after 15. The row with 5e-10 falls short of 30 by a rounding
// error and must still count. A dead or held hero moves the last input up to 100, so waiting is
// not idleness. The player who has just gone shows that 90 idle seconds do not count while
// disconnected.
test.each<[string, Partial<TakeoverCheckInput>, string, number]>([
  ['plays', { lastAliveInputAtSec: 71 }, 'none', 71],
  ['has been idle for just long enough', { lastAliveInputAtSec: 70 + 5e-10 }, 'afk', 70 + 5e-10],
  ['waits for its hero', { lastAliveInputAtSec: 10, heroAlive: false }, 'none', 100],
  ['is held in the fountain', { lastAliveInputAtSec: 10, fountainBarrierActive: true }, 'none', 100],
  ['configures its minions', { lastAliveInputAtSec: 41, configuringDoctrine: true }, 'none', 41],
  ['has forgotten its minions', { lastAliveInputAtSec: 40, configuringDoctrine: true }, 'afk', 40],
  ['has just gone', { lastAliveInputAtSec: 10, connected: false, disconnectedAtSec: 86 }, 'none', 10],
  ['is gone, dead or not', { connected: false, disconnectedAtSec: 85, heroAlive: false }, 'disconnect', 100],
])('a player who %s', (_, change, reason, nextLastAliveInputAtSec) => {
  // Without a change this is a connected player whose last input was 10 seconds ago, so each row
  // differs only in what it names.
  const decision = evaluateTakeover({
    connected: true,
    heroAlive: true,
    configuringDoctrine: false,
    fountainBarrierActive: false,
    disconnectedAtSec: null,
    lastAliveInputAtSec: 90,
    elapsedSec: 100,
    matchSec: 100,
    thresholds: TAKEOVER_THRESHOLDS,
    ...change,
  });
  const shouldTakeover = reason !== 'none';
  expect(decision).toEqual({
    shouldTakeover,
    reason,
    nextLastAliveInputAtSec,
    clearDoctrineConfig: shouldTakeover,
  });
});

describe('in a match', () => {
  /** A player's hero on the middle lane, with an enemy approaching. */
  function playedMatch(): { match: BotScenario; hero: Unit; order: (command: UnitCommand) => void } {
    // The barrier holds the hero for 5 seconds, and idleness is counted from its end. The takeover
    // is therefore due at 35 seconds, not at 30.
    const match = botScenario({ map: 'real', structures: true, spawners: true, fog: true, barrierSec: 5 });
    const hero = match.hero('blue', { heroId: 'vagner', ...match.world.map.fountain.blue });
    match.world.ai.trackHumanPlayer(hero, 'mid');
    const order = (command: UnitCommand) => {
      expect(match.world.applyCommand(hero.playerId!, command).ok).toBe(true);
    };
    return { match, hero, order };
  }

  it('a bot plays for whoever is idle, and the first order gives the hero back', () => {
    const { match, hero, order } = playedMatch();
    const { ai } = match.world;
    const seat = match.seat(hero);
    // 34.9 and then 35.1 seconds enclose the moment of the takeover.
    match.run(34.9);
    expect([seat.controller, match.orders.length]).toEqual(['HUMAN', 0]);
    match.run(0.2);
    expect(seat.controller).toBe('AI_TAKEOVER');
    expect(ai.resolveSeatTier(seat).id).toBe('normal');
    match.run(25);
    expect(dist(hero.x, hero.y, ...fountainOf(match))).toBeGreaterThan(3000);

    // A ping does not make the bot hand over the hero, nor does the hero answer its own player.
    order({ type: 'Ping', pingType: 1, x: hero.x, y: hero.y });
    expect([seat.controller, ai.consumeTeamPingResponses()]).toEqual(['AI_TAKEOVER', []]);

    // With the player's first order, everything that the bot had planned is cancelled.
    hero.bufferedCmds.push({ cmd: { type: 'Recall' }, expireAt: 999 });
    hero.pendingCast = {
      cmd: { type: 'Cast', slot: 0, targetKind: 'unit' },
      targetId: hero.id,
      castRange: 1,
      expireAt: 999,
    };
    seat.retreating = true;
    // The count is taken before the player's order and must be the same 6 seconds later: the bot
    // gives no more orders, and the player's own is not counted among them.
    const given = match.orders.length;
    const goal = { x: hero.x - 500, y: hero.y - 500 };
    order({ type: 'Move', ...goal });
    expect(seat).toMatchObject({ controller: 'HUMAN', retreating: false, takeoverStartedAt: null });
    // The bot played from about 35.0 to 60.1 seconds.
    expect(seat.totalTakeoverSec).toBeCloseTo(25.1, 1);
    match.run(6);
    expect(match.orders).toHaveLength(given);
    expect(dist(hero.x, hero.y, goal.x, goal.y)).toBeLessThan(60);
  });

  it('a bot plays for a disconnected player until the connection is back', () => {
    const { match, hero } = playedMatch();
    const { ai } = match.world;
    const seat = match.seat(hero);
    ai.markPlayerDisconnected(hero.playerId!, 0);
    match.run(10);
    // A repeated report must not restart the clock. Counted from 0, the limit of 15 seconds lies
    // between the next two checks; counted from 10, it would not be reached until 25.
    ai.markPlayerDisconnected(hero.playerId!, 10);
    match.run(4.9);
    expect(seat.controller).toBe('HUMAN');
    match.run(0.2);
    expect(seat.controller).toBe('AI_TAKEOVER');
    match.run(10);
    expect(hero.moveWaypoints.length).toBeGreaterThan(0);
    ai.markPlayerReconnected(hero.playerId!, match.world.timeSec);
    // The bot's path is dropped at once, or the hero would walk on without its player's order.
    expect([seat.controller, hero.moveWaypoints.length]).toEqual(['HUMAN', 0]);
    // Reconnecting also restarts the clock for idleness. After 29 seconds without input the player
    // is still one short of the limit.
    match.run(29);
    expect(seat.controller).toBe('HUMAN');
  });

  it('the host may decide instead', () => {
    const match = botScenario();
    const { ai } = match.world;
    const [hero, other] = [match.hero('blue'), match.hero('blue')];
    const seat = ai.trackHumanPlayer(hero, 'mid', 0, { externalTakeoverManagement: true });
    const bot = ai.attachBot(other);
    // Longer than the 30 seconds after which an idle player would lose the hero without the host's
    // option.
    match.run(40);
    expect(seat.controller).toBe('HUMAN');
    for (const [on, now] of [
      [true, 40],
      [true, 45],
      [false, 50],
      [true, 60],
      [false, 80],
    ] as const) {
      ai.setExternalTakeover(hero.playerId!, on, now, match.world);
      expect(seat.controller).toBe(on ? 'AI_TAKEOVER' : 'HUMAN');
    }
    // 40 to 50 and 60 to 80 make 30 seconds. The repeated switch at 45 must not restart the count,
    // which would give 25.
    expect(seat.totalTakeoverSec).toBe(30);
    // Switching off the takeover must not turn a bot's own seat into a player's.
    ai.setExternalTakeover(other.playerId!, false, 90, match.world);
    expect(bot.controller).toBe('BOT');
  });
});

function fountainOf({ world }: BotScenario): [number, number] {
  const { x, y } = world.map.fountain.blue;
  return [x, y];
}

it('never sells what an absent player has bought', () => {
  const match = botScenario({ map: 'real', structures: true, isQuiet: true, atSec: 1300 });
  const bot = match.bot('blue', { heroId: 'vespera', ...match.world.map.fountain.blue, gold: 2e4 });
  const own = ['i_doran_ring', 'i_dag', 'i_long', 'i_cloth', 'i_ruby', 'i_null'];
  for (const itemId of own) match.world.applyUnitCommand(bot, { type: 'Buy', itemId });
  // Plays one turn and counts the sales in it.
  const sales = () => match.turn(bot).filter(({ type }) => type === 'Sell').length;
  Object.assign(match.seat(bot), { controller: 'AI_TAKEOVER', takeoverStartedAt: 900 });
  expect(sales()).toBe(0);
  // The same hero with the same items now belongs to the bot. That it sells shows that the zero
  // above came from the seat and not from the items.
  Object.assign(match.seat(bot), { controller: 'BOT', takeoverStartedAt: null });
  match.run(1);
  expect(sales()).toBeGreaterThan(0);
});
