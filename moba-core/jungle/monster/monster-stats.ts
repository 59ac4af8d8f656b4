import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';

const LARGEST_TERRAIN_RADIUS = 60;

/** Stats of a monster that never grow: whoever spawns it has scaled the numbers. */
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
    hp,
    hpGrowth: 0,
    mp: 0,
    mpGrowth: 0,
    hpRegen5: 0,
    hpRegen5Growth: 0,
    mpRegen5: 0,
    mpRegen5Growth: 0,
    ad,
    adGrowth: 0,
    as: Math.max(0, attackSpeed),
    asGrowth: 0,
    armor,
    armorGrowth: 0,
    mr,
    mrGrowth: 0,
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
