/*
 * Checks the rules for shields and heals by calling them on two fresh units and reading the
 * returned amounts, the units' shields, buffs and help credits, and the emitted events. The calls
 * change the units in place, so the steps within a test build on each other and their order
 * matters. Times are passed in as numbers counted from one fixed moment, so no clock has to run.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import {
  absorbDamageWithShields,
  addShield,
  applyHeal,
  getShieldTotal,
  stepUnitShields,
} from '#core/combat/heals-and-shields';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';
import { makeDamageCtx } from '#core/testing/damage-context';
import { makeUnit } from '#core/testing/fixtures';

const NOW = 100;
let healer: Unit;
let ally: Unit;
let ctx: DamageCtx;

beforeEach(() => {
  healer = makeUnit();
  ally = makeUnit();
  ctx = makeDamageCtx([healer, ally]);
});

const reviveRune = { primaryMinors: [], secondaryMinors: ['r_m_revive'] } as never;

describe('shields', () => {
  it('grow with the bonuses of both sides, and more on the badly hurt', () => {
    healer.stats.healPowerBonus = 0.2;
    healer.runePage = reviveRune;
    ally.stats.shieldReceivedBonus = 0.25;
    // 100 × 1.2 × 1.25 = 150; the rune adds nothing while the ally is not badly hurt.
    expect(addShield(healer, ally, 'universal', 100, 3, NOW)?.amount).toBeCloseTo(150, 9);
    ally.hp = 300;
    // Below 40% of maximum health the rune adds 0.05 to the healer's bonus: 100 × 1.25 × 1.25 =
    // 156.25.
    expect(addShield(healer, ally, 'universal', 100, 3, NOW)?.amount).toBeCloseTo(156.25, 9);
  });

  it('are refreshed under their key without ever shrinking', () => {
    addShield(null, ally, 'magic', 80, 5, NOW, 'k', ctx);
    addShield(null, ally, 'magic', 60, 2, NOW, 'k', ctx);
    expect(ally.shields).toMatchObject([{ amount: 80, expireAt: 105 }]);
    addShield(null, ally, 'magic', 120, 9, NOW, 'k', ctx);
    expect(ally.shields).toMatchObject([{ amount: 120, maxAmount: 120, expireAt: 109 }]);
    // Without a key this becomes a shield of its own, and 14 is below the 15 from which gains are
    // reported. The 60 above gained nothing either, so the events show 80 and then 120 - 80 = 40.
    addShield(null, ally, 'magic', 14, 9, NOW, null, ctx);
    expect(ctx.events.drain().map((event) => event.type === 'ShieldGain' && event.amount)).toEqual([80, 40]);
  });

  it('take damage of their type before universal ones do, first the one that ends first', () => {
    addShield(null, ally, 'universal', 100, 5, NOW, 'late');
    addShield(null, ally, 'universal', 100, 3, NOW, 'soon');
    addShield(null, ally, 'magic', 50, 9, NOW, 'magic');
    const amounts = () => Object.fromEntries(ally.shields.map((shield) => [shield.key, shield.amount]));
    // The magic shield gives 50, then `soon` gives 70 of its 100 because it expires before `late`.
    expect(absorbDamageWithShields(ally, 120, 'magical', ctx)).toEqual({ remaining: 0, absorbed: 120 });
    expect(amounts()).toEqual({ late: 100, soon: 30 });
    addShield(null, ally, 'physical', 50, 9, NOW, 'physical');
    const details: never[] = [];
    // True damage passes the physical shield by: 30 + 100 are absorbed and 70 remain.
    expect(absorbDamageWithShields(ally, 200, 'true', ctx, details)).toEqual({
      remaining: 70,
      absorbed: 130,
    });
    expect(amounts()).toEqual({ physical: 50 });
    expect(details).toMatchObject([
      { key: 'soon', beforeAmount: 30, absorbed: 30, afterAmount: 0, broken: true },
      { key: 'late', absorbed: 100, broken: true },
    ]);
    expect(ctx.events.drain().map((event) => event.type)).toEqual([
      'ShieldBreak',
      'ShieldBreak',
      'ShieldBreak',
    ]);
  });

  it('give nothing once their time is up', () => {
    // A duration of 0 expires at the very moment it is given, since a shield must end later than
    // the current time to count. It stays in the list until the step below removes it.
    addShield(null, ally, 'universal', 100, 0, NOW);
    addShield(null, ally, 'universal', 40, Infinity, NOW);
    expect(getShieldTotal(ally, NOW)).toBe(40);
    expect(absorbDamageWithShields(ally, 100, 'true', ctx).absorbed).toBe(40);
    stepUnitShields(ally, NOW, 1 / 30);
    expect(ally.shields).toEqual([]);
  });
});

describe('heals', () => {
  it('halve a healing spell that follows another within 25 s', () => {
    ally.hp = 100;
    const spell = (now: number) => applyHeal(healer, ally, 100, now, { isHealSpell: true });
    // The plain heal is not halved and does not start the wait. The halved spell does restart it,
    // so the last one, 25 s later, is full again.
    expect([spell(NOW), applyHeal(healer, ally, 100, NOW), spell(NOW + 24.9), spell(NOW + 49.9)]).toEqual([
      100, 100, 50, 100,
    ]);
  });

  it('are cut by grievous wounds, and say so', () => {
    ally.hp = 100;
    ally.stats.grievousWounds = 0.4;
    const options = { events: ctx.events, tick: 7 };
    expect(applyHeal(null, ally, 100, NOW, options)).toBeCloseTo(60, 9);
    expect(applyHeal(null, ally, 100, NOW, { ...options, ignoreGrievous: true })).toBe(100);
    applyHeal(null, ally, 11, NOW, { ...options, isVamp: true, ignoreGrievous: true });
    const [first, second, ...more] = ctx.events.drain();
    expect(first).toMatchObject({
      type: 'Heal',
      tick: 7,
      sourceId: ally.id,
      amount: 60,
      grievousReduced: true,
    });
    expect(second).not.toHaveProperty('grievousReduced');
    expect(more).toEqual([]);
  });

  it('turn excess life steal into a shield up to its cap', () => {
    const drink = () => applyHeal(ally, ally, 500, NOW, { isVamp: true, allowOverhealShieldCap: 300 });
    // The return value counts health only; the ally has none missing, and the second 500 cannot
    // push the shield past 300.
    expect([drink(), drink()]).toEqual([0, 0]);
    expect(ally.shields).toMatchObject([
      { key: 'i_bt_overheal', type: 'universal', amount: 300, maxAmount: 300 },
    ]);
  });

  it('speeds up healer and ally if the healer has the censer, and counts as help in both directions', () => {
    healer.inventory[3] = { itemId: 'i_censer', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    // At full health nothing is restored: help is credited, but the censer is not set off.
    applyHeal(healer, ally, 50, NOW);
    expect(ally.recentHelpCredits).toEqual([{ helperId: healer.id, timestamp: NOW }]);
    expect(ally.buffs).toEqual([]);
    ally.hp = 500;
    applyHeal(healer, ally, 50, NOW);
    // The second heal extends the existing buffs from 106 to 108 instead of adding others.
    applyHeal(healer, ally, 50, NOW + 2);
    for (const unit of [healer, ally]) {
      expect(unit.buffs).toMatchObject([{ key: 'i_censer_buff', expireAt: 108, modifiers: { as: 0.25 } }]);
    }
    expect(ally.recentHelpCredits).toEqual([{ helperId: healer.id, timestamp: NOW + 2 }]);
  });
});
