import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Checks whether the team's active wards already cover a position. */

const SAME_BUSH_REACH = 320;

/** With a bush id, counts wards in or next to that bush; without one, any ward within the radius. */
export function hasOwnWardNear(
  units: readonly Unit[],
  team: PlayTeam,
  x: number,
  y: number,
  bushId = 0,
  radius = 750,
): boolean {
  const reach = bushId > 0 ? SAME_BUSH_REACH : radius;
  for (const unit of units) {
    if (!isWorkingWard(unit, team)) continue;
    if ((bushId > 0 && unit.bushId === bushId) || isNear(unit, x, y, reach)) return true;
  }
  return false;
}

export function hasOwnControlWardNear(
  units: readonly Unit[],
  team: PlayTeam,
  x: number,
  y: number,
  radius = 620,
): boolean {
  for (const unit of units) {
    if (isWorkingWard(unit, team) && unit.wardData?.kind === 'control' && isNear(unit, x, y, radius))
      return true;
  }
  return false;
}

/**
 * Whether another ward here would be wasted. Includes wards that an enemy control ward has disabled, because
 * it would disable the next one, too. Ignores control wards unless they are explicitly included.
 */
export function hasOwnStealthWardNear(
  units: readonly Unit[],
  team: PlayTeam,
  x: number,
  y: number,
  radius = 920,
  includeControlWards = false,
): boolean {
  for (const unit of units) {
    if (!isOwnWard(unit, team) || !isNear(unit, x, y, radius)) continue;
    if (includeControlWards || unit.wardData?.kind !== 'control') return true;
  }
  return false;
}

function isWorkingWard(unit: Unit, team: PlayTeam): boolean {
  return isOwnWard(unit, team) && !unit.wardData!.disabled;
}

function isOwnWard({ kind, alive, team: owner, wardData }: Unit, team: PlayTeam): boolean {
  return kind === 'ward' && alive && owner === team && !!wardData;
}

function isNear(unit: Unit, x: number, y: number, radius: number): boolean {
  return distSq(unit.x, unit.y, x, y) <= radius * radius;
}
