/*
 * Checks the stat computation by building units with chosen buffs, crowd control, items and modes,
 * recomputing them and comparing the results with numbers worked out by hand. Most cases go
 * through `statsOf`, which writes into the unit and hands back its stats. The last test runs the
 * explaining variant first and the writing one second on the same hero, to show that both agree
 * and that explaining leaves no trace on the unit.
 */
import { describe, expect, test } from 'vitest';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyMoveSpeedSoftCap, computeUnitStats } from '#core/combat/stat-computation';
import { levelGrowthFactor } from '#core/combat/stat-growth';
import { createRuneState } from '#core/content/runes/rune-state';
import type { BuffEntry } from '#core/model/buffs';
import type { CcRequest } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { StatModifiers, UnitStats } from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';
import { makeUnit } from '#core/testing/fixtures';

/**
 * A neutral starting point: no mode, no bonus and time 0, so a test states just the conditions it
 * is about.
 */
const CONTEXT: UnitStatContext = {
  timeSec: 0,
  urfMode: false,
  aramMeleeMrBonus: 0,
  inRiver: false,
  inOwnFountain2000: false,
};

/**
 * Returns the unit's own stats object, not a copy; a second call for the same unit overwrites what
 * the first one returned.
 */
function statsOf(unit: Unit, context: Partial<UnitStatContext> = {}): UnitStats {
  computeUnitStats(unit, { ...CONTEXT, ...context }, false);
  return unit.stats;
}

function buff(modifiers: StatModifiers, extra: Partial<BuffEntry> = {}): BuffEntry {
  const entry = {
    id: 1,
    key: 'test',
    sourceId: 1,
    appliedAt: 0,
    expireAt: Infinity,
    stacks: 1,
    maxStacks: 9,
  };
  // `extra` is spread last, so it can replace the defaults and even the modifiers.
  return { ...entry, modifiers, ...extra };
}

const withBuffs = (...buffs: BuffEntry[]) => makeUnit({ set: { buffs } });

describe('growth', () => {
  // The expected values fit (L − 1) × (0.7025 + 0.0175 × (L − 1)): level 6 gives 5 × 0.79 = 3.95,
  // and level 18 gives 17 × 1 = 17. An undefined curve counts as the nonlinear one.
  test('the nonlinear curve starts slowly and meets the linear one at level 18', () => {
    expect([1, 2, 6, 15].map((level) => levelGrowthFactor(level, undefined))).toEqual([
      0,
      expect.closeTo(0.72),
      expect.closeTo(3.95),
      expect.closeTo(13.265),
    ]);
    expect(levelGrowthFactor(18, 'nonlinear')).toBeCloseTo(levelGrowthFactor(18, 'linear'), 9);
  });

  test('a hero of level 6 with one item', () => {
    const base = { hp: 690, hpGrowth: 108, ad: 69, adGrowth: 4.5, as: 0.65, asGrowth: 0.036, mpGrowth: 50 };
    const hero = makeUnit({
      base,
      resourceType: 'energy',
      set: { level: 6, buffs: [buff({ hp: 300, as: 0.25 })] },
    });
    const stats = statsOf(hero);
    // With a growth factor of 3.95 at level 6: health 690 + 108 × 3.95 = 1116.6, plus 300 from the
    // buff; attack damage 69 + 4.5 × 3.95 = 86.775.
    expect(stats.baseHp).toBeCloseTo(1116.6);
    expect(stats.maxHp).toBeCloseTo(1416.6);
    expect(stats.ad).toBeCloseTo(86.775);
    // Growth and item bonus are added before they multiply the base: 0.65 × (1 + 0.036 × 3.95 +
    // 0.25) = 0.90493. Energy ignores `mpGrowth`, so the maximum stays at 500.
    expect(stats.as).toBeCloseTo(0.90493, 5);
    expect(stats.maxMp).toBe(500);
  });
});

