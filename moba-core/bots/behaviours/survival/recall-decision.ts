import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface RecallDecision {
  /** False exactly when the reason is "none". */
  shouldRecall: boolean;
  reason: 'none' | 'low_hp' | 'pre_objective' | 'cheater_recall' | 'gold_breakpoint';
}

/** Whether the hero should go home now, and what for. */
export function decideRecall(
  _world: World,
  _hero: Unit,
  _role: SeatRole,
  _lane: LaneId,
  _profile: BotDifficultyProfile,
  _tactical: TacticalMap,
  _enemies: readonly Unit[],
): RecallDecision {
  return { shouldRecall: false, reason: 'none' };
}
