/*
 * Checks the shared kit helpers on units from `makeUnit`: keyed buffs, target rules, crowd control
 * with its credit, and two numeric queries. Times are passed in as plain numbers or through a
 * small stub world, so each expected expiry can be worked out by hand. The buff cases call the
 * helpers in sequence on one unit, so their later expectations depend on the earlier calls.
 */
import { describe, expect, it } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { findBuffByKey, removeBuffByKey, upsertKitBuff } from '#core/heroes/kits/kit-buffs';
import {
  applyKitCc,
  cleanseNonSelfSlows,
  computeBonusMaxHp,
  removeAllSlows,
  valueAtRank,
} from '#core/heroes/kits/kit-effects';
import { isHostileTargetable, isValidAllyHero, isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { makeUnit } from '#core/testing/fixtures';

describe('kit buffs', () => {
  const spec = { key: 'x', sourceId: 1, now: 0, duration: 5 };

  it('stack up to the cap, and never end earlier unless told to', () => {
    const unit = makeUnit({ set: { dirtyStats: false } });
    // A new buff takes `addStacks` as its starting count, here 5 of 6, and expires at 0 + 5.
    const buff = upsertKitBuff(unit, { ...spec, addStacks: 5, maxStacks: 6 });
    expect(unit.dirtyStats).toBe(true);
    // The first refresh reaches 6 and the others hit the cap. Their expiry of 0 + 1 loses to the
    // existing 5.
    for (let i = 0; i < 3; i++) upsertKitBuff(unit, { ...spec, duration: 1, addStacks: 1, maxStacks: 6 });
    expect(unit.buffs).toEqual([buff]);
    expect(buff).toMatchObject({ stacks: 6, expireAt: 5 });
    // `replaceExpire` lets 1 + 2 = 3 override the later 5. Without `maxStacks` the buff keeps its
    // cap of 6, so 2 stacks fit.
    upsertKitBuff(unit, { ...spec, now: 1, duration: 2, replaceExpire: true, setStacks: 2 });
    expect(buff).toMatchObject({ stacks: 2, expireAt: 3, appliedAt: 0 });
    upsertKitBuff(unit, { ...spec, duration: Number.POSITIVE_INFINITY });
    expect(buff.expireAt).toBe(Number.POSITIVE_INFINITY);
  });

  it('keep their next tick when refreshed with new amounts', () => {
    const unit = makeUnit();
    const hot = (nextTickAt: number, healPerTick: number) => ({ interval: 1, nextTickAt, healPerTick });
    const given = hot(0.5, 20);
    const buff = upsertKitBuff(unit, { ...spec, hot: hot(0.1, 10) });
    // The earlier tick wins, min(0.5, 0.1) = 0.1, while the healing becomes 20.
    upsertKitBuff(unit, { ...spec, hot: given });
    expect(buff.hot).toEqual(hot(0.1, 20));
    // The refresh must work on a copy and leave the caller's record as it was.
    expect(given.nextTickAt).toBe(0.5);
  });

  it('are numbered in one row, and removed by key altogether', () => {
    const [one, two] = [makeUnit(), makeUnit()];
    const first = upsertKitBuff(one, spec);
    const second = upsertKitBuff(two, spec);
    expect(first.id).toBeGreaterThanOrEqual(700000);
    // Consecutive ids on two different units require a numbering that is not separate for each
    // unit.
    expect(second.id).toBe(first.id + 1);
    // Upserting would refresh the existing entry, so a second one with the same key has to be
    // pushed by hand.
    one.buffs.push({ ...first });
    expect(removeBuffByKey(one, 'x')).toBe(true);
    expect(findBuffByKey(one, 'x')).toBeUndefined();
    expect(removeBuffByKey(one, 'x')).toBe(false);
  });
});

describe('kit targets', () => {
  const caster = makeUnit();
  const enemy = (set: Partial<Unit> = {}, kind: Unit['kind'] = 'hero') =>
    makeUnit({ team: 'red', kind, set });

  // Structures fail here because `allowStructures` defaults to false; a ward fails the hostile
  // check before its kind is looked at again.
  it.each<[string, Unit, boolean]>([
    ['an enemy hero', enemy(), true],
    ['an enemy summon', enemy({}, 'summon'), true],
    ['a neutral monster', makeUnit({ team: 'neutral', kind: 'monster' }), true],
    ['a turret', enemy({}, 'turret'), false],
    ['a ward', enemy({}, 'ward'), false],
    ['an ally', makeUnit(), false],
    ['a corpse', enemy({ alive: false }), false],
    ['a unit in stasis', enemy({ ccMask: CC_FLAGS.stasis }), false],
    ['a unit that cannot be picked', enemy({ selectable: false }), false],
  ])('%s', (_name, unit, valid) => {
    expect(isValidSkillTarget(caster, unit)).toBe(valid);
  });

  it('structures only when allowed, wards never, allies with or without the caster', () => {
    expect(isValidSkillTarget(caster, enemy({}, 'turret'), true)).toBe(true);
    expect(isHostileTargetable(caster, enemy({}, 'ward'))).toBe(false);
    expect(isValidAllyHero(caster, caster)).toBe(true);
    expect(isValidAllyHero(caster, caster, false)).toBe(false);
  });
});

describe('kit crowd control', () => {
  const harmed: Unit[] = [];
  // `applyKitCc` itself uses just these two members of the world, so the cast holds as long as it
  // needs no others.
  const world = {
    timeSec: 3,
    notifyHeroHarmHero: (_attacker: Unit, victim: Unit) => harmed.push(victim),
  } as Partial<World> as World;

  it('credits the caster without damage, but not for a protection', () => {
    const [caster, victim, ally] = [makeUnit(), makeUnit({ team: 'red' }), makeUnit()];
    expect(applyKitCc(world, caster, victim, { type: 'stun', duration: 1 })).toMatchObject({
      sourceId: caster.id,
      sourceTeam: 'blue',
      expiresAt: 4,
    });
    // Neither call may add to `harmed`: the first target is on the caster's team, and `true_sight`
    // is exempt even on an enemy.
    applyKitCc(world, caster, ally, { type: 'stealth', duration: 1 });
    applyKitCc(world, caster, victim, { type: 'true_sight', duration: 1 });
    expect(harmed).toEqual([victim]);
    expect(victim.recentDamageCredits).toMatchObject([{ attackerId: caster.id, isHero: true }]);
  });

  it('takes slows away, the price of own skills only when asked', () => {
    const unit = makeUnit();
    const slow = { type: 'slow', duration: 9, magnitude: 0.3 } as const;
    applyCc(unit, slow, 0);
    applyCc(unit, { ...slow, isSelfSlow: true }, 0);
    cleanseNonSelfSlows(unit);
    // The slow left over is the self-inflicted one, so the rebuilt mask must still carry the slow
    // flag.
    expect(unit.ccs).toHaveLength(1);
    expect(unit.ccMask).toBe(CC_FLAGS.slow);
    removeAllSlows(unit);
    expect(unit.ccMask).toBe(0);
  });
});

it('reads lists by rank and clamps the rank into them', () => {
  // Ranks count from 1: rank 3 reads the third value, while 0 and 5 clamp to the first and last.
  // An empty list gives 0.
  expect([0, 1, 3, 5].map((rank) => valueAtRank([70, 100, 130], rank))).toEqual([70, 70, 130, 130]);
  expect(valueAtRank([], 2)).toBe(0);
});

it('counts health beyond the own growth as bonus', () => {
  const hero = makeUnit({ base: { hp: 600, hpGrowth: 100 } });
  expect(computeBonusMaxHp(hero)).toBe(0);
  hero.level = 18;
  // Level 18 means 17 level-ups of 100 on a base of 600, so 2300 is the hero's own health and the
  // remaining 350 is bonus.
  hero.stats.maxHp = 600 + 1700 + 350;
  expect(computeBonusMaxHp(hero)).toBeCloseTo(350);
});
