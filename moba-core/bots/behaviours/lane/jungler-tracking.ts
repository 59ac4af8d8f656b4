import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The side of the river where a mid laner without a wave is most use. */
export interface JunglerSideEstimate {
  /** Null when the evidence is too even. */
  side: 'top' | 'bot' | null;
  /** Unit vector from the middle of the map towards that side's pit; 0, 0 without a side. */
  dx: number;
  dy: number;
}

export function inferEnemyJunglerSide(
  _world: World,
  _hero: Unit,
  _team: PlayTeam,
  _allies: readonly Unit[],
  _tactical: TacticalMap,
): JunglerSideEstimate {
  return { side: null, dx: 0, dy: 0 };
}

/** The direction in which an unseen gank would come to a side lane; null when none is to be feared. */
export function estimateLaneGankDirection(
  _world: World,
  _hero: Unit,
  _team: PlayTeam,
  _lane: LaneId,
  _tactical: TacticalMap,
): { dx: number; dy: number } | null {
  return null;
}
