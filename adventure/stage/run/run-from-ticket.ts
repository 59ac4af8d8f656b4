import type { StageAffix, StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import type { StageDefinition, StageKind } from '#adventure/stage/catalog/stage-records';
import { buildDailyStage, buildTowerFloorStage } from '#adventure/stage/catalog/tower-floors';
import type { StageLoadout } from '#adventure/stage/run/stage-loadout';
import { StageRun } from '#adventure/stage/run/stage-run';

/**
 * Must be increased whenever waves, lessons, enemies, the conditions for stars or the meaning of an input change,
 * because a run can only be replayed with the rules it was played with.
 */
export const STAGE_RULES = 15;

/** Everything that decides a run but its inputs, as plain JSON: what was asked for, and what the server granted. */
export interface StageTicket {
  kind: StageKind;
  /** For the daily stage, "daily_" and the date. */
  stageId: string;
  /** Only used for the tower. */
  floor: number;
  heroId: string;
  seed: number;
  build: StageLoadout;
  blessings?: readonly StageBlessing[];
  /** The party, the player first. */
  partyNames?: readonly string[];
}

/** The only way to create a run from a ticket: page, native app and server must get identical waves. */
export function createRunFromTicket(ticket: StageTicket): StageRun {
  const { stage, affixes } = stageOfTicket(ticket);
  const { heroId, seed, blessings, partyNames, build } = ticket;
  return new StageRun(stage, heroId, seed, affixes, blessings, partyNames, build);
}

/** Throws for a campaign stage or trial that does not exist. */
export function stageOfTicket({ kind, stageId, floor, seed, build }: StageTicket): {
  stage: StageDefinition;
  affixes: StageAffix[];
} {
  if (kind === 'tower') return buildTowerFloorStage(floor, seed, isSteep(build));
  if (kind === 'daily') return buildDailyStage(stageId, seed, isSteep(build));
  const stage = findStageById(stageId);
  if (!stage) throw new RangeError(`unknown stage "${stageId}"`);
  return { stage, affixes: [] };
}

export function isEnhancedTower({ kind, build }: Pick<StageTicket, 'kind' | 'build'>): boolean {
  return kind === 'tower' && isSteep(build);
}

/** The harder tower is only used for heroes with their own stats instead of those of a training ticket. */
function isSteep({ skillRanks }: StageLoadout): boolean {
  return !skillRanks;
}
