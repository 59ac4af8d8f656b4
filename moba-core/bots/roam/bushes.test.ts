/*
 * Checks how bots use bushes: springing an ambush from one, and not walking blindly past one that
 * may hide enemies. Nearly all tests start from the fixture atBush, which puts a blue bot beside
 * one fixed bush of the real map; they then change the world and call the decision function
 * directly. The last test instead plays a whole bot turn to show that a plan already on the
 * blackboard is followed. The AI's random source is pinned wherever a test starts an ambush or
 * checks a path.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { isAmbushPromising, tryBushAmbush } from '#core/bots/roam/ambush';
import { checkAntiFacecheck } from '#core/bots/vision/facecheck';
import { dist } from '#core/kernel/geometry';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

/** A bot next to a river bush with open ground around it. */
function atBush(options: ScenarioBotOptions & { fog?: boolean } = {}) {
  const match = botScenario({ map: 'real', fog: options.fog ?? false, isQuiet: true });
  const { world } = match;
  world.tick = 30 * 300;
  match.ticks(2);
  // The bush must exist in the real map, or reading its centre fails and every test built on this
  // fixture breaks.
  const bush = world.map.bushes.find(({ id }) => id === 's38_bush_17')!;
  const { x, y } = bush.center;
  // The options are spread last, so a test can override the role, tier or position given here.
  const bot = match.bot('blue', { role: 'mid', tier: 'hard', x: x - 550, y: y - 100, ...options });
  return { match, bot, bush };
}

describe('an ambush', () => {
  function ambush() {
    const { match, bot } = atBush({ heroId: 'vespera', profile: { bushAmbushSkill: 1 } });
    // The foe starts 1250 to the right of the bush centre and moves left, towards both the bush
    // and the bot.
    const foe = match.hero('red', { x: bot.x + 1800, y: bot.y + 200, set: { vx: -300 } });
    // Must be set before the first call, so that a random roll there gets the lowest value and the
    // plan is made on each run.
    match.world.rng.ai.next = () => 0;
    const { blackboard } = match.context(bot).tactical;
    expect(tryBushAmbush(match.context(bot))).toBe(true);
    expect(blackboard.ambushPlan).toMatchObject({ leaderId: bot.id, participants: [bot.id] });
    return { match, bot, foe, blackboard };
  }

  it('waits in the bush and attacks whoever comes', () => {
    const { match, bot, foe, blackboard } = ambush();
    const { bushId, pos } = blackboard.ambushPlan!;
    // Puts the bot straight into its place, so the next call has to hold still there: no
    // waypoints, same bush.
    match.world.setUnitPosition(bot.id, pos.x, pos.y);
    expect(tryBushAmbush(match.context(bot))).toBe(true);
    expect([match.world.vision.getBushIdAt(bot.x, bot.y), bot.moveWaypoints]).toEqual([bushId, []]);
    match.world.setUnitPosition(foe.id, bot.x + 400, bot.y);
    expect(tryBushAmbush(match.context(bot))).toBe(true);
    // Either a skill or a basic attack counts, since which one comes first depends on the hero's
    // kit.
    expect([...match.ordersOf(bot, 'Cast'), ...match.ordersOf(bot, 'AttackUnit')]).not.toEqual([]);
    expect(botMemory(bot)._ambushState).toBe(undefined);
  });

  // Each speed creates one foe at the same spot, so the third case differs from the first only in
  // their number.
  it.each([
    ['is worth other work against one who walks into it', [-300], true],
    ['is not against one who walks away', [300], false],
    ['is not against two', [-300, -300], false],
  ])('%s', (_, speeds, isPromising) => {
    const { match, bot, bush } = atBush({ heroId: 'vespera' });
    const { x, y } = bush.center;
    for (const vx of speeds) match.hero('red', { x: x + 1250, y, set: { vx } });
    expect(isAmbushPromising(match.context(bot))).toBe(isPromising);
  });

  // Each change is applied after the plan exists. The two extra foes join the one from the setup,
  // which makes three against one.
  it.each<[string, (match: BotScenario, bot: ReturnType<typeof atBush>['bot']) => void]>([
    ['hurt', (_, bot) => Object.assign(bot, { hp: 0.4 * bot.stats.maxHp })],
    [
      'outnumbered',
      (match, { x, y }) => [1, 2].forEach((i) => void match.hero('red', { x: x + 1500, y: y + 100 * i })),
    ],
    ['tired of waiting', (match) => void match.run(5.6)],
  ])('is given up by a hero that is %s', (_, change) => {
    const { match, bot } = ambush();
    change(match, bot);
    expect(tryBushAmbush(match.context(bot))).toBe(false);
    expect(botMemory(bot)._ambushState).toBe(undefined);
  });
});

