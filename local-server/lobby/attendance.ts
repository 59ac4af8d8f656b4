import { PLACE_KEPT_MS } from '#shared/lobby/lobby-messages';
import type { PresenceStatus } from '#shared/lobby/lobby-records';
import { GAME_MODE_OPTIONS } from '#shared/matchmaking/game-modes';
import type { Server } from '../frame/server';
import { changedRoles, isInvisible, pushToRole } from '../roles/presence';
import { leaveCompany, showParty, showRoom } from './company';
import { leaveDraft, showDraft } from './hosted-draft';
import { type Lobby, lobbyOf, nowOf, type Player, seatsOfRoom, statusOf, tell } from './lobby';
import { showMatchStart } from './matches';
import { dequeue, showQueue } from './queue';
import { declineProposal, showProposal } from './ready-check';
import { leaveVoice } from './voice-relay';

/** Whoever is alone in his party or room may be telling his friends the code in another app. */
const HOST_KEPT_MS = GAME_MODE_OPTIONS.custom.idleCloseSec * 1000;

type Arrival = Required<Pick<Player, 'roleId' | 'accountId' | 'address' | 'regionId' | 'line'>>;

/** Replaces any earlier connection of the player and sends the current state. */
export function arrive(lobby: Lobby, arrival: Arrival): Player {
  const player: Player = lobby.players.get(arrival.roleId) ?? {
    ...arrival,
    lobby,
    line: undefined,
    awaySince: 0,
    invisible: isInvisible(lobby.server, arrival.roleId),
    ready: false,
    lanes: [],
    questions: new Map(),
  };
  player.line?.kick('replaced');
  stepAway(player);
  player.playing = undefined;
  player.line = arrival.line;
  player.address = arrival.address;
  player.toldStatus = undefined;
  lobby.players.set(player.roleId, player);
  const { party, room, stage } = player;
  if (party) showParty(party, [player]);
  else tell(player, { t: 'party', party: null });
  if (room) showRoom(room);
  else tell(player, { t: 'custom', room: null });
  if (stage?.kind === 'queue') showQueue(stage, [player]);
  if (stage?.kind === 'ready') showProposal(stage, player);
  if (stage?.kind === 'match') showMatchStart(stage, player);
  if (stage?.kind === 'draft') {
    stage.shown.delete(player);
    showDraft(stage, player);
  }
  return player;
}

/** Players who are away keep their place in the queue, and a match already found continues. */
export function stepAway(player: Player): void {
  player.line = undefined;
  player.awaySince = nowOf(player);
  leaveVoice(player);
}

/** Leaves the queue, the ready check or the draft, but not a battle. */
export function withdraw(player: Player): void {
  const { stage } = player;
  if (stage?.kind === 'queue') dequeue(stage);
  else if (stage?.kind === 'ready') declineProposal(player);
  else if (stage?.kind === 'draft') leaveDraft(player);
}

/** Informs friends, sects and parties about changes, and removes players who have been away for too long. */
export function takeAttendance({ players, neighbours, server }: Lobby): void {
  const renewed = changedRoles(server);
  const changed = [...players.values()].filter(
    (player) => player.partyStatus !== statusOf(player) || renewed.has(player.roleId),
  );
  renewed.clear();
  for (const player of changed) player.partyStatus = statusOf(player);
  for (const party of new Set(changed.map(({ party }) => party))) if (party) showParty(party);
  for (const room of new Set(changed.map(({ room }) => room))) if (room) showRoom(room);
  for (const player of players.values()) {
    const { roleId, line, stage, party, room } = player;
    const status = presenceOf(server, roleId);
    if (status !== player.toldStatus) {
      player.toldStatus = status;
      const mates = neighbours.sectOf(roleId)?.roleIds ?? [];
      for (const other of new Set([...neighbours.friendsOf(roleId), ...mates]))
        pushToRole(server, other, { t: 'presence', roleId, status });
    }
    const company = party?.members ?? (room && seatsOfRoom(room));
    const keptMs = company?.length === 1 && !stage ? HOST_KEPT_MS : PLACE_KEPT_MS;
    if (line || stage?.kind === 'match' || nowOf(player) - player.awaySince < keptMs) continue;
    withdraw(player);
    if (room?.owner === player) room.lostOwnerIds.push(roleId);
    leaveCompany(player);
    players.delete(roleId);
  }
}

/** Returns the status shown to others. */
export function presenceOf(server: Server, roleId: string): PresenceStatus {
  const player = lobbyOf(server).players.get(roleId);
  return player && !player.invisible ? statusOf(player) : 'offline';
}
