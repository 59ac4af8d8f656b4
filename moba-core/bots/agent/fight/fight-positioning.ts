import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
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

/** Where the hero should stand in this fight; nothing when it may just attack. */
export function planCombatPositioning(
  _input: CombatPositioningInput,
  _target: Unit,
  _allies: readonly Unit[],
  _visibleEnemies: readonly Unit[],
): CombatPositioningAdvice | undefined {
  return undefined;
}
