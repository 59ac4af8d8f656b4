import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What to do about a target near an enemy turret. */
export interface TowerDiveDecision {
  decision: 'dive_commit' | 'abort' | 'no_tower' | 'poke_outside_tower' | 'step_out_reset_aggro';
  /** Absent with "no_tower". */
  turret?: Unit;
  /** Out of the turret's reach; given unless the hero dives. */
  escapePos?: Vec2;
}

export function evaluateTowerDive(
  _world: World,
  _hero: Unit,
  _target: Unit,
  _allies: readonly Unit[],
  _profile: BotDifficultyProfile,
  _tactical: TacticalMap,
  _telemetry?: AiTelemetry,
): TowerDiveDecision {
  return { decision: 'no_tower' };
}
