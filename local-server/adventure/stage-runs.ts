/*
 * Issues tickets for stage runs and pays for their results. Starting a run checks that its stage
 * is open, spends the stamina and stores the ticket; completing it has the claim checked against
 * that ticket and settles the run in one transaction. The row carries the state: without a hash
 * the run is open, with one it serves as the receipt, so repeated requests find the earlier
 * outcome. The leaderboard and the number of blessings that a player may take are read from the
 * same rows.
 */
import { randomInt, randomUUID } from 'node:crypto';
import {
  achievementOf,
  dateKeyOf,
  firstClearBonusOf,
  hasDailyLimit,
  seedOfDay,
} from '#adventure/save/stage-profile';
import { type StageBlessing, stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import { DAILY_STAGE_FLOOR } from '#adventure/stage/catalog/tower-floors';
import { STAGE_RULES, type StageTicket, stageOfTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';
import type {
  StageBoardEntry,
  StageCompleteRequest,
  StageRunTicket,
  StageStartRequest,
  TowerMode,
} from '#shared/account-api/stages';
import { gold } from '#shared/economy/reward-grants';
import { checkerOf } from '../checks/checker';
import { drawDailyGold } from '../events/boosts';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { applyLedger } from '../wallet/ledger';
import { type Adventurer, changeProfile, readProfile, spendStamina } from './stage-profiles';

export const RUN_TABLES = `
  CREATE TABLE stage_runs (
    id TEXT PRIMARY KEY,
    account_id TEXT NOT NULL REFERENCES accounts (id),
    request_key TEXT NOT NULL,
    kind TEXT NOT NULL,
    mode TEXT NOT NULL,
    day TEXT NOT NULL,
    floor INTEGER NOT NULL,
    ticket TEXT NOT NULL,
    -- These four come with the result.
    hash TEXT,
    stars INTEGER,
    elapsed_sec REAL,
    first_clear_bonus INTEGER,
    UNIQUE (account_id, request_key)
  );
  CREATE INDEX stage_runs_won ON stage_runs (kind, mode, day) WHERE stars > 0;`;

/**
 * Runs that are already stored get 0 for issued_at and stones, and no finished_at.
 */
export const RUN_TIMES = `
  -- Both times are those of clock.onward.
  ALTER TABLE stage_runs ADD COLUMN issued_at INTEGER NOT NULL DEFAULT 0;
  ALTER TABLE stage_runs ADD COLUMN finished_at INTEGER;
  ALTER TABLE stage_runs ADD COLUMN stones INTEGER NOT NULL DEFAULT 0;`;

/** Holds all that a leaderboard is sorted by, in its order, because the tickets take long to read. */
export const WINS_IN_ORDER = `
  DROP INDEX stage_runs_won;
  CREATE INDEX stage_runs_won ON stage_runs (kind, mode, account_id, floor DESC, elapsed_sec, stars, day, id)
  WHERE stars > 0;`;

interface RunRow {
  id: string;
  day: string;
  ticket: string;
  hash: string | null;
  /**
   * NULL in the table until the run is settled, so it may only be read once hash is set.
   */
  first_clear_bonus: number;
  issued_at: number;
}

/** Pages and apps of earlier releases do not name the version of their rules, and neither do their tickets. */
type IssuedTicket = StageTicket & StageRunTicket & { rules?: number };

const BOARD_LENGTH = 50;

export function startRun(player: Adventurer, request: StageStartRequest) {
  const { server, accountId } = player;
  const known = server.db.get<RunRow>(
    'SELECT * FROM stage_runs WHERE account_id = ? AND request_key = ?',
    accountId,
    request.idempotencyKey,
  );
  // A repeated request gets the first ticket again and spends no more stamina.
  if (known) return { run: ticketOf(known), profile: readProfile(player) };

  const { kind, stageId, floor, heroId, idempotencyKey, rules } = request;
  // Replayed by other rules, a victory would not be one.
  if (rules !== undefined && rules !== STAGE_RULES) refuse('VERSION_CONFLICT');
  requireOpenStage(player, request);
  const day = dateKeyOf(server.clock.now());
  // Only the tower has modes. Other kinds, and tower requests that name none, count as standard.
  const modeTag = (kind === 'tower' && request.mode) || 'standard';
  // Shared runs take their seed from the date, and in the tower also from the floor, so all
  // players get the same one that day. Other runs draw theirs at random.
  const isShared = kind === 'tower' || kind === 'daily';
  // Hero, build, blessings and seed are fixed here and stored, so the claim that comes later
  // cannot choose them.
  const run: IssuedTicket = {
    kind,
    stageId,
    floor,
    heroId,
    modeTag,
    rules,
    runId: randomUUID(),
    seed: isShared ? seedOfDay(day, kind === 'tower' ? floor : 0) : randomInt(1, 2 ** 31),
    build: buildStartLoadout(stageId, heroId, modeTag),
    blessings: modeTag === 'enhanced' ? grantBlessings(player, request) : [],
  };
  // This is the first write, and it comes after all the checks, so a refused start costs no
  // stamina.
  const profile = spendStamina(player, stageOfTicket(run).stage.staminaCost);
  const sql =
    'INSERT INTO stage_runs (id, account_id, request_key, kind, mode, day, floor, ticket, issued_at) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)';
  server.db.run(
    sql,
    ...[run.runId, accountId, idempotencyKey, kind, modeTag, day, floor, JSON.stringify(run)],
    server.clock.onward(),
  );
  return { run, profile };
}

/**
 * Replays the run from the stored ticket and pays for the actual result. Repeating the same claim returns
 * the same receipt. A stage cannot be completed faster than the run took, nor two at the same time.
 */
export async function completeRun(player: Call, claim: StageCompleteRequest) {
  const { server, accountId } = player;
  const row = findRun(player, claim.runId);
  const ticket = ticketOf(row);
  // A claim must name the same stage and hero as its ticket, even if it only asks for the receipt
  // again.
  const isOfTicket = (['kind', 'stageId', 'floor', 'heroId'] as const).every(
    (field) => claim[field] === ticket[field],
  );
  if (!isOfTicket) refuse('DATA_TAMPERING_DETECTED');
  // This must precede the check of the time. A repeated claim would find its own finished_at as
  // the latest one, and so hardly any time would seem to have passed.
  if (row.hash !== null) return receiptOf(player, row, claim);

  const { last } = server.db.get<{ last: number | null }>(
    'SELECT MAX(finished_at) AS last FROM stage_runs WHERE account_id = ?',
    accountId,
  )!;
  // The time counts from the start of this run or the end of the player's latest one, whichever is
  // later. If this run was issued at second 100 and another finished at 130, only 20 seconds have
  // passed at 150, so a claim of 40 is refused.
  const passedMs = server.clock.onward() - Math.max(row.issued_at, last ?? 0);
  if (passedMs >= 0 && passedMs < claim.elapsedSec * 1000) refuse('DATA_TAMPERING_DETECTED');
  const verdict = await checkerOf(server).check(player, 'stage', ticket, claim);
  // A ticket that names no rules also counts as one of other rules here, because undefined differs
  // from STAGE_RULES.
  if (!verdict && ticket.rules !== STAGE_RULES) return takeBack(player, ticket);
  if (!verdict) return refuse('DATA_TAMPERING_DETECTED');
  // The check is awaited before the transaction begins, so the transaction only covers the
  // settlement.
  return server.db.transaction(() => settleRun(player, row, verdict.result));
}

/** After an update of the game, a run can no longer be verified, so its stamina is refunded. */
function takeBack(player: Adventurer, ticket: IssuedTicket): never {
  const stamina = readProfile(player).stamina + stageOfTicket(ticket).stage.staminaCost;
  // The run is deleted along with the refund, so a repeated claim finds no run and cannot be
  // refunded twice.
  player.server.db.transaction(() => {
    player.server.db.run('DELETE FROM stage_runs WHERE id = ?', ticket.runId);
    changeProfile(player, { stamina });
  });
  // The refusal has to stay outside the transaction, or it would undo the refund.
  return refuse('VERSION_CONFLICT');
}

function settleRun(player: Adventurer, { id, day, ...row }: RunRow, result: StageRunResult) {
  const { server, accountId } = player;
  const ticket = ticketOf(row);
  const { victory, stars, elapsedSec, verificationHash, rewardSpiritStones: stones } = result;
  // Read before anything is changed, because the daily limit, the first clear bonus and the new
  // achievement are all worked out from the earlier profile.
  const before = readProfile(player);
  const isFree = stageOfTicket(ticket).stage.staminaCost === 0;
  // Stages that cost stamina pay in full. Free ones are limited after a defeat, and after a
  // victory if hasDailyLimit says so.
  const isLimited = isFree && (!victory || hasDailyLimit(before, ticket, day));
  const paid = isLimited ? drawDailyGold(player, 'trialGold', stones) : stones;
  const firstClearBonus = firstClearBonusOf(before, ticket, result);
  // The run keeps all that it has earned, because heroes in the open world have no daily limit.
  server.db.run(
    `UPDATE stage_runs SET hash = ?, stars = ?, elapsed_sec = ?, first_clear_bonus = ?, stones = ?, finished_at = ?
     WHERE id = ?`,
    ...[verificationHash, stars, elapsedSec, firstClearBonus, stones, server.clock.onward(), id],
  );
  // Two claims of one run can both find no hash while their checks are awaited. The key names the
  // run, so the second payment is refused, and the transaction drops what that claim has written.
  applyLedger(server, {
    accountId,
    reason: `stage:${ticket.stageId}`,
    once: { key: `stage_run:${id}`, refusal: 'TASK_CLAIMED' },
    grant: [gold(paid + firstClearBonus)],
  });
  // The day is that of the start, so a run that ends after midnight still counts for the day of
  // its ticket.
  const profile = changeProfile(player, achievementOf(before, ticket, { ...result, dateKey: day }));
  return { profile, rewardSpiritStones: paid, firstClearBonus };
}

/**
 * A run of another account is refused like one that does not exist.
 */
function findRun({ server, accountId }: Adventurer, runId: string): RunRow {
  const sql = 'SELECT * FROM stage_runs WHERE id = ? AND account_id = ?';
  return server.db.get<RunRow>(sql, runId, accountId) ?? refuse('NOT_FOUND');
}

function receiptOf(player: Adventurer, row: RunRow, claim: StageCompleteRequest) {
  // Whoever played the run in two tabs has been paid for the other result.
  if (row.hash !== claim.verificationHash) refuse('TASK_CLAIMED');
  // The ledger holds reward and bonus as one sum: 70 paid with a first clear bonus of 50 means a
  // reward of 20. The stones in the run's row cannot be used, because a daily limit may have
  // reduced what was paid.
  const { paid } = player.server.db.get<{ paid: number }>(
    "SELECT granted ->> '$[0].amount' AS paid FROM ledger WHERE account_id = ? AND once_key = ?",
    player.accountId,
    `stage_run:${row.id}`,
  )!;
  const { first_clear_bonus: firstClearBonus } = row;
  return { profile: readProfile(player), rewardSpiritStones: paid - firstClearBonus, firstClearBonus };
}

/**
 * The best win of each player: the highest floor, then the shortest time. The daily leaderboard only includes
 * today.
 */
export function readBoard(
  { server }: { server: Server },
  { kind, mode = 'standard' }: { kind: string; mode?: TowerMode },
) {
  // The inner queries choose one win for each account and cut the list to its length using only
  // columns of the index, so names and tickets are read just for the rows that are shown. The
  // order is stated again outside because a join need not keep it. The name is that of the role
  // that was active last, with a fixed one for accounts without roles.
  const rows = server.db.all<Omit<StageBoardEntry, 'rank'>>(
    `SELECT COALESCE((SELECT name FROM roles WHERE account_id = won.account_id ORDER BY last_active_at DESC), '天命者') AS playerName,
            ticket ->> 'heroId' AS heroId, floor, stars, elapsed_sec AS elapsedSec
     FROM (SELECT id FROM (
             SELECT id, floor, elapsed_sec,
                    ROW_NUMBER() OVER (PARTITION BY account_id ORDER BY floor DESC, elapsed_sec) AS place
             FROM stage_runs WHERE stars > 0 AND kind = ?1 AND mode = ?2 AND (?1 = 'tower' OR day = ?3))
           WHERE place = 1 ORDER BY floor DESC, elapsed_sec LIMIT ${BOARD_LENGTH})
     JOIN stage_runs AS won USING (id) ORDER BY floor DESC, elapsed_sec`,
    kind,
    mode,
    dateKeyOf(server.clock.now()),
  );
  // Ranks are plain positions, so equal results still get different ranks.
  return { entries: rows.map((row, index) => ({ ...row, rank: index + 1 })) };
}

function ticketOf({ ticket }: Pick<RunRow, 'ticket'>): IssuedTicket {
  return JSON.parse(ticket);
}

function requireOpenStage(player: Adventurer, { kind, stageId, floor, heroId }: StageStartRequest): void {
  const isFloorId = stageId === `tower_f${floor}`;
  if (kind === 'tower') {
    if (!isFloorId) refuse('NOT_FOUND');
    // The floor numbered bestTowerFloor is itself open; the one above it is not.
    if (floor > readProfile(player).bestTowerFloor) refuse('FORBIDDEN');
  } else if (kind === 'daily') {
    if (floor !== DAILY_STAGE_FLOOR || !(isFloorId || /^daily_\d{4}-\d\d-\d\d$/.test(stageId)))
      refuse('NOT_FOUND');
  } else {
    const stage = findStageById(stageId);
    // For an unknown stage the index is undefined and differs from the floor, so the stage is
    // known to exist below. Boolean treats a missing isHeroTrial as false.
    if (stage?.index !== floor || Boolean(stage.isHeroTrial) !== (kind === 'hero_trial')) refuse('NOT_FOUND');
    // A stage that requires no hero compares heroId with itself and lets everyone in.
    if ((stage.requiredHeroId ?? heroId) !== heroId) refuse('FORBIDDEN');
  }
}

/**
 * Each floor of the tower gives one blessing, so a run can have at most one more than the run that won the
 * floor below.
 */
function grantBlessings(
  { server, accountId }: Adventurer,
  { blessingIds, floor }: StageStartRequest,
): StageBlessing[] {
  // If the best equipped win on the floor below had 2 blessings, 3 are allowed now. Without such a
  // win MAX gives NULL, and adding 1 leaves it NULL, so none are allowed.
  const earned = server.db.get<{ most: number | null }>(
    `SELECT MAX(json_array_length(ticket, '$.blessings')) + 1 AS most FROM stage_runs
     WHERE account_id = ? AND mode = 'enhanced' AND stars > 0 AND floor = ?`,
    accountId,
    floor - 1,
  );
  if (blessingIds.length > (earned?.most ?? 0)) refuse('FORBIDDEN');
  // The ticket gets the blessings from the catalog; the request only supplies their ids.
  return blessingIds.map((wanted) => stageBlessings.find(({ id }) => id === wanted) ?? refuse('NOT_FOUND'));
}
