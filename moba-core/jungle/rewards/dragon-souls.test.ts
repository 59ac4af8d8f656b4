/*
 * Plays scripted jungle matches and checks what dragon souls, elder kills and jungle buffs do to
 * heroes. The first test earns a soul through real kills, whereas the soul tests write it straight
 * into the jungle state through `withSoul`. Effects on health are mostly read as the loss around
 * one hit of 10, so anything above 10 comes from the soul. Time moves only when a test advances
 * the match, which makes the waits between hits part of what is tested.
 */
import { describe, expect, test } from 'vitest';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { DRAGON_PIT } from '#core/jungle/camp/camps';
import type { DragonElement } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { jungleScenario, monstersOf, placeCamp, skipTo, slay } from '#core/testing/jungle-scenario';
import type { Scenario, ScenarioHeroOptions } from '#core/testing/scenario';

const SPOT = { x: 1500, y: 1500 };

test('the fourth dragon brings a team its soul, and all later ones are elders', () => {
  const match = jungleScenario({ map: 'real' });
  const killer = match.hero('blue');
  // The respawn time lies beyond the last skip to 1920, so this hero stays dead and shows that the
  // team's rewards also reach fallen members.
  const fallen = match.hero('blue', { set: { alive: false, respawnAt: 9999 } });
  const foe = match.hero('red');
  const { jungle } = match.world;
  for (const atSec of [300, 600, 900, 1200]) {
    skipTo(match, atSec);
    slay(match, killer, monstersOf(match, DRAGON_PIT)[0]!);
  }
  const soul = jungle.getLockedSoulElement()!;
  expect(jungle.teamDragonSoul).toEqual({ blue: soul, red: null });
  expect(jungle.teamDragonTotal).toEqual({ blue: 4, red: 0 });
  // Two stacks after four kills: only two of the slain dragons had the element of the soul.
  for (const hero of [killer, fallen]) {
    expect(findBuffByKey(hero, `buff_dragon_${soul}`)!.stacks).toBe(2);
    expect(findBuffByKey(hero, `buff_dragon_soul_${soul}`)!.persistThroughDeath).toBe(true);
  }
  expect(foe.buffs).toEqual([]);
  match.ticks(1);
  const souls = match.eventsOf('ObjectiveKill').map(({ dragonSoulGranted }) => dragonSoulGranted);
  expect(souls).toEqual([undefined, undefined, undefined, soul]);

  // The elder comes 360 s after the fourth kill at 1200. Checking 1559.9 as well as 1560 fails a
  // spawn that is too early, not just one that is too late. The next elder follows at 1560 + 360 =
  // 1920.
  skipTo(match, 1559.9);
  expect(monstersOf(match, DRAGON_PIT)).toEqual([]);
  skipTo(match, 1560);
  const [elder] = monstersOf(match, DRAGON_PIT);
  expect(elder!.monsterData!.monsterType).toBe('elder_dragon');
  slay(match, foe, elder!);
  expect(jungle.teamDragonSoul.red).toBeNull();
  expect(jungle.hasElderBuff(foe, 1560 + 149)).toBe(true);
  skipTo(match, 1920);
  expect(monstersOf(match, DRAGON_PIT)[0]!.monsterData!.monsterType).toBe('elder_dragon');
});

/** A hero whose team has a dragon soul, against one without. */
function withSoul(soul: DragonElement | null, options: ScenarioHeroOptions = {}) {
  const match = jungleScenario({ atSec: 1200 });
  match.world.jungle.teamDragonSoul.blue = soul;
  match.ticks(1);
  const hero = match.hero('blue', { ...SPOT, resourceType: 'mana', ...options } as ScenarioHeroOptions);
  const foe = match.hero('red', { x: SPOT.x + 300, y: SPOT.y, base: { hp: 10_000 } });
  return { match, hero, foe };
}

/** Total health that the target loses from a single hit of 10. */
function lossFrom(match: Scenario, source: Unit, target: Unit, witness = target): number {
  // Health is read before the hit. A witness other than the target takes no part in the hit
  // itself, so its loss is splash alone.
  const { hp } = witness;
  match.world.dealDamage({ source, target, amount: 10, damageType: 'true' });
  return Math.round(hp - witness.hp);
}

