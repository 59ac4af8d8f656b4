import type { EventBus } from '#core/kernel/event-bus';
import type { PlayTeam } from '#core/model/basics';
import type { CampSnapshot } from '#core/model/vision-records';
import type { CampAliveMap, VisionSystem } from '#core/vision/vision-system';

/** A team learns a camp's respawn time only if it sees the camp within this time after the last kill. */
const WITNESS_SEC = 0.35;

/** Updates what a team knows about the camps from what it currently sees. */
export function syncStaleCamps(
  vision: VisionSystem,
  team: PlayTeam,
  camps: CampAliveMap,
  moment: { timeSec: number; tick: number; events: EventBus },
): void {
  const { knownCampAlive, knownCampRespawnAt } = vision.teams[team];
  const { timeSec, tick, events } = moment;
  for (const campId of camps.keys()) {
    const camp = camps.get(campId)!;
    const knownAlive = knownCampAlive.get(campId);
    if (knownAlive === undefined) {
      knownCampAlive.set(campId, camp.alive);
      knownCampRespawnAt.set(campId, camp.alive ? undefined : camp.respawnAt);
    } else if (camp.alive && !knownAlive) {
      const expected = knownCampRespawnAt.get(campId);
      const due = expected !== undefined && timeSec >= expected;
      if (!due && !vision.isPointVisibleToTeam(team, camp.x, camp.y)) continue;
      knownCampAlive.set(campId, true);
      knownCampRespawnAt.set(campId, undefined);
    } else if (!camp.alive && knownAlive && vision.isPointVisibleToTeam(team, camp.x, camp.y)) {
      const witnessed = camp.clearedAt !== undefined && timeSec - camp.clearedAt <= WITNESS_SEC;
      const respawnAt = camp.isEpic || witnessed ? camp.respawnAt : undefined;
      knownCampAlive.set(campId, false);
      knownCampRespawnAt.set(campId, respawnAt);
      events.emit({
        type: 'CampCleared',
        tick,
        timeSec,
        viewerTeam: team,
        campId,
        ...(respawnAt === undefined ? {} : { respawnAt }),
      });
    }
  }
}

/** The camps as known to a team, or their actual state for "all". */
export function getCampSnapshotsForTeam(
  vision: VisionSystem,
  team: PlayTeam | 'all',
  camps: CampAliveMap,
): CampSnapshot[] {
  const state = team === 'all' ? undefined : vision.teams[team];
  return Array.from(camps, ([campId, { alive, respawnAt, x, y }]) => {
    const known = state?.knownCampAlive.get(campId);
    if (!state || known === undefined) return { campId, alive, x, y, respawnAt };
    return { campId, alive: known, x, y, respawnAt: state.knownCampRespawnAt.get(campId) };
  });
}