describe('an unseen bush on the way', () => {
  // The straight way from the bot to the goal passes about 12 units from the bush centre: it
  // climbs 200 over 1250, so after 550 it has climbed 88 of the 100 needed. Missing enemies and
  // fog risk must be set before the check reads them.
  function walkPast(options: ScenarioBotOptions = {}, isFeared = true) {
    const { match, bot, bush } = atBush({ fog: true, heroId: 'aeria_frost_archer', ...options });
    const { x, y } = bush.center;
    const context = match.context(bot);
    context.tactical.blackboard.missingEnemyCount = 2;
    if (isFeared) context.tactical.fogRisk.fill(1.5);
    match.world.rng.ai.next = () => 0.5;
    return { match, bot, bush, verdict: checkAntiFacecheck(context, { x: x + 700, y: y + 100 }) };
  }

  it('gets a ward first', () => {
    const { match, bot, bush, verdict } = walkPast({ set: { trinket: ward(1) } });
    expect(verdict).toEqual({ blocked: true });
    const [placed] = match.ordersOf(bot, 'UseItem');
    expect(placed).toMatchObject({ slot: 12, ...bush.center });
  });

  it('is passed at a distance by a marksman without one', () => {
    const { bush, verdict } = walkPast({ set: { trinket: ward(0) } });
    const { x, y } = verdict.safeGoal!;
    expect(dist(x, y, bush.center.x, bush.center.y)).toBeGreaterThanOrEqual(420);
  });

  // Without a third element, isFeared falls back to true, so the first two heroes go on despite
  // the risk.
  it.each<[string, ScenarioBotOptions, boolean?]>([
    ['a fighter in good health', { heroId: 'libai', set: { trinket: ward(0) } }],
    ['a beginner', { profile: { antiFacecheckSkill: 0.1 } }],
    ['anybody when nothing is to be feared', {}, false],
  ])('does not stop %s', (_, options, isFeared) => {
    expect(walkPast(options, isFeared).verdict).toEqual({ blocked: false });
  });
});

it('sends the leader of an ambush that the commander has called into its bush', () => {
  const match = botScenario({ map: 'real', structures: true, isQuiet: true, atSec: 300 });
  const { bushId, center: pos } = match.world.map.bushes.find(({ id }) => id === 's38_bush_17')!;
  const bot = match.bot('blue', { role: 'mid', tier: 'hard', x: pos.x - 550, y: pos.y - 100 });
  // Read after the two ticks, so that the plan is fresh and still has five seconds left when the
  // turn is played.
  const now = match.ticks(2).world.timeSec;
  const plan = { leaderId: bot.id, participants: [bot.id], createdAt: now, expiresAt: now + 5 };
  match.context(bot).tactical.blackboard.ambushPlan = { ...plan, bushId, pos, lane: 'mid' };
  match.turn(bot);
  expect(match.ordersOf(bot, 'Move').at(-1)).toMatchObject(pos);
});

function ward(charges: number) {
  return { itemId: 't_yellow', stacks: 1, cooldownRemaining: 0, purchasedAt: 0, charges, maxCharges: 2 };
}
