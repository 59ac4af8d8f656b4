/*
 * Stores chat lines by room, returns them as history and keeps track of which whispers were read.
 * New lines are posted through the lobby, which gets two callbacks at the start: one stores a
 * line, the other fetches what a player has missed. Storing and reading derive the name of a room
 * with the same functions, and have to, because the name is all that connects them. The lines
 * themselves are JSON, into which the queries look for sender, receiver and time.
 */
import * as v from 'valibot';
import type { CHAT_OPERATIONS } from '#shared/account-api/chat';
import { item } from '#shared/economy/reward-grants';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import type { Server } from '../frame/server';
import { ID, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { postChat } from '../lobby/chat';
import { neighboursOf, serveLobby } from '../lobby/neighbours';
import { CHAT_FIELDS } from '../lobby/requests';
import { findRole, ownRole } from '../roles/roles';
import { membershipOf } from '../sects/sect-records';
import { applyLedger } from '../wallet/ledger';

/**
 * The ids give the order of the lines: SQLite takes the highest one plus one, and trimming a room
 * spares its newest lines.
 */
const TABLES = `
  CREATE TABLE chat_lines (id INTEGER PRIMARY KEY, room TEXT NOT NULL, line TEXT NOT NULL);
  CREATE INDEX chat_lines_of_room ON chat_lines (room, id);
`;
/**
 * SQLite uses an index on an expression only if a query spells the expression in the same way.
 */
const WHISPERS_BY_HEARER = "CREATE INDEX whispers_by_hearer ON chat_lines (line ->> 'toRoleId')";
const UNREAD_LINES = 'ALTER TABLE chat_lines ADD COLUMN unread INTEGER';
/**
 * Not known of older lines: those since the player's last visit count, and those of its last seconds, which may not have
 * reached him. Needs the roles, which are migrated later.
 */
const MARK_OLDER_LINES = `
  UPDATE chat_lines SET unread = line ->> 'at' > roles.last_active_at - 8000
  FROM roles WHERE roles.id = line ->> 'toRoleId' AND unread IS NULL
`;

const KEPT_LINES = 100;
/** Of each sender. The earlier ones can be read in the history. */
const MISSED_LINES = 10;
const HORN_REPEAT_MS = 60_000;

const handlers: Handlers<typeof CHAT_OPERATIONS> = {
  sendSocialChat: {
    shape: v.object({ regionId: ID, ...CHAT_FIELDS }),
    answer(call, { regionId, ...message }) {
      const { server } = call;
      const { roleId } = ownRole(call, regionId);
      return { line: hornJustBlown(server, regionId, roleId, message) ?? postChat(server, roleId, message) };
    },
  },
  socialChatHistory: {
    shape: v.object({
      regionId: ID,
      channel: ID,
      peerRoleId: v.optional(ID),
      limit: wholeNumber(1, KEPT_LINES),
    }),
    answer(call, { regionId, channel, peerRoleId, limit }) {
      const { server } = call;
      const { roleId } = ownRole(call, regionId);
      // Null equals nothing in SQL, so a player without a sect, or a channel that is not stored,
      // gets an empty history and no error.
      const room = roomOf(server, regionId, { channel, fromRoleId: roleId, toRoleId: peerRoleId }) ?? null;
      // Without a peer, the room above would be something like `private:r1:`, which is no talk
      // between two players.
      const isWithAnybody = channel === 'private' && !peerRoleId;
      const lines = isWithAnybody ? latestTalks(server, roleId) : latestLines(server, room, limit);
      // Blocked senders are removed after the cut, so there can be fewer lines than `limit`. The
      // queries return the newest first, the answer has the oldest first.
      return {
        messages: lines
          .slice(0, limit)
          .filter(({ fromRoleId }) => !neighboursOf(server).isBlocked(roleId, fromRoleId))
          .reverse(),
      };
    },
  },
  readWhispers: {
    shape: v.object({ regionId: ID, peerRoleId: ID, until: wholeNumber() }),
    answer(call, { regionId, peerRoleId, until }) {
      const { roleId } = ownRole(call, regionId);
      // Leaves the player's own lines in this room alone, and also whispers later than `until`,
      // which he may not have seen yet.
      call.server.db.run(
        "UPDATE chat_lines SET unread = 0 WHERE room = ? AND line ->> 'fromRoleId' = ? AND line ->> 'at' <= ?",
        ...[privateRoom(roleId, peerRoleId), peerRoleId, until],
      );
    },
  },
};

export const CHAT = {
  name: 'chat',
  migrations: [TABLES, WHISPERS_BY_HEARER, UNREAD_LINES],
  handlers,
  start(server) {
    // Runs at each start but only touches lines without a mark, and new ones get theirs when
    // stored. For a player last active at 100000, a line at 93000 becomes unread and one at 91000
    // read.
    server.db.script(MARK_OLDER_LINES);
    // The transaction keeps the price of a horn, the new line and the trimming together: if one
    // step throws, none remains.
    serveLobby(server, {
      onChatLine: (line, regionId) => server.db.transaction(() => keepLine(server, line, regionId)),
      whispersTo: (roleId) => unreadWhispers(server, roleId),
    });
  },
} satisfies Subject;

/**
 * Numbers the unread whispers of each room from the newest and keeps ten: of 13 from one sender,
 * the three oldest are left out. The rest is ordered from old to new, so the final cut keeps the
 * latest.
 */
function unreadWhispers(server: Server, roleId: string): LobbyChatLine[] {
  return server.db
    .all<{ line: string }>(
      `SELECT line FROM (
         SELECT id, line, row_number() OVER (PARTITION BY room ORDER BY id DESC) AS place
         FROM chat_lines WHERE line ->> 'toRoleId' = ? AND unread
       ) WHERE place <= ? ORDER BY id`,
      ...[roleId, MISSED_LINES],
    )
    .map(({ line }): LobbyChatLine => JSON.parse(line))
    .filter(({ fromRoleId }) => !neighboursOf(server).isBlocked(roleId, fromRoleId))
    .slice(-KEPT_LINES);
}

/** The newest lines with everybody who has written to the player, newest first. */
function latestTalks(server: Server, roleId: string): LobbyChatLine[] {
  const sql = "SELECT DISTINCT room FROM chat_lines WHERE line ->> 'toRoleId' = ?";
  return server.db
    .all<{ room: string }>(sql, roleId)
    .flatMap(({ room }) => latestLines(server, room, MISSED_LINES))
    .sort((one, other) => other.at - one.at);
}

/** Newest first. */
function latestLines(server: Server, room: string | null, limit: number): LobbyChatLine[] {
  const sql = 'SELECT line FROM chat_lines WHERE room = ? ORDER BY id DESC LIMIT ?';
  return server.db.all<{ line: string }>(sql, room, limit).map(({ line }) => JSON.parse(line));
}

/**
 * A player who did not get a reply uses the same horn again. As long as its message is the latest, this
 * does not cost another one.
 */
function hornJustBlown(
  server: Server,
  regionId: string,
  fromRoleId: string,
  { channel, kind, text }: Pick<LobbyChatLine, 'channel' | 'kind' | 'text'>,
): LobbyChatLine | undefined {
  if (kind !== 'horn') return undefined;
  const [line] = latestLines(server, roomOf(server, regionId, { channel, fromRoleId }) ?? null, 1);
  const isSame = line?.kind === kind && line.fromRoleId === fromRoleId && line.text === text;
  // The time is that of the stored line, which a repeat does not renew. The same text after 59
  // seconds returns that line; after exactly 60 it is a new horn.
  return isSame && server.clock.now() - line.at < HORN_REPEAT_MS ? line : undefined;
}

function keepLine(server: Server, line: LobbyChatLine, regionId: string): void {
  const room = roomOf(server, regionId, line);
  // Comes before the payment, so a horn in a channel that is not stored costs nothing here.
  if (!room) return;
  if (line.kind === 'horn') {
    const { accountId } = findRole(server, line.fromRoleId)!;
    applyLedger(server, { accountId, reason: 'horn', spend: [item('speaker_horn', 1)] });
  }
  server.db.run(
    'INSERT INTO chat_lines (room, line, unread) VALUES (?, ?, ?)',
    ...[room, JSON.stringify(line), Number(line.channel === 'private')],
  );
  // The inner query finds the 101st newest line of the room, which is deleted with all older ones.
  // If there is none, it yields null, and the comparison deletes nothing.
  server.db.run(
    'DELETE FROM chat_lines WHERE room = ?1 AND id <= (SELECT id FROM chat_lines WHERE room = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)',
    ...[room, KEPT_LINES],
  );
}

/**
 * Chat rooms are determined by the role's own data, so that nobody can read rooms in which they cannot
 * write. Messages of parties and drafts are not stored.
 */
function roomOf(
  server: Server,
  regionId: string,
  { channel, fromRoleId, toRoleId }: { channel: string; fromRoleId: string; toRoleId?: string },
): string | undefined {
  if (channel === 'world' || channel === 'recruit') return `${channel}:${regionId}`;
  if (channel === 'private') return privateRoom(fromRoleId, toRoleId);
  return channel === 'sect' ? membershipOf(server, fromRoleId)?.sect.sectId : undefined;
}

/**
 * Sorted, so that both players get the same room: r1 to r2 and r2 to r1 give `private:r1:r2`.
 */
function privateRoom(...roleIds: (string | undefined)[]): string {
  return `private:${roleIds.sort().join(':')}`;
}
