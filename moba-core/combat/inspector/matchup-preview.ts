/*
 * Estimates from two stat snapshots, without dealing damage, what one basic attack and plain
 * 100-point hits would do to a target. The preview first builds a resistance breakdown for each
 * damage type and collects the modifier facts once. Each amount is then multiplied by the matching
 * resistance factor and passed through modifyDamage, the order on which the crit and no-crit
 * results both rest. The expected hit, weighted by crit chance, is finally split into shield,
 * health and healing estimates. The notes are written from the same facts, so they describe the
 * modifiers that were handed to the calculation.
 */
import { formatNum, formatPercent } from '#core/catalogs/number-format';
import {
  type DamageFacts,
  MODIFIER_FACTORS,
  minionStructureFactor,
  modifyDamage,
} from '#core/combat/damage/damage-modifiers';
import { buildResistanceBreakdown } from '#core/combat/damage/resistance';
import { JUNGLE_ITEM_LIFE_STEAL, MINION_OMNIVAMP_COEFF } from '#core/combat/damage/vamp-healing';
import type { ResistanceBreakdown } from '#core/model/damage-trace';
import { isStructure } from '#core/model/unit-kinds';
import type { UnitStatExplanation } from '#core/model/unit-stats';

/** What-if additions; each counts as 0 when absent. */
export interface MatchupPreviewExtras {
  /** Added to armour and magic resistance. */
  extraResist?: number;
  /** A fraction, combined with both percent penetrations. */
  extraPctPen?: number;
  extraFlatPen?: number;
}

export interface MatchupDamagePreview {
  physMatchup: ResistanceBreakdown;
  magicMatchup: ResistanceBreakdown;
  aaDamageType: 'physical' | 'magical';
  /**
   * Attack damage before crit, resistance and modifiers.
   */
  aaRawBase: number;
  /** A hero's ability power counts for the attack on a structure. */
  aaUsesApStructureConversion: boolean;
  aaCanCrit: boolean;
  aaNormalPostMit: number;
  aaCritPostMit: number;
  /**
   * The average of the normal and the crit result, weighted by crit chance; the shield, health and
   * healing estimates start from it.
   */
  aaExpectedPostMit: number;
  aaExpectedDps: number;
  /** Of one expected hit: what shields would take, what would reach the health, what it would heal. */
  aaShieldAbsorbEst: number;
  aaFinalHpEst: number;
  aaVampHealEst: number;
  /**
   * What is left of 100 physical damage that does not come from a basic attack.
   */
  phys100PostMit: number;
  magic100PostMit: number;
  /**
   * Fixed at 100: neither resistance nor modifiers are applied to it here.
   */
  true100PostMit: number;
  activeModifierNotes: string[];
}

/**
 * The note in modifierNotes spells this share out as 60%, so the two have to change together.
 */
const STRUCTURE_AP_SHARE = 0.6;

