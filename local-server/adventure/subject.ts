/*
 * Joins the adventure's operations to the functions that answer them. An operation consists of a
 * valibot shape for its input and an answer that takes the call and that input. The shapes limit
 * form and range alone; whether a stage exists, a reward is due or a revision still fits is
 * decided in the answering functions, which refuse the request otherwise. The SQL of the tables is
 * collected next to the handlers, in the order in which its statements build on each other.
 */
import * as v from 'valibot';
import { TOP_TOWER_FLOOR } from '#adventure/stage/catalog/tower-floors';
import { worldActivities } from '#adventure/world/catalog/activities';
import { MATERIAL_IDS } from '#adventure/world/catalog/economy';
import type { ROSTER_OPERATIONS, STAGE_OPERATIONS } from '#shared/account-api/stages';
import type { WORLD_OPERATIONS } from '#shared/account-api/world';
import { HERO_ID, ID, list, NOTHING, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { AUCTION_TABLES, buyListing, cancelListing, createListing, visitAuction } from './auction';
import { ROSTER_TABLES, readRoster, saveRoster } from './rosters';
import { HEROES, WORLD_SAVE } from './save-shape';
import { PROFILE_TABLES, readProfile } from './stage-profiles';
import { completeRun, RUN_TABLES, RUN_TIMES, readBoard, startRun, WINS_IN_ORDER } from './stage-runs';
import { claimChest, sweepStage } from './sweeps-and-chests';
import { OUTBOX_TABLES, TRADE_TABLES } from './world-outbox';
import { claimWorldReward, REWARD_TABLES, recordActivity } from './world-rewards';
import { readCharacter, SAVE_DIGESTS, SAVE_REVISIONS, SAVE_TABLES, saveWorld } from './world-saves';

const MODE = v.optional(v.picklist(['standard', 'enhanced']));
/**
 * Plain entries instead of a v.object, so that starting and completing a run can spread them among
 * their own fields. None of them is optional: a campaign run has to send a floor too.
 */
const CHOICE = {
  kind: v.picklist(['campaign', 'tower', 'daily', 'hero_trial']),
  stageId: ID,
  floor: wholeNumber(1, TOP_TOWER_FLOOR),
  heroId: HERO_ID,
};

const LISTING = v.object({ listingId: ID });

/**
 * Profile and character are wrapped in an object, so a player without a save gets { character:
 * null }. For worldSave, a missing mark is derived from the data, while late changes the rules for
 * conflicts by its mere presence, even as an empty object.
 */
const handlers: Handlers<typeof STAGE_OPERATIONS & typeof ROSTER_OPERATIONS & typeof WORLD_OPERATIONS> = {
  stageProfile: { shape: NOTHING, answer: (call) => ({ profile: readProfile(call) }) },
  stageStart: {
    shape: v.object({
      ...CHOICE,
      blessingIds: list(ID, TOP_TOWER_FLOOR),
      towerChoice: v.optional(ID),
      mode: MODE,
      rules: v.optional(wholeNumber()),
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
    shape: v.object({ roster: HEROES, heroId: HERO_ID, expectedRevision: wholeNumber() }),
    answer: saveRoster,
  },
  worldCharacter: { shape: NOTHING, answer: (call) => ({ character: readCharacter(call) }) },
  worldSave: {
    shape: v.object({
      data: WORLD_SAVE,
      expectedRevision: wholeNumber(),
      mark: v.optional(ID),
      late: v.optional(v.object({ afterMark: v.optional(text(128)) })),
    }),
    answer: saveWorld,
  },
  worldReward: {
    shape: v.object({
      kind: v.picklist(['quest', 'bounty', 'chest', 'coop']),
      id: ID,
      expectedRevision: wholeNumber(),
      heroId: HERO_ID,
      day: v.optional(ID),
    }),
    answer: claimWorldReward,
  },
  worldRecordActivity: {
    shape: v.object({
      kind: v.picklist(worldActivities.map(({ id }) => id)),
      heroId: HERO_ID,
      score: v.number(),
      rank: text(4),
      playerName: text(24),
    }),
    answer: recordActivity,
  },
  worldAuctions: { shape: NOTHING, answer: visitAuction },
  worldBuyAuction: { shape: LISTING, answer: buyListing },
  worldCreateAuction: {
    shape: v.object({
      sellerName: text(64),
      itemType: v.literal('material'),
      itemId: v.picklist(MATERIAL_IDS),
      quantity: wholeNumber(1, 999),
      unitPrice: wholeNumber(1),
    }),
    answer: createListing,
  },
  worldCancelAuction: { shape: LISTING, answer: cancelListing },
};

/**
 * The order counts: OUTBOX_TABLES adds a column to the world_trades of TRADE_TABLES,
 * SAVE_REVISIONS reads world_rosters and extends world_saves, and SAVE_DIGESTS renames a column
 * there. As saveWorld inserts its values by position, a further column in world_saves also needs a
 * change there.
 */
export const ADVENTURE = {
  name: 'adventure',
  migrations: [
    PROFILE_TABLES,
    RUN_TABLES,
    ROSTER_TABLES,
    SAVE_TABLES,
    REWARD_TABLES,
    TRADE_TABLES,
    AUCTION_TABLES,
    RUN_TIMES,
    OUTBOX_TABLES,
    WINS_IN_ORDER,
    SAVE_REVISIONS,
    SAVE_DIGESTS,
  ],
  handlers,
} satisfies Subject;
