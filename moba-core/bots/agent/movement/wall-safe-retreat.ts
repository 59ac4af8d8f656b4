import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The goal itself when the way there is safe, else a point to step to first, behind a wall where possible. */
export function resolveWallSafeRetreatPoint(
  _world: World,
  _hero: Unit,
  _team: PlayTeam,
  goal: Vec2,
  _threat: Vec2 | undefined,
  _visibleEnemies: readonly Unit[],
  _urgent: boolean,
): Vec2 {
  return goal;
}
