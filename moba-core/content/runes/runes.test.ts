/*
 * Plays short matches and checks what the runes leave behind: damage events, cooldowns, stacks,
 * gold and stats. The helpers set up a hero with chosen runes and a foe, deal small hits and count
 * the damage events of one cause. Some tests act through the world, others call the trigger
 * functions directly, and time moves only when a test advances the match.
 */
import { expect, test } from 'vitest';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { applyCc } from '#core/combat/crowd-control-effects';
import {
  applyRuneKillEffects,
  applyRuneTakedownEffects,
  countNearbyDeath,
  openImpactWindow,
} from '#core/content/runes/rune-triggers';
import type { DamageRequest } from '#core/model/damage';
import type { RunePage } from '#core/model/runes';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/** A page with the given runes. A match does not check whether they are a valid combination. */
function pageOf(keystone: string, minors: string[] = []): RunePage {
  // The trees stay those of the default page, so the keystone and minors given here need not
  // belong to them.
  return { ...DEFAULT_RUNE_PAGE, keystone, primaryMinors: minors, secondaryMinors: [], shards: [] };
}

function runeHero(match: Scenario, keystone: string, minors?: string[], options?: ScenarioHeroOptions): Unit {
  const hero = match.hero('blue', { gold: 0, runePage: pageOf(keystone, minors), ...options });
  // Works out the stats at once, because tests use the hero before the first tick.
  match.world.recalcUnitStats(hero);
  return hero;
}

const dummy = (match: Scenario) => match.hero('red', { runePage: pageOf('') });

const strike = (match: Scenario, source: Unit, target: Unit, set: Partial<DamageRequest> = {}) =>
  match.world.dealDamage({ source, target, amount: 10, damageType: 'physical', canCrit: false, ...set });

/**
 * Runs one tick before reading the events, so each call also moves the clock a little.
 */
function procCount(match: Scenario, causeId: string): number {
  match.ticks(1);
  return match.eventsOf('Damage').filter((event) => event.causeId === causeId).length;
}

test('shock needs three different hits within three seconds of the first', () => {
  const match = scenario();
  const hero = runeHero(match, 'r_k_shock');
  const foe = dummy(match);
  // Both attacks fall in the same moment and share one key, and so do the two "q" hits. Four hits
  // therefore make only two sources.
  strike(match, hero, foe, { isAutoAttack: true });
  strike(match, hero, foe, { isAutoAttack: true });
  strike(match, hero, foe, { sourceKey: 'q' });
  strike(match, hero, foe, { sourceKey: 'q' });
  expect(procCount(match, 'r_k_shock')).toBe(0);
  // Passes the three-second window, so "w" opens a new count at one, and "q" and the attack below
  // bring it to three.
  match.run(3.1);
  strike(match, hero, foe, { sourceKey: 'w' });
  expect(procCount(match, 'r_k_shock')).toBe(0);
  strike(match, hero, foe, { sourceKey: 'q' });
  strike(match, hero, foe, { isAutoAttack: true });
  expect(procCount(match, 'r_k_shock')).toBe(1);
  // Rounded to whole seconds, as a tick has already shortened the cooldown.
  expect(hero.runeState!.cooldowns.get('r_k_shock')).toBeCloseTo(25, 0);
});

test('ability hits bring the comet closer, area hits half as much', () => {
  const match = scenario();
  const hero = runeHero(match, 'r_k_comet');
  const foe = dummy(match);
  const left = () => hero.runeState!.cooldowns.get('r_k_comet');
  strike(match, hero, foe, { isAbility: true });
  strike(match, hero, foe, { isAbility: true });
  strike(match, hero, foe, { isAbility: true, isAoE: true });
  strike(match, hero, foe, { isAutoAttack: true });
  // The first ability calls the comet and sets 20 seconds, the second takes off 1 and the area hit
  // 0.5. The attack changes nothing, which leaves 18.5.
  expect(left()).toBe(20 - 1.5);
  expect(procCount(match, 'r_k_comet')).toBe(1);
});

test('grasp gathers in combat, feeds on the hit and lasts for the match', () => {
  const match = scenario();
  const hero = runeHero(match, 'r_k_grasp');
  const foe = dummy(match);
  const attack = () => match.world.triggerOnHitProcs(hero, foe, 'melee');
  // A hit each second keeps the hero in combat, long enough to fill the four-second charge.
  for (let second = 0; second < 6; second++) {
    strike(match, hero, foe);
    match.run(1);
  }
  attack();
  // Finds the charge and the cooldown already spent, so just one trigger is counted.
  attack();
  expect(procCount(match, 'r_k_grasp')).toBe(1);
  expect(hero.runeState!.permanentBonusHp).toBe(5);
  match.ticks(1);
  expect(hero.stats.maxHp).toBe(1005);
});

