import type { Unit, UnitCreateOptions } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { createUnitRecord } from '#core/world/unit-record';

/**
 * The only way to put a unit into a match. What its kind needs beyond the record (lists, stats, full
 * health) is up to the spawner. Spatial queries find the unit after the next rebuild of the hash.
 */
export function createUnitInternal(world: MatchWorld, options: UnitCreateOptions): Unit {
  const unit = createUnitRecord(options, {
    id: world.nextUnitId++,
    matchSeed: world.rng.seed,
    ids: world.ids,
  });
  world.units.push(unit);
  world.unitById.set(unit.id, unit);
  world.vision.updateUnitSpatialVisionMeta(unit, world.timeSec);
  return unit;
}

/** Computes the stats of a new unit and fills its health and resource. */
export function finishNewUnit(world: MatchWorld, unit: Unit): void {
  world.recalcUnitStats(unit);
  unit.hp = unit.stats.maxHp;
  unit.mp = unit.stats.maxMp;
}
