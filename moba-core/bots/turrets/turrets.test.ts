/*
 * Checks how bots behave around enemy turrets, inhibitors and the nexus, using scenarios on the
 * real map. Small helpers place a bot near a turret, give it minion cover and read back its latest
 * movement order. Some tests call a single decision function, others play a whole turn or let the
 * match run and look at orders, intent or position. Memory fields, turret targets and hit points
 * are set directly, so that each expectation hangs on one changed condition.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { sizeUpFight } from '#core/bots/fight/fight-steps';
import { evaluateSituation } from '#core/bots/turn/evaluation';
import { openTurn } from '#core/bots/turn/opening';
import { computeAdvanceGoal } from '#core/bots/turrets/advance-goal';
import { daresToSiege } from '#core/bots/turrets/siege-steps';
import { isStructureSafeToHit } from '#core/bots/turrets/turret-cover';
import { tryEscapeTurretAggro } from '#core/bots/turrets/turret-escape';
import { dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { PingKind } from '#core/model/unit-command';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

/** A blue bot walking to the outer red turret of the middle lane. */
function atTurret(offset: Partial<Vec2> = {}) {
  // The offset replaces coordinates instead of being added to them: { x: 0 } puts the bot at map
  // position 0, not straight above or below the turret. Tests that do this move the bot again
  // before using it.
  const match = botScenario({ map: 'real', structures: true });
  const turret = match.world.allStructures.find(
    ({ team, turretData }) => team === 'red' && turretData?.lane === 'mid' && turretData.tier === 'T1',
  )!;
  const bot = match.bot('blue', { x: turret.x - 900, y: turret.y - 900, ...offset });
  return { match, turret, bot, reach: turretReach(turret, bot.radius) };
}

/**
 * Two minions about 424 and 484 from the turret's center. Their 3000 hit points let them outlast
 * several turret shots, which durable cover requires.
 */
function coverFor(match: BotScenario, { x, y }: Unit): void {
  for (const dx of [-300, -380]) {
    match.place('minion', 'blue', { x: x + dx, y: y - 300, base: { hp: 3000 } });
  }
}

/**
 * Reads the last Move order, so earlier orders of the same test do not matter. Without such an
 * order the destructuring throws.
 */
function whereTo(match: BotScenario, bot: Unit): Vec2 {
  const { x, y } = match.ordersOf(bot, 'Move').at(-1)!;
  return { x, y };
}