describe('how bonuses combine', () => {
  test('percentages multiply, damage factors count once, speed factors once per stack', () => {
    const stats = statsOf(
      withBuffs(
        buff({ armorPenPct: 0.35, outgoingDamageMult: 0.8, msMult: 0.8 }, { stacks: 3 }),
        buff({ damageReductionPct: 0.35 }),
        buff({ damageReductionPct: 0.35, tenacity: 1.2, critDamageTakenMult: 0 }),
      ),
    );
    // Stacks of one buff add up first: 3 × 0.35 exceeds 1 and counts as 1. Separate buffs multiply
    // what remains: 1 − 0.65 × 0.65 = 0.5775. Tenacity of 1.2 ends at the cap of 0.85.
    expect(stats.armorPenPct).toBe(1);
    expect(stats.damageReductionPct).toBeCloseTo(0.5775);
    expect(stats.tenacity).toBe(0.85);
    expect(stats.outgoingDamageMult).toBe(0.8);
    expect(stats.critDamageTakenMult).toBe(0);
    // Three stacks give 0.8³ = 0.512, hence a raw speed of 179.2, which the soft cap lifts to 110
    // + 89.6 = 199.6.
    expect(stats.ms).toBeCloseTo(applyMoveSpeedSoftCap(350 * 0.512));
  });

  test('the last buff with a range override decides, and buffs of another form are left out', () => {
    const stats = statsOf(
      withBuffs(
        buff({}, { rangeOverride: { rangeType: 'ranged', attackRange: 500, projectileSpeed: 1500 } }),
        buff({}, { rangeOverride: { rangeType: 'ranged', attackRange: 900 } }),
        buff({ ad: 50 }, { formBound: 'beast', rangeOverride: { rangeType: 'melee', attackRange: 1 } }),
      ),
    );
    // The second override wins with 900, which the maximum attack range cuts to 800. The third
    // buff is bound to a form the unit is not in, so neither its range nor its 50 attack damage
    // counts.
    expect(stats).toMatchObject({ rangeType: 'ranged', range: 800, ad: 100 });
  });

  // Covers the branches of the soft cap: 450 becomes 415 + 35 × 0.8 = 443, 300 passes unchanged,
  // 100 becomes 110 + 50 = 160, and a negative speed yields the floor of 110.
  test.each([
    [600, 530],
    [490, 475],
    [450, 443],
    [415, 415],
    [300, 300],
    [100, 160],
    [-50, 110],
  ])('a calculated speed of %d becomes %d', (raw, speed) => {
    expect(applyMoveSpeedSoftCap(raw)).toBeCloseTo(speed);
  });
});

describe('crowd control', () => {
  const slow = (magnitude: number, extra: Partial<CcRequest> = {}): CcRequest => ({
    type: 'slow',
    magnitude,
    ...extra,
  });
  test.each<[string, CcRequest[], StatModifiers & { slowImmunity?: boolean }, number]>([
    ['only the strongest slow counts', [slow(0.3), slow(0.5)], { slowResist: 0.25 }, 0.625],
    [
      'the price of own skills ignores resistance',
      [slow(0.4, { isSelfSlow: true })],
      { slowResist: 0.5 },
      0.6,
    ],
    ['fear slows', [{ type: 'fear' }], {}, 0.6],
    ['fear does not slow the immune', [{ type: 'fear' }], { slowImmunity: true }, 1],
    ['a polymorphed unit waddles', [{ type: 'polymorph' }], {}, 0.7],
  ])('%s', (_rule, requests, { slowImmunity, ...modifiers }, factor) => {
    // `slowImmunity` is a field of the buff, not a modifier, so it is split off. The extra 50
    // speed makes 400, and the expected results from 240 to 400 lie where the soft cap changes
    // nothing. The first case gives 1 − 0.5 × 0.75 = 0.625.
    const unit = withBuffs(buff({ ...modifiers, ms: 50 }, { slowImmunity }));
    for (const request of requests) applyCc(unit, { duration: 9, sourceId: 2, ...request }, 0);
    expect(statsOf(unit).ms).toBeCloseTo(400 * factor);
  });

  test('cripples multiply, and vulnerability to one attacker is not general', () => {
    const unit = makeUnit();
    applyCc(unit, { type: 'cripple', magnitude: 0.5, damageAmp: 0.1 }, 0);
    applyCc(unit, { type: 'cripple', magnitude: 0.2, damageAmp: 0.3, damageAmpSourceId: 4 }, 0);
    // 1 × 0.5 × 0.8 = 0.4. The amplification of 0.3 names attacker 4 and therefore stays out of
    // the general value.
    expect(statsOf(unit)).toMatchObject({ as: 0.4, damageAmpPct: 0.1 });
    applyCc(unit, { type: 'cripple', magnitude: 1.2 }, 0);
    // A magnitude above 1 gives a factor of 0, not a negative one, and the minimum attack speed of
    // 0.2 remains.
    expect(statsOf(unit).as).toBe(0.2);
  });
});

