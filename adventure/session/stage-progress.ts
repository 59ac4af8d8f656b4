import { mapValues, readCount, readTexts } from '#adventure/common/stored-values';
import { FULL_STARS } from '#adventure/save/stage-profile';
import { readClimb, type TowerClimb } from '#adventure/save/tower-climb';
import type { SessionTicket } from '#adventure/session/stage-runs';
import { TOP_TOWER_FLOOR } from '#adventure/stage/catalog/tower-floors';
import { clamp } from '#core/kernel/geometry';
import type { StageProfile } from '#shared/account-api/stages';
import { fieldsOf, isRecord } from '#shared/text/outside-values';

/** The progress shown by the panels: from the server's profile, or the less detailed save of a native app. */
export interface SessionProgress extends Pick<StageProfile, 'starsByStage' | 'bestTowerFloor'> {
  /** Only available with a server. */
  online?: Pick<StageProfile, 'stamina' | 'maxStamina' | 'claimedChests' | 'heroTrialsCleared'>;
}

/** Throws for an unreadable save, so that it is not overwritten. */
export function readShellSave(save: string): { progress: SessionProgress; climb: TowerClimb | null } {
  const stored: unknown = save ? JSON.parse(save) : {};
  if (!isRecord(stored)) throw new TypeError('无法读取闯关进度');
  return { progress: readAchievements(stored), climb: readClimb(stored.climb) };
}

export function readServerProgress(profile: Readonly<Record<string, unknown>>): SessionProgress {
  const { stamina, maxStamina, claimedChests, heroTrialsCleared } = profile;
  return {
    ...readAchievements(profile),
    online: {
      stamina: readCount(stamina),
      maxStamina: readCount(maxStamina),
      claimedChests: readTexts(claimedChests),
      heroTrialsCleared: readTexts(heroTrialsCleared),
    },
  };
}

function readAchievements({ starsByStage, bestTowerFloor }: Readonly<Record<string, unknown>>) {
  return {
    starsByStage: mapValues(fieldsOf(starsByStage), (stars) => Math.min(FULL_STARS, readCount(stars))),
    bestTowerFloor: readCount(bestTowerFloor),
  };
}

/**
 * The server's profile contains the highest unlocked floor, a native app's save the highest completed one.
 */
export function openTowerFloor({ bestTowerFloor, online }: SessionProgress): number {
  return clamp(online ? bestTowerFloor : bestTowerFloor + 1, 1, TOP_TOWER_FLOOR);
}

/** Adds a won run to the progress stored by a native app. */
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
