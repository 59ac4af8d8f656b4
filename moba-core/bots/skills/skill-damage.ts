/*
 * Estimates what one cast would do to a given target, so that skills can be compared before use.
 * The raw amount is summed from the skill's data and the caster's stats, then scaled by the
 * target's resistance and by the likelihood of a hit. Nothing is changed on either unit.
 */
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { armorDamageFactor } from '#core/bots/fight/attack-damage';
import { valueAtRank } from '#core/combat/casts';
import { computeEffectiveResistance, resistanceMultiplier } from '#core/combat/damage/resistance';
import type { SkillData } from '#core/heroes/data/hero-data';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { SkillSlotState, Unit } from '#core/model/unit';

/** Units with one of these cannot dodge. */
export const CC_MASK_HELD = CC_FLAGS.stun | CC_FLAGS.root | CC_FLAGS.airborne | CC_FLAGS.suppression;

/** Skill behaviours without damage. */
const HARMLESS: ReadonlySet<string | undefined> = new Set(['buff_heal', 'sanctuary', 'transform', 'passive']);

/** Expected damage of one cast, including the chance to miss; 0 without data about the skill. */
export function estimateSkillDamage(
  hero: Unit,
  target: Unit,
  { def, rank }: SkillSlotState,
  kitSkill: SkillData | undefined,
  { aimLeadAccuracy }: Pick<BotDifficultyProfile, 'aimLeadAccuracy'>,
): number {
  if (!kitSkill || kitSkill.isPassive || HARMLESS.has(kitSkill.behavior)) return 0;
  if (kitSkill.damageType === 'none' || def.isFormSwitch || def.targetType === 'allyUnit') return 0;
  const { damage, damages, adRatio = 0, apRatio = 0, bonusAdRatio = 0, armorRatio = 0 } = kitSkill;
  const { ad, bonusAd, ap, armor, baseArmor } = hero.stats;
  // Damage listed per rank takes precedence over the flat value. Armor counts just as far as it
  // exceeds the base, so a reduced armor adds nothing instead of subtracting.
  const raw =
    (damages?.length ? valueAtRank(damages, rank) : damage) +
    ad * adRatio +
    bonusAd * bonusAdRatio +
    ap * apRatio +
    Math.max(0, armor - baseArmor) * armorRatio +
    executionBonus(target, def.id, rank);
  const canMiss = def.targetType === 'direction' || def.targetType === 'ground';
  // An aimed skill is weighted by accuracy: 0.5 gives 0.52 + 0.2 = 0.72, and 1 gives 0.92. Held
  // targets and skills that are not aimed count in full.
  const hitFactor = canMiss && (target.ccMask & CC_MASK_HELD) === 0 ? 0.52 + 0.4 * aimLeadAccuracy : 1;
  return Math.max(0, raw) * damageFactor(hero, target, kitSkill.damageType) * hitFactor;
}

/** One hero's ultimate deals more damage the more health its target has lost. */
function executionBonus({ hp, stats }: Unit, skillId: string, rank: number): number {
  const { id, numbers } = PK_JIANXIAN.skills.R;
  // With 1000 maximum health, 300 left and a ratio of 0.2, the bonus is 700 * 0.2 = 140. Health
  // above the maximum gives 0.
  return skillId === id ? Math.max(0, stats.maxHp - hp) * valueAtRank(numbers.missingHpRatios, rank) : 0;
}

function damageFactor(hero: Unit, target: Unit, type: SkillData['damageType']): number {
  if (type === 'true') return 1;
  if (type === 'physical') return armorDamageFactor(hero, target);
  // Every type other than true and physical damage is reduced by magic resistance.
  const { magicPenPct, magicPenFlat } = hero.stats;
  return resistanceMultiplier(computeEffectiveResistance(target.stats.mr, 0, 0, magicPenPct, magicPenFlat));
}
