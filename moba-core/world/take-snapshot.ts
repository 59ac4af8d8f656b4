/*
 * Builds one complete picture of the match and then cuts it down to what the viewer may see. Units
 * are copied field by field into new objects, so later ticks do not alter a snapshot's unit
 * entries. The filter also receives the live units and missiles, the camps and the unit lookup,
 * besides the finished picture.
 */
import { getShieldTotal } from '#core/combat/heals-and-shields';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { MatchSnapshotUnit, MatchWorldSnapshot } from '#core/model/world-snapshot';
import { filterSnapshotForTeam, snapshotProjectile } from '#core/vision/snapshot-filter';
import type { MatchWorld } from '#core/world/match-world';

/** The state of the world as plain data. The viewer unit only matters if its vision is reduced. */
export function getSnapshot(
  world: MatchWorld,
  viewerTeam: PlayTeam | 'all' = 'all',
  viewerUnitId?: number,
): MatchWorldSnapshot {
  const { timeSec, vision, units } = world;
  const { missiles } = world.primitives;
  const camps = world.jungle.getCampAliveMap();
  // This first version is built as seen by 'all', whoever asks; the requested team takes effect
  // only in the filter below.
  const whole: MatchWorldSnapshot = {
    tick: world.tick,
    timeSec,
    viewerTeam: 'all',
    winner: world.winner,
    units: units.filter(isInSnapshot).map((unit) => snapshotUnit(unit, timeSec)),
    projectiles: missiles.map(snapshotProjectile),
    camps: vision.getCampSnapshotsForTeam('all', camps),
  };
  return filterSnapshotForTeam(
    whole,
    viewerTeam,
    vision,
    units,
    missiles,
    camps,
    timeSec,
    world.getUnit,
    viewerUnitId,
  );
}

/** Of dead units, only those that respawn are included. */
function isInSnapshot(unit: Unit): boolean {
  // A dead minion can still be in the world's list until it is pruned, and this test keeps it out
  // of the snapshot.
  return unit.alive || unit.kind === 'hero' || unit.kind === 'inhibitor';
}

/**
 * Maximum values come from the derived stats as they stand, so a unit with dirtyStats set shows
 * its earlier maximum. The shield total is worked out for the given time, and wardDisabled is
 * undefined for units without ward data.
 */
function snapshotUnit(unit: Unit, timeSec: number): MatchSnapshotUnit {
  return {
    id: unit.id,
    kind: unit.kind,
    team: unit.team,
    heroId: unit.heroId,
    x: unit.x,
    y: unit.y,
    facing: unit.facing,
    hp: unit.hp,
    maxHp: unit.stats.maxHp,
    mp: unit.mp,
    maxMp: unit.stats.maxMp,
    shieldTotal: getShieldTotal(unit, timeSec),
    alive: unit.alive,
    level: unit.level,
    ccMask: unit.ccMask,
    bushId: unit.bushId,
    form: unit.form,
    range: unit.stats.range,
    rangeType: unit.stats.rangeType,
    wardDisabled: unit.wardData?.disabled,
  };
}