describe('the soul of', () => {
  test('fire blasts around a hero who is hit, every 3 s', () => {
    const { match, hero, foe } = withSoul('fire');
    const bystander = match.hero('red', { x: SPOT.x + 600, y: SPOT.y });
    expect(lossFrom(match, hero, foe)).toBe(40);
    expect(lossFrom(match, hero, foe, bystander)).toBe(0);
    // The first hit cost 10 + 30 = 40. The second came at once and left the bystander unharmed;
    // after this wait the blast returns and costs the bystander 30, without the 10 of the hit.
    match.run(3);
    expect(lossFrom(match, hero, foe, bystander)).toBe(30);
  });

  test('thunder hits with the third hit on the same hero', () => {
    const { match, hero, foe } = withSoul('thunder');
    const other = match.hero('red', { x: SPOT.x, y: SPOT.y + 2000 });
    const hit = (target = foe) => {
      match.run(1);
      return lossFrom(match, hero, target);
    };
    // Each hit comes 1 s after the one before. The hit on the other hero neither counts for the
    // foe nor breaks the foe's series, so the foe's third hit deals 10 + 70.
    expect([hit(), hit(other), hit(), hit()]).toEqual([10, 10, 10, 80]);
    expect(foe.ccs.find(({ key }) => key === 'soul_thunder')).toMatchObject({ magnitude: 0.4 });
    expect([hit(), hit(), hit()]).toEqual([10, 10, 10]);
    // The three hits just before this did not set it off again, and they do not count towards the
    // next series either: the two hits after this wait still deal 10.
    match.run(12);
    expect([hit(), hit()]).toEqual([10, 10]);
    // With the next hit's own second, 5 s pass without a hit, which drops the two counted so far.
    // Had they been kept, the first hit after the wait would deal 80 instead of the third.
    match.run(4);
    expect([hit(), hit(), hit()]).toEqual([10, 10, 80]);
  });

  test('ocean heals its hero with hits, less on a minion', () => {
    for (const [kind, share] of [
      ['hero', 1],
      ['minion', 0.3],
    ] as const) {
      const { match, hero, foe } = withSoul('ocean');
      const target = kind === 'hero' ? foe : match.place('minion', 'red', { x: SPOT.x + 100, y: SPOT.y });
      hero.mp = 100;
      lossFrom(match, hero, target);
      expect(hero.mp).toBeCloseTo(100 + (60 + 0.03 * hero.stats.maxMp) * share);
      expect(findBuffByKey(hero, 'soul_ocean_regen')!.hot!.healPerTick).toBeCloseTo(25 * share);
      lossFrom(match, hero, foe);
      // A second full gain would lift the hero case to at least 100 + 60 + 60 = 220. The limit
      // also needs a maximum mana below about 666, as the first gain of 60 plus 3% must stay under
      // 80.
      expect(hero.mp).toBeLessThan(180);
    }
  });

  test('cloud reacts to an ultimate, but not to two within 40 s', () => {
    const { match, hero } = withSoul('cloud');
    const { jungle, timeSec } = match.world;
    jungle.onHeroCastUltimate(hero, timeSec);
    expect(findBuffByKey(hero, 'soul_cloud_ms')!.modifiers).toEqual({ msPct: 0.25 });
    expect(hero.shields[0]!.amount).toBeCloseTo(0.15 * hero.stats.maxHp);
    // Emptied by hand, so that any shield found after the second cast must be a new one.
    hero.shields.length = 0;
    jungle.onHeroCastUltimate(hero, timeSec + 39);
    expect(hero.shields).toEqual([]);
  });

  test('mountain gives a shield after 5 s without a fight', () => {
    const { match, hero, foe } = withSoul('mountain');
    match.run(1);
    expect(hero.shields[0]!.amount).toBeCloseTo(120);
    match.world.dealDamage({ source: foe, target: hero, amount: 50, damageType: 'true' });
    match.run(4);
    expect(hero.shields[0]!.amount).toBeCloseTo(70);
    // Now 6 s have passed since the damage. The shield is refilled to 120, not stacked onto the
    // remaining 70, which would give 190.
    match.run(2);
    expect(hero.shields[0]!.amount).toBeCloseTo(120);
  });
});

describe('a jungle buff', () => {
  test('of red burns and slows whom the holder attacks, and heals out of fights with heroes', () => {
    const { match, hero, foe } = withSoul(null, { level: 12 });
    match.world.jungle.grantRedBuff(hero, match.world.timeSec);
    match.world.performBasicAttack(hero, foe);
    expect(foe.ccs.find(({ key }) => key === 'red_buff_slow')).toMatchObject({ magnitude: 0.2 });
    match.run(3.2);
    const burns = match.eventsOf('Damage').filter(({ isDoT }) => isDoT);
    expect(burns.map(({ rawAmount }) => Math.round(rawAmount))).toEqual([19, 19, 19]);
    hero.hp = 500;
    // Only about 4.2 s after the attack, healing has not begun; 5 s later it has.
    match.run(1);
    expect(hero.hp).toBe(500);
    match.run(5);
    expect(hero.hp).toBeGreaterThan(500);
  });

  test('of blue refills mana', () => {
    const { match, hero } = withSoul(null);
    match.world.jungle.grantBlueBuff(hero, match.world.timeSec);
    hero.mp = 100;
    match.run(2);
    expect(hero.mp).toBeCloseTo(100 + 0.02 * hero.stats.maxMp);
    expect(hero.stats.cdr).toBeCloseTo(0.1);
  });

  test('of the elder burns heroes and executes the weak', () => {
    const match = jungleScenario({ atSec: 1800 });
    const hero = match.hero('blue', { ...SPOT, level: 18 });
    const foe = match.hero('red', { x: SPOT.x + 300, y: SPOT.y, base: { hp: 10_000 } });
    match.world.jungle.elderModeActive = true;
    slay(match, hero, placeCamp(match, 'dragon')[0]!);
    match.ticks(1);
    expect(hero.stats.outgoingDamageMult).toBeCloseTo(1.1);
    lossFrom(match, hero, foe);
    expect(findBuffByKey(foe, `elder_burn_${hero.id}`)!.dot).toMatchObject({
      damagePerTick: 75,
      remainingTicks: 3,
    });
    // The hit of 10 leaves 1980 of a base of 10,000, so the death can only come from the
    // execution. No time passes here in which the burn could tick.
    foe.hp = 1990;
    lossFrom(match, hero, foe);
    expect(foe.alive).toBe(false);
  });
});

test('ocean dragons heal, half as much under fire', () => {
  const { match, hero, foe } = withSoul(null);
  match.world.jungle.teamDragonCounts.blue.ocean = 2;
  hero.hp = 500;
  match.run(1);
  expect(hero.hp).toBeCloseTo(505);
  // Takes the hero from 505 back to 500. The next second then restores 2.5 instead of 5.
  match.world.dealDamage({ source: foe, target: hero, amount: 5, damageType: 'true' });
  match.run(1);
  expect(hero.hp).toBeCloseTo(502.5);
});
