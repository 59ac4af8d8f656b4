/*
 * Assembles a monster's base stats and later changes its attack speed or range in place. The
 * setters raise `dirtyStats` only when a value differs, so repeated calls with the same profile
 * leave the flag alone.
 */
import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { NO_GROWTH_OR_MANA } from '#core/model/unit-stats';

/**
 * Caps only the radius for terrain: a body of 90 keeps that collision radius but gets 60 here,
 * while one of 40 uses 40 for both.
 */
const LARGEST_TERRAIN_RADIUS = 60;

/** Monster stats without growth per level: the caller has already scaled them. */
export function buildMonsterBaseStats(
  hp: number,
  ad: number,
  armor: number,
  mr: number,
  attackSpeed: number,
  collisionRadius: number,
  ms = 330,
  range = 150,
  windupPct = 0.25,
): UnitBaseStats {
  return {
    ...NO_GROWTH_OR_MANA,
    hp,
    ad,
    as: Math.max(0, attackSpeed),
    armor,
    mr,
    ms,
    range,
    rangeType: 'melee',
    projectileSpeed: 0,
    attackWindupPct: windupPct,
    collisionRadius,
    terrainRadius: Math.min(LARGEST_TERRAIN_RADIUS, collisionRadius),
    visionRadius: 0,
  };
}

export function setMonsterAttackProfile(unit: Unit, attackSpeed: number, range: number): void {
  setMonsterBaseAttackSpeed(unit, attackSpeed);
  if (unit.baseStats.range === range) return;
  unit.baseStats.range = range;
  unit.dirtyStats = true;
}

export function setMonsterBaseAttackSpeed(unit: Unit, attackSpeed: number): void {
  if (unit.baseStats.as === attackSpeed) return;
  unit.baseStats.as = attackSpeed;
  unit.dirtyStats = true;
}
