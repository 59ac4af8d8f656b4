/*
 * Turns a fight with an enemy hero into an attack order on that target, with the decision whether
 * to send it left to the shared attack function.
 */
import { issueAttackUnitIfNeeded } from '#core/bots/agent/fight/attack-order';
import type { CombatPositioningInput } from '#core/bots/agent/fight/fight-positioning';
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { TowerDiveDecision } from '#core/bots/behaviours/fight/tower-dive';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** One turn of a fight against an enemy hero: turrets, position, combo and attack. */
export function executeCombatAgainstHero(
  world: World,
  _seat: BotSeat,
  hero: Unit,
  _tier: BotDifficultyProfile,
  _takeover: boolean,
  _positioning: CombatPositioningInput,
  target: Unit,
  _allies: readonly Unit[],
  _visibleEnemies: readonly Unit[],
  _tactical: TacticalMap,
  _humanAllyIds: ReadonlySet<number>,
  _dive?: TowerDiveDecision,
): void {
  // Sends nothing when the target is dead or unknown, or already attacked with no waypoints left,
  // so repeating it each turn is harmless.
  issueAttackUnitIfNeeded(world, hero, target.id);
}
