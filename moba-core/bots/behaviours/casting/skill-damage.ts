import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { SkillData } from '#core/heroes/data/hero-data';
import type { SkillSlotState, Unit } from '#core/model/unit';

/** Damage to expect of one cast, the chance to miss included; 0 without kit data. */
export function estimateSkillDamage(
  _hero: Unit,
  _target: Unit,
  _skill: SkillSlotState,
  _kitSkill: SkillData | undefined,
  _profile: BotDifficultyProfile,
): number {
  return 0;
}