/** What the attacker would do to the target right now, by the same rules as a real hit. */
export function previewMatchupDamage(
  attacker: UnitStatExplanation,
  target: UnitStatExplanation,
  extras: MatchupPreviewExtras = {},
): MatchupDamagePreview {
  const own = attacker.stats;
  const other = target.stats;
  const { extraResist = 0, extraPctPen = 0, extraFlatPen = 0 } = extras;
  // The percent penetrations multiply what each leaves over instead of being added: 40% and 50%
  // give 1 - 0.6 * 0.5 = 70%, so two values of at most 100% cannot pass 100% together. Flat
  // penetration is simply added.
  const physMatchup = buildResistanceBreakdown(
    'armor',
    other.armor + extraResist,
    other.armorShredFlat,
    other.armorShredPct,
    1 - (1 - own.armorPenPct) * (1 - extraPctPen),
    own.armorPenFlat + extraFlatPen,
  );
  const magicMatchup = buildResistanceBreakdown(
    'mr',
    other.mr + extraResist,
    other.mrShredFlat,
    other.mrShredPct,
    1 - (1 - own.magicPenPct) * (1 - extraPctPen),
    own.magicPenFlat + extraFlatPen,
  );
  const facts = explainedDamageFacts(attacker, target);
  // The facts are shared by all calls, and only the basic attack flag is set anew for each amount.
  // The result is held at 0 or above.
  const modify = (amount: number, isAutoAttack: boolean) =>
    Math.max(0, modifyDamage(amount, { ...facts, isAutoAttack }, null));

  const spellDamage = STRUCTURE_AP_SHARE * own.ap;
  // Ability power replaces bonus attack damage and is not added to it, and only if its share is
  // strictly larger. With 200 AP the share is 120: a hero with 100 bonus AD hits for base AD + 120
  // as magic damage, one with 130 keeps the physical attack.
  const isConverted = isStructure(target) && attacker.kind === 'hero' && spellDamage > own.bonusAd;
  const isWard = target.kind === 'ward';
  const aaCanCrit = !isStructure(target) && !isWard;
  const aaRawBase = isConverted ? own.baseAd + spellDamage : own.ad;
  const aaResisted = aaRawBase * (isConverted ? magicMatchup : physMatchup).multiplier;
  const critFactor = own.critMult * other.critDamageTakenMult;
  // A ward loses 1 per attack whatever the resistance, modifiers or crit chance; since it cannot
  // be crit, the crit result takes the same 1.
  const aaNormalPostMit = isWard ? 1 : modify(aaResisted, true);
  // The crit factor goes in before the modifiers, so the crit amount runs through them itself
  // instead of scaling the finished normal result.
  const aaCritPostMit = aaCanCrit ? modify(aaResisted * critFactor, true) : aaNormalPostMit;
  // Clamped to 0..1 because it is used as a weight. With 100 normal, 175 crit and a chance of
  // 0.25, the expected hit is 75 + 43.75 = 118.75.
  const critChance = aaCanCrit ? Math.max(0, Math.min(1, own.crit)) : 0;
  const expected = aaNormalPostMit * (1 - critChance) + aaCritPostMit * critChance;

  // Shields say 'magic' where damage types say 'magical', so the type cannot be passed on
  // unchanged.
  const shieldType = isConverted ? 'magic' : 'physical';
  const shields = target.shields
    .filter((shield) => shield.amount > 0 && (shield.type === 'universal' || shield.type === shieldType))
    .reduce((sum, shield) => sum + shield.amount, 0);
  // Shields take no more than the hit: of 118.75 against 50 of shields, 50 is absorbed and 68.75
  // reaches the health. The target's remaining health does not cap that figure.
  const aaShieldAbsorbEst = Math.min(shields, expected);

  return {
    physMatchup,
    magicMatchup,
    aaDamageType: isConverted ? 'magical' : 'physical',
    aaRawBase,
    aaUsesApStructureConversion: isConverted,
    aaCanCrit,
    aaNormalPostMit,
    aaCritPostMit,
    aaExpectedPostMit: expected,
    aaExpectedDps: expected * Math.max(0, own.as),
    aaShieldAbsorbEst,
    aaFinalHpEst: Math.max(0, expected - aaShieldAbsorbEst),
    aaVampHealEst: estimateVamp(attacker, target, expected, !isConverted),
    phys100PostMit: modify(100 * physMatchup.multiplier, false),
    magic100PostMit: modify(100 * magicMatchup.multiplier, false),
    true100PostMit: 100,
    activeModifierNotes: modifierNotes(facts, isConverted),
  };
}

/**
 * Translates both snapshots into the input of modifyDamage. Optional flags are compared with true,
 * so a missing one counts as false, and a factor that does not apply gets its neutral value, 1 or
 * 0.
 */
function explainedDamageFacts(attacker: UnitStatExplanation, target: UnitStatExplanation): DamageFacts {
  const isHeroAttacker = attacker.kind === 'hero';
  const isMonsterTarget = target.kind === 'monster';
  const hasBuff = (key: string) => attacker.buffs.some((buff) => buff.key === key);
  const meta = attacker.combatMeta;
  // The stacks come from the dragon's opponent in both directions: the attacker's when the dragon
  // is hit, the target's when the dragon attacks.
  const isDragonFight = isMonsterTarget && target.combatMeta.monsterType === 'dragon';
  const isDragonAttack = attacker.kind === 'monster' && meta.monsterType === 'dragon';
  const isStructureRaid = attacker.kind === 'minion' && isStructure(target);
  const isHeroFight = isHeroAttacker && target.kind === 'hero';
  return {
    isAutoAttack: false,
    ignoresReduction: false,
    damageReductionPct: target.stats.damageReductionPct,
    aaDamageTakenMult: target.stats.aaDamageTakenMult,
    flatAaBlock: target.stats.flatAaBlock,
    outgoingDamageMult: attacker.stats.outgoingDamageMult,
    isTurretFortified: target.combatMeta.turretFortified === true,
    isTurretBackdoor: target.combatMeta.turretBackdoor === true && isHeroAttacker,
    minionFactor: isStructureRaid
      ? minionStructureFactor(meta.minionType, meta.baronEmpoweredMinion === true)
      : 1,
    minionType: meta.minionType,
    isBaronGaze: isMonsterTarget && target.combatMeta.monsterType === 'baron' && hasBuff('baron_gaze'),
    dragonReductionStacks: isDragonFight ? dragonStacks(attacker) : 0,
    dragonAmpStacks: isDragonAttack ? dragonStacks(target) : 0,
    isJungleItemHit: isHeroAttacker && isMonsterTarget && meta.hasJungleItem === true,
    vulnerability: target.stats.damageAmpPct,
    ownVulnerability: target.ccs
      .filter((cc) => cc.damageAmpSourceId === attacker.unitId)
      .reduce((sum, cc) => sum + (cc.damageAmp ?? 0), 0),
    isCoupHit:
      isHeroFight && meta.hasCoupRune === true && target.hp < MODIFIER_FACTORS.coupHealthShare * target.maxHp,
    isGlacialHit: target.kind === 'hero' && hasBuff(`glacial_debuff_${target.unitId}`),
  };
}

