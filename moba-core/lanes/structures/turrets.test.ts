/*
 * Checks turret behaviour in simulated matches: the choice of target, the damage of shots, the
 * protection of the turret and the answers given to bots. Each test gets its own match from
 * underTurret, places units at offsets from one turret, advances time and then reads the turret's
 * data or the damage events. Several tests change units or the clock directly, so they run a tick
 * before they expect the turret to have noticed.
 */
import { describe, expect, test } from 'vitest';
import { computeTurretDamageToMinion } from '#core/lanes/structures/turret-shots';
import {
  estimateTurretThreat,
  hasMinionCoverAtTurret,
  isPointThreatenedByEnemyTurret,
} from '#core/lanes/structures/turret-threat';
import type { Vec2 } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';
import type { TurretData, Unit } from '#core/model/unit';
import { laneMinion, laneScenario } from '#core/testing/lane-scenario';
import type { Scenario, ScenarioOptions } from '#core/testing/scenario';

/** A match with all turrets, and the blue outer turret of the middle lane. */
function underTurret(options: ScenarioOptions & { atSec?: number } = {}) {
  // The options come last, so a test can replace the defaults, as those that need classic_5v5 do.
  const match = laneScenario({ modeId: 'classic_1v1', map: 'real', structures: true, ...options });
  const turret = match.world.allStructures.find(({ name }) => name === 'tw_mid_1_b')!;
  const at = (dx: number, dy = 0): Vec2 => ({ x: turret.x + dx, y: turret.y + dy });
  return { match, turret, data: turret.turretData as TurretData, at };
}

/**
 * Base values for units that should neither act nor die during a test, so that only the turret's
 * behaviour decides the result.
 */
const still = { ms: 0, hp: 1e5, ad: 0 };
/**
 * Filters by cause as well as by victim, so that damage from other sources isn't counted as a
 * shot.
 */
const shotsAt = (match: Scenario, victim: Unit) =>
  match
    .eventsOf('Damage')
    .filter(({ targetId, causeId }) => targetId === victim.id && causeId === 'turret_shot');

describe('whom a turret shoots', () => {
  test('the siege weapon before melee, melee before ranged, minions before a hero, the nearest of equals', () => {
    const { match, turret, data, at } = underTurret();
    const place = (type: MinionType, dx: number, dy: number) =>
      laneMinion(match, 'red', type, { ...at(dx, dy), base: still });
    // Listed in the order in which they must be chosen, which is deliberately not the order of
    // distance. The hero is closest at 300 but comes last, and only the two melee minions, at 600
    // and 640, are separated by distance.
    const expected = [
      match.place('summon', 'red', { ...at(700), base: still }),
      place('cannon', 650, 0),
      place('melee', 600, 0),
      place('melee', 0, 640),
      place('ranged', 0, -400),
      match.hero('red', { ...at(-300), base: still }),
    ];
    // The same kind of unit as the first choice, but just out of reach. It must never be chosen,
    // which is why the target is null once the whole list is dead.
    match.place('summon', 'red', { ...at(776 + turret.radius + 35), base: still });
    for (const unit of expected) {
      match.ticks(1);
      expect(data.currentTargetId).toBe(unit.id);
      // Removes the current target, so that the next tick has to choose again among the rest.
      unit.alive = false;
    }
    match.ticks(1);
    expect(data).toMatchObject({ currentTargetId: null, targetLockedAt: undefined });
  });

  test('a hero who attacks a hero under it, then the next offender in line', () => {
    const { match, data, at } = underTurret();
    const friend = match.hero('blue', { ...at(300), base: still });
    // Gives the turret an ordinary target first, so that a switch to a hero can only come from the
    // harm done.
    laneMinion(match, 'red', 'cannon', { ...at(500), base: still });
    const [first, second, outside] = [550, 600, 1000].map((dx) =>
      match.hero('red', { ...at(dx), base: still }),
    ) as [Unit, Unit, Unit];
    const harm = (source: Unit) =>
      match.world.dealDamage({ source, target: friend, amount: 1, damageType: 'magical', isAoE: true });
    match.ticks(1);
    harm(outside);
    // At 1000 this hero is out of reach, so hurting the friend doesn't make it a target.
    expect(data.currentTargetId).not.toBe(outside.id);
    harm(first);
    harm(second);
    // No tick has passed since the damage, so the turret must react while the damage is dealt. The
    // second offender doesn't displace the first.
    expect(data.currentTargetId).toBe(first.id);
    match.run(2.9);
    // Renews only the second hero's offence. At the next check it is 0.5 seconds old, while the
    // first hero's is 3.4 seconds old.
    harm(second);
    match.run(0.5);
    // The first hero no longer has priority, but a turret keeps its target.
    expect(data.currentTargetId).toBe(first.id);
    first.x += 1000;
    match.ticks(1);
    // The cannon minion at 500 is closer than the second hero at 600, so this choice shows that
    // the recent offence still counts.
    expect(data.currentTargetId).toBe(second.id);
  });

  test('a summon that hurts a hero, when its owner is out of reach', () => {
    const { match, data, at } = underTurret();
    const friend = match.hero('blue', { ...at(300), base: still });
    const owner = match.hero('red', { ...at(1200), base: still });
    const summon = match.place('summon', 'red', { ...at(600), base: still, set: { ownerId: owner.id } });
    // Closer than the other summon, so it is the normal choice until the other one bites.
    const other = match.place('summon', 'red', { ...at(400), base: still });
    match.ticks(1);
    expect(data.currentTargetId).toBe(other.id);
    const bite = () =>
      match.world.dealDamage({ source: summon, target: friend, amount: 5, damageType: 'physical' });
    bite();
    expect(data.currentTargetId).toBe(summon.id);
    // Brings the owner to 600, within reach. The same bite is now blamed on the owner instead of
    // the summon.
    owner.x -= 600;
    bite();
    expect(data.currentTargetId).toBe(owner.id);
  });

  test('nobody whom its team cannot see', () => {
    const { match, data, at } = underTurret();
    const hero = match.hero('red', { ...at(400), base: still });
    match.run(0.2);
    expect(data.currentTargetId).toBe(hero.id);
    // Replaces the method on this match's world only, so other tests keep normal vision.
    Object.assign(match.world, { isUnitVisibleToTeam: () => false });
    match.ticks(1);
    expect(data.currentTargetId).toBeNull();
  });
});

