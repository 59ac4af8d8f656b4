import type { Unit, UnitCreateOptions } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import type { MatchWorld } from '#core/world/match-world';
import { createUnitRecord } from '#core/world/spawning/unit-record';

/**
 * Creates every unit of a match. The caller sets up whatever its kind needs (lists, stats, full health).
 * Spatial queries find the unit after the next rebuild of the hash.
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

/** Computes the stats of a new unit and fills its health and mana. */
export function finishNewUnit(world: MatchWorld, unit: Unit): void {
  world.recalcUnitStats(unit);
  unit.hp = unit.stats.maxHp;
  unit.mp = unit.stats.maxMp;
}

/** Stats of objects that only have a body: summoned objects, wards, plants, crystals. */
export function bodyStats(
  hp: number,
  collisionRadius: number,
  terrainRadius: number,
  visionRadius: number,
): UnitBaseStats {
  return {
    hp,
    mp: 0,
    hpRegen5: 0,
    mpRegen5: 0,
    ad: 0,
    as: 0,
    armor: 0,
    mr: 0,
    ms: 0,
    range: 0,
    rangeType: 'melee',
    projectileSpeed: 0,
    attackWindupPct: 0.2,
    collisionRadius,
    terrainRadius,
    visionRadius,
  };
}
