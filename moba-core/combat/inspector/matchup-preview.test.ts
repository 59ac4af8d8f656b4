/*
 * Checks the matchup preview against the real damage code, so that the two cannot drift apart
 * unnoticed. The units get their stats from computeUnitStats; the preview works from the
 * explanations of those stats, while applyDamage hits the units themselves. The first test
 * compares both for several pairings, with and without a crit. The other two pin down what-if
 * values and the estimates for crits, shields and healing.
 */
import { describe, expect, it } from 'vitest';
import { createAttackInstance } from '#core/combat/auto-attacks';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield } from '#core/combat/heals-and-shields';
import { type MatchupPreviewExtras, previewMatchupDamage } from '#core/combat/inspector/matchup-preview';
import { computeUnitStats } from '#core/combat/stat-computation';
import type { Unit, UnitCreateOptions } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';
import { makeDamageCtx } from '#core/testing/damage-context';
import { makeUnit } from '#core/testing/fixtures';

const NOW = 100;
/**
 * Adds up to 5, the total that the damage context below reports for the blue team; both must agree
 * for the dragon cases.
 */
const BLUE_DRAGONS = { fire: 3, mountain: 0, ocean: 0, cloud: 2, thunder: 0 };

/** A unit at level 1 with these bonuses, whose stats are calculated as in a match. */
function fighter(
  options: Parameters<typeof makeUnit>[0],
  modifiers: StatModifiers = {},
  set: Partial<Unit> = {},
): Unit {
  // A base given in the options replaces the default one as a whole, so a caller that sets only
  // armor loses the mr of 30 too.
  const unit = makeUnit({ base: { armor: 40, mr: 30 }, ...options, set });
  unit.buffs.push({
    id: 1,
    key: 'b',
    sourceId: 0,
    appliedAt: 0,
    expireAt: 1e9,
    stacks: 1,
    maxStacks: 1,
    modifiers,
  });
  // Has to follow the buff, or the modifiers would be missing from the stats that the attack
  // reads.
  computeUnitStats(unit, contextOf(unit), false);
  return unit;
}

function contextOf(unit: Unit): UnitStatContext {
  const teamDragonStacks = unit.team === 'blue' ? BLUE_DRAGONS : undefined;
  return {
    timeSec: NOW,
    teamDragonStacks,
    urfMode: false,
    aramMeleeMrBonus: 0,
    inRiver: false,
    inOwnFountain2000: false,
  };
}

/**
 * Explains both units anew on each call, so changes made after fighter, such as an added buff or
 * lowered health, are taken into account.
 */
function preview(attacker: Unit, target: Unit, extras?: MatchupPreviewExtras) {
  const explain = (unit: Unit) => computeUnitStats(unit, contextOf(unit), true);
  return previewMatchupDamage(explain(attacker), explain(target), extras);
}

/**
 * Carries no modifiers: the buff matters only through its key.
 */
function giveBuff(unit: Unit, key: string): void {
  unit.buffs.push({ id: 1, key, sourceId: 0, appliedAt: 0, expireAt: 1e9, stacks: 1, maxStacks: 1 });
}