describe('what a shot does', () => {
  test('a hero who dives takes more damage with every shot, is slowed, and survives only a few', () => {
    const { match, turret, data, at } = underTurret();
    // Without armor, the damage amounts show the turret's multipliers directly.
    const diver = match.hero('red', { ...at(300), base: { hp: 1e5, armor: 0 } });
    match.runUntil(() => diver.ccs.some(({ key }) => key === 'turret_thunder_pressure'), 2);
    match.run(4.4);
    const shots = shotsAt(match, diver).map(({ amount }) => amount);
    const base = turret.turretData!.baseAd;
    // Shots as multiples of the base damage: with a base of 100 they would be 100, 140, 180, 220
    // and 220. The increase stops at the fourth shot.
    expect(shots.map((amount) => Math.round((10 * amount) / base) / 10)).toEqual([1, 1.4, 1.8, 2.2, 2.2]);
    expect(data.heatLevel).toBe(3);

    const squishy = match.hero('red', { ...at(300, 100), heroId: 'lyra' });
    diver.alive = false;
    match.runUntil(() => !squishy.alive, 4);
  });

  test('part of the increased damage applies to the next hero, and it ends after three seconds', () => {
    const { match, data, at } = underTurret();
    const [first, second] = [300, 400].map((dx) => match.hero('red', { ...at(dx), base: still })) as [
      Unit,
      Unit,
    ];
    match.runUntil(() => data.heatLevel === 3, 5);
    first.alive = false;
    match.runUntil(() => data.consecutiveHeroId === second.id, 2);
    // Two steps carry over from the first hero, and the first shot at the second one makes three.
    expect(data.consecutiveHeroHits).toBe(3);
    second.x += 2000;
    // Just longer than the three seconds after which the heat is gone, so the count starts again
    // at 1.
    match.run(3.1);
    second.x -= 2000;
    match.runUntil(() => data.consecutiveHeroId === second.id, 2);
    expect(data).toMatchObject({ consecutiveHeroHits: 1, heatLevel: 1 });
  });

  const minions: [MinionType, number][] = [
    ['melee', 3],
    ['ranged', 2],
    ['cannon', 8],
    ['super', 20],
  ];
  test.each(minions)('a %s minion falls to %i shots, whatever its health', (type, count) => {
    const { match, at } = underTurret();
    // All types get the same 5000 health, so the different counts don't come from their health.
    const minion = laneMinion(match, 'red', type, { ...at(300), base: { ms: 0, ad: 0, hp: 5000 } });
    // At about 1.2 seconds per shot, the 20 shots for a super minion take about 24 seconds, which
    // fits into the limit.
    match.runUntil(() => !minion.alive, 30);
    expect(shotsAt(match, minion)).toHaveLength(count);
  });
});

