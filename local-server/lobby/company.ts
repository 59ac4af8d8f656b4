/*
 * Tells members what their party or custom room looks like, and takes players out of either.
 * Membership is held twice, in the player's own party or room field and in the group's members or
 * slots, so leaving clears both before anybody is told. The leaver is sent null, the invitations
 * he gave are withdrawn, and the others are shown the new state with a new leader or owner if he
 * had that part. A group without anybody left is deleted from the lobby by its code.
 */
import type { LobbyRoomSlot, PartyMember } from '#shared/lobby/lobby-records';
import {
  type CustomRoom,
  type Invitations,
  isElsewhere,
  nowOf,
  type Party,
  type Player,
  type RoomSeat,
  seatsOfRoom,
  statusOf,
  tell,
} from './lobby';
import { heroPoolOf, profileOf, wornSkin } from './profiles';

/* Sends parties and custom rooms to their members, and lets members leave. */

export function showParty(party: Party, viewers: readonly Player[] = party.members): void {
  const { partyId, code, title, mode, aiTier, leader } = party;
  const { neighbours } = leader.lobby;
  const { id: modeId, partyMax: maxSize } = mode;
  const head = { partyId, code, title, modeId, aiTier, maxSize, leaderRoleId: leader.roleId };
  // Built once for all viewers. Only the bond depends on who is looking, so the loop adds it to
  // copies, and a viewer's own card goes out without one.
  const cards = party.members.map((member) => cardOf(member, member === leader));
  for (const viewer of viewers) {
    const members = cards.map((card) =>
      card.roleId === viewer.roleId
        ? card
        : { ...card, ...neighbours.bondBetween(viewer.roleId, card.roleId) },
    );
    tell(viewer, { t: 'party', party: { ...head, members } });
  }
}

export function showRoom(room: CustomRoom): void {
  const { roomId, code, mode, owner, slots } = room;
  const [blue = [], red = []] = [slots.blue, slots.red].map((side) =>
    side.map((seat) => slotOf(seat, owner)),
  );
  // closeIdleRooms measures idle time from here, so whatever shows the room again also postpones
  // its closing.
  room.changedAt = nowOf(owner);
  const { mapMode, ruleset } = mode;
  const shown = { roomId, code, ownerRoleId: owner.roleId, mapMode, ruleset, blue, red };
  for (const { player } of seatsOfRoom(room)) {
    const own = { heroPool: heroPoolOf(player, mode), lanes: player.lanes };
    tell(player, { t: 'custom', room: { ...shown, ...own } });
  }
}

/**
 * The member who has been there longest becomes the new leader; the party is closed when the last one
 * leaves.
 */
export function leaveParty(player: Player): void {
  const { party } = player;
  if (!party) return;
  player.party = undefined;
  party.members = party.members.filter((member) => member !== player);
  tell(player, { t: 'party', party: null });
  withdrawInvitations(party.partyId, party.invitations, player);
  const [heir] = party.members;
  if (!heir) return void player.lobby.parties.delete(party.code);
  if (party.leader === player) handOverParty(party, heir);
  else showParty(party);
}

/** Otherwise, the guests would be offered a party or room that is gone, or land among strangers. */
function withdrawInvitations(partyId: string, invitations: Invitations, leaver: Player): void {
  for (const [roleId, { host }] of invitations) {
    if (host !== leaver) continue;
    // A Map may lose its current entry during iteration; the entries after it are still visited.
    invitations.delete(roleId);
    const guest = leaver.lobby.players.get(roleId);
    if (!guest) continue;
    guest.questions.delete(leaver.roleId);
    tell(guest, { t: 'notice', code: 'party_closed', params: { partyId } });
  }
}

export function handOverParty(party: Party, heir: Player): void {
  party.leader = heir;
  showParty(party);
  tell(party.members, { t: 'notice', code: 'party_leader_changed' });
}

export function leaveRoom(player: Player): void {
  const { room } = player;
  if (!room) return;
  player.room = undefined;
  vacateSlot(room, player);
  tell(player, { t: 'custom', room: null });
  withdrawInvitations(room.roomId, room.invitations, player);
  const seats = seatsOfRoom(room);
  // Someone who is connected and not busy elsewhere is preferred, because only the owner can start
  // the room. Failing that, the first seat inherits, and if there is no seat left, the room is
  // deleted.
  const heir = seats.find((seat) => seat.player.line && !isElsewhere(seat.player)) ?? seats[0];
  if (!heir) return void player.lobby.rooms.delete(room.code);
  if (room.owner === player) room.owner = heir.player;
  showRoom(room);
}

export function leaveCompany(player: Player): void {
  leaveParty(player);
  leaveRoom(player);
  // Readiness was meant for the company just left. A player with neither party nor room passes
  // both calls unchanged, but still loses it.
  player.ready = false;
}

/** Whoever has asked for the other's company has it now. */
export function settleQuestions(newcomer: Player, others: readonly Player[]): void {
  for (const other of others) {
    other.questions.delete(newcomer.roleId);
    newcomer.questions.delete(other.roleId);
  }
}

function vacateSlot({ slots }: CustomRoom, player: Player): void {
  for (const side of [slots.blue, slots.red]) {
    const slot = side.findIndex((seat) => seat?.player === player);
    // The slot is emptied, not removed: the side keeps its size, and admit and moveInRoom find
    // free seats by looking for null.
    if (slot !== -1) side[slot] = null;
  }
}

function cardOf(member: Player, isLeader: boolean): PartyMember {
  const { roleId, lanes, ready, lobby } = member;
  const { name, avatarHeroId, rank, level } = profileOf(member);
  const sectName = lobby.neighbours.sectOf(roleId)?.name;
  return {
    roleId,
    name,
    avatarHeroId,
    isLeader,
    ready: isLeader || ready,
    status: statusOf(member),
    lanes: [...lanes],
    rank,
    level,
    sectName,
  };
}

function slotOf(seat: RoomSeat | null, owner: Player): LobbyRoomSlot {
  if (!seat) return { kind: 'empty' };
  const { player, heroId, wantsSwap } = seat;
  const { name, avatarHeroId } = profileOf(player);
  const skinId = wornSkin(player, heroId, seat.skinId);
  // Without a line, a player is shown as away and not ready, but his own ready flag stays as it
  // was, and startRoom goes by that flag.
  return {
    kind: 'player',
    roleId: player.roleId,
    name,
    avatarHeroId,
    heroId,
    skinId,
    status: statusOf(player),
    away: player.line === undefined || isElsewhere(player),
    ready: player.line !== undefined && (player === owner || player.ready),
    wantsSwap,
  };
}
