/*
 * Defines the tables for relations between roles and the lookups that other modules build on. Most
 * functions take a `Pair` and read it from the side of `me`; `reversed` gives the view of the
 * peer. Friendships and bonds are read through SQL conditions that hide them while a block stands
 * in either direction, so callers needn't check for blocks themselves. `briefOf` and
 * `acquaintanceOf` combine these lookups with presence and rank into what a player sees of
 * another.
 */
import type { Acquaintance, PlayerBrief } from '#shared/account-api/friends';
import type { RelationTypeId } from '#shared/social/relation-types';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { presenceOf } from '../lobby/attendance';
import { neighboursOf } from '../lobby/neighbours';
import { pushToRole } from '../roles/presence';
import { findRole } from '../roles/roles';

/*
 * Relations between two roles. A friendship is stored as two rows, one for each side; a bond as one row of
 * the player who proposed it.
 */

export const TIE_TABLES = `
  CREATE TABLE friendships (
    role_id TEXT NOT NULL, friend_id TEXT NOT NULL, remark TEXT NOT NULL DEFAULT '', intimacy INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (role_id, friend_id)
  );
  CREATE TABLE friend_requests (from_id TEXT NOT NULL, to_id TEXT NOT NULL, created_at INTEGER NOT NULL, PRIMARY KEY (to_id, from_id));
  CREATE TABLE blocks (from_id TEXT NOT NULL, to_id TEXT NOT NULL, PRIMARY KEY (from_id, to_id));
  CREATE TABLE bonds (from_id TEXT NOT NULL, to_id TEXT NOT NULL, type TEXT NOT NULL, active INTEGER NOT NULL, PRIMARY KEY (from_id, to_id));
  CREATE INDEX bonds_to ON bonds (to_id);
  CREATE TABLE friend_gifts (
    from_id TEXT NOT NULL, to_id TEXT NOT NULL, gift_id TEXT NOT NULL, day TEXT NOT NULL, count INTEGER NOT NULL,
    PRIMARY KEY (from_id, to_id, gift_id)
  );
`;

/**
 * An ended friendship can keep its row, with remark and intimacy, while the lookups here treat it
 * as absent. The default of 0 leaves friendships from before this step in force.
 */
export const ENDED_FRIENDSHIPS = 'ALTER TABLE friendships ADD COLUMN ended INTEGER NOT NULL DEFAULT 0;';

/** The caller's role and the other role. */
export interface Pair {
  server: Server;
  me: string;
  peer: string;
}

export interface BondRow {
  from_id: string;
  to_id: string;
  type: RelationTypeId;
  /**
   * 0 or 1, since SQLite has no booleans. The lookups return rows of both kinds, so callers must
   * test it.
   */
  active: number;
}

/**
 * The numbered parameters let each id be bound once though it appears twice, so the two ids must
 * be the first values of the statement. The outer brackets matter: AND binds tighter than OR, and
 * without them a condition added behind would apply only to the second direction.
 */
export const EITHER_WAY = '(from_id = ?1 AND to_id = ?2 OR from_id = ?2 AND to_id = ?1)';

/** While one player blocks the other, their friendship and bond rest, and return afterwards. */
const isAwake = (one: string, other: string) =>
  `NOT EXISTS (SELECT 1 FROM blocks AS block
     WHERE block.from_id = ${one} AND block.to_id = ${other} OR block.from_id = ${other} AND block.to_id = ${one})`;
/**
 * The bare column names refer to the friendship even inside the subquery, because `blocks` has no
 * columns of these names.
 */
const AWAKE_FRIENDSHIP = `NOT ended AND ${isAwake('role_id', 'friend_id')}`;
/**
 * The table name is needed here: `blocks` also has `from_id` and `to_id`, so bare names inside the
 * subquery would mean the block's own columns.
 */
export const AWAKE_BOND = isAwake('bonds.from_id', 'bonds.to_id');

/**
 * One side is enough, because each friend has a row under this role. Sorting by rowid keeps the
 * order in which the rows were added.
 */
export function friendIdsOf({ db }: Server, roleId: string): string[] {
  const sql = `SELECT friend_id FROM friendships WHERE role_id = ? AND ${AWAKE_FRIENDSHIP} ORDER BY rowid`;
  return db.all<{ friend_id: string }>(sql, roleId).map((row) => row.friend_id);
}

/**
 * Reads the row of `me`, so the remark is the one `me` gave the peer. The result is undefined for
 * strangers, for an ended friendship and during a block.
 */
export function friendshipOf({ server, me, peer }: Pair) {
  const sql = `SELECT remark, intimacy FROM friendships
    WHERE role_id = ? AND friend_id = ? AND ${AWAKE_FRIENDSHIP}`;
  return server.db.get<{ remark: string; intimacy: number }>(sql, me, peer);
}

/**
 * Refuses in each case where `friendshipOf` finds nothing, so a block looks the same to the caller
 * as never having been friends.
 */
export function requireFriendship(pair: Pair) {
  return friendshipOf(pair) ?? refuse('NOT_FOUND');
}

/**
 * Finds the bond whoever proposed it; compare `from_id` with `me` to learn whose proposal it was.
 */
export function bondOf({ server, me, peer }: Pair): BondRow | undefined {
  return server.db.get(`SELECT * FROM bonds WHERE ${EITHER_WAY} AND ${AWAKE_BOND}`, me, peer);
}

/**
 * Looks in one direction only: whether `me` asked the peer. Pass the `reversed` pair to learn
 * whether the peer asked.
 */
export function hasAsked({ server, me, peer }: Pair): boolean {
  return Boolean(server.db.get('SELECT 1 FROM friend_requests WHERE from_id = ? AND to_id = ?', me, peer));
}

/** Whether either has blocked the other. */
export function isBlocked({ server, me, peer }: Pair): boolean {
  return Boolean(server.db.get(`SELECT 1 FROM blocks WHERE ${EITHER_WAY}`, me, peer));
}

export function reversed({ server, me, peer }: Pair): Pair {
  return { server, me: peer, peer: me };
}

/**
 * The message names only the kind of change and carries no data, so the peer's client has to fetch
 * the new state itself.
 */
export function tellPeer({ server, peer }: Pair, t: 'friend.changed' | 'relation.changed'): void {
  pushToRole(server, peer, { t });
}

/**
 * The role must exist; an unknown id throws here instead of being refused.
 */
export function nameOf(server: Server, roleId: string): string {
  return findRole(server, roleId)!.role.name;
}

export function briefOf(pair: Pair): PlayerBrief {
  const { server, peer: roleId } = pair;
  const { name, avatarHeroId, level } = server.db.get<Pick<PlayerBrief, 'name' | 'avatarHeroId' | 'level'>>(
    `SELECT name, avatar_hero_id AS avatarHeroId, level FROM roles JOIN accounts ON accounts.id = account_id
     WHERE roles.id = ?`,
    roleId,
  )!;
  // A block in either direction makes the peer look offline, whatever the real presence. Name,
  // level and rank are still shown.
  const status = isBlocked(pair) ? 'offline' : presenceOf(server, roleId);
  return { roleId, name, avatarHeroId, level, status, rank: neighboursOf(server).standingOf(roleId).rank };
}

export function acquaintanceOf(pair: Pair): Acquaintance {
  return { ...briefOf(pair), isFriend: Boolean(friendshipOf(pair)), requestSent: hasAsked(pair) };
}
