import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A turret or bush on the way home where the hero can recall. */
export function computeRetreatPoint(
  { map }: World,
  _hero: Unit,
  team: PlayTeam,
  _enemies: readonly Unit[],
  _threat?: Vec2,
): Vec2 {
  return map.fountain[team];
}