test('all stacks of tempo are lost at once', () => {
  const match = scenario();
  const hero = runeHero(match, 'r_k_tempo');
  const foe = dummy(match);
  // Eight hits against a cap of six stacks: the bonus of 0.36 below is 0.06 for each stack.
  for (let i = 0; i < 8; i++) match.world.triggerOnHitProcs(hero, foe, 'melee');
  match.ticks(1);
  expect(hero.stats.as).toBeCloseTo(1.36);
  match.run(6);
  expect(hero.stats.as).toBeCloseTo(1);
});

test('the impact effect ends by itself and hits once in four seconds', () => {
  const match = scenario();
  const hero = runeHero(match, 'r_k_aery', ['r_m_impact']);
  const foe = dummy(match);
  openImpactWindow(hero, match.world.timeSec);
  strike(match, hero, foe);
  // Falls in the same window but is held back by the rune's cooldown.
  strike(match, hero, foe);
  expect(procCount(match, 'r_m_impact')).toBe(1);
  match.run(1.6);
  expect(hero.runeState!.impactUntil).toBe(0);
  // The window opens when the stealth ends after one second, so it is still open 1.1 seconds from
  // now.
  applyCc(hero, { type: 'stealth', duration: 1 }, match.world.timeSec);
  match.run(1.1);
  expect(hero.runeState!.impactUntil).toBeGreaterThan(match.world.timeSec);
});

test('takedowns pay and stack, the helper less', () => {
  const minors = ['r_m_legend', 'r_m_triumph', 'r_m_eye', 'r_m_bounty', 'r_m_boots'];
  const match = scenario();
  const killer = runeHero(match, 'r_k_soul', minors);
  const helper = runeHero(match, 'r_k_soul', minors);
  const victims = Array.from({ length: 6 }, () => dummy(match));
  // Seven takedowns, the last on a known victim. The bounty pays for the first five only, while
  // triumph pays 20 all seven times.
  for (const victim of [...victims, victims[0]!]) {
    applyRuneTakedownEffects(killer, victim, true, 0);
    applyRuneTakedownEffects(helper, victim, false, 0);
  }
  const bounties = 25 + 35 + 45 + 55 + 65;
  expect([killer.gold, helper.gold]).toEqual([7 * 20 + bounties, 7 * 20 + bounties]);
  const stacks = (hero: Unit) =>
    ['r_k_soul', 'r_m_legend', 'r_m_eye'].map((id) => hero.runeState!.stacks.get(id));
  // Seven kills give 7 × 5 souls and 7 × 25 legend; 7 × 2 for the eye would be 14 but stops at 10.
  expect(stacks(killer)).toEqual([35, 175, 10]);
  expect(stacks(helper)).toEqual([21, 84, 7]);
  expect(killer.runeState!.bootsUnlockAt).toBe(720 - 7 * 45);

  applyRuneKillEffects(killer, makeUnit({ kind: 'minion', team: 'red' }));
  expect(killer.runeState!.stacks.get('r_m_legend')).toBe(177.5);
});

test('growth counts nearby deaths only for its owners, and changes stats at every eighth', () => {
  const match = scenario();
  const hero = runeHero(match, 'r_k_grasp', ['r_m_grow']);
  const other = runeHero(match, 'r_k_grasp');
  for (let i = 0; i < 8; i++) {
    // Cleared on each pass to show which death sets it.
    hero.dirtyStats = false;
    countNearbyDeath(hero);
    countNearbyDeath(other);
    expect(hero.dirtyStats).toBe(i === 7);
  }
  expect(other.runeState!.nearbyDeaths).toBe(0);
});

test('biscuits come three times, the lasting gain also to the dead', () => {
  const match = scenario();
  const eater = runeHero(match, 'r_k_glacial', ['r_m_biscuit'], { set: { hp: 500, mp: 0 } });
  const ghost = runeHero(match, 'r_k_glacial', ['r_m_biscuit']);
  // The respawn time lies beyond the 301 seconds played. Energy in place of mana turns the lasting
  // gain into health, 3 × 15 = 45.
  Object.assign(ghost, { alive: false, hp: 0, resourceType: 'energy', respawnAt: 999 });
  // Just past 300 seconds, when the third biscuit is due.
  match.run(301);
  expect(eater.runeState).toMatchObject({ biscuitsDelivered: 3, permanentBonusMp: 120, permanentBonusHp: 0 });
  expect(ghost.runeState).toMatchObject({ biscuitsDelivered: 3, permanentBonusMp: 0, permanentBonusHp: 45 });
  // At 1000 maximum health, the three heals alone give about 50, 45 and 40 on top of the 500.
  expect(eater.hp).toBeGreaterThan(600);
  expect(ghost.hp).toBe(0);
});