describe('an enemy turret', () => {
  it('is not approached, unless minions draw its fire or the hero dives', () => {
    const { match, turret, bot, reach } = atTurret();
    const context = match.context(bot);
    context.moveTo(turret.x - 200, turret.y - 200, true);
    const outside = whereTo(match, bot);
    // The requested point is about 283 from the turret, well inside its reach, so the order must
    // have been changed to end outside.
    expect(dist(outside.x, outside.y, turret.x, turret.y)).toBeGreaterThan(reach + 35);

    // Match time stands still between these calls, so one second is enough to keep the dive
    // committed for the next order.
    botMemory(bot)._diveCommitUntil = match.world.timeSec + 1;
    context.moveTo(turret.x - 200, turret.y - 200, true);
    expect(dist(whereTo(match, bot).x, whereTo(match, bot).y, turret.x, turret.y)).toBeLessThan(reach);
    // Ends the dive, so that the last part can succeed only because of the minions.
    botMemory(bot)._diveCommitUntil = 0;

    coverFor(match, turret);
    match.context(bot).moveTo(turret.x - 260, turret.y - 200, true);
    expect(dist(whereTo(match, bot).x, whereTo(match, bot).y, turret.x, turret.y)).toBeLessThan(reach);
  });

  it('protects only whom it reaches: bots fight the enemy who stands in the open', () => {
    const { match, turret, bot } = atTurret({ x: 0 });
    // The bot is 1100 from the turret. The weak enemy stands 300 from the turret and 800 from the
    // bot; the other is 700 from the bot but about 1304 from the turret.
    Object.assign(bot, { x: turret.x - 1100, y: turret.y });
    const weak = match.hero('red', { x: turret.x - 300, y: turret.y, set: { hp: 120 } });
    const open = match.hero('red', { x: turret.x - 1100, y: turret.y + 700 });
    const turn = openTurn(match.world, match.seat(bot), bot, match.context(bot).tier)!;
    sizeUpFight(turn);
    // The first step prefers the weak enemy despite the turret; only the evaluation afterwards
    // moves the focus to the one in the open. The steps must run in this order.
    expect(turn.focusTarget).toBe(weak);
    evaluateSituation(turn);
    expect(turn.focusTarget).toBe(open);
  });

  it('is left by one way, even if another is as good', () => {
    const match = botScenario({ map: 'real', modeId: 'aram', structures: true });
    const bot = match.bot('blue', { x: 8275, y: 1290, tier: 'hard', base: { hp: 9000 } });
    const { allStructures } = match.world;
    // Looks at all red turrets, even destroyed ones, because leaving one range must not end in
    // another.
    const isOut = () =>
      allStructures.every(
        (unit) =>
          unit.team !== 'red' ||
          unit.kind !== 'turret' ||
          dist(bot.x, bot.y, unit.x, unit.y) > turretReach(unit, bot.radius),
      );
    // Proves that the bot starts within reach; otherwise the run below would be over before it had
    // moved.
    expect(isOut()).toBe(false);
    match.runUntil(isOut, 4.5);
  });

  it('is passed at a distance', () => {
    const { match, turret, bot, reach } = atTurret();
    // Switches off the regular bot logic, so that only the orders given below move the hero.
    match.world.ai.step = () => {};
    // The straight way from (-900, -900) to (1000, -1100), relative to the turret, passes it at
    // about 1000.
    const goal = { x: turret.x + 1000, y: turret.y - 1100 };
    let closest = Number.POSITIVE_INFINITY;
    match.runUntil(() => {
      match.context(bot).moveTo(goal.x, goal.y);
      // Keeps the minimum over the whole walk, since checking only the final position would miss a
      // shortcut through the range.
      closest = Math.min(closest, dist(bot.x, bot.y, turret.x, turret.y));
      return dist(bot.x, bot.y, goal.x, goal.y) < 120;
    }, 20);
    expect(closest).toBeGreaterThan(reach);
  });

  it('makes the hero flee when it shoots, and is avoided for a while', () => {
    const { match, turret, bot, reach } = atTurret({ x: 0, y: 0 });
    const { tacticalMaps } = match.world.ai;
    Object.assign(bot, { x: turret.x - 600, y: turret.y - 600 });
    coverFor(match, turret);
    match.context(bot);
    // With durable cover and no shot at the hero, standing about 849 from the turret is no reason
    // to flee.
    expect(tryEscapeTurretAggro(match.world, match.seat(bot), bot, tacticalMaps.blue)).toBe(false);
    expect(isStructureSafeToHit(match.world, bot, turret)).toBe(true);

    // Being the target overrides the cover, which is still in place.
    turret.turretData!.currentTargetId = bot.id;
    expect(tryEscapeTurretAggro(match.world, match.seat(bot), bot, tacticalMaps.blue)).toBe(true);
    const refuge = whereTo(match, bot);
    expect(dist(refuge.x, refuge.y, turret.x, turret.y)).toBeGreaterThan(reach + 100);
    expect(match.intent(bot)).toBe('RETREAT');
    // With the target cleared and the minions still there, only the escape deadline in the bot's
    // memory can forbid the attack. No match time has passed since it was set.
    turret.turretData!.currentTargetId = null;
    expect(isStructureSafeToHit(match.world, bot, turret)).toBe(false);
  });

  it('is approached behind the wave', () => {
    const { match, turret, bot } = atTurret();
    const { world } = match;
    const fallback = { x: 1, y: 1 };
    const goal = () => computeAdvanceGoal(world, match.seat(bot), bot, fallback, turret.id);
    match.context(bot);
    // Without a wave the very same fallback object comes back, hence toBe instead of toEqual.
    expect(goal()).toBe(fallback);
    // With a single hit point this minion marks where the wave is but gives no durable cover, so
    // the goal stays behind it instead of moving to the turret.
    const minion = match.place('minion', 'blue', { x: turret.x - 700, y: turret.y - 700, base: { hp: 1 } });
    minion.minionData = { lane: 'mid', minionType: 'melee' } as Unit['minionData'];
    const behind = goal();
    expect(dist(behind.x, behind.y, minion.x, minion.y)).toBeCloseTo(160);
    // The minion is about 990 from the turret. Another 160 straight back gives about 1150, while a
    // goal on the near side would fail.
    expect(dist(behind.x, behind.y, turret.x, turret.y)).toBeGreaterThan(1100);
    coverFor(match, turret);
    match.context(bot);
    expect(goal()).toEqual({ x: turret.x, y: turret.y });
  });
});