/**
 * Adds up the team's stacks of every dragon type and caps the sum. Neutral units and teams without
 * a record get 0.
 */
function dragonStacks(fighter: UnitStatExplanation): number {
  if (fighter.team === 'neutral') return 0;
  const total = Object.values(fighter.teamDragonStacks ?? {}).reduce((sum, count) => sum + count, 0);
  return Math.min(MODIFIER_FACTORS.maxDragonStacks, total);
}

/**
 * Heals from the whole hit, including the part shields absorb. For 100 damage to a hero with 20%
 * life steal and 10% omnivamp, the base is 30; wounds of 0.4 leave 18, and a healing bonus of 0.1
 * makes it 19.8.
 */
function estimateVamp(
  attacker: UnitStatExplanation,
  target: UnitStatExplanation,
  damage: number,
  isPhysical: boolean,
): number {
  // Written as a negated comparison so that NaN also ends in 0.
  if (isStructure(target) || target.kind === 'ward' || !(damage > 0)) return 0;
  const { ls, omnivamp, grievousWounds, healReceivedBonus } = attacker.stats;
  const isJungling = attacker.combatMeta.hasJungleItem === true && target.kind === 'monster';
  const lifeSteal = isPhysical ? Math.max(0, ls + (isJungling ? JUNGLE_ITEM_LIFE_STEAL : 0)) : 0;
  // Omnivamp works on heroes, monsters and, at a reduced rate, minions; other kinds of target
  // leave only life steal.
  const drains = target.kind === 'hero' || target.kind === 'monster' || target.kind === 'minion';
  const omniCoeff = !drains ? 0 : target.kind === 'minion' ? MINION_OMNIVAMP_COEFF : 1;
  const heal = damage * (lifeSteal + Math.max(0, omnivamp) * omniCoeff);
  return heal * Math.max(0, 1 - grievousWounds) * (1 + healReceivedBonus);
}

/**
 * Adds a note for each modifier that differs from its neutral value, so a plain matchup gives an
 * empty list. Several percentages are literals in the texts and do not follow a change of the
 * modifier factors.
 */
function modifierNotes(facts: DamageFacts, isConverted: boolean): string[] {
  const notes: string[] = [];
  const vulnerability = facts.vulnerability + facts.ownVulnerability;
  if (isConverted) notes.push('对建筑法强转化 (基础AD + 60%AP 法术)');
  if (facts.isTurretFortified) notes.push('防御塔镀层加固 -50%');
  if (facts.isTurretBackdoor) notes.push('无兵偷塔保护 -80%');
  if (facts.damageReductionPct !== 0) notes.push(`目标减伤 -${formatPercent(facts.damageReductionPct, 1)}`);
  if (facts.outgoingDamageMult !== 1) notes.push(`攻方输出 ×${formatNum(facts.outgoingDamageMult, 2)}`);
  if (vulnerability > 0) notes.push(`目标易伤 +${formatPercent(vulnerability, 1)}`);
  if (facts.isCoupHit) notes.push('符文·斩杀 (<40%生命 +8%)');
  if (facts.isGlacialHit) notes.push('符文·冰魄减速减伤 -10%');
  if (facts.isBaronGaze) notes.push('大龙凝视 -50%');
  if (facts.dragonReductionStacks > 0) notes.push(`元素龙复仇减伤 -${7 * facts.dragonReductionStacks}%`);
  if (facts.dragonAmpStacks > 0) notes.push(`元素龙复仇增伤 +${15 * facts.dragonAmpStacks}%`);
  if (facts.isJungleItemHit) notes.push('打野装对野怪 +12%');
  if (facts.minionFactor !== 1) notes.push(`兵种对建筑 ×${formatNum(facts.minionFactor, 2)}`);
  return notes;
}
