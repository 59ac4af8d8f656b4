import type { SessionTicket } from '#adventure/session/stage-runs';
import { TOP_TOWER_FLOOR } from '#adventure/stage/catalog/tower-floors';
import { mapValues, readCount, readRecord } from '#adventure/world/stored-values';
import { clamp } from '#core/kernel/geometry';
import type { StageProfile } from '#shared/account-api/stages';

/** The server's profile, or the little that a shell keeps of a player without one. */
export type SessionProgress = Partial<StageProfile> & Pick<StageProfile, 'starsByStage' | 'bestTowerFloor'>;

/** Throws for a save that is no JSON: nothing may be written over it. */
export function readShellProgress(save: string): SessionProgress {
  const { starsByStage, bestTowerFloor } = readRecord(save ? JSON.parse(save) : undefined);
  return {
    starsByStage: mapValues(readRecord(starsByStage), (stars) => readCount(stars)),
    bestTowerFloor: readCount(bestTowerFloor),
  };
}

/** The server names the highest floor that is open, a shell's save the highest that was won. */
export function openTowerFloor({ bestTowerFloor }: SessionProgress, isOnline: boolean): number {
  return clamp(isOnline ? bestTowerFloor : bestTowerFloor + 1, 1, TOP_TOWER_FLOOR);
}

/** A shell's progress after a won run. */
export function withVictory(
  progress: SessionProgress,
  { kind, stageId, floor }: SessionTicket,
  stars: number,
): SessionProgress {
  const { starsByStage, bestTowerFloor } = progress;
  if (kind === 'tower') return { ...progress, bestTowerFloor: Math.max(bestTowerFloor, floor) };
  return {
    ...progress,
    starsByStage: { ...starsByStage, [stageId]: Math.max(stars, starsByStage[stageId] ?? 0) },
  };
}
