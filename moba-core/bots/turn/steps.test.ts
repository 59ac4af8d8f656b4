/*
 * Checks what bots do on the way home, in an ambush, without a task, at a person's call and at the
 * first buff. Where the AI step is replaced, time can pass without a bot deciding, and a test
 * reads the commands of single turns. The two tests of a bot without a task let the AI run and
 * judge by where the bot ends up; they also hold the commander's plan still, as it could otherwise
 * replace the assigned order during the run.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { dist } from '#core/kernel/geometry';
import { TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

/** Bots that decide only when they are asked to, on the classic map. */
function quietMap(): BotScenario {
  const match = botScenario({ map: 'real', structures: true });
  match.world.ai.step = () => {};
  return match;
}

/**
 * Takes the last Move, as a later one replaces those before it; undefined means that the bot was
 * not sent anywhere.
 */
function goalOf(match: BotScenario, bot: Unit): Vec2 | undefined {
  return match.ordersOf(bot, 'Move').at(-1);
}

const BLUE_BOT_LANE = { x: 9500, y: 900 };
const MIDDLE = { x: 7435, y: 7435 };

describe('the way home', () => {
  const far = { x: 6500, y: 6200 };
  const assign = (match: BotScenario, bot: Unit, order: MacroOrder, anchor: Vec2) =>
    match.assign(bot, { order, anchor });

  it('begins with a recall when the base is far, else on foot', () => {
    const match = quietMap();
    const inhibitor = { x: 2600, y: 2600 };
    // This bot is about 7800 units from the inhibitor, the next one about 2260, which is near
    // enough to walk.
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

  it('waits while the hero has something better to do than to spend its gold', () => {
    const match = quietMap();
    const bot = match.bot('blue', { ...far, role: 'jungle', tier: 'hard' });
    match.run(170);
    // Without this, openTurn would take the turn at 170 s for the bot's first.
    botMemory(bot)._aiFirstStepAt = 0;
    Object.assign(bot, { gold: 3000, totalGoldEarned: 3000 });
    // An eye that has expired keeps nobody in the field.
    Object.assign(bot.customState, { hasPioneerEye: true, pioneerEyeExpireAt: 100 });
    // pickOrder leaves this order to a jungler as it is, even though the hero already stands at
    // the anchor.
    assign(match, bot, 'CATCH_WAVE', far);
    match.turn(bot);
    expect(match.ordersOf(bot, 'Recall')).toEqual([]);
    // Gold and place stay the same; only the order changes, and that sets the recall free.
    assign(match, bot, 'LANING', far);
    match.run(0.5).turn(bot);
    expect(match.ordersOf(bot, 'Recall')).toHaveLength(1);
    expect(botMemory(bot)._lastPlannedRecallAt).toBe(match.world.timeSec);
  });

  it('leads to a better place first, and the walk ends when somebody disturbs it', () => {
    const match = quietMap();
    const bot = match.bot('blue', far);
    match.run(5);
    const seat = match.seat(bot);
    // The walk expires at 99 s, long after the 5 s that have run, so it cannot end here by running
    // out of time.
    const walk = { x: 5600, y: 5300, reason: 'planned', isEmergency: false, expiresAt: 99 } as const;
    // A copy, so that the expected point stays as written whatever the turn does to the seat.
    seat.recallReposition = { ...walk };
    // A hit 3 s ago does not stop the walk; the enemy who appears below, about 860 units away,
    // does.
    bot.lastDamagedAt = match.world.timeSec - 3;
    match.turn(bot);
    expect(goalOf(match, bot)).toMatchObject({ x: walk.x, y: walk.y });
    match.hero('red', { x: 7200, y: 6700 });
    match.turn(bot);
    expect(seat.recallReposition).toBeNull();
  });
});

it('sends the leader of an ambush that the commander has called into its bush', () => {
  const match = quietMap();
  match.world.tick = 300 * TICKS_PER_SECOND;
  const { bushId, center: pos } = match.world.map.bushes.find(({ id }) => id === 's38_bush_17')!;
  const bot = match.bot('blue', { role: 'mid', tier: 'hard', x: pos.x - 550, y: pos.y - 100 });
  // Read after the two ticks, so that the plan is fresh in the turn and still has 5 s to go.
  const now = match.ticks(2).world.timeSec;
  const plan = { leaderId: bot.id, participants: [bot.id], createdAt: now, expiresAt: now + 5 };
  // Written straight to the blackboard in place of a commander's decision, with the bot as leader
  // and only participant.
  match.context(bot).tactical.blackboard.ambushPlan = { ...plan, bushId, pos, lane: 'mid' };
  match.turn(bot);
  expect(goalOf(match, bot)).toMatchObject(pos);
});

describe('a bot without a task', () => {
  it('walks to its post and never stands there for long', () => {
    const match = botScenario({ map: 'real' });
    const bot = match.bot('blue', { ...MIDDLE, x: 6000 });
    const { commanders } = match.world.ai;
    match.assign(bot, { order: 'GROUP_FIGHT', anchor: MIDDLE });
    commanders.blue.update = () => commanders.blue.plan;
    match.runUntil(() => dist(bot.x, bot.y, MIDDLE.x, MIDDLE.y) < 100, 20);
    // The place where the bot arrived. It gets 10 s to stir more than 50 units from here, and
    // after 20 s more it must still be within 300 of its post.
    const { x, y } = bot;
    match.runUntil(() => dist(bot.x, bot.y, x, y) > 50, 10);
    match.run(20);
    expect(dist(bot.x, bot.y, MIDDLE.x, MIDDLE.y)).toBeLessThan(300);
  });

  it('stays beside its carry as a support', () => {
    const match = botScenario({ map: 'real' });
    const carry = match.hero('blue', { ...BLUE_BOT_LANE, heroId: 'aeria_frost_archer' });
    const support = match.bot('blue', { x: 8400, y: 900, role: 'support', heroId: 'lyra' });
    const { commanders } = match.world.ai;
    // The anchor lies 1500 units beyond the carry, so a support that simply stood at its post
    // would miss the limit of 700.
    match.assign(support, { lane: 'bot', anchor: { x: 11000, y: 1000 } });
    commanders.blue.update = () => commanders.blue.plan;
    match.run(96);
    // Put back 1100 units from the carry, so the support has to close the gap within the last 12
    // s.
    Object.assign(support, { x: 8400, y: 900 });
    match.run(12);
    expect(dist(support.x, support.y, carry.x, carry.y)).toBeLessThan(700);
  });
});

describe('a call of a person', () => {
  const call = (pingType: 6 | 8, bot: ScenarioBotOptions, at: Vec2) => {
    const match = quietMap();
    const hero = match.bot('blue', bot);
    match.run(1);
    // The signal is written directly instead of being sent as a ping; it holds until 9 s, well
    // past the one second that has run.
    match.world.ai.teamSignals.blue = { pingType, ...at, until: 9 };
    match.turn(hero);
    return goalOf(match, hero);
  };

  it.each<[string, 6 | 8, Vec2, Vec2 | undefined]>([
    ['to rally brings bots', 8, { x: 6000, y: 6000 }, MIDDLE],
    ['to retreat sends them to a turret', 6, { x: 7000, y: 7000 }, undefined],
  ])('%s', (_, pingType, from, expected) => {
    const goal = call(pingType, from, MIDDLE)!;
    // A rally must lead to within 60 units of the call. For a retreat the sum of the coordinates
    // has to fall from 14000 to below 13000, which is towards the blue base.
    if (expected) expect(dist(goal.x, goal.y, expected.x, expected.y)).toBeLessThan(60);
    else expect(goal.x + goal.y).toBeLessThan(13000);
  });
});

it('helps a person with the first buff, and leaves the last of its health', () => {
  const match = botScenario({ map: 'real', spawners: true });
  const { world } = match;
  world.ai.step = () => {};
  // The clock jumps to 100 s and two ticks follow, so that the buff is on the map when it is
  // looked up.
  world.tick = 100 * TICKS_PER_SECOND;
  match.ticks(2);
  const buff = world.units.find(({ monsterData }) => monsterData?.monsterType === 'red_main')!;
  const person = match.hero('blue', { x: buff.x + 100, y: buff.y });
  world.ai.trackHumanPlayer(person, 'jungle', world.timeSec);
  // Marks the person as already fighting the buff, since no attack is played out here.
  person.autoAttack.targetId = buff.id;
  const helpsAt = (health: number): boolean => {
    buff.hp = health * buff.stats.maxHp;
    const bot = match.bot('blue', { role: 'bot', x: buff.x, y: buff.y + 100 });
    return match.turn(bot).some((order) => order.type === 'AttackUnit' && order.targetId === buff.id);
  };
  // The limit lies between these two shares of the buff's health: at half the bot joins in, at 40
  // % it leaves the rest to the person.
  expect([0.5, 0.4].map(helpsAt)).toEqual([true, false]);
});