describe('what the preview predicts', () => {
  // Piles up many modifiers at once. Health is lowered after the stats are computed, to 300, so
  // that the rune for targets below 40% applies.
  const hurtHero = () => {
    const attacker = fighter({}, { crit: 0.3, armorPenPct: 0.2, armorPenFlat: 5, outgoingDamageMult: 1.1 });
    const target = fighter({ team: 'red' }, { flatAaBlock: 9, damageReductionPct: 0.1, damageAmpPct: 0.2 });
    target.hp = 300;
    attacker.runePage = { primaryMinors: ['r_m_coup'], secondaryMinors: [], shards: [] } as never;
    giveBuff(attacker, `glacial_debuff_${target.id}`);
    return [attacker, target] as const;
  };
  // These helpers fill in just the fields that the cases need, hence the casts.
  const monster = (monsterType: string, options: Partial<UnitCreateOptions> = {}) =>
    fighter({ kind: 'monster', team: 'neutral', ...options }, {}, { monsterData: { monsterType } as never });
  const turret = (fortified: boolean, backdoorActive: boolean) =>
    fighter({ kind: 'turret', team: 'red' }, {}, { turretData: { fortified, backdoorActive } as never });
  const minion = (minionType: string) =>
    fighter({ kind: 'minion' }, {}, { minionData: { minionType, baronEmpowered: true } as never });
  const mage = () => fighter({}, { ap: 300 });

  // Units come from functions so that each case builds fresh ones. The notes are compared as a
  // whole list, so their order counts as well.
  it.each<[string, () => readonly [Unit, Unit], string[]]>([
    [
      'a hero on a hurt hero',
      hurtHero,
      [
        '目标减伤 -10%',
        '攻方输出 ×1.1',
        '目标易伤 +20%',
        '符文·斩杀 (<40%生命 +8%)',
        '符文·冰魄减速减伤 -10%',
      ],
    ],
    ['a hero on the dragon', () => [fighter({}), monster('dragon')], ['元素龙复仇减伤 -28%']],
    ['the dragon on a hero', () => [monster('dragon'), fighter({})], ['元素龙复仇增伤 +60%']],
    ['a cannon of the baron on a turret', () => [minion('cannon'), turret(false, true)], ['兵种对建筑 ×2']],
    [
      'a mage on a guarded turret',
      () => [mage(), turret(true, true)],
      ['对建筑法强转化 (基础AD + 60%AP 法术)', '防御塔镀层加固 -50%', '无兵偷塔保护 -80%'],
    ],
  ])('is what %s then does', (_name, units, notes) => {
    const [source, target] = units();
    // The preview is taken before any hit lands, while the target is still in its initial state.
    const said = preview(source, target);
    const ctx = makeDamageCtx([source, target], { getTeamDragonTotal: (team) => (team === 'blue' ? 5 : 0) });
    const { baseDamage, damageType } = createAttackInstance(source, target);
    expect([said.aaRawBase, said.aaDamageType]).toEqual([baseDamage, damageType]);
    expect(said.activeModifierNotes).toEqual(notes);
    for (const isCritOverride of [false, true]) {
      // Restored after each hit: otherwise the crit would meet a target with less health than the
      // preview saw, and effects that depend on health could differ.
      const { hp } = target;
      const request = { source, target, amount: baseDamage, damageType, isAutoAttack: true, isCritOverride };
      const { postMitigationDamage } = applyDamage(ctx, request);
      expect(isCritOverride ? said.aaCritPostMit : said.aaNormalPostMit).toBeCloseTo(postMitigationDamage, 9);
      target.hp = hp;
    }
  });

  it('adds what-if resistance and penetration', () => {
    const attacker = fighter({}, { armorPenPct: 0.3 });
    const extras = { extraResist: 20, extraPctPen: 0.1, extraFlatPen: 5 };
    const { physMatchup, magicMatchup } = preview(attacker, fighter({ team: 'red' }), extras);
    // Extra resistance is simply added to the base: 40 + 20 is 60 for armor, and 30 + 20 is 50 for
    // mr below.
    expect(physMatchup).toMatchObject({ rawResist: 60, flatPen: 5 });
    // Penetration percentages multiply: 1 - 0.7 × 0.9 is 0.37, not the 0.4 of a plain sum.
    expect(physMatchup.pctPen).toBeCloseTo(0.37, 12);
    expect(magicMatchup).toMatchObject({ rawResist: 50, flatPen: 5 });
  });

  it('weighs crits, matching shields and vamp into one expected hit', () => {
    // A crit chance above 1 counts as certain, so the expected hit must equal the crit exactly.
    const attacker = fighter({}, { crit: 2, omnivamp: 0.3 });
    const target = fighter({ kind: 'minion', team: 'red', base: { armor: 0 } });
    // Only the physical shield may absorb the attack. If the magic one counted too, the estimate
    // would exceed 150.
    addShield(null, target, 'magic', 200, 9, NOW);
    addShield(null, target, 'physical', 150, 9, NOW);
    const said = preview(attacker, target);
    expect(said.aaExpectedPostMit).toBe(said.aaCritPostMit);
    expect(said).toMatchObject({ aaShieldAbsorbEst: 150, aaFinalHpEst: said.aaCritPostMit - 150 });
    // Against this minion the 0.3 omnivamp heals half as much, 0.15 of the hit, measured before
    // the shield takes its part.
    expect(said.aaVampHealEst).toBeCloseTo(said.aaCritPostMit * 0.15, 9);
    // A ward loses 1 per attack, without crit or healing, yet the figure for 100 true damage stays
    // at 100.
    const ward = preview(attacker, makeUnit({ kind: 'ward', team: 'red' }));
    expect(ward).toMatchObject({
      aaExpectedPostMit: 1,
      aaCanCrit: false,
      aaVampHealEst: 0,
      true100PostMit: 100,
    });
  });
});
