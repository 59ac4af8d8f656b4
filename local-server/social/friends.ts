/*
 * Manages friend requests, friendships, remarks and blocks, and builds the lists that a player
 * sees. A request is one row from asker to receiver, while a friendship is two rows, one for each
 * direction, so each side has its own remark. Accepting closes the request and writes both rows;
 * removing only marks them as ended. The other player is informed by pushes, and blocking also
 * touches bonds and lobby voice.
 */
import type { Friend, FriendLists } from '#shared/account-api/friends';
import { DAILY_DEW_ID } from '#shared/social/friend-gifts';
import { refuse } from '../frame/refusal';
import { dateText, type Server } from '../frame/server';
import { requirePatience } from '../lobby/chat';
import { lobbyOf } from '../lobby/lobby';
import { reintroduceVoices } from '../lobby/voice-relay';
import { isInvisible, pushToRole } from '../roles/presence';
import { endSurplusBond } from './bonds';
import { giftsGivenToday } from './gifts';
import {
  acquaintanceOf,
  bondOf,
  briefOf,
  EITHER_WAY,
  friendIdsOf,
  friendshipOf,
  hasAsked,
  isBlocked,
  nameOf,
  type Pair,
  requireFriendship,
  reversed,
  tellPeer,
} from './ties';

const MAX_FRIENDS = 200;
const RECENT_PLAYERS = 20;
const CLOSE_REQUESTS = `DELETE FROM friend_requests WHERE ${EITHER_WAY}`;

export function readFriendLists(server: Server, me: string): FriendLists {
  // Each query gets the player's id as its single parameter, which ?1 lets it use twice. The query
  // for blocks selects no time, so its entries must not use it.
  const read = (sql: string) =>
    server.db
      .all<{ peer: string; at: number }>(sql, me)
      .map(({ peer, at }) => ({ pair: { server, me, peer }, at }));
  const requests = read(
    'SELECT from_id AS peer, created_at AS at FROM friend_requests WHERE to_id = ? ORDER BY at DESC',
  );
  // Grouping lists a player met in several matches once, with the time of the latest match.
  const recent = read(
    `SELECT role_id AS peer, MAX(created_at) AS at FROM match_seats
     WHERE role_id <> ?1 AND match_id IN (SELECT match_id FROM match_seats WHERE role_id = ?1)
     GROUP BY peer ORDER BY at DESC LIMIT ${RECENT_PLAYERS}`,
  );
  return {
    friends: friendIdsOf(server, me).map((peer) => friendOf({ server, me, peer })),
    requests: requests.map(({ pair, at }) => ({ ...briefOf(pair), createdAt: dateText(at) })),
    blocks: read('SELECT to_id AS peer FROM blocks WHERE from_id = ?').map(({ pair }) => briefOf(pair)),
    recent: recent.map(({ pair, at }) => ({ ...acquaintanceOf(pair), lastPlayedAt: dateText(at) })),
    invisible: isInvisible(server, me),
  };
}

/** A repeated request has no effect, and the other player is not informed again. */
export function askForFriendship(pair: Pair): 'pending' | 'accepted' {
  const { server, me, peer } = pair;
  if (isBlocked(pair)) refuse('BLOCKED');
  if (friendshipOf(pair)) refuse('FRIEND_EXISTS');
  // Two players who ask each other both want the friendship, so the second request accepts the
  // first.
  if (hasAsked(reversed(pair))) {
    acceptRequest(pair);
    return 'accepted';
  }
  if (hasAsked(pair)) return 'pending';
  requireRoom(pair);
  requirePatience(server, me);
  server.db.run('INSERT INTO friend_requests VALUES (?, ?, ?)', me, peer, server.clock.now());
  pushToRole(server, peer, { t: 'friend.request', fromRoleId: me, fromName: nameOf(server, me) });
  return 'pending';
}

export function acceptRequest(pair: Pair): void {
  const { server, me, peer } = pair;
  // Checked before the request is closed, so that a full list leaves the request waiting.
  requireRoom(pair);
  // Refuses unless the peer has asked, which stops a player from accepting their own request.
  closeRequest(pair);
  // Former friends still have their rows. The conflict clause revives them with the intimacy they
  // had.
  server.db.run(
    `INSERT INTO friendships (role_id, friend_id) VALUES (?1, ?2), (?2, ?1)
     ON CONFLICT DO UPDATE SET ended = 0`,
    ...[me, peer],
  );
  pushToRole(server, peer, { t: 'notice', code: 'friend_accepted', params: { name: nameOf(server, me) } });
}

export function closeRequest(pair: Pair): void {
  const { server, me, peer } = pair;
  if (!server.db.run('DELETE FROM friend_requests WHERE from_id = ? AND to_id = ?', peer, me))
    refuse('NOT_FOUND');
  tellPeer(pair, 'friend.changed');
}

export function removeFriend(pair: Pair): void {
  const { server, me, peer } = pair;
  requireFriendship(pair);
  for (const sql of [
    // The row keeps their intimacy, in case they become friends again.
    "UPDATE friendships SET ended = 1, remark = '' WHERE role_id IN (?1, ?2) AND friend_id IN (?1, ?2)",
    `DELETE FROM bonds WHERE ${EITHER_WAY}`,
    CLOSE_REQUESTS,
  ])
    server.db.run(sql, me, peer);
  tellPeer(pair, 'friend.changed');
}

export function setRemark(pair: Pair, remark: string): void {
  const { server, me, peer } = pair;
  requireFriendship(pair);
  server.db.run('UPDATE friendships SET remark = ? WHERE role_id = ? AND friend_id = ?', remark, me, peer);
}

export function setBlock(pair: Pair, blocked: boolean): void {
  const { server, me, peer } = pair;
  // Must be read before the change, to be compared with the state after it.
  const wereFriends = friendshipOf(pair) !== undefined;
  const changes = blocked
    ? ['INSERT OR IGNORE INTO blocks VALUES (?1, ?2)', CLOSE_REQUESTS]
    : ['DELETE FROM blocks WHERE from_id = ?1 AND to_id = ?2'];
  for (const sql of changes) server.db.run(sql, me, peer);
  // After a block is lifted, a bond may come back whose place has been taken in the meantime.
  endSurplusBond(pair);
  reintroduceVoices(lobbyOf(server), [me, peer]);
  // The peer hears of it only if the friendship appeared or vanished by this call. Repeating a
  // block sends nothing.
  if (wereFriends !== (friendshipOf(pair) !== undefined)) tellPeer(pair, 'friend.changed');
}

function requireRoom({ server, me, peer }: Pair): void {
  // Both lists must have room: with 199 friends another one fits, with 200 it is refused.
  if ([me, peer].some((roleId) => friendIdsOf(server, roleId).length >= MAX_FRIENDS)) refuse('FRIEND_LIMIT');
}

/**
 * The proposer sees the status 'none' while the proposal waits, but relationType is already set.
 * The receiver sees 'pending'.
 */
function friendOf(pair: Pair): Friend {
  const bond = bondOf(pair);
  return {
    ...briefOf(pair),
    ...requireFriendship(pair),
    // A proposal that the player has made can be replaced by another.
    relationStatus: bond?.active ? 'active' : bond?.to_id === pair.me ? 'pending' : 'none',
    relationType: bond?.type,
    dailyDewSent: giftsGivenToday(pair, DAILY_DEW_ID) > 0,
  };
}
