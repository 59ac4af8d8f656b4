import { truncate } from '#core/kernel/reused-list';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/** Minions of a team in the same cell of this size have the same vision. */
const MINION_SIGHT_CELL = 150;

/** A minion whose vision is temporarily disabled, and the radius to restore. */
export interface MutedMinion {
  unit: Unit;
  prevRadius: number;
}

/**
 * Calculates both teams' vision. Of several minions of a team in the same cell, bush and vision layer, only
 * the first one is used; this keeps large waves cheap.
 */
export function runOptimizedVisionUpdate(world: MatchWorld): void {
  muteDoubledMinions(world);
  try {
    world.vision.update(
      world.units,
      world.timeSec,
      world.tick,
      world.events,
      world.getUnit,
      world.jungle.getCampAliveMap(),
    );
  } finally {
    for (const { unit, prevRadius } of world.mutedVisionMinions) unit.visionRadius = prevRadius;
    truncate(world.mutedVisionMinions, 0);
  }
}

function muteDoubledMinions(world: MatchWorld): void {
  const { units, seenMinionVisionCells: seen, mutedVisionMinions: muted } = world;
  truncate(seen, 0);
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'minion' || !unit.alive || unit.visionRadius <= 0) continue;
    const key = minionVisionKey(unit);
    if (seen.includes(key)) {
      muted.push({ unit, prevRadius: unit.visionRadius });
      unit.visionRadius = 0;
    } else {
      seen.push(key);
    }
  }
}

/** Combines team, vision layer, bush and cell into one number. */
function minionVisionKey(minion: Unit): number {
  const teamBit = minion.team === 'blue' ? 0 : 1;
  const column = Math.trunc(minion.x / MINION_SIGHT_CELL) & 255;
  const row = Math.trunc(minion.y / MINION_SIGHT_CELL) & 255;
  return (teamBit << 24) | (minion.visionLayer << 22) | ((minion.bushId & 63) << 16) | (column << 8) | row;
}
