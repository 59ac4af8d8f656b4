import type { BotCombatContext } from '#core/bots/behaviours/bot-contexts';
import type { SkillKey, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** One cast that makes sense now. */
export interface PlannedSkillCast {
  slot: SkillKey;
  aim: 'self' | 'unit' | 'direction' | 'ground';
  /** Whom the cast is for: the bot itself, an ally or the target. */
  recipient: Unit;
  /** Higher first. */
  priority: number;
  /** Of the missile; 0 for instant. */
  speed: number;
  /** Expected damage. */
  damage: number;
  /** The skill moves its caster. */
  mobility: boolean;
  /** Takes the place of a predicted aim. */
  destination?: Vec2;
}

/** The casts that make sense against the target, at most one for each slot, the most urgent first. */
export function planSkillCasts(_context: BotCombatContext): PlannedSkillCast[] {
  return [];
}

/** Damage of the planned casts that the bot can pay and cast within a moment. */
export function estimateBurstDamage(_context: BotCombatContext): number {
  return 0;
}
