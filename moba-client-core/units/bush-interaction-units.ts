import type { UnitVisualRecord } from '#client/units/unit-visual-record';

/** A unit that bends grass and stirs water. Position in scene metres, speed in metres per second. */
export interface BushInteractionUnit {
  x: number;
  y: number;
  z: number;
  vx: number;
  vz: number;
  radius: number;
}

const LIMIT = 16;
const HERO_RADIUS_M = 0.65;
const OTHER_RADIUS_M = 0.45;
const SLOWEST_SQUARED = 100;
const RIVER_REACH_M = 13;

/** Selects the units that move plants and water, heroes first. Every call reuses the same list. */
export class BushInteractionUnits {
  private readonly pool = Array.from({ length: LIMIT }, () => ({
    x: 0,
    y: 0,
    z: 0,
    vx: 0,
    vz: 0,
    radius: 0,
  }));
  private readonly list: BushInteractionUnit[] = [];

  /** `mapExtentM`: the side of the square map, whose river runs from corner to corner. */
  collect(
    records: ReadonlyMap<number, UnitVisualRecord>,
    mapExtentM: number,
  ): readonly BushInteractionUnit[] {
    this.list.length = 0;
    for (const record of records.values()) {
      if (record.kind === 'hero' && isThere(record)) this.add(record, HERO_RADIUS_M);
    }
    for (const record of records.values()) {
      if (this.list.length >= LIMIT) break;
      const { kind } = record;
      if (kind !== 'monster' && kind !== 'summon' && kind !== 'minion') continue;
      if (isThere(record) && stirs(record, mapExtentM)) this.add(record, OTHER_RADIUS_M);
    }
    return this.list;
  }

  private add({ root: { position }, lastState }: UnitVisualRecord, leastRadius: number): void {
    const entry = this.pool[this.list.length];
    if (!entry) return;
    entry.x = position.x;
    entry.y = position.y;
    entry.z = position.z;
    entry.vx = (lastState.vx || 0) / 100;
    entry.vz = -(lastState.vy || 0) / 100;
    entry.radius = Math.max(leastRadius, lastState.radius / 100);
    this.list.push(entry);
  }
}

function isThere({ root, lastState }: UnitVisualRecord): boolean {
  return root.visible && lastState.alive;
}

function stirs(
  { lastState: { vx, vy, inBush }, root: { position } }: UnitVisualRecord,
  mapExtentM: number,
): boolean {
  if (inBush || vx * vx + vy * vy >= SLOWEST_SQUARED) return true;
  return Math.abs(position.x - position.z - mapExtentM) * Math.SQRT1_2 <= RIVER_REACH_M;
}
