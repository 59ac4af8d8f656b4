import type { WorldIds } from '#core/model/basics';
import type { Unit, UnitCreateOptions } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { createUnitRecord } from '#core/world/spawning/unit-record';

/** Round numbers that make damage easy to calculate. */
export const PLAIN_STATS: UnitBaseStats = {
  hp: 1000,
  mp: 500,
  hpRegen5: 0,
  mpRegen5: 0,
  ad: 100,
  as: 1,
  armor: 0,
  mr: 0,
  ms: 350,
  range: 150,
  rangeType: 'melee',
  projectileSpeed: 0,
  attackWindupPct: 0.2,
  collisionRadius: 35,
};

const ids: WorldIds = { nextRecordId: 1 };
let nextUnitId = 1;

/** A unit without a world, for tests that need no match. For matches, use `scenario`. */
export function makeUnit(
  options: Partial<UnitCreateOptions> & { base?: Partial<UnitBaseStats>; set?: Partial<Unit> } = {},
): Unit {
  const { base, set, ...rest } = options;
  const unit = createUnitRecord(
    {
      kind: 'hero',
      team: 'blue',
      name: 'unit',
      x: 0,
      y: 0,
      resourceType: 'mana',
      ...rest,
      baseStats: { ...PLAIN_STATS, ...rest.baseStats, ...base },
    },
    { id: nextUnitId++, matchSeed: 1, ids },
  );
  return Object.assign(unit, set);
}
