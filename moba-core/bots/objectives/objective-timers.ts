import { getObjectivePitCenter } from '#core/bots/awareness/places/map-queries';
import type { Vec2 } from '#core/model/basics';
import type { CampAliveInfo } from '#core/model/vision-records';
import type { World } from '#core/model/world-api';

/** When epic monsters respawn. */

/** Undefined in the shrinking ring, which soon excludes the pits, so that nobody fights for them. */
export function findPitCamp(world: World, pitId: string): CampAliveInfo | undefined {
  return world.royaleZone ? undefined : world.jungle.getCampAliveMap().get(pitId);
}

const FIRST_CARE_SEC = 255;

/** The pit whose monster is alive or respawns within the given time; the baron's pit is checked first. */
export function upcomingEpicObjectivePos(world: World, windowSec = 45): Vec2 | undefined {
  if (world.timeSec < FIRST_CARE_SEC) return undefined;
  for (const pit of ['baron', 'dragon'] as const) {
    const camp = findPitCamp(world, `pit_${pit}`);
    const wait = (camp?.respawnAt ?? Number.NEGATIVE_INFINITY) - world.timeSec;
    const isDue = camp?.alive || (wait > 0 && wait <= windowSec);
    const center = isDue ? getObjectivePitCenter(world, pit) : undefined;
    if (center) return center;
  }
  return undefined;
}

/**
 * Whether it is worth saving something for the dragon's or baron's pit. A monster that should already be
 * there counts.
 */
export function isEpicObjectiveSoon(world: World, windowSec = 40): boolean {
  const { dragonFirstSpawnSec, pioneerFirstSpawnSec } = world.mode;
  return (
    isPitDueSoon(world, 'pit_dragon', dragonFirstSpawnSec, windowSec) ||
    isPitDueSoon(world, 'pit_baron', pioneerFirstSpawnSec, windowSec)
  );
}

function isPitDueSoon(world: World, pitId: string, firstSec: number, windowSec: number): boolean {
  const { timeSec } = world;
  if (timeSec < firstSec - windowSec) return false;
  const camp = findPitCamp(world, pitId);
  if (!camp) return false;
  return camp.alive || (camp.respawnAt !== undefined && camp.respawnAt - timeSec <= windowSec);
}

/** Whether a dead epic monster respawns within the given time. */
export function isEpicObjectiveRespawningSoon(world: World, windowSec = 32): boolean {
  for (const pitId of ['pit_dragon', 'pit_baron']) {
    const camp = findPitCamp(world, pitId);
    if (!camp || camp.alive || camp.respawnAt === undefined) continue;
    const wait = camp.respawnAt - world.timeSec;
    if (wait >= 0 && wait <= windowSec) return true;
  }
  return false;
}
