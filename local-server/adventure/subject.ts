import * as v from 'valibot';
import { TOP_TOWER_FLOOR } from '#adventure/stage/catalog/tower-floors';
import type { ROSTER_OPERATIONS, STAGE_OPERATIONS } from '#shared/account-api/stages';
import { HERO_ID, ID, list, NOTHING, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { ROSTER_TABLES, readRoster, saveRoster } from './rosters';
import { PROFILE_TABLES, readProfile } from './stage-profiles';
import { completeRun, RUN_TABLES, readBoard, startRun } from './stage-runs';
import { claimChest, sweepStage } from './sweeps-and-chests';

const MODE = v.optional(v.picklist(['standard', 'enhanced']));
const CHOICE = {
  kind: v.picklist(['campaign', 'tower', 'daily', 'hero_trial']),
  stageId: ID,
  floor: wholeNumber(1, TOP_TOWER_FLOOR),
  heroId: HERO_ID,
};

const handlers: Handlers<typeof STAGE_OPERATIONS & typeof ROSTER_OPERATIONS> = {
  stageProfile: { shape: NOTHING, answer: (call) => ({ profile: readProfile(call) }) },
  stageStart: {
    shape: v.object({
      ...CHOICE,
      blessingIds: list(ID, TOP_TOWER_FLOOR),
      towerChoice: v.optional(ID),
      mode: MODE,
      idempotencyKey: ID,
    }),
    answer: startRun,
  },
  stageComplete: {
    shape: v.object({
      ...CHOICE,
      runId: ID,
      trace: v.unknown(),
      playerName: text(64),
      victory: v.boolean(),
      stars: wholeNumber(),
      elapsedSec: v.number(),
      verificationHash: ID,
    }),
    answer: completeRun,
  },
  stageSweep: {
    shape: v.object({ stageId: ID, count: wholeNumber(1, 10), idempotencyKey: ID }),
    answer: sweepStage,
  },
  stageClaimChest: {
    shape: v.object({ chapter: wholeNumber(1), chestNumber: wholeNumber(1) }),
    answer: claimChest,
  },
  stageLeaderboard: {
    shape: v.object({ kind: v.picklist(['tower', 'daily']), mode: MODE }),
    answer: readBoard,
  },
  worldRoster: { shape: NOTHING, answer: readRoster },
  worldSaveRoster: {
    shape: v.object({ roster: v.record(ID, v.unknown()), heroId: HERO_ID, expectedRevision: wholeNumber() }),
    answer: saveRoster,
  },
};

export const ADVENTURE = {
  name: 'adventure',
  migrations: [PROFILE_TABLES, RUN_TABLES, ROSTER_TABLES],
  handlers,
} satisfies Subject;
