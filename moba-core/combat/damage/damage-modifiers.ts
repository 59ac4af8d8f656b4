import type { ScalingModifierId } from '#core/combat/damage/modifier-texts';
import { describeFlatBlock, describeScaling } from '#core/combat/damage/modifier-texts';
import type { DamageModifierStep } from '#core/model/damage-trace';

/**
 * Everything besides resistances that changes damage between an attacker and its target. The damage rules
 * fill it from the two units, the matchup preview from their explained stats; both use the chain below.
 */
export interface DamageFacts {
  isAutoAttack: boolean;
  /** Skips reductions, but not amplifiers. */
  ignoresReduction: boolean;
  damageReductionPct: number;
  aaDamageTakenMult: number;
  /** Flat reduction of attack damage; 0 when the damage is a reaction to another hit. */
  flatAaBlock: number;
  outgoingDamageMult: number;
  isTurretFortified: boolean;
  /** Whether a turret without attacking minions nearby is being hit; only heroes are penalised for it. */
  isTurretBackdoor: boolean;
  /** 1 unless a minion hits a structure. */
  minionFactor: number;
  minionType: string | undefined;
  isBaronGaze: boolean;
  /**
   * Dragons slain by the attacker's team when it hits a dragon, and by the target's team when a dragon hits
   * it; at most 4.
   */
  dragonReductionStacks: number;
  dragonAmpStacks: number;
  isJungleItemHit: boolean;
  /** Extra damage taken from anyone, and from this attacker alone. */
  vulnerability: number;
  ownVulnerability: number;
  isCoupHit: boolean;
  isGlacialHit: boolean;
}

export const MODIFIER_FACTORS = {
  /** Flat reduction blocks at most this share of an attack. */
  flatBlockShare: 0.4,
  turretFortified: 0.5,
  turretBackdoor: 0.2,
  baronGaze: 0.5,
  dragonReductionPerStack: 0.07,
  dragonAmpPerStack: 0.15,
  maxDragonStacks: 4,
  jungleItem: 1.12,
  coup: 1.08,
  /** The execution rune applies to targets below this share of their health. */
  coupHealthShare: 0.4,
  glacial: 0.9,
} as const;

/** How hard each minion hits structures. */
const MINION_STRUCTURE_FACTORS: ReadonlyMap<string, number> = new Map([
  ['super', 1.75],
  ['super_ranged', 1.55],
  ['cannon', 1.5],
  ['ranged', 1.3],
  ['warlord', 1.15],
  ['melee', 0.72],
  ['vanguard', 0.65],
  ['healer', 0.6],
  ['mage', 0.55],
]);
const EMPOWERED_CANNON_FACTOR = 2;

export function minionStructureFactor(minionType: string | undefined, isBaronEmpowered: boolean): number {
  if (minionType === undefined) return 1;
  if (minionType === 'cannon' && isBaronEmpowered) return EMPOWERED_CANNON_FACTOR;
  return MINION_STRUCTURE_FACTORS.get(minionType) ?? 1;
}

/**
 * Applies every reduction and amplifier to damage after resistance, in a fixed order. `steps` receives a
 * description of each; it is null for hits that no inspector watches.
 */
export function modifyDamage(amount: number, facts: DamageFacts, steps: DamageModifierStep[] | null): number {
  const reduced = facts.ignoresReduction ? amount : reduceDamage(amount, facts, steps);
  return amplifyDamage(reduced, facts, steps);
}

function reduceDamage(amount: number, facts: DamageFacts, steps: DamageModifierStep[] | null): number {
  const f = MODIFIER_FACTORS;
  let damage = amount;
  if (facts.damageReductionPct !== 0) {
    damage = scale(damage, 1 - facts.damageReductionPct, 'damage_reduction_pct', facts, steps);
  }
  if (facts.isAutoAttack) {
    if (facts.aaDamageTakenMult !== 1) {
      damage = scale(damage, facts.aaDamageTakenMult, 'aa_damage_taken_mult', facts, steps);
    }
    if (facts.flatAaBlock > 0) {
      const before = damage;
      damage = Math.max(0, before - Math.min(f.flatBlockShare * before, facts.flatAaBlock));
      steps?.push(describeFlatBlock(before, damage, facts.flatAaBlock));
    }
  }
  if (facts.outgoingDamageMult !== 1) {
    damage = scale(damage, facts.outgoingDamageMult, 'outgoing_damage_mult', facts, steps);
  }
  if (facts.isTurretFortified) damage = scale(damage, f.turretFortified, 'turret_fortified', facts, steps);
  if (facts.isTurretBackdoor) damage = scale(damage, f.turretBackdoor, 'turret_backdoor', facts, steps);
  if (facts.minionFactor !== 1) {
    damage = scale(damage, facts.minionFactor, 'minion_vs_structure', facts, steps);
  }
  if (facts.isBaronGaze) damage = scale(damage, f.baronGaze, 'baron_gaze', facts, steps);
  if (facts.dragonReductionStacks > 0) {
    const factor = 1 - f.dragonReductionPerStack * facts.dragonReductionStacks;
    damage = scale(damage, factor, 'dragon_vengeance_dr', facts, steps);
  }
  if (facts.dragonAmpStacks > 0) {
    const factor = 1 + f.dragonAmpPerStack * facts.dragonAmpStacks;
    damage = scale(damage, factor, 'dragon_vengeance_amp', facts, steps);
  }
  if (facts.isJungleItemHit) damage = scale(damage, f.jungleItem, 'jungle_item_monster', facts, steps);
  return damage;
}

function amplifyDamage(amount: number, facts: DamageFacts, steps: DamageModifierStep[] | null): number {
  const f = MODIFIER_FACTORS;
  let damage = amount;
  const vulnerability = facts.vulnerability + facts.ownVulnerability;
  if (vulnerability > 0) damage = scale(damage, 1 + vulnerability, 'vulnerability_amp', facts, steps);
  if (facts.isCoupHit) damage = scale(damage, f.coup, 'r_m_coup', facts, steps);
  if (facts.isGlacialHit) damage = scale(damage, f.glacial, 'r_k_glacial', facts, steps);
  return damage;
}

function scale(
  damage: number,
  factor: number,
  id: ScalingModifierId,
  facts: DamageFacts,
  steps: DamageModifierStep[] | null,
): number {
  const after = damage * factor;
  if (steps !== null) steps.push(describeScaling(id, facts, damage, after, factor));
  return after;
}