describe('a turret without cover', () => {
  // The case that leads to an attack. Each row below names only what differs from it, so a row
  // shows which condition changes the result.
  const FIT_PARTY = { party: 3, health: 1, turretHealth: 1, isProtected: false, isCalledOff: false };

  it.each([
    ['is stormed by a fit party', {}, true],
    ['is left alone by two', { party: 2 }, false],
    ['is left to the others by who is hurt', { health: 0.45 }, false],
    ['is finished by two who are hurt', { party: 2, health: 0.45, turretHealth: 0.02 }, true],
    ['is left alone while no wave lifts its protection', { isProtected: true }, false],
    ['is left alone when a person calls for retreat', { isCalledOff: true }, false],
  ])('%s', (_, changes, isStormed) => {
    const { party, health, turretHealth, isProtected, isCalledOff } = { ...FIT_PARTY, ...changes };
    const match = botScenario({ map: 'real', structures: true, isQuiet: true, atSec: 1500 });
    const turret = match.world.allStructures.find(
      ({ team, turretData }) => team === 'red' && turretData?.lane === 'mid' && turretData.tier === 'T1',
    )!;
    // The bots stand in a row 80 apart, close enough together to count as one party.
    const bots = Array.from({ length: party }, (_, index) =>
      match.bot('blue', { x: turret.x - 500 - 80 * index, y: turret.y - 500, tier: 'hard' }),
    );
    // Only the first bot takes its turn and gets the health of the row; the others are there for
    // the party size.
    const bot = bots[0]!;
    bot.hp = health * bot.stats.maxHp;
    // Scales the current hit points, so 0.02 leaves a fiftieth of what the turret had.
    turret.hp *= turretHealth;
    turret.turretData!.backdoorActive = isProtected;
    if (isCalledOff) {
      // The ping has to come from a tracked human player, so a hero is registered as one first.
      const { playerId } = match.world.ai.trackHumanPlayer(match.hero('blue'), 'top');
      match.world.applyCommand(playerId, { type: 'Ping', pingType: PingKind.retreat, x: bot.x, y: bot.y });
    }
    match.assign(bot, { order: 'GROUP_FIGHT', targetStructureId: turret.id });
    const attacks = match.turn(bot).some(({ type }) => type === 'AttackUnit');
    expect(attacks).toBe(isStormed);
  });
});

it.each([
  ['novice', 'T1', 1, true],
  ['novice', 'T2', 1, false],
  ['novice', 'T2', 2, true],
  ['normal', 'T2', 1, true],
] as const)('lets a %s attack a %s turret as one of %i: %s', (tier, turretTier, party, dares) => {
  const match = botScenario({ map: 'real', structures: true });
  const turret = match.world.allStructures.find(
    ({ team, turretData }) => team === 'red' && turretData?.tier === turretTier,
  )!;
  // Only the first bot is asked; the others just make up the party.
  const [bot] = Array.from({ length: party }, () =>
    match.bot('blue', { tier, x: turret.x - 600, y: turret.y - 600 }),
  );
  expect(daresToSiege(match.context(bot!), turret)).toBe(dares);
});

it.each([
  ['besieges an open inhibitor', false],
  ['does not stand before one that it could only attack in the fire of a turret', true],
])('%s', (_, isGuarded) => {
  const match = botScenario({ map: 'real', modeId: 'aram', structures: true, isQuiet: true, atSec: 600 });
  const { allStructures } = match.world;
  for (const unit of allStructures) {
    // In the open case every turret is dead. In the guarded case only those of the nexus live, so
    // the inhibitor is the same but its surroundings are dangerous.
    if (unit.turretData) unit.alive = isGuarded && unit.turretData.lane === 'nexus';
    if (unit.kind === 'inhibitor') unit.selectable = true;
  }
  const { x, y } = allStructures.find(({ team, kind }) => team === 'blue' && kind === 'inhibitor')!;
  const bot = match.bot('red', { x: x + 600, y: y + 150, tier: 'hard' });
  match.turn(bot);
  expect(match.intent(bot) === 'SIEGE_TOWER').toBe(!isGuarded);
});

it('leaves a nexus only if it cannot be destroyed at once', () => {
  const match = botScenario({ map: 'real', structures: true, isQuiet: true, atSec: 1500 });
  const nexus = match.world.allStructures.find(({ team, kind }) => team === 'red' && kind === 'nexus')!;
  const bot = match.bot('blue', { x: nexus.x - 300, y: nexus.y - 300, tier: 'hard' });
  bot.hp = 0.1 * bot.stats.maxHp;
  nexus.selectable = true;
  // Each call plays another turn of the bot, so the second result reflects the lowered hit points
  // of the nexus.
  const strikes = () =>
    match.turn(bot).some((order) => order.type === 'AttackUnit' && order.targetId === nexus.id);
  expect(strikes()).toBe(false);
  // Nothing else changes: the bot still has a tenth of its health, and only the chance to finish
  // the nexus makes it stay.
  nexus.hp = 50;
  expect(strikes()).toBe(true);
});
