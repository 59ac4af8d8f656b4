/*
 * Plays short scenarios in which a bot decides only when a test calls match.turn, then checks the
 * commands it issued and the state left in its seat and memory. The tests place heroes, write
 * gold, health, orders and memory fields directly, and advance time with match.run where a timer
 * has to pass. Because state carries over between turns of one match, the order of the steps
 * within a test matters.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

const HOME = { x: 400, y: 400 };

/** The classic map with bots that decide only when the test asks them to. */
const matchAt = (atSec = 0) => botScenario({ map: 'real', structures: true, isQuiet: true, atSec });

/**
 * The target of the latest Move order, or undefined if the bot has received none.
 */
function goalOf(match: BotScenario, bot: Unit): Vec2 | undefined {
  return match.ordersOf(bot, 'Move').at(-1);
}

function hurt(hero: Unit, share: number): void {
  hero.hp = share * hero.stats.maxHp;
}

describe('the way home', () => {
  const far = { x: 6500, y: 6200 };
  const assign = (match: BotScenario, bot: Unit, order: MacroOrder, anchor: Vec2) =>
    match.assign(bot, { order, anchor });

  it('begins with a recall when the base is far, else on foot', () => {
    const match = matchAt();
    // Decides both cases. The near bot stands about 2260 units from it, closer than a fountain in
    // the base corner would be, so a recall spares nothing. The far bot is about 7800 away.
    const inhibitor = { x: 2600, y: 2600 };
    const away = match.bot('blue', { x: 10400, y: 2800, tier: 'hard' });
    const near = match.bot('blue', { x: 4200, y: 4200 });
    match.run(5);
    for (const bot of [away, near]) assign(match, bot, 'DEFEND_BASE', inhibitor);
    expect(match.turn(away)).toContainEqual({ type: 'Recall' });
    expect(match.intent(away)).toBe('RECALL');
    match.turn(near);
    expect(match.ordersOf(near, 'Recall')).toEqual([]);
    expect(goalOf(match, near)).toBeDefined();
  });

  it('waits while the hero has something more useful to do', () => {
    const match = matchAt();
    const bot = match.bot('blue', { ...far, role: 'jungle', tier: 'hard' });
    match.run(170);
    // Puts the first step 170 seconds in the past, so the opening phase does not keep the bot
    // busy.
    botMemory(bot)._aiFirstStepAt = 0;
    Object.assign(bot, { gold: 3000, totalGoldEarned: 3000 });
    // An expired eye is no reason to stay.
    Object.assign(bot.customState, { hasPioneerEye: true, pioneerEyeExpireAt: 100 });
    assign(match, bot, 'CATCH_WAVE', far);
    match.turn(bot);
    expect(match.ordersOf(bot, 'Recall')).toEqual([]);
    assign(match, bot, 'LANING', far);
    // Half a second has to pass, because the refused check above also restarted the interval
    // between checks.
    match.run(0.5).turn(bot);
    expect(match.ordersOf(bot, 'Recall')).toHaveLength(1);
    // The planned recall is recorded in the turn that starts the channel, so equal times show that
    // no walk came first.
    expect(botMemory(bot)._lastPlannedRecallAt).toBe(match.world.timeSec);
  });

  it('leads to a safer place first, and the walk ends if somebody disturbs it', () => {
    const match = matchAt();
    const bot = match.bot('blue', far);
    match.run(5);
    const seat = match.seat(bot);
    const walk = { x: 5600, y: 5300, reason: 'planned', isEmergency: false, expiresAt: 99 } as const;
    // A copy, since the recall code may move the target of the stored walk.
    seat.recallReposition = { ...walk };
    // Three seconds is just beyond the two seconds after which damage no longer ends a planned
    // walk.
    bot.lastDamagedAt = match.world.timeSec - 3;
    match.turn(bot);
    expect(goalOf(match, bot)).toMatchObject({ x: walk.x, y: walk.y });
    // About 860 units from the bot, within the 950 that disturb a planned walk.
    match.hero('red', { x: 7200, y: 6700 });
    match.turn(bot);
    expect(seat.recallReposition).toBeNull();
  });
});

