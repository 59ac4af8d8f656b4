/*
 * Manages bonds, the closer ties between two friends, which begin as a proposal and become active
 * when its receiver agrees. Both stages share one row in the bonds table: from_id is the proposer,
 * to_id the receiver, and the active flag tells them apart. Friendship, intimacy and free slots
 * are checked at the proposal, and slots again at the answer. Each change is pushed to the other
 * player.
 */
import type { BondLists } from '#shared/account-api/friends';
import { RELATION_TYPE_BY_ID, type RelationType } from '#shared/social/relation-types';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { requirePatience } from '../lobby/chat';
import { sendMail } from '../mail/mail';
import { pushToRole } from '../roles/presence';
import { findRole } from '../roles/roles';
import {
  AWAKE_BOND,
  type BondRow,
  bondOf,
  EITHER_WAY,
  nameOf,
  type Pair,
  requireFriendship,
  reversed,
  tellPeer,
} from './ties';

export function readBondLists(server: Server, me: string): BondLists {
  const lists: BondLists = { active: [], incoming: [], outgoing: [] };
  for (const bond of bondsOf(server, me)) {
    const isMine = bond.from_id === me;
    const {
      roleId: peerRoleId,
      name,
      avatarHeroId,
    } = findRole(server, isMine ? bond.to_id : bond.from_id)!.role;
    // A waiting proposal is outgoing for the player in from_id and incoming for the other. Once
    // active, the direction no longer matters.
    const list = lists[bond.active ? 'active' : isMine ? 'outgoing' : 'incoming'];
    list.push({ relationType: bond.type, peerRoleId, name, avatarHeroId });
  }
  return lists;
}

/** Replaces the player's own proposal to the same friend, if it still waits for an answer. */
export function proposeBond(pair: Pair, relationType: string): void {
  const { server, me, peer } = pair;
  const type = RELATION_TYPE_BY_ID.get(relationType) ?? refuse('NOT_FOUND');
  if (requireFriendship(pair).intimacy < type.minIntimacy)
    refuse('INTIMACY_TOO_LOW', { need: type.minIntimacy });
  const known = bondOf(pair);
  // Past this line, a known bond can only be the player's own waiting proposal, which the insert
  // below may replace.
  if (known?.active || known?.to_id === me) refuse('FORBIDDEN');
  requireFreeSlots(pair, type);
  requirePatience(server, me);
  server.db.run('INSERT OR REPLACE INTO bonds VALUES (?, ?, ?, 0)', me, peer, type.id);
  const fromName = nameOf(server, me);
  // The friend was already asked once, so a replaced proposal only tells them to refresh.
  if (known) tellPeer(pair, 'relation.changed');
  else pushToRole(server, peer, { t: 'relation.request', fromRoleId: me, fromName, relationType });
}

export function answerProposal(pair: Pair, accept: boolean): void {
  const proposal = bondOf(pair);
  // Only the receiver may answer. The proposer gets the same refusal as for a proposal that
  // doesn't exist.
  if (proposal?.to_id !== pair.me || proposal.active) refuse('NOT_FOUND');
  if (accept) sealBond(pair, RELATION_TYPE_BY_ID.get(proposal.type)!);
  else endBond(pair);
}

function sealBond(pair: Pair, type: RelationType): void {
  const { server, me, peer } = pair;
  // Either may have filled the slots since the proposal was made.
  requireFreeSlots(pair, type);
  server.db.run(`UPDATE bonds SET active = 1 WHERE ${EITHER_WAY}`, me, peer);
  for (const side of [pair, reversed(pair)]) {
    const params = { peerName: nameOf(server, side.peer), relation: { zh: type.nameZh, en: type.nameEn } };
    sendMail(server, side.me, { category: 'social', topic: 'social.relation_bound', params });
  }
  tellPeer(pair, 'relation.changed');
}

export function endBond(pair: Pair): void {
  const { server, me, peer } = pair;
  // Matches active bonds and waiting proposals alike, so declining and unbinding share this path.
  // Zero deleted rows means there was nothing to end.
  if (!server.db.run(`DELETE FROM bonds WHERE ${EITHER_WAY}`, me, peer)) refuse('NOT_FOUND');
  tellPeer(pair, 'relation.changed');
}

function bondsOf({ db }: Server, roleId: string): BondRow[] {
  return db.all(
    `SELECT * FROM bonds WHERE (from_id = ?1 OR to_id = ?1) AND ${AWAKE_BOND} ORDER BY rowid`,
    roleId,
  );
}

/** While one blocks the other, both can bond with somebody else. The old bond may then have no place left. */
export function endSurplusBond(pair: Pair): void {
  const bond = bondOf(pair);
  // The bond itself is counted here. With one slot, a count of 1 keeps it, and 2 means that one of
  // the players has bonded elsewhere.
  if (bond?.active && slotsTaken(pair, bond.type) > RELATION_TYPE_BY_ID.get(bond.type)!.maxSlots)
    endBond(pair);
}

function requireFreeSlots(pair: Pair, { id, maxSlots }: RelationType): void {
  // Unlike in endSurplusBond, the new bond is not counted yet, so a count equal to the limit
  // already refuses.
  if (slotsTaken(pair, id) >= maxSlots) refuse('RELATION_LIMIT', { limit: maxSlots });
}

/** By the one of the two who has more partners of this kind. */
function slotsTaken({ server, me, peer }: Pair, relationType: string): number {
  // Waiting proposals take no slot, so a player can have several of them open for the last free
  // place.
  const takenBy = (roleId: string) =>
    bondsOf(server, roleId).filter(({ type, active }) => active && type === relationType).length;
  return Math.max(takenBy(me), takenBy(peer));
}
