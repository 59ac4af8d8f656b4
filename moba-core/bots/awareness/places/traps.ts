import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { TeamVisibilityTest } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Writes the enemy traps within the radius that match the filter to the list; returns their number. */
export function collectEnemyTrapsNear(
  team: PlayTeam,
  x: number,
  y: number,
  radius: number,
  units: readonly Unit[],
  filter: TeamVisibilityTest,
  out: Unit[],
): number {
  out.length = 0;
  for (const unit of units) {
    if (unit.kind !== 'summon' || !unit.summonData?.isTrap || !unit.alive) continue;
    if (unit.team === team || unit.team === 'neutral') continue;
    if (distSq(unit.x, unit.y, x, y) <= radius * radius && filter(team, unit)) out.push(unit);
  }
  return out.length;
}
