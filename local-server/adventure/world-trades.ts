import type { WorldTrade } from '#shared/account-api/world';
import type { Adventurer } from './stage-profiles';

/*
 * Stones and goods belong to the saved world, which is written by the player's device. A trade is therefore
 * stored separately until a save confirms that it includes it. Until then, it is sent along whenever the
 * world is read.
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
               FROM world_trades WHERE account_id = ?1 ORDER BY id`;
  return server.db.all(sql, accountId, KEY_START);
}

/** Deletes the trades whose keys are included in a new save. Returns all other keys. */
export function closeTrades({ server, accountId }: Adventurer, claimKeys: readonly string[]): string[] {
  const sql = 'DELETE FROM world_trades WHERE ?1 || id = ?2 AND account_id = ?3';
  return claimKeys.filter((key) => {
    if (!key.startsWith(KEY_START)) return true;
    server.db.run(sql, KEY_START, key, accountId);
    return false;
  });
}
