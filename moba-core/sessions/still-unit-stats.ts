import type { UnitBaseStats } from '#core/model/unit-stats';

/** Default stats for a session's unit that neither walks nor fights by itself. */
export const STILL_UNIT_STATS: UnitBaseStats = {
  hp: 1,
  hpGrowth: 0,
  hpRegen5: 0,
  hpRegen5Growth: 0,
  mp: 0,
  mpGrowth: 0,
  mpRegen5: 0,
  mpRegen5Growth: 0,
  ad: 0,
  adGrowth: 0,
  armor: 0,
  armorGrowth: 0,
  mr: 0,
  mrGrowth: 0,
  as: 1,
  asGrowth: 0,
  range: 125,
  ms: 0,
  collisionRadius: 50,
  rangeType: 'melee',
  projectileSpeed: 0,
  attackWindupPct: 0.3,
  visionRadius: 0,
};
