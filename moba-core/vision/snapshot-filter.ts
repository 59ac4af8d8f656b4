/*
 * Cuts a full match snapshot down to what one viewer may see. Normally the team's visible set and
 * bitmap decide. If the viewing hero is nearsighted, units and missiles are tested from that hero
 * alone, while camps and the fog bitmap still come from the team.
 */
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Missile } from '#core/model/skills';
import type { UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { MatchSnapshotProjectile, MatchWorldSnapshot } from '#core/model/world-snapshot';
import { NEARSIGHT_RADIUS } from '#core/vision/vision-config';
import type { CampAliveMap, VisionSystem } from '#core/vision/vision-system';

/** Reduces a complete snapshot to what a team, or one of its heroes with reduced vision, may see. */
export function filterSnapshotForTeam(
  snapshot: MatchWorldSnapshot,
  viewerTeam: PlayTeam | 'all',
  vision: VisionSystem,
  units: readonly Unit[],
  missiles: readonly Missile[],
  campAliveMap: CampAliveMap,
  timeSec: number,
  getUnit: UnitLookup,
  viewerUnitId?: number,
): MatchWorldSnapshot {
  if (viewerTeam === 'all') return snapshot;
  const viewer = viewerUnitId === undefined ? undefined : getUnit(viewerUnitId);
  const nearsighted = viewer && (viewer.ccMask & CC_FLAGS.nearsight) !== 0 ? viewer : undefined;
  const visible = vision.getTeamVisibleSet(viewerTeam);

  const seesUnit = (unit: Pick<Unit, 'id' | 'team'>): boolean => {
    if (!nearsighted) return unit.team === viewerTeam || visible.has(unit.id);
    // The nearsight test needs the live unit. One that no longer exists is left out, even if it
    // belongs to the viewer's team.
    const live = getUnit(unit.id);
    return live !== undefined && vision.canSpecificViewerSeeUnit(nearsighted, live, units, timeSec, getUnit);
  };
  const seesMissile = (missile: Missile): boolean => {
    if (!missile.alive) return false;
    // A turret shot is shown whenever its living target is, even if the shot itself is still in
    // fog.
    const target =
      missile.isTurretShot && missile.targetId !== undefined ? getUnit(missile.targetId) : undefined;
    if (target?.alive && seesUnit(target)) return true;
    const { x, y } = missile;
    if (!nearsighted) return missile.team === viewerTeam || vision.isPointVisibleToTeam(viewerTeam, x, y);
    return (
      distSq(nearsighted.x, nearsighted.y, x, y) <= NEARSIGHT_RADIUS * NEARSIGHT_RADIUS &&
      !vision.segmentHitsStaticWall(nearsighted.x, nearsighted.y, x, y)
    );
  };

  // Structures stay in the list even when unseen. The bitmap is sliced, so the snapshot holds its
  // own copy.
  return {
    tick: snapshot.tick,
    timeSec: snapshot.timeSec,
    winner: snapshot.winner,
    viewerTeam,
    units: snapshot.units.filter((unit) => isStructure(unit) || seesUnit(unit)),
    projectiles: missiles.filter(seesMissile).map(snapshotProjectile),
    camps: vision.getCampSnapshotsForTeam(viewerTeam, campAliveMap),
    visionBitmap: vision.getTeamBitmap(viewerTeam).slice(),
  };
}

/**
 * Copies just these fields, so a missile's target does not reach the viewer.
 */
export function snapshotProjectile(missile: Missile): MatchSnapshotProjectile {
  const { id, ownerId, team, key, x, y, vx, vy, radius } = missile;
  return { id, ownerId, team, key, x, y, vx, vy, radius };
}