describe('modes', () => {
  test('ultra rapid mode converts collected cooldown reduction into strength', () => {
    const hero = withBuffs(buff({ cdr: 0.3, as: 0.4 }));
    const stats = statsOf(hero, { urfMode: true });
    expect(stats).toMatchObject({ cdr: 0.8, critMult: 2, asCap: 3.5, tenacity: 0.25 });
    // Bonus attack speed 0.4 gains half of itself plus 0.2 for melee, which makes 0.8. Cooldown
    // reduction of 0.3 becomes 36 adaptive force and so 21.6 attack damage.
    expect(stats.as).toBeCloseTo(1.8);
    expect(stats.ad).toBeCloseTo(100 + 36 * 0.6);
    expect(stats.spellCdrMult).toBeCloseTo(0.2);
    // Mode rules apply to heroes, so a minion keeps a cooldown reduction of 0.
    expect(statsOf(makeUnit({ kind: 'minion' }), { urfMode: true }).cdr).toBe(0);
  });

  test('doom bots grow for twenty minutes', () => {
    const doom = { doomStatMult: 1.25, doomGrowthPerMin: 0.025, doomCdrBonus: 0.5 };
    const stats = statsOf(makeUnit(), { ...doom, timeSec: 1800 });
    // 30 minutes × 0.025 would be 0.75, but growth stops at 0.5, reached after 20 minutes. The
    // factor is 1.25 × 1.5 = 1.875.
    expect(stats).toMatchObject({ maxHp: 1875, ad: 187.5, cdr: 0.5 });
  });
});

describe('health follows its maximum', () => {
  test.each([
    ['a full unit stays full', 1000, true, 100, 1100],
    ['a wounded unit gains as much', 400, true, 100, 500],
    ['a dead unit gains nothing', 0, false, 100, 0],
    ['a loss takes only what is too much', 950, true, -100, 900],
    ['a loss leaves the wounded alone', 400, true, -100, 400],
  ])('%s', (_rule, hp, alive, change, expected) => {
    const unit = makeUnit({ set: { hp, alive } });
    // Added after the unit was built, so the recomputation sees the maximum move away from its old
    // value of 1000.
    unit.buffs.push(buff({ hp: change }));
    statsOf(unit);
    expect(unit).toMatchObject({ hp: expected, dirtyStats: false, statRevision: 1 });
  });
});

test('explaining shows the numbers of the next recomputation and changes nothing', () => {
  const hero = makeUnit({
    base: { hpGrowth: 100, adGrowth: 4, asGrowth: 0.03 },
    set: {
      level: 11,
      hp: 800,
      gloryStacks: 12,
      runePage: { ...DEFAULT_RUNE_PAGE, primaryMinors: ['r_m_focus', 'r_m_storm', 'r_m_flinch'] },
      runeState: createRuneState(),
      buffs: [buff({ mp: 10, adPct: 0.1, ad: 5, msMult: 0.9 }, { stacks: 2, grievousWounds: 0.4 })],
    },
  });
  const items = ['i_seraph', 'i_mejai', 'i_boot_merc', 'i_iceheart', 'i_lifeline', 'i_bow'];
  hero.inventory = items.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 }));
  applyCc(hero, { type: 'slow', magnitude: 0.3, duration: 9 }, 0);
  applyCc(hero, { type: 'cripple', magnitude: 0.3, duration: 9 }, 0);

  for (const urfMode of [false, true]) {
    const context: UnitStatContext = {
      ...CONTEXT,
      timeSec: 1300,
      urfMode,
      teamDragonStacks: { fire: 2, mountain: 5, ocean: 1, cloud: 1, thunder: 1 },
    };
    // A deep copy is needed, since a second reference to the hero would change along with it and
    // prove nothing. `prdCrit` is left out of the comparison on both sides.
    const before = structuredClone({ ...hero, prdCrit: null });
    const explanation = computeUnitStats(hero, context, true);
    expect(structuredClone({ ...hero, prdCrit: null })).toEqual(before);

    // Explaining must come first: this call writes to the hero, and the explanation is supposed to
    // predict its result from the state before.
    computeUnitStats(hero, context, false);
    expect(explanation.stats).toEqual(hero.stats);
    expect(explanation.activeUniquePassives.map(({ id }) => id)).toEqual([
      ...(hero.activeUniquePassives ?? []),
    ]);
  }
});
