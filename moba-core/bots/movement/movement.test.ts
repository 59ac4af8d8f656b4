import { describe, expect, it, test } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { resolveWallSafeRetreatPoint } from '#core/bots/retreat/wall-safe-retreat';
import { computeAdvanceGoal } from '#core/bots/turrets/advance-goal';
import { isStructureSafeToHit } from '#core/bots/turrets/turret-cover';
import { tryEscapeTurretAggro } from '#core/bots/turrets/turret-escape';
import { computeHoldVisionSpot } from '#core/bots/vision/vision-spot';
import { dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

describe('a wish to walk', () => {
  const START = { x: 3000, y: 3000 };
  interface Wish {
    /** How far east of the hero the goal lies. */
    to: number;
    urgent?: boolean;
    /** The last order: how far east its goal lay, and how long ago it was given. */
    last?: { to: number; agoSec: number };
    isWalking?: boolean;
    isChasing?: boolean;
    speed?: number;
  }

  it.each<[string, boolean, Wish]>([
    ['79 away is no walk', false, { to: 79 }],
    ['29 away matters when urgent', true, { to: 29, urgent: true }],
    ['near the last goal changes nothing', false, { to: 800, last: { to: 510, agoSec: 3 }, isWalking: true }],
    ['farther from it does', true, { to: 800, last: { to: 450, agoSec: 3 }, isWalking: true }],
    ['somewhat farther does not at once', false, { to: 800, last: { to: 400, agoSec: 0.4 } }],
    [
      'ends a chase that happens to lead there',
      true,
      { to: 800, last: { to: 800, agoSec: 3 }, isChasing: true },
    ],
    ['back on the heel waits', false, { to: -600, last: { to: 600, agoSec: 0.3 }, speed: 300 }],
    ['back after half a second does not', true, { to: -600, last: { to: 600, agoSec: 0.5 }, speed: 300 }],
  ])('%s', (_, isSent, { to, urgent, last, isWalking, isChasing, speed = 0 }) => {
    const match = botScenario();
    const bot = match.bot('blue', START);
    match.world.ai.step = () => {};
    match.run(1);
    const foe = match.hero('red', { x: 5000, y: 3000 });
    Object.assign(bot, START, { vx: speed });
    bot.moveWaypoints = isWalking || isChasing ? [{ x: 5000, y: 3000 }] : [];
    bot.autoAttack.targetId = isChasing ? foe.id : null;
    const seat = match.seat(bot);
    seat.lastMoveGoal = last ? { x: START.x + last.to, y: START.y } : null;
    seat.lastMoveAt = last ? match.world.timeSec - last.agoSec : -99;
    botMemory(bot)._lastAttackMoveAt = -99;
    const before = match.ordersOf(bot, 'Move').length;
    match.context(bot).moveTo(START.x + to, START.y, urgent);
    expect(match.ordersOf(bot, 'Move').length > before).toBe(isSent);
  });
});

/** A blue bot on its way to the red outer turret in the middle. */
function atTurret(offset: Partial<Vec2> = {}) {
  const match = botScenario({ map: 'real', structures: true });
  const turret = match.world.allStructures.find(
    ({ team, turretData }) => team === 'red' && turretData?.lane === 'mid' && turretData.tier === 'T1',
  )!;
  const bot = match.bot('blue', { x: turret.x - 900, y: turret.y - 900, ...offset });
  return { match, turret, bot, reach: turretReach(turret, bot.radius) };
}

function coverFor(match: BotScenario, { x, y }: Unit): void {
  for (const dx of [-300, -380]) {
    match.place('minion', 'blue', { x: x + dx, y: y - 300, base: { hp: 3000 } });
  }
}

function whereTo(match: BotScenario, bot: Unit): Vec2 {
  const { x, y } = match.ordersOf(bot, 'Move').at(-1)!;
  return { x, y };
}

describe('an enemy turret', () => {
  it('is not walked to, unless minions draw its fire or the hero dives', () => {
    const { match, turret, bot, reach } = atTurret();
    const context = match.context(bot);
    context.moveTo(turret.x - 200, turret.y - 200, true);
    const outside = whereTo(match, bot);
    expect(dist(outside.x, outside.y, turret.x, turret.y)).toBeGreaterThan(reach + 35);

    botMemory(bot)._diveCommitUntil = match.world.timeSec + 1;
    context.moveTo(turret.x - 200, turret.y - 200, true);
    expect(dist(whereTo(match, bot).x, whereTo(match, bot).y, turret.x, turret.y)).toBeLessThan(reach);
    botMemory(bot)._diveCommitUntil = 0;

    coverFor(match, turret);
    match.context(bot).moveTo(turret.x - 260, turret.y - 200, true);
    expect(dist(whereTo(match, bot).x, whereTo(match, bot).y, turret.x, turret.y)).toBeLessThan(reach);
  });

  it('is passed at a distance', () => {
    const { match, turret, bot, reach } = atTurret();
    match.world.ai.step = () => {};
    const goal = { x: turret.x + 1000, y: turret.y - 1100 };
    let closest = Number.POSITIVE_INFINITY;
    match.runUntil(() => {
      match.context(bot).moveTo(goal.x, goal.y);
      closest = Math.min(closest, dist(bot.x, bot.y, turret.x, turret.y));
      return dist(bot.x, bot.y, goal.x, goal.y) < 120;
    }, 20);
    expect(closest).toBeGreaterThan(reach);
  });

  it('is fled from when it shoots at the hero, and left alone for a while', () => {
    const { match, turret, bot, reach } = atTurret({ x: 0, y: 0 });
    const { tacticalMaps } = match.world.ai;
    Object.assign(bot, { x: turret.x - 600, y: turret.y - 600 });
    coverFor(match, turret);
    match.context(bot);
    expect(tryEscapeTurretAggro(match.world, match.seat(bot), bot, tacticalMaps.blue)).toBe(false);
    expect(isStructureSafeToHit(match.world, bot, turret)).toBe(true);

    turret.turretData!.currentTargetId = bot.id;
    expect(tryEscapeTurretAggro(match.world, match.seat(bot), bot, tacticalMaps.blue)).toBe(true);
    const refuge = whereTo(match, bot);
    expect(dist(refuge.x, refuge.y, turret.x, turret.y)).toBeGreaterThan(reach + 100);
    expect(match.intent(bot)).toBe('RETREAT');
    turret.turretData!.currentTargetId = null;
    expect(isStructureSafeToHit(match.world, bot, turret)).toBe(false);
  });

  it('is approached behind the wave', () => {
    const { match, turret, bot } = atTurret();
    const { world } = match;
    const fallback = { x: 1, y: 1 };
    const goal = () => computeAdvanceGoal(world, match.seat(bot), bot, fallback, turret.id);
    match.context(bot);
    expect(goal()).toBe(fallback);
    const minion = match.place('minion', 'blue', { x: turret.x - 700, y: turret.y - 700, base: { hp: 1 } });
    minion.minionData = { lane: 'mid', minionType: 'melee' } as Unit['minionData'];
    const behind = goal();
    expect(dist(behind.x, behind.y, minion.x, minion.y)).toBeCloseTo(160);
    expect(dist(behind.x, behind.y, turret.x, turret.y)).toBeGreaterThan(1100);
    coverFor(match, turret);
    match.context(bot);
    expect(goal()).toEqual({ x: turret.x, y: turret.y });
  });
});

describe('a way to flee', () => {
  const home = { x: 400, y: 400 };

  it('is the straight one while nobody stands in it', () => {
    const match = botScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000 });
    const behind = match.hero('red', { x: 3500, y: 3500 });
    const far = match.hero('red', { x: 3000, y: 4600 });
    const flee = (enemies: Unit[]) =>
      resolveWallSafeRetreatPoint(match.world, bot, 'blue', home, undefined, enemies, false);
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
    const foe = match.hero('red', { x: 1800, y: 2900 });
    const { x, y } = resolveWallSafeRetreatPoint(match.world, bot, 'blue', home, foe, [foe], false);
    expect(dist(x, y, foe.x, foe.y)).toBeGreaterThan(dist(bot.x, bot.y, foe.x, foe.y) + 300);
    expect(match.world.navGrid.raycastWall(x, y, foe.x, foe.y, 'blue').hit).toBe(true);
  });
});

