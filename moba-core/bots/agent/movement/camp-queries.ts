import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a turn asks about camps and their monsters. Sets of ids are those that the team sees. */

/** A camp that a laner may take without robbing its jungler. */
export interface CarrySideCamp extends Vec2 {
  campId: string;
}

export function findSafeCarrySideCamp(
  _world: World,
  _team: PlayTeam,
  _hero: Unit,
  _allies: readonly Unit[],
): CarrySideCamp | undefined {
  return undefined;
}

/** The nearest river crab that the hero is fighting. */
export function findEngagedVisibleCrab(
  _world: World,
  _hero: Unit,
  _visibleIds: ReadonlySet<number>,
  _radius: number,
): Unit | undefined {
  return undefined;
}

/** Whether a fight with a camp is under way near a point. */
export function hasDamagedCampMonsterNear(
  _world: World,
  _x: number,
  _y: number,
  _radius: number,
  _healthFraction: number,
  _visibleIds: ReadonlySet<number>,
): boolean {
  return false;
}

export function findNearestMonster(
  _world: World,
  _x: number,
  _y: number,
  _radius: number,
  _epicOnly = false,
  _visibleIds?: ReadonlySet<number>,
): Unit | undefined {
  return undefined;
}
