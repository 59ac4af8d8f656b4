import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { World } from '#core/model/world-api';

export interface FlankBushChoice {
  /** 0 when no bush fits. */
  bushId: number;
  pos: Vec2;
}

/** A bush behind the point, as the hero sees it: on the way that an enemy there would take home. */
export function pickSiegeFlankBush(
  _world: World,
  _fromX: number,
  _fromY: number,
  x: number,
  y: number,
  _team: PlayTeam,
): FlankBushChoice {
  return { bushId: 0, pos: { x, y } };
}