describe('a hero that is sent somewhere', () => {
  // The last value of each row says whether a recall is expected.
  it.each([
    ['farms on at half health', { atSec: 1500, order: 'CATCH_WAVE', health: 0.5, gold: 0 }, false],
    [
      'catches its wave first at other times',
      { atSec: 900, order: 'CATCH_WAVE', health: 1, gold: 1150 },
      false,
    ],
  ] as const)('%s', (_, { atSec, order, health, gold }, recalls) => {
    const match = matchAt(atSec);
    const bot = match.bot('blue', { heroId: 'vespera', x: 5200, y: 5200, tier: 'hard' });
    Object.assign(bot, { gold, hp: health * bot.stats.maxHp });
    botMemory(bot)._aiFirstStepAt = 0;
    match.assign(bot, { order });
    expect(match.turn(bot).some(({ type }) => type === 'Recall')).toBe(recalls);
  });
});

it('leaves its carry only now and then to spend essence, and only if it may spend it', () => {
  const match = matchAt(1500);
  const bot = match.bot('blue', { role: 'support', tier: 'hard', x: 6500, y: 6200 });
  match.run(0.1);
  const { blue } = match.world.minionDoctrine.teams;
  const memory = botMemory(bot);
  memory._aiFirstStepAt = 0;
  const recalls = (atHomeBeforeSec: number, isAbsentPlayers: boolean) => {
    // All three calls happen at the same game time, so without this reset the interval between
    // checks would block the second and third.
    memory._lastRecallCheckAt = -99;
    blue.lastBotDecisionAt = match.world.timeSec - atHomeBeforeSec;
    Object.assign(blue, { spiritEssence: 600, fallbackToDefault: isAbsentPlayers });
    match.assign(bot, { order: 'LANING' });
    return match.turn(bot).some(({ type }) => type === 'Recall');
  };
  // The successful case has to come last: once a recall is channelling, the bot may not start
  // another.
  expect([recalls(170, false), recalls(190, true), recalls(190, false)]).toEqual([false, false, true]);
});

it('rests in the fountain until it is healed, and never recalls there', () => {
  const match = botScenario({ isQuiet: true });
  // Starts 1100 units from the fountain's centre, too far out to simply stand and heal, so a Move
  // home is expected.
  const bot = match.bot('blue', { ...HOME, x: 1500 });
  hurt(bot, 0.3);
  expect(match.turn(bot).at(-1)).toEqual({ type: 'Move', ...HOME });
  match.run(5);
  hurt(bot, 0.6);
  // No order at all means the bot has arrived and stays to heal.
  expect(match.turn(bot)).toEqual([]);
  // Health that regenerates on the way is enough.
  hurt(bot, 0.8);
  match.turn(bot);
  // The first Move led into the fountain, the second leads out of it.
  expect(match.ordersOf(bot, 'Move')).toHaveLength(2);
  expect(match.ordersOf(bot, 'Recall')).toEqual([]);
});

it('finishes a recall unless an approaching enemy would interrupt it', () => {
  const match = botScenario({ isQuiet: true });
  const bot = match.bot('blue', { x: 2000, y: 3000 });
  // At 1600 units the enemy is beyond the 1250 that can matter, so the channel continues. At 900,
  // early in the channel, it can arrive in time.
  const foe = match.hero('red', { x: 3600, y: 3000 });
  match.turn(bot);
  match.order(bot, { type: 'Recall' });
  expect(match.turn(bot)).toEqual([]);
  foe.x = 2900;
  match.turn(bot);
  expect(botMemory(bot)._recallAbortUntil).toBeGreaterThan(match.world.timeSec);

  // Just before the recall ends, only an enemy in range matters.
  foe.x = 3600;
  match.order(bot, { type: 'Recall' });
  // Leaves so little of the channel that an enemy at 900 units can no longer get into range,
  // although the same distance ended the first recall.
  match.run(7.8);
  foe.x = 2900;
  expect(match.turn(bot)).toEqual([]);
});
