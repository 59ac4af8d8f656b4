/*
 * Walks the living units once per call, refreshing sight data for those that moved far enough and
 * testing armed traps against nearby units. Both happen in the same pass, so a trap that fires is
 * already dead for the units after it.
 */
import { distSq } from '#core/kernel/geometry';
import type { SummonData, Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { MatchWorld } from '#core/world/match-world';
import { TRAP_TRIGGER_RADIUS } from '#core/world/spawning/spawn-summons';

/** A unit that moved less than this does not need a new check of bush and ground. */
const SIGHT_REFRESH_DIST = 4;
/**
 * A target's own radius counts towards the trap's reach but is unknown until the unit is found, so
 * the query is widened and the exact test follows.
 */
const TRAP_QUERY_MARGIN = 100;

/** Updates the bush and vision layer of moving units, and triggers traps they step on. */
export function refreshSightAndTraps(world: MatchWorld): void {
  const { units } = world;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!unit.alive) continue;
    // The cached position changes only on a refresh, so small steps add up: moves of 3 and then 2
    // along one axis make 5, which exceeds 4.
    if (movesAbout(unit) && hasMovedOn(unit)) {
      world.vision.updateUnitSpatialVisionMeta(unit, world.timeSec);
      unit.visCachedX = unit.x;
      unit.visCachedY = unit.y;
    }
    if (unit.summonData?.isTrap) stepTrap(world, unit, unit.summonData);
  }
}

function movesAbout(unit: Unit): boolean {
  return unit.kind === 'hero' || unit.kind === 'minion' || unit.kind === 'summon' || unit.kind === 'monster';
}

function hasMovedOn({ x, y, visCachedX, visCachedY }: Unit): boolean {
  return Math.abs(x - visCachedX) > SIGHT_REFRESH_DIST || Math.abs(y - visCachedY) > SIGHT_REFRESH_DIST;
}

function stepTrap(world: MatchWorld, trap: Unit, data: SummonData): void {
  if (world.timeSec < (data.trapArmedAt ?? 0) || trap.customState.trapDisabled) return;
  const radius = data.trapTriggerRadius ?? TRAP_TRIGGER_RADIUS;
  const found = world.trapQueryScratch;
  const count = world.spatialHash.queryRadius(trap.x, trap.y, radius + TRAP_QUERY_MARGIN, found);
  for (let i = 0; i < count; i++) {
    const unit = found[i]!;
    // A trigger radius of 60 and a body of 35 reach 95 between centres, and exactly 95 still
    // triggers.
    const reach = radius + unit.radius;
    if (!triggersTraps(unit, trap) || distSq(trap.x, trap.y, unit.x, unit.y) > reach * reach) continue;
    // The trap dies before its callback runs, so it cannot fire twice, and the return limits it to
    // the first matching unit.
    trap.alive = false;
    trap.hp = 0;
    data.onTrapTrigger?.(unit);
    return;
  }
}

/**
 * Neutral units are ignored unless they are monsters, so plants and crystals do not set off traps.
 */
function triggersTraps(unit: Unit, trap: Unit): boolean {
  if (!unit.alive || unit.team === trap.team || unit.kind === 'ward' || unit.kind === 'flag') return false;
  return !isStructure(unit) && (unit.team !== 'neutral' || unit.kind === 'monster');
}