describe('how a turret is protected', () => {
  test('against heroes without minions: a fifth of the damage, and half of that in the laning phase', () => {
    const { match, turret, at } = underTurret({ modeId: 'classic_5v5' });
    const hero = match.hero('red', { ...at(300), base: still });
    match.ticks(1);
    const shareOfHit = () => {
      const before = turret.hp;
      match.world.dealDamage({ source: hero, target: turret, amount: 100, damageType: 'physical' });
      // Multiplying by this factor cancels the reduction by armor. With 50 armor, a hit of 100
      // removes about 66.7, and 66.7 * 1.5 gives 100 again, so what remains is the share left by
      // the other protections.
      return ((before - turret.hp) / 100) * (1 + turret.stats.armor / 100);
    };
    // Both protections multiply: 0.2 * 0.5 = 0.1. The minion below lifts the first one, and the
    // later match time lifts the second.
    expect(shareOfHit()).toBeCloseTo(0.1);
    laneMinion(match, 'red', 'melee', { ...at(1190), base: still });
    match.ticks(1);
    expect(shareOfHit()).toBeCloseTo(0.5);
    match.world.tick = 301 * 30;
    match.ticks(1);
    expect(shareOfHit()).toBeCloseTo(1);
  });

  test('every fifth of its health pays the heroes near it, and makes it harder', () => {
    const { match, turret, data, at } = underTurret({ modeId: 'classic_5v5', atSec: 400 });
    const sharers = [700, 900, 1100].map((dx) => match.hero('red', { ...at(dx), gold: 0, base: still }));
    const away = match.hero('red', { ...at(1300), gold: 0, base: still });
    match.ticks(1);
    const { armor } = turret.stats;
    // Just below four fifths, so exactly one plate falls.
    turret.hp = 0.79 * turret.stats.maxHp;
    match.ticks(1);
    expect(data.platesRemaining).toBe(4);
    expect([...sharers, away].map(({ gold }) => gold)).toEqual([42, 42, 42, 0]);
    // Of the 110 extra armor, 70 is temporary: after 20 seconds the turret must be less than 41
    // above its starting value.
    expect(turret.stats.armor).toBeCloseTo(armor + 40 + 2 * 35, 0);
    // The explained stats must match the live ones, including the temporary bonus.
    expect(match.world.explainUnitStats(turret)?.stats).toMatchObject({
      armor: turret.stats.armor,
      armorPenPct: expect.closeTo(0.3),
    });
    match.run(20);
    expect(turret.stats.armor).toBeLessThan(armor + 41);
    match.world.tick = 840 * 30;
    match.ticks(1);
    expect(data).toMatchObject({ platesRemaining: 0, platesFallen: true });
    expect(turret.stats.armor).toBeLessThan(armor);
  });
});

describe('what bots ask about a turret', () => {
  test('how long its shots keep it busy, and what the next one does to a hero', () => {
    const { match, turret, at } = underTurret();
    const estimate = () =>
      estimateTurretThreat(turret, match.world.units, 'red', match.world.timeSec, match.world.getUnit);
    const melee = laneMinion(match, 'red', 'melee', { ...at(300), base: still });
    // Out of reach, so it must not appear in the number of minions or in the shots they absorb.
    laneMinion(match, 'red', 'cannon', { ...at(2000), base: still });
    const hero = match.hero('red', { ...at(400), base: { hp: 1000 } });
    match.ticks(1);
    expect(estimate()).toMatchObject({
      currentTargetId: melee.id,
      isTargetingHero: false,
      currentTargetShotsLeft: 3,
      alliedMinionsInRange: 1,
      alliedMinionTankShots: 3,
      nextHeroShotDmg: turret.stats.ad,
      rampHits: 0,
    });
    expect(estimate().timeToNextShot).toBeCloseTo(0.16);
    melee.alive = false;
    // The hit count rises when the shot is fired, not when it lands, so the hero still has full
    // health in the estimate below.
    match.runUntil(() => turret.turretData!.consecutiveHeroHits === 1, 2);
    const threat = estimate();
    // The melee minion is dead and the cannon minion is far away, so the backdoor protection is
    // active.
    expect(threat).toMatchObject({ targetedHeroId: hero.id, rampHits: 1, backdoorActive: true });
    expect(threat.nextHeroShotDmg).toBeCloseTo(1.4 * turret.stats.ad);
    expect(threat.timeToNextShot).toBeCloseTo(1.2);
    // The first shot has not hit yet.
    expect(threat.currentTargetShotsLeft).toBe(4);
  });

  test('whether minions protect a hero: at least two, or one that survives long enough', () => {
    const { match, turret, at } = underTurret();
    const { world } = match;
    const covers = (strict = false) => {
      // Minions that were just added are found only after the hash is rebuilt, so every question
      // starts with this.
      world.rebuildSpatialHash();
      return hasMinionCoverAtTurret(world.spatialHash, 'red', turret, strict);
    };
    const threatened = () => {
      world.rebuildSpatialHash();
      return isPointThreatenedByEnemyTurret(
        world.allStructures,
        world.spatialHash,
        'red',
        turret.x + 900,
        turret.y,
      );
    };
    expect([covers(), threatened()]).toEqual([false, true]);
    const first = laneMinion(match, 'red', 'melee', at(300));
    expect([covers(), covers(true), threatened()]).toEqual([true, true, false]);
    // Exactly two shots of health lies between the two limits: more than 1.15 but less than 2.15.
    first.hp = 2 * computeTurretDamageToMinion(turret, first);
    expect([covers(), covers(true)]).toEqual([true, false]);
    first.hp = 1;
    expect([covers(), threatened()]).toEqual([false, true]);
    // Two minions with 1 health each are cover even by the strict rule, because their number is
    // enough.
    laneMinion(match, 'red', 'ranged', at(400)).hp = 1;
    expect(covers(true)).toBe(true);
  });
});
