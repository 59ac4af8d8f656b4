/*
 * Checks data-driven skills from two sides: the definition the factory builds from a data record,
 * and what happens in a simulated match when the skill commits. Most behaviour tests set up a duel
 * and call the commit function directly, which skips the order, windup and costs; a few send real
 * cast orders where those steps matter. Positions lie along the x axis from a caster at 3000, so
 * the distance to a foe is its x minus 3000. Delayed effects need the match to run on before they
 * can be checked.
 */
import { describe, expect, it } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { SkillData } from '#core/heroes/data/hero-data';
import { buildSkillDefinition } from '#core/heroes/skills/skill-factory';
import type { PlayTeam } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import { type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/**
 * Damage and ratios start at zero, so a test sees only the effects it asks for.
 */
const skill = (data: Partial<SkillData>) =>
  buildSkillDefinition('tester', {
    slot: 'Q',
    name: '试',
    cooldown: 10,
    manaCost: 50,
    damage: 0,
    adRatio: 0,
    apRatio: 0,
    ...data,
  });

/** A hero at (3000, 3000) who has learned the skill, with other heroes around it. */
function duel(data: Partial<SkillData>) {
  const match = scenario();
  // Without runes, the damage depends only on the skill.
  const place = (team: PlayTeam, x: number, options: ScenarioHeroOptions = {}) => {
    const unit = match.hero(team, { x, ...options });
    unit.runePage = null;
    // Taking away the runes has no effect on the stats until they are calculated again.
    match.world.recalcUnitStats(unit);
    return unit;
  };
  const hero = place('blue', 3000, { skills: { Q: skill(data) } });
  const slot = hero.skills!.Q;
  // Raises the skill to rank 1 by hand, since real cast orders also go through this slot.
  slot.rank = 1;
  return {
    match,
    hero,
    foeAt: (x: number) => place('red', x),
    /** Executes the skill's effect immediately, as a commit does. */
    commit(aim: Partial<SkillCommitContext> = {}): void {
      const { world } = match;
      // The aim is spread last, so a test can replace any default, such as the angle of 0.
      slot.def.onCommit({ world, caster: hero, skill: slot, def: slot.def, rank: 1, angle: 0, ...aim });
    },
  };
}

const lostHp = (unit: Unit) => Math.round(unit.stats.maxHp - unit.hp);

describe('skill definitions', () => {
  it('take lists per rank before single values, but no empty ones', () => {
    // The empty damage list must not count as a list per rank, while the other two lists win over
    // the single values 10 and 50.
    const built = skill({ damages: [], cooldowns: [10, 9], costs: [40] });
    expect(built).toMatchObject({ id: 'tester_q', cooldown: [10, 9], cost: [40], maxRank: 5, castTime: 0.2 });
    // An ultimate has three ranks, so the single cost of 50 is repeated three times.
    expect(skill({ slot: 'R' }).cost).toEqual([50, 50, 50]);
  });

  // A range of 0 counts as missing and gives 600 for a targeted skill, while a skillshot without a
  // range gets 800.
  it.each<[Partial<SkillData>, object]>([
    [
      { behavior: 'targeted', range: 0 },
      { targetType: 'enemyUnit', indicator: { range: 600 } },
    ],
    [
      { behavior: 'skillshot' },
      { targetType: 'direction', indicator: { shape: 'line', range: 800, width: 90 } },
    ],
    [
      { behavior: 'sanctuary', radius: 100 },
      { targetType: 'ground', indicator: { shape: 'selfAoe', radius: 180 } },
    ],
    [
      { behavior: 'whatever' },
      { targetType: 'ground', indicator: { shape: 'circle', range: 600, radius: 220 } },
    ],
    [
      { flags: ['aaReset', 'flashBufferable'] },
      { resetsAA: true, flashBufferable: true, castableWhileCC: false },
    ],
  ])('%j aims as %j', (data, expected) => {
    expect(skill(data)).toMatchObject(expected);
  });

  it('keep whoever cannot move from leaping and blinking', () => {
    const { match, hero } = duel({ behavior: 'dash' });
    const leap = { type: 'Cast', slot: 0, targetKind: 'point', x: 3300, y: 3000 } as const;
    match.order(hero, leap);
    // One tick is enough to start the windup but not to finish it, so the root arrives in between.
    match.ticks(1);
    expect(hero.castState?.phase).toBe('windup');
    applyCc(hero, { type: 'root', duration: 9 }, match.world.timeSec);
    match.run(1);
    expect(hero.x).toBeCloseTo(3000);
    // Clears the cooldown so that the refusal can only come from the root, which lasts 9 seconds
    // and is still active.
    hero.skills!.Q.cooldownRemaining = 0;
    expect(match.order(hero, leap).code).toBe('E_STATE');
    expect(skill({ behavior: 'blink_strike' }).isMobility).toBe(true);
    expect(skill({ behavior: 'skillshot' }).isMobility).toBe(false);
  });

  it('refuse every cast of a passive', () => {
    expect(skill({ behavior: 'passive' }).canCast?.({} as SkillCommitContext)).toBe(false);
    // Other skills have no check at all, rather than one that returns true.
    expect(skill({}).canCast).toBeUndefined();
  });
});

describe('skill behaviours', () => {
  it.each<[string, Partial<SkillData>]>([
    ['a piercing shot', { behavior: 'skillshot', flags: ['pierce'] }],
    ['three missiles', { behavior: 'cone_volley', angle: 10 }],
  ])('%s strikes a unit once, through a real cast', (_name, data) => {
    // An angle of 10 turns the outer missiles by 5 degrees, about 17 units sideways at the near
    // foe and 44 at the far one. With a half width of 100, the three paths cover both foes.
    const { match, hero, foeAt } = duel({ ...data, damage: 100, damageType: 'none', width: 200, speed: 600 });
    const [near, far] = [foeAt(3200), foeAt(3500)];
    match.order(hero, { type: 'Cast', slot: 0, targetKind: 'direction', angle: 0 });
    // At speed 600 the default reach of 800 takes about 1.3 seconds, so the flight is over by
    // then.
    match.run(2);
    // A second hit on the same unit would show as 200.
    expect([near, far].map(lostHp)).toEqual([100, 100]);
    expect(match.eventsOf('Damage')[0]).toMatchObject({ damageType: 'magical', causeId: 'tester_q' });
  });

  it('a strike without damage still controls; a leap without damage does not', () => {
    const pulse = duel({ behavior: 'aoe_self', stunDuration: 1 });
    // The default radius is 220, so the foe 200 away is inside and the one 400 away is outside.
    const [stunned, beyond] = [pulse.foeAt(3200), pulse.foeAt(3400)];
    pulse.commit();
    expect([stunned, beyond].map((unit) => hasCc(unit, 'stun'))).toEqual([true, false]);

    const leap = duel({ behavior: 'dash', stunDuration: 1 });
    const foe = leap.foeAt(3300);
    leap.commit({ targetPos: { x: 3300, y: 3000 } });
    leap.match.run(1);
    // Proves that the leap really took place; without it, the missing stun would mean nothing.
    expect(leap.hero.x).toBeGreaterThan(3200);
    expect(hasCc(foe, 'stun')).toBe(false);
  });

  it('a spell shield takes the whole skill, not just its damage', () => {
    const { foeAt, commit } = duel({ behavior: 'targeted', damage: 100, stunDuration: 1 });
    const foe = foeAt(3200);
    applyCc(foe, { type: 'spell_shield', duration: 5 }, 0);
    commit({ targetId: foe.id });
    expect([lostHp(foe), hasCc(foe, 'stun')]).toEqual([0, false]);
    // The first commit used up the spell shield, so the same skill now lands in full.
    commit({ targetId: foe.id });
    expect([lostHp(foe), hasCc(foe, 'stun')]).toEqual([100, true]);
  });

  // The pull of 520 is longer than either distance. From 300 away it moves the foe by 210, leaving
  // it 90 from the caster; from 95 away it does not move it at all.
  it.each([
    [300, 210],
    [95, 0],
  ])('a pull from %i away moves by %i', (distance, moved) => {
    const { match, foeAt, commit } = duel({ behavior: 'targeted', pullDist: 520 });
    const foe = foeAt(3000 + distance);
    commit({ targetId: foe.id });
    expect(foe.activeDisplace?.remainingDist ?? 0).toBeCloseTo(moved);
    match.run(0.5);
    // Guards against a foe being pushed outwards.
    expect(foe.x).toBeLessThanOrEqual(3000 + distance);
  });

  it('a targeted skill without a target takes the first enemy hero in reach, never a minion', () => {
    const { match, foeAt, commit } = duel({ behavior: 'targeted', damage: 100 });
    const minion = foeAt(3050);
    Object.assign(minion, { kind: 'minion' });
    // Removes the unit just added from the hero list, so changing its kind alone is not what hides
    // it. This must happen before further foes are placed.
    match.world.heroes.pop();
    // Distances are 700, 600 and 100. The reach is 650, so the second is the first match, although
    // the third stands much closer.
    const [tooFar, first, second] = [foeAt(3700), foeAt(3600), foeAt(3100)];
    commit();
    expect([minion, tooFar, first, second].map(lostHp)).toEqual([0, 0, 100, 0]);
  });

  it('a sanctuary shields an ally and harms nobody', () => {
    const { match, hero, foeAt, commit } = duel({ behavior: 'sanctuary', damage: 200, shieldAmount: 100 });
    const [ally, foe] = [match.hero('blue', { x: 3100 }), foeAt(3050)];
    commit({ targetId: ally.id });
    expect(ally.shields).toMatchObject([{ key: 'tester_q_shield', amount: 100 }]);
    // An enemy target is no valid receiver, so this shield goes to the caster.
    commit({ targetId: foe.id });
    expect(hero.shields).toHaveLength(1);
    // The skill has 200 damage in its data, but a sanctuary never strikes.
    expect(lostHp(foe)).toBe(0);
  });

  it('a delayed area strikes with the damage of its commit', () => {
    const { match, hero, foeAt, commit } = duel({
      behavior: 'aoe_delayed',
      delay: 0.5,
      damage: 50,
      adRatio: 1,
    });
    const foe = foeAt(3400);
    commit({ targetPos: { x: 3400, y: 3000 } });
    // Raised after the commit: the hit must still be 50 + 1 × 100 = 150, not 1049.
    hero.stats.ad = 999;
    match.run(0.4);
    expect(lostHp(foe)).toBe(0);
    // Now 0.6 seconds have passed in total, beyond the delay of 0.5.
    match.run(0.2);
    expect(lostHp(foe)).toBe(150);
  });

  it('hastes add up, shreds add up, and a corpse gets neither', () => {
    const { hero, foeAt, commit } = duel({
      behavior: 'targeted',
      damage: 10,
      hasteDuration: 2,
      hasteAmount: 0.3,
      armorShredDuration: 3,
      armorShredAmount: 0.2,
    });
    const foe = foeAt(3200);
    commit({ targetId: foe.id });
    commit({ targetId: foe.id });
    expect(hero.buffs.filter((buff) => buff.key === 'tester_q_haste')).toHaveLength(2);
    expect(foe.buffs.filter((buff) => buff.key === 'tester_q_shred')).toHaveLength(2);
    // Low enough for the 10 damage to kill, so the shred of this cast meets a dead unit.
    foe.hp = 5;
    commit({ targetId: foe.id });
    expect(foe.alive).toBe(false);
    expect(foe.buffs).toEqual([]);
  });

  it('tells the inspector how the damage came about', () => {
    const { match, foeAt, commit } = duel({ behavior: 'targeted', damage: 60, adRatio: 0.8 });
    const formulas: (string | undefined)[] = [];
    const foe = foeAt(3200);
    // Runs before the hooks are attached and must leave no formula behind, which is why exactly
    // one is expected below.
    commit({ targetId: foe.id });
    match.world.setCombatDebugHooks({
      onDamageTrace: (trace) => void formulas.push(trace.rawFormula),
      resolveUnitBreakdownKey: () => '',
    });
    commit({ targetId: foe.id });
    // The total is 60 + 0.8 × 100 = 140.
    expect(formulas).toEqual(['[QLv.1] 基础 60.0 + 80%×AD(100.0) = 140.0']);
  });
});

it('a transform switches between two forms', () => {
  const { match, hero, commit } = duel({ behavior: 'transform', damage: 100 });
  const form = { rangeType: 'melee', attackRange: 150, projectileSpeed: 0, attackWindupPct: 0.2 } as const;
  const forms = { hammer: { id: 'hammer', ...form }, cannon: { id: 'cannon', ...form } };
  // Works on a copy, so the hero definition other units may share stays as it was.
  hero.heroDef = { ...hero.heroDef!, forms };
  const seen = [1, 2, 3].map(() => {
    commit();
    return hero.form;
  });
  // The hero starts in neither form, so the first switch leads to the first key.
  expect(seen).toEqual(['hammer', 'cannon', 'hammer']);
  expect(match.eventsOf('Damage')).toEqual([]);
});
