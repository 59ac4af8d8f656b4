import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { planFlank } from '#core/bots/fight/flanking';
import { planKiteStep } from '#core/bots/fight/kiting';
import { planFrontline, planPeel } from '#core/bots/fight/protecting';
import { planStepIn } from '#core/bots/fight/stepping-in';
import { CC_MASK_UNREACHABLE } from '#core/bots/skills/crowd-control';
import type { BotHeroProfile } from '#core/heroes/profiles/bot-hero-profile';
import type { Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Who asks for a place to stand. */
export interface CombatPositioningInput {
  readonly world: World;
  readonly hero: Unit;
  readonly role: SeatRole;
  readonly tier: BotDifficultyProfile;
  readonly heroProfile: BotHeroProfile;
}

/** "flank" walks to the point, "hold" stays; the others go there unless the hero can cast or attack first. */
export interface CombatPositioningAdvice extends Vec2 {
  action: 'kite' | 'peel' | 'frontline' | 'flank' | 'hold';
}

/**
 * Where the hero should stand in this fight; nothing when it may just attack. Ranged heroes keep their distance between
 * two attacks; among the others, whoever protects stands before its carries, and assassins go round the guards.
 */
export function planCombatPositioning(
  input: CombatPositioningInput,
  target: Unit,
  allies: readonly Unit[],
  visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  if (input.hero.stats.rangeType === 'ranged') {
    return planStepIn(input, target) ?? planKiteStep(input, target, visibleEnemies);
  }
  if ((target.ccMask & CC_MASK_UNREACHABLE) !== 0)
    return { action: 'hold', x: input.hero.x, y: input.hero.y };
  return (
    planPeel(input, target, allies) ??
    planFrontline(input, target, allies, visibleEnemies) ??
    planFlank(input, target, visibleEnemies)
  );
}
