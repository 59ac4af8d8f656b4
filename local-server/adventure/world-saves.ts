import { createHash } from 'node:crypto';
import { isLaterInVisit, markOf } from '#adventure/save/save-marks';
import { settleTrade } from '#adventure/world/state/progress/auction-trades';
import type { SaveOrigin } from '#shared/account-api/world';
import { economyDayKey } from '#shared/economy/economy-day';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { addMissedWins } from './missed-wins';
import { readRoster, saveRoster } from './rosters';
import type { Adventurer } from './stage-profiles';
import { closeEntries, openTrades } from './world-outbox';

/**
 * The heroes are stored in the roster. Its revision increases with every change of the roster or the world.
 */
export const SAVE_TABLES = `
  CREATE TABLE world_saves (
    account_id TEXT PRIMARY KEY REFERENCES accounts (id),
    save TEXT NOT NULL,
    -- Of the save as it was sent, to know the same write again.
    digest TEXT NOT NULL
  );`;

export const SAVE_REVISIONS = `
  -- Of the last save. If the roster has a higher revision, only trials have been won since.
  ALTER TABLE world_saves ADD COLUMN revision INTEGER NOT NULL DEFAULT 0;
  ALTER TABLE world_saves ADD COLUMN mark TEXT NOT NULL DEFAULT '';
  -- Nobody knows any more whether that was so before.
  UPDATE world_saves SET revision = world_rosters.revision
  FROM world_rosters WHERE world_rosters.account_id = world_saves.account_id;`;

export const SAVE_DIGESTS = `
  -- First that of the last save, then those of earlier ones on which other devices, or claims, have built.
  ALTER TABLE world_saves RENAME COLUMN digest TO digests;`;

const DIGESTS_KEPT = 50;

/** The keys only spare the client a request: the server remembers each claim itself. */
const CLAIMS_KEPT = 500;

/** The parts of a save that the server uses. */
export interface SentSave {
  version: 3;
  heroId: string;
  cultivationLevel: number;
  spiritStones: number;
  materials: Record<string, number>;
  roster: Record<string, unknown>;
  oneTimeClaims?: string[];
  paidLives?: number[];
  dailyKey?: string;
  [rest: string]: unknown;
}

export function readCharacter(player: Adventurer): SentSave | null {
  const save = readSave(player);
  if (!save) return null;
  const trades = openTrades(player);
  for (const trade of trades) settleTrade(save, trade);
  const oneTimeClaims = [...(save.oneTimeClaims ?? []), ...trades.map(({ claimKey }) => claimKey)];
  return { ...save, oneTimeClaims };
}

/** The last save, without later trades at the auction house. */
export function readSave(player: Adventurer): (SentSave & { revision: number }) | undefined {
  const row = saveRow(player);
  if (!row) return undefined;
  const save: SentSave = JSON.parse(row.save);
  if (save.dailyKey! > gameDay(player.server)) returnToToday(player, save);
  // By the mark, pages and apps of older versions know whether their last save has arrived.
  return { ...save, ...readRoster(player), mark: row.mark };
}

/**
 * The server's clock was ahead. What was done then counts as done today, and the bounties of the days to come can be
 * claimed as usual.
 */
function returnToToday({ server, accountId }: Adventurer, save: SentSave): void {
  const today = gameDay(server);
  save.dailyKey = today;
  // Their keys start with the day, and are followed by those of rewards that are paid only once.
  const [first, last] = [`${today}~`, 'once'];
  save.oneTimeClaims = save.oneTimeClaims?.filter((key) => key < first || key >= last);
  const sql = 'DELETE FROM world_claims WHERE account_id = ? AND claim_key >= ? AND claim_key < ?';
  server.db.run(sql, accountId, first, last);
}

/**
 * A save replaces the last one if it names its revision, or is a later one of the same visit. So it doesn't matter which
 * of them were answered, nor in which order they arrive. A late one that is known already needs no write, also if other
 * devices have gone on from there since.
 */
export function saveWorld(
  player: Adventurer,
  {
    data,
    expectedRevision,
    mark = markOf(data),
    late,
  }: { data: SentSave; expectedRevision: number } & SaveOrigin,
) {
  const { server, accountId } = player;
  const digest = digestOf(data);
  const character = { dailyKey: gameDay(server) };
  const stored = readRoster(player);
  const { revision } = stored;
  const last = saveRow(player);
  const digests = last?.digests.split(' ') ?? [];
  // The mark also tells if an earlier version has stored the digest in its own way.
  const isRepeated = late
    ? mark === last?.mark || digests.includes(digest)
    : digests[0] === digest && revision === last?.revision;
  if (last && expectedRevision < last.revision && isRepeated)
    return { revision, character, trades: openTrades(player) };
  const isNext =
    !last ||
    expectedRevision >= last.revision ||
    isLaterInVisit(mark, last.mark) ||
    late?.afterMark === last.mark;
  const { roster, ...rest } = data;
  const heroes = addMissedWins(player, roster, stored.roster);
  // A running world has to be read again if it lacks rewards, or if the server has gone back to a backup.
  const isOutOfStep = heroes !== roster || expectedRevision > revision;
  if (!isNext || (isOutOfStep && !late)) refuse('VERSION_CONFLICT');
  const written = saveRoster(player, { roster: heroes, expectedRevision: revision });
  const oneTimeClaims = closeEntries(player, data).slice(-CLAIMS_KEPT);
  const save = { ...rest, oneTimeClaims };
  const earlier = last && isLaterInVisit(mark, last.mark) ? digests.slice(1) : digests;
  const known = [digest, ...earlier].slice(0, DIGESTS_KEPT).join(' ');
  const sql = 'INSERT OR REPLACE INTO world_saves VALUES (?, ?, ?, ?, ?)';
  server.db.run(sql, accountId, JSON.stringify(save), known, written.revision, mark);
  return { ...written, character, trades: openTrades(player) };
}

/** The same for two saves if nothing has happened between them. */
function digestOf(save: SentSave): string {
  const progress = JSON.stringify(save, (field, value) => (field === 'updatedAt' ? undefined : value));
  return createHash('sha256').update(progress).digest('base64');
}

/** The date, such as "2026-03-01". The daily bounties change with it. */
export function gameDay({ clock }: Server): string {
  return economyDayKey(clock.now()).slice(2);
}

export function saveRow({ server, accountId }: Adventurer) {
  return server.db.get<{ save: string; digests: string; revision: number; mark: string }>(
    'SELECT * FROM world_saves WHERE account_id = ?',
    accountId,
  );
}
