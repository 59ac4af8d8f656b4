/*
 * Puts bots into situations from the fifteenth minute on and checks what one decision turn yields.
 * In matchAt the AI step does nothing, so a bot acts only through match.turn. Each test places a
 * bot, sets its gold, health or memory by hand and looks for an AttackUnit, a Recall or a Move
 * among the commands of that turn, or, in the last test, at what was bought. The clock is written,
 * not run forward, so a test over several moments sets timeSec before each turn while the same bot
 * carries its memory along.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { PingKind } from '#core/bots/people/pings';
import { countLegendaries } from '#core/combat/unit-loadout';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

/** Bots that decide only when they are asked to, on the classic map. */
function matchAt(timeSec: number): BotScenario {
  const match = botScenario({ map: 'real', structures: true });
  match.world.ai.step = () => {};
  // Seconds and ticks are set together so that they agree; nothing is simulated on the way to that
  // moment.
  Object.assign(match.world, { timeSec, tick: timeSec * TICKS_PER_SECOND });
  return match;
}

describe('a turret without cover', () => {
  // The case in which the turret is attacked. Each later row overrides one field of it, so a
  // failing row names the condition that broke.
  const FIT_PARTY = { party: 3, health: 1, isProtected: false, isCalledOff: false };

  it.each([
    ['is stormed by a fit party', {}, true],
    ['is left alone by two', { party: 2 }, false],
    ['is left to the others by who is hurt', { health: 0.45 }, false],
    ['is left alone while no wave lifts its protection', { isProtected: true }, false],
    ['is left alone when a person calls for retreat', { isCalledOff: true }, false],
  ])('%s', (_, changes, isStormed) => {
    const { party, health, isProtected, isCalledOff } = { ...FIT_PARTY, ...changes };
    const match = matchAt(1500);
    const turret = match.world.allStructures.find(
      ({ team, turretData }) => team === 'red' && turretData?.lane === 'mid' && turretData.tier === 'T1',
    )!;
    // The bots stand in a row, 80 units apart: the third is at x - 660, still within about 830
    // units of the turret. Only the first takes a turn; the others count by being there.
    const bots = Array.from({ length: party }, (_, index) =>
      match.bot('blue', { x: turret.x - 500 - 80 * index, y: turret.y - 500, tier: 'hard' }),
    );
    const bot = bots[0]!;
    bot.hp = health * bot.stats.maxHp;
    turret.turretData!.backdoorActive = isProtected;
    if (isCalledOff) {
      // A ping needs a sender, so a hero is registered as a person's first and its playerId gives
      // the command.
      const { playerId } = match.world.ai.trackHumanPlayer(match.hero('blue'), 'top');
      match.world.applyCommand(playerId, { type: 'Ping', pingType: PingKind.retreat, x: bot.x, y: bot.y });
    }
    match.assign(bot, { order: 'GROUP_FIGHT', targetStructureId: turret.id });
    const attacks = match.turn(bot).some(({ type }) => type === 'AttackUnit');
    expect(attacks).toBe(isStormed);
  });
});

describe('a hero that is sent somewhere', () => {
  // The rows work in pairs: the first two differ only in the order, the last two only in the time,
  // 1150 s against 900 s.
  it.each([
    ['heals before a fight', { atSec: 1500, order: 'GROUP_FIGHT', health: 0.5, gold: 0 }, true],
    ['farms on at half health', { atSec: 1500, order: 'CATCH_WAVE', health: 0.5, gold: 0 }, false],
    [
      'finishes an item before the first baron',
      { atSec: 1150, order: 'CATCH_WAVE', health: 1, gold: 1150 },
      true,
    ],
    [
      'catches its wave first at other times',
      { atSec: 900, order: 'CATCH_WAVE', health: 1, gold: 1150 },
      false,
    ],
  ] as const)('%s', (_, { atSec, order, health, gold }, recalls) => {
    const match = matchAt(atSec);
    const bot = match.bot('blue', { heroId: 'vespera', x: 5200, y: 5200, tier: 'hard' });
    Object.assign(bot, { gold, hp: health * bot.stats.maxHp });
    // openTurn fills this field with the current time only while it is unset. With 0 the bot
    // counts as playing since the start, not as having just begun.
    botMemory(bot)._aiFirstStepAt = 0;
    match.assign(bot, { order });
    expect(match.turn(bot).some(({ type }) => type === 'Recall')).toBe(recalls);
  });
});

