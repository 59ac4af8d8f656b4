import { refuse } from '../frame/refusal';
import type { Adventurer } from './stage-profiles';

export const ROSTER_TABLES = `
  CREATE TABLE world_rosters (
    account_id TEXT PRIMARY KEY REFERENCES accounts (id),
    revision INTEGER NOT NULL,
    roster TEXT NOT NULL
  );`;

type Roster = Record<string, unknown>;

export function readRoster({ server, accountId }: Adventurer): { roster: Roster; revision: number } {
  const row = server.db.get<{ revision: number; roster: string }>(
    'SELECT * FROM world_rosters WHERE account_id = ?',
    accountId,
  );
  return { roster: row ? JSON.parse(row.roster) : {}, revision: row?.revision ?? 0 };
}

/**
 * Heroes that are not sent are kept. The caller must name the revision it has read, so that devices do not
 * overwrite each other's changes.
 */
export function saveRoster(
  player: Adventurer,
  { roster, expectedRevision }: { roster: Roster; expectedRevision: number },
) {
  const stored = readRoster(player);
  if (stored.revision !== expectedRevision) refuse('VERSION_CONFLICT');
  const revision = expectedRevision + 1;
  player.server.db.run(
    'INSERT OR REPLACE INTO world_rosters VALUES (?, ?, ?)',
    player.accountId,
    revision,
    JSON.stringify({ ...stored.roster, ...roster }),
  );
  return { revision };
}