test('a support looks ahead for some seconds, and then not again for a while', () => {
  const match = botScenario({ map: 'real', fog: true });
  const { world } = match;
  const bush = world.map.bushes.find(({ id }) => id === 's38_bush_09')!.center;
  const support = match.bot('blue', { role: 'support', profile: { visionControlSkill: 0.6 }, ...bush });
  const carry = match.bot('blue', { role: 'bot', heroId: 'valeria_hex_sheriff', ...bush });
  const tactical = world.ai.tacticalMaps.blue;
  tactical.blackboard.missingEnemyCount = 1;
  tactical.computeLaneDepth = () => 0.3;
  tactical.getWave('top').pushDepth = 0.5;
  tactical.getWave('mid').pushDepth = 0.5;
  tactical.getWave('bot').pushDepth = 0.5;
  const { tier } = match.context(support);
  const look = (atSec: number) => {
    Object.defineProperty(world, 'timeSec', { value: atSec, configurable: true });
    const seat = match.seat(support);
    const allies = [support, carry];
    return computeHoldVisionSpot(
      world,
      seat,
      support,
      'support',
      tier,
      undefined,
      allies,
      tactical,
      'LANING',
    );
  };
  const spot = look(200);
  expect(spot?.bushId).toBeGreaterThan(0);
  expect([look(205.4), look(205.6), look(223.9), look(224.1)]).toEqual([spot, undefined, undefined, spot]);
});

it('does not take the dead end of a pit for cover', () => {
  const match = botScenario({ map: 'real' });
  const { center, radius, mouthTarget } = match.world.map.pits.find(({ id }) => id === 'pit_baron')!;
  const bot = match.bot('red', mouthTarget);
  const hunters = [
    match.bot('blue', { x: mouthTarget.x - 450, y: mouthTarget.y + 100 }),
    match.bot('blue', { x: mouthTarget.x + 100, y: mouthTarget.y - 450 }),
  ];
  const home = match.world.map.fountain.red;
  const { x, y } = resolveWallSafeRetreatPoint(match.world, bot, 'red', home, hunters[0], hunters, false);
  expect(dist(x, y, center.x, center.y)).toBeGreaterThan(radius);
});
