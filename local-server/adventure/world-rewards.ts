/*
 * Pays the rewards of the world and keeps a receipt for each claim. A claim is applied to the
 * stored save, written with saveWorld and then recorded with the revision of that save, by which a
 * repeated request is recognised. Shares of a won realm wait in a table of their own until they
 * are forgone or paid out as trades, and a receipt tells whether one was claimed before. Activity
 * results are stored apart from this and pay nothing here.
 */
import { applyWorldReward, claimKeyOf } from '#adventure/save/reward-claimer';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldActivityRecord, WorldRewardClaim, WorldRewardReceipt } from '#shared/account-api/world';
import { type Asker, askForWork } from '../frame/allowance';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { readRoster } from './rosters';
import type { Adventurer } from './stage-profiles';
import { addTrade } from './world-outbox';
import { gameDay, readSave, saveRow, saveWorld } from './world-saves';

export const REWARD_TABLES = `
  CREATE TABLE world_claims (
    account_id TEXT NOT NULL REFERENCES accounts (id),
    claim_key TEXT NOT NULL,
    receipt TEXT NOT NULL,
    PRIMARY KEY (account_id, claim_key)
  );
  -- What a won realm pays to each of its heroes, once it is claimed.
  CREATE TABLE world_realm_shares (
    receipt_id TEXT NOT NULL,
    account_id TEXT NOT NULL REFERENCES accounts (id),
    hero_id TEXT NOT NULL,
    stones INTEGER NOT NULL,
    PRIMARY KEY (receipt_id, account_id)
  );
  CREATE TABLE world_activity_records (
    account_id TEXT NOT NULL REFERENCES accounts (id),
    kind TEXT NOT NULL,
    record TEXT NOT NULL,
    score REAL NOT NULL,
    PRIMARY KEY (account_id, kind)
  );`;

/** Grants the reward in the stored world. The client then applies the same rules to its own copy. */
export function claimWorldReward(player: Asker, claim: WorldRewardClaim): WorldRewardReceipt {
  const { server, accountId } = player;
  const { kind, id, heroId, expectedRevision } = claim;
  const claimKey = claimKeyOf(claim);
  const { revision } = readRoster(player);
  const granted = findReceipt(player, claimKey);
  // The reward was granted but the reply was lost, and no world has been saved since.
  const isLatest = granted?.revision === saveRow(player)?.revision;
  // A claim with expectedRevision 7 leaves a receipt with revision 8. Sent again with 7 while the
  // save is still at 8, it gets that receipt; once a save has reached 9, it is refused.
  if (granted && isLatest && granted.revision === expectedRevision + 1) return granted;
  if (granted) refuse('TASK_CLAIMED');

  const save = readSave(player);
  // The revision is that of the roster, so a roster changed since the request conflicts too. A
  // player without a save fails the comparison of heroes.
  if (revision !== expectedRevision || save?.heroId !== heroId) refuse('VERSION_CONFLICT');
  askForWork(player, 'worlds');
  const day = gameDay(server);
  const isDaily = kind === 'bounty' || kind === 'chest';
  // The stones of a realm come from the stored share, never from the claim.
  const stones = kind === 'coop' ? realmStones(player, { receiptId: id, heroId }) : 0;
  const world = new WorldPlayerState({ save, now: () => server.clock.now() });
  world.setRewardDay(day);
  // The day is compared first, so a bounty of yesterday is refused before it touches the world.
  if ((isDaily && claim.day !== day) || !applyWorldReward(world, claim, stones)) refuse('TASK_NOT_COMPLETE');
  // Has to precede serialize, or the written save would lack the key.
  world.noteClaimKey(claimKey);
  const written = saveWorld(player, { data: { ...world.serialize() }, expectedRevision });
  const receipt = { claimKey, heroId, revision: written.revision, stones, day };
  const sql = 'INSERT INTO world_claims VALUES (?, ?, ?)';
  server.db.run(sql, accountId, claimKey, JSON.stringify(receipt));
  return receipt;
}

export function wasRewardClaimed(player: Adventurer, claim: Parameters<typeof claimKeyOf>[0]): boolean {
  return findReceipt(player, claimKeyOf(claim)) !== undefined;
}

interface RealmShare {
  accountId: string;
  heroId: string;
  stones: number;
}

/** Kept until each player has claimed the reward. */
export function keepRealmShares(server: Server, receiptId: string, shares: readonly RealmShare[]): void {
  const sql = 'INSERT INTO world_realm_shares VALUES (?, ?, ?, ?)';
  server.db.transaction(() => {
    for (const { accountId, heroId, stones } of shares)
      server.db.run(sql, receiptId, accountId, heroId, stones);
  });
}

/** Players who leave without claiming the reward lose it. */
export function forgoRealmShare({ server, accountId }: Adventurer, receiptId: string): void {
  const sql = 'DELETE FROM world_realm_shares WHERE receipt_id = ? AND account_id = ?';
  server.db.run(sql, receiptId, accountId);
}

/**
 * Nothing can be claimed from a realm that is forgotten, as all are after a restart. Its rewards are added to the
 * players' next saves.
 */
export function payRealmShares(server: Server, receiptId?: string): void {
  server.db.transaction(() => {
    // Without a receiptId, the column is compared with itself and the shares of every realm match.
    // Deleting and reading in one statement keeps a share from being paid twice.
    const sql = `DELETE FROM world_realm_shares WHERE receipt_id = coalesce(?, receipt_id)
                 RETURNING receipt_id AS id, account_id AS accountId, hero_id AS heroId, stones`;
    const shares = server.db.all<RealmShare & { id: string }>(sql, receiptId ?? null);
    for (const { id, accountId, heroId, stones } of shares) {
      const player = { server, accountId };
      // Claiming leaves the share in its table, so the receipt has to tell whether it was paid.
      if (!wasRewardClaimed(player, { kind: 'coop', id, heroId }))
        addTrade(player, { stones, itemId: '', quantity: 0 });
    }
  });
}

/** Only the best result of each kind is stored. */
export function recordActivity({ server, accountId }: Adventurer, record: WorldActivityRecord): void {
  // With 120 stored, a score of 90 or 120 changes nothing, while 121 replaces record and score
  // together.
  server.db.run(
    `INSERT INTO world_activity_records VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET record = excluded.record, score = excluded.score WHERE excluded.score > score`,
    ...[accountId, record.kind, JSON.stringify(record), record.score],
  );
}

function findReceipt({ server, accountId }: Adventurer, claimKey: string): WorldRewardReceipt | undefined {
  const row = server.db.get<{ receipt: string }>(
    'SELECT receipt FROM world_claims WHERE account_id = ? AND claim_key = ?',
    accountId,
    claimKey,
  );
  return row && JSON.parse(row.receipt);
}

function realmStones(
  { server, accountId }: Adventurer,
  { receiptId, heroId }: { receiptId: string; heroId: string },
): number {
  const share = server.db.get<{ stones: number }>(
    'SELECT stones FROM world_realm_shares WHERE receipt_id = ? AND account_id = ? AND hero_id = ?',
    ...[receiptId, accountId, heroId],
  );
  // A share of 0 stones is valid; a missing one, or one of another hero, is refused.
  return share?.stones ?? refuse('NOT_FOUND');
}
