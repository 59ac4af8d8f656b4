import type { StageChapter } from '#adventure/stage/catalog/campaign-stages';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import { hashStageKey } from '#adventure/stage/catalog/stage-random';
import { LAST_STEEP_FLOOR, TOP_TOWER_FLOOR } from '#adventure/stage/catalog/tower-floors';
import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import type { StageProfile } from '#shared/account-api/stages';

/* Progress in the stages. The server and devices without a server use the same rules. */

export const FIRST_STAMINA = 120;
const MAX_STAMINA = 180;
/** On a server, a point of stamina returns after this time. */
export const MINUTES_PER_STAMINA = 6;
export const FULL_STARS = 3;

export function createStageProfile(): StageProfile {
  return {
    stamina: FIRST_STAMINA,
    maxStamina: MAX_STAMINA,
    starsByStage: {},
    claimedChests: [],
    heroTrialsCleared: [],
    bestTowerFloor: 1,
    dailyBest: {},
  };
}

/** The UTC date, "2026-12-26". */
export function dateKeyOf(nowMs: number): string {
  return new Date(nowMs).toISOString().slice(0, 10);
}

/** All players get the same tower floors and the same daily stage on one day. */
export function seedOfDay(dateKey: string, towerFloor = 0): number {
  return (hashStageKey(dateKey) + 131 * towerFloor) >>> 0;
}

/** Chests are numbered from 1. */
export function chestIdOf(chapter: number, chestNumber: number): string {
  return `ch${chapter}_${chestNumber}`;
}

export function chapterStars(
  { starsByStage }: Pick<StageProfile, 'starsByStage'>,
  { stages }: StageChapter,
): number {
  return stages.reduce((sum, { id }) => sum + (starsByStage[id] ?? 0), 0);
}

/** Must be called before the result is recorded. */
export function firstClearBonusOf(
  profile: StageProfile,
  { kind, stageId }: StageTicket,
  { victory }: StageRunResult,
): number {
  const isFirst = victory && kind === 'campaign' && !profile.starsByStage[stageId];
  return isFirst ? (findStageById(stageId)?.firstClearBonusStones ?? 0) : 0;
}

/**
 * Whether what an account wins in a stage without stamina counts towards the daily limit. It does if the stage was won
 * before (the daily one: on that day), and always on the tower's upper floors, of which a newcomer can win hundreds in a
 * day.
 */
export function hasDailyLimit(
  { heroTrialsCleared, bestTowerFloor, dailyBest }: StageProfile,
  { kind, heroId, floor }: Pick<StageTicket, 'kind' | 'heroId' | 'floor'>,
  dateKey: string,
): boolean {
  if (kind === 'hero_trial') return heroTrialsCleared.includes(heroId);
  if (kind === 'tower') return floor < bestTowerFloor || floor > LAST_STEEP_FLOOR;
  return dailyBest[dateKey] !== undefined;
}

/** The changes that a run makes to the profile. */
export function achievementOf(
  profile: StageProfile,
  { kind, stageId, heroId, floor }: StageTicket,
  { victory, stars, elapsedSec, dateKey }: StageRunResult & { dateKey: string },
): Partial<StageProfile> {
  if (!victory) return {};
  const { starsByStage, heroTrialsCleared, bestTowerFloor, dailyBest } = profile;
  switch (kind) {
    case 'campaign':
      return { starsByStage: { ...starsByStage, [stageId]: Math.max(stars, starsByStage[stageId] ?? 0) } };
    case 'hero_trial':
      return { heroTrialsCleared: [...new Set([...heroTrialsCleared, heroId])] };
    case 'tower':
      return { bestTowerFloor: Math.min(TOP_TOWER_FLOOR, Math.max(bestTowerFloor, floor + 1)) };
    case 'daily':
      if (elapsedSec >= (dailyBest[dateKey]?.elapsedSec ?? Infinity)) return {};
      return {
        dailyBest: { ...dailyBest, [dateKey]: { elapsedSec: Math.round(10 * elapsedSec) / 10, stars } },
      };
  }
}