it('does not go home again with gold that it has just carried out of the shop', () => {
  const recallsAfter = (seconds: number): boolean => {
    const match = matchAt(900);
    const bot = match.bot('blue', { heroId: 'vespera', x: 2200, y: 2200, tier: 'hard' });
    Object.assign(bot, { gold: 1320, totalGoldEarned: 5000 });
    botMemory(bot)._aiFirstStepAt = 0;
    // The last visit to the shop lies at 896 s in the first call and at 810 s in the second, with
    // the same gold in hand.
    match.seat(bot).lastShopAt = 900 - seconds;
    match.assign(bot, { order: 'GROUP_FIGHT' });
    return match.turn(bot).some(({ type }) => type === 'Recall');
  };
  expect([recallsAfter(4), recallsAfter(90)]).toEqual([false, true]);
});

it('walks well away before it tries again to recall for its first big item', () => {
  const match = matchAt(1050);
  const bot = match.bot('blue', { heroId: 'vespera', x: 5200, y: 5200, tier: 'hard' });
  bot.gold = 3000;
  // keepChannelling sets this time when an enemy breaks off a recall. Here it ran out a second
  // before the first turn, and still the bot must wait: 6 s after it is too early, 8 s is enough.
  Object.assign(botMemory(bot), { _aiFirstStepAt: 0, _recallAbortUntil: 1049 });
  match.assign(bot, { order: 'CATCH_WAVE' });
  const recallsAt = (timeSec: number) => {
    match.world.timeSec = timeSec;
    return match.turn(bot).some(({ type }) => type === 'Recall');
  };
  expect([1050, 1051, 1055, 1057].map(recallsAt)).toEqual([false, false, false, true]);
});

it.each([
  ['tries another spot when its walks have long got it nowhere', true],
  ['stays where it has nowhere to go', false],
])('%s', (_, isStuck) => {
  const match = matchAt(1500);
  const bot = match.bot('blue', { x: 5200, y: 5200, tier: 'hard' });
  match.assign(bot, { order: 'GROUP_FIGHT', anchor: { x: 5200, y: 5200 } });
  // No clock reaches this time, so a move that waits for it cannot be mistaken for the one under
  // test.
  botMemory(bot)._anchorHoverAt = Number.POSITIVE_INFINITY;
  const movesAt = (timeSec: number) => {
    match.world.timeSec = timeSec;
    // Renewed before each turn: the bot seems to have been walking a second ago, yet its position
    // stays the same because the match is not run.
    if (isStuck) match.seat(bot).lastMoveAt = timeSec - 1;
    return match.turn(bot).some(({ type }) => type === 'Move');
  };
  // The turns share one bot, so their order counts: 10 s after the first it still stays, after 13
  // s the stuck one moves.
  expect([1500, 1510, 1513].map(movesAt)).toEqual([false, false, isStuck]);
});

it.each([
  [30, false],
  [120, true],
])('after %i s in the seat of an absent person, spends that gold on a big item: %s', (awaySec, buys) => {
  const match = matchAt(900);
  const bot = match.bot('blue', { heroId: 'vespera', ...match.world.map.fountain.blue, gold: 3400 });
  match.world.applyUnitCommand(bot, { type: 'Buy', itemId: 'i_boot_sorc' });
  // Set again after the purchase, so that the price of the boots does not matter.
  bot.gold = 3000;
  // The takeover began at 870 s or at 780 s. This controller makes openTurn shop with
  // restrictions.
  Object.assign(match.seat(bot), { controller: 'AI_TAKEOVER', takeoverStartedAt: 900 - awaySec });
  match.turn(bot);
  expect(countLegendaries(bot) > 0).toBe(buys);
});
