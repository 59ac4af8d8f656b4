/*
 * Finds other players of a region and shows what may be seen of them. An exact lookup turns a
 * request into the pair of caller and peer that the social functions work with, while the search
 * returns a short list and the profile adds card, statistics and latest matches.
 */
import type { Acquaintance, PublicProfile } from '#shared/account-api/friends';
import type { RoleRecord } from '#shared/account-api/roles';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { listHistory, readHistoryStats } from '../matches/history';
import { findRole, ownRole, readCallingCard } from '../roles/roles';
import { acquaintanceOf, isBlocked, type Pair } from './ties';

const FOUND_PLAYERS = 20;
const SHOWN_MATCHES = 5;

/** Returns the caller's role and another role in the same region, found by id or name. */
export function pairOf(call: Call, wish: { regionId: string; roleId?: string; name?: string }): Pair {
  const { server } = call;
  // In SQL a comparison with NULL is never true, so a missing id or name matches nobody.
  const { regionId, roleId = null, name = null } = wish;
  const me = ownRole(call, regionId).roleId;
  const found = server.db.get<{ id: string }>(
    'SELECT id FROM roles WHERE region_id = ? AND id <> ? AND (id = ? OR name = ?)',
    ...[regionId, me, roleId, name],
  );
  return { server, me, peer: found?.id ?? refuse('NOT_FOUND') };
}

export function searchPlayers(
  server: Server,
  { roleId: me, regionId }: RoleRecord,
  query: string,
): Acquaintance[] {
  // An id must match fully, a name in part and regardless of case. Exact names come first. Blocked
  // players are dropped after the limit, so fewer than 20 may remain.
  return server.db
    .all<{ id: string }>(
      `SELECT id FROM roles WHERE region_id = ?1 AND id <> ?2 AND (id = ?3 OR INSTR(LOWER(name), LOWER(?3)))
       ORDER BY name = ?3 DESC, last_active_at DESC LIMIT ?4`,
      ...[regionId, me, query, FOUND_PLAYERS],
    )
    .map(({ id }) => ({ server, me, peer: id }))
    .filter((pair) => !isBlocked(pair))
    .map(acquaintanceOf);
}

export function readPublicProfile(pair: Pair): PublicProfile {
  const { server, me, peer } = pair;
  const { role, accountId } = findRole(server, peer)!;
  const { avatarFrame, equippedTitle, signature, likesReceived } = role;
  const owner = { server, accountId };
  // The isBlocked field covers only a block by the viewer, who can lift it.
  return {
    ...acquaintanceOf(pair),
    avatarFrame,
    equippedTitle,
    signature,
    likesReceived,
    isBlocked: Boolean(server.db.get('SELECT 1 FROM blocks WHERE from_id = ? AND to_id = ?', me, peer)),
    callingCard: readCallingCard(owner),
    stats: readHistoryStats(owner),
    matches: listHistory(owner, { limit: SHOWN_MATCHES }),
  };
}
