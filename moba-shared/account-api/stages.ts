import { allow, bulky, get, post, repeatable, settledOnce } from './operation';

export type TowerMode = 'standard' | 'enhanced';

export interface StageProfile {
  stamina: number;
  maxStamina: number;
  starsByStage: Record<string, number>;
  claimedChests: string[];
  /** Hero ids. */
  heroTrialsCleared: string[];
  /** The highest floor that may be entered. */
  bestTowerFloor: number;
  /** By UTC date. */
  dailyBest: Record<string, { elapsedSec: number; stars: number }>;
}

interface StageChoice {
  kind: 'campaign' | 'tower' | 'daily' | 'hero_trial';
  stageId: string;
  floor: number;
  heroId: string;
}

export interface StageStartRequest extends StageChoice {
  blessingIds: string[];
  towerChoice?: string;
  mode?: TowerMode;
  /** The version of the stages that the player has. */
  rules?: number;
  /** Repeating a request with the same key is a retry and returns the same run. */
  idempotencyKey: string;
}

/** Build and blessings are passed on unchanged; only the adventure rules interpret them. */
export interface StageRunTicket extends StageChoice {
  runId: string;
  seed: number;
  modeTag: TowerMode;
  build?: object;
  blessings?: readonly object[];
  /** Heroes of the party, the player's first. */
  allies?: readonly string[];
}

export interface StageCompleteRequest extends StageChoice {
  runId: string;
  trace: unknown;
  playerName: string;
  victory: boolean;
  stars: number;
  elapsedSec: number;
  verificationHash: string;
}

export interface StagePayment {
  profile: StageProfile;
  rewardSpiritStones: number;
}

export interface StageBoardEntry {
  rank: number;
  playerName: string;
  heroId: string;
  floor: number;
  stars: number;
  elapsedSec: number;
}

export const STAGE_OPERATIONS = {
  stageProfile: get('/stage/profile').answers<{ profile: StageProfile }>(),
  stageStart: repeatable(
    post('/stage/start', (request: StageStartRequest) => request).answers<{
      run: StageRunTicket;
      profile: StageProfile;
    }>(),
  ),
  /** Enough for the input of a run of half an hour. */
  stageComplete: settledOnce(
    bulky(
      1500,
      post('/stage/complete', (request: StageCompleteRequest) => request).answers<
        StagePayment & { firstClearBonus: number }
      >(),
    ),
  ),
  stageSweep: repeatable(
    post('/stage/sweep', (stageId: string, count: number, idempotencyKey: string) => ({
      stageId,
      count,
      idempotencyKey,
    })).answers<StagePayment>(),
  ),
  /** Chests are numbered from 1. */
  stageClaimChest: settledOnce(
    post('/stage/chest', (chapter: number, chestNumber: number) => ({
      chapter,
      chestNumber,
    })).answers<StagePayment & { rewardJade: number }>(),
  ),
  stageLeaderboard: allow(
    'open',
    get('/stage/leaderboard', (kind: 'tower' | 'daily', _reserved?: undefined, mode?: TowerMode) => ({
      kind,
      mode,
    })).answers<{ entries: StageBoardEntry[] }>(),
  ),
};

/** Several times the size of a world in which every hero was played. */
export const MAX_SAVE_KILOBYTES = 150;

/**
 * The heroes of the open world, which also become stronger by winning stages. Shares its revision number
 * with saves of the world.
 */
export const ROSTER_OPERATIONS = {
  worldRoster: get('/world/roster').answers<{ roster: Record<string, unknown>; revision?: number }>(),
  worldSaveRoster: bulky(
    MAX_SAVE_KILOBYTES,
    post('/world/roster', (roster: Record<string, unknown>, heroId: string, expectedRevision: number) => ({
      roster,
      heroId,
      expectedRevision,
    })).answers<{ revision: number }>(),
  ),
};
