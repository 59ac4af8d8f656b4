import { fixRecordLayout } from '#core/kernel/record-shape';
import { BALANCE_RULES } from '#core/model/balance-rules';
import type { GrowthCurve, RangeType, UnitBaseStats, UnitStats } from '#core/model/unit-stats';

/** A unit's own base stats, in the one layout that all units share. */
export function copyBaseStats(base: UnitBaseStats): UnitBaseStats {
  return fixRecordLayout<UnitBaseStats>({
    hp: base.hp,
    hpGrowth: base.hpGrowth,
    mp: base.mp,
    mpGrowth: base.mpGrowth,
    hpRegen5: base.hpRegen5,
    hpRegen5Growth: base.hpRegen5Growth,
    mpRegen5: base.mpRegen5,
    mpRegen5Growth: base.mpRegen5Growth,
    ad: base.ad,
    adGrowth: base.adGrowth,
    as: base.as,
    asGrowth: base.asGrowth,
    armor: base.armor,
    armorGrowth: base.armorGrowth,
    mr: base.mr,
    mrGrowth: base.mrGrowth,
    ms: base.ms,
    range: base.range,
    rangeType: base.rangeType,
    projectileSpeed: base.projectileSpeed,
    attackWindupPct: base.attackWindupPct,
    attackWindupMod: base.attackWindupMod,
    armorPenPct: base.armorPenPct,
    growthCurve: base.growthCurve,
    collisionRadius: base.collisionRadius,
    terrainRadius: base.terrainRadius,
    visionRadius: base.visionRadius,
  });
}

/** The initial stats of a new unit: base values without bonuses. */
export function createUnitStats(base: UnitBaseStats): UnitStats {
  return fixRecordLayout<UnitStats>({
    maxHp: base.hp,
    baseHp: base.hp,
    maxMp: base.mp,
    baseMp: base.mp,
    hpRegen5: base.hpRegen5,
    mpRegen5: base.mpRegen5,
    baseAd: base.ad,
    bonusAd: 0,
    ad: base.ad,
    ap: 0,
    baseAs: base.as,
    as: base.as,
    asCap: BALANCE_RULES.attackSpeed.cap,
    crit: 0,
    critMult: BALANCE_RULES.crit.defaultMultiplier,
    ls: 0,
    sv: 0,
    omnivamp: 0,
    baseArmor: base.armor,
    bonusArmor: 0,
    armor: base.armor,
    baseMr: base.mr,
    bonusMr: 0,
    mr: base.mr,
    ms: base.ms,
    cdr: 0,
    armorPenFlat: 0,
    armorPenPct: base.armorPenPct ?? 0,
    magicPenFlat: 0,
    magicPenPct: 0,
    armorShredFlat: 0,
    armorShredPct: 0,
    mrShredFlat: 0,
    mrShredPct: 0,
    tenacity: 0,
    slowResist: 0,
    range: base.range,
    rangeType: baseRangeType(base),
    projectileSpeed: base.projectileSpeed,
    attackWindupPct: base.attackWindupPct,
    attackWindupMod: base.attackWindupMod ?? 1,
    grievousWounds: 0,
    damageReductionPct: 0,
    damageAmpPct: 0,
    outgoingDamageMult: 1,
    critDamageTakenMult: 1,
    aaDamageTakenMult: 1,
    healPowerBonus: 0,
    healReceivedBonus: 0,
    shieldReceivedBonus: 0,
    flatAaBlock: 0,
    adaptiveType: 'physical',
    spellCdrMult: 1,
    mobilitySpellCdrMult: 1,
    itemActiveCdrMult: 1,
    ghosted: false,
    slowImmunity: false,
    unstoppable: false,
  });
}

/**
 * Growth steps that a stat has taken at `level`. The nonlinear curve starts slowly and meets the
 * linear one at level 18, after 17 steps.
 */
export function levelGrowthFactor(level: number, curve: GrowthCurve | undefined): number {
  if (level <= 1) return 0;
  const steps = level - 1;
  if (curve === 'linear') return steps;
  const { base, step } = BALANCE_RULES.growth;
  return steps * (base + step * steps);
}

export function statAtLevel(
  base: number,
  growthPerLevel: number | undefined,
  level: number,
  curve: GrowthCurve | undefined,
): number {
  return base + (growthPerLevel ?? 0) * levelGrowthFactor(level, curve);
}

/** A value that moves in a straight line from level 1 to level 18. */
export function levelScaledValue(atLevel1: number, atLevel18: number, level: number): number {
  return atLevel1 + ((atLevel18 - atLevel1) * (level - 1)) / 17;
}

/** Units without a declared attack type are melee up to this range. */
const MAX_MELEE_RANGE = 350;

export function baseRangeType(base: UnitBaseStats): RangeType {
  return base.rangeType ?? (base.range <= MAX_MELEE_RANGE ? 'melee' : 'ranged');
}
