import type { WorldPush } from '#adventure/visit/world-messages';
import type { ServerMob } from '#adventure/world/state/server-patches';
import { RECEIPTS_KEPT } from '#adventure/world/state/world-save';
import type { WorldTrade } from '#shared/account-api/world';
import type { Server } from '../frame/server';
import type { Adventurer } from './stage-profiles';

/*
 * Stones, goods and all that a hero lives through belong to the saved world, which is written by the player's device.
 * What the server has to add is therefore kept here until a save confirms that it includes it. Until then, it is sent
 * along whenever the world is read, saved or entered.
 */

export const TRADE_TABLES = `
  CREATE TABLE world_trades (
    -- Never used twice: saves remember it.
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account_id TEXT NOT NULL REFERENCES accounts (id),
    stones INTEGER NOT NULL,
    item_id TEXT NOT NULL,
    quantity INTEGER NOT NULL
  );
  CREATE INDEX world_trades_of_account ON world_trades (account_id);`;

export const OUTBOX_TABLES = `
  -- A message of the world server, for entries that are not trades.
  ALTER TABLE world_trades ADD COLUMN message TEXT;
  -- The lives of mobs for whose end players are rewarded.
  CREATE TABLE world_kills (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account_id TEXT NOT NULL REFERENCES accounts (id),
    mob_id TEXT NOT NULL,
    life INTEGER NOT NULL
  );
  CREATE INDEX world_kills_of_account ON world_kills (account_id);`;

const KEY_START = 'once:trade|';

export function addTrade(
  { server, accountId }: Adventurer,
  { stones, itemId, quantity }: Omit<WorldTrade, 'claimKey'>,
): void {
  const sql = 'INSERT INTO world_trades (account_id, stones, item_id, quantity) VALUES (?, ?, ?, ?)';
  server.db.run(sql, accountId, stones, itemId, quantity);
}

/** Returns the trades that are not included in a save yet. */
export function openTrades({ server, accountId }: Adventurer): WorldTrade[] {
  const sql = `SELECT ?2 || id AS claimKey, stones, item_id AS itemId, quantity
               FROM world_trades WHERE account_id = ?1 AND message IS NULL ORDER BY id`;
  return server.db.all(sql, accountId, KEY_START);
}

/** Returns the message with the key that tells the player's device whether it has followed it already. */
export function keepMessage({ server, accountId }: Adventurer, push: WorldPush): WorldPush {
  const sql = `INSERT INTO world_trades (account_id, stones, item_id, quantity, message)
               VALUES (?, 0, '', 0, ?) RETURNING id`;
  const { id } = server.db.get<{ id: number }>(sql, accountId, JSON.stringify(push))!;
  return { ...push, claimKey: KEY_START + id };
}

export function openMessages({ server, accountId }: Adventurer): WorldPush[] {
  const sql = `SELECT ?2 || id AS claimKey, message
               FROM world_trades WHERE account_id = ?1 AND message IS NOT NULL ORDER BY id`;
  const rows = server.db.all<{ claimKey: string; message: string }>(sql, accountId, KEY_START);
  return rows.map(({ claimKey, message }) => ({ ...JSON.parse(message), claimKey }));
}

/** Nobody is owed more than a save has receipts for. */
export function keepKill(
  { db }: Server,
  { id, life }: Pick<ServerMob, 'id' | 'life'>,
  accountIds: Iterable<string>,
): void {
  for (const accountId of accountIds) {
    db.run('INSERT INTO world_kills (account_id, mob_id, life) VALUES (?, ?, ?)', accountId, id, life!);
    const sql = `DELETE FROM world_kills WHERE account_id = ?1 AND id <=
                 (SELECT id FROM world_kills WHERE account_id = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)`;
    db.run(sql, accountId, RECEIPTS_KEPT);
  }
}

export function openKills({ server, accountId }: Adventurer): ServerMob[] {
  const sql = 'SELECT mob_id AS id, life FROM world_kills WHERE account_id = ? ORDER BY id';
  const kills = server.db.all<{ id: string; life: number }>(sql, accountId);
  return kills.map((kill) => ({ ...kill, alive: false, hasShare: true }));
}

/** Deletes what a new save includes. Returns the keys of all other claims. */
export function closeEntries(
  { server, accountId }: Adventurer,
  { oneTimeClaims = [], paidLives = [] }: { oneTimeClaims?: string[]; paidLives?: number[] },
): string[] {
  const sql = 'DELETE FROM world_kills WHERE account_id = ? AND life IN (SELECT value FROM json_each(?))';
  server.db.run(sql, accountId, JSON.stringify(paidLives));
  return oneTimeClaims.filter((key) => {
    if (!key.startsWith(KEY_START)) return true;
    server.db.run(
      'DELETE FROM world_trades WHERE ?1 || id = ?2 AND account_id = ?3',
      KEY_START,
      key,
      accountId,
    );
    return false;
  });
}
