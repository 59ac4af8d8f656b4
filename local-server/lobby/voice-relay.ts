import type { VoicePeer, VoiceSignalPayload } from '#shared/lobby/lobby-messages';
import { type Lobby, type Player, seatOf, tell } from './lobby';
import { profileOf } from './profiles';

/*
 * Voice data is sent directly between players. The lobby only tells them who belongs together, and forwards
 * connection data.
 */

type Speaker = Player & Required<Pick<Player, 'voice'>>;

export function joinVoice(player: Player, scope: string, muted: boolean): void {
  const roomId = voiceRoomOf(player, scope);
  const isNew = player.voice?.roomId !== roomId;
  if (isNew) leaveVoice(player);
  const speaker = Object.assign(player, {
    voice: { scope, roomId, name: profileOf(player).name, muted, speaking: false },
  });
  tell(player, { t: 'voice.roster', roomId, scope, peers: [speaker, ...othersWith(speaker)].map(peerOf) });
  announce(speaker, isNew ? 'join' : 'update');
}

export function leaveVoice(player: Player): void {
  if (isSpeaker(player)) announce(player, 'leave');
  player.voice = undefined;
}

export function setVoiceState(player: Player, muted: boolean, speaking: boolean): void {
  if (!isSpeaker(player)) return;
  Object.assign(player.voice, { muted, speaking });
  announce(player, 'update');
}

/** Connection data for players outside the room is ignored, because they may just have left. */
export function relaySignal(player: Player, toRoleId: string, payload: VoiceSignalPayload): void {
  if (!isSpeaker(player)) return;
  const peer = othersWith(player).filter(({ roleId }) => roleId === toRoleId);
  tell(peer, { t: 'voice.signal', roomId: player.voice.roomId, fromRoleId: player.roleId, payload });
}

/** Connects or parts players in the same voice room after one of them has unblocked or blocked the other. */
export function reintroduceVoices({ players }: Lobby, roleIds: readonly string[]): void {
  for (const player of roleIds.flatMap((roleId) => players.get(roleId) ?? []))
    if (isSpeaker(player)) joinVoice(player, player.voice.scope, player.voice.muted);
}

/** Updates the voice room when a player joins or leaves a party or team. */
export function regroupVoice({ players }: Lobby): void {
  for (const player of [...players.values()].filter(isSpeaker)) {
    const { scope, roomId, muted } = player.voice;
    if (voiceRoomOf(player, scope) !== roomId) joinVoice(player, scope, muted);
  }
}

/**
 * From the draft on, the team. Before that, and always for the scope "party", the party. In a custom room, the player's
 * side: after a match, opponents still talk about each other.
 */
function voiceRoomOf(player: Player, scope: string): string {
  const { stage, party, room, roleId } = player;
  if (scope !== 'party' && (stage?.kind === 'draft' || stage?.kind === 'match'))
    return `${stage.found.id}:${seatOf(stage.found, player).side}`;
  if (!room) return party?.partyId ?? roleId;
  const isBlue = room.slots.blue.some((seat) => seat?.player === player);
  return `${room.roomId}:${isBlue ? 'blue' : 'red'}`;
}

function isSpeaker(player: Player): player is Speaker {
  return player.voice !== undefined;
}

/** Players who have blocked each other are neither heard nor listed. */
function othersWith(speaker: Speaker): Speaker[] {
  const { lobby, roleId, voice } = speaker;
  const company = [...lobby.players.values()].filter(isSpeaker);
  return company.filter(
    (other) =>
      other !== speaker &&
      other.voice.roomId === voice.roomId &&
      !lobby.neighbours.isBlocked(roleId, other.roleId),
  );
}

function announce(speaker: Speaker, action: 'join' | 'leave' | 'update'): void {
  tell(othersWith(speaker), { t: 'voice.peer', roomId: speaker.voice.roomId, action, peer: peerOf(speaker) });
}

function peerOf({ roleId, voice: { name, muted, speaking } }: Speaker): VoicePeer {
  return { roleId, name, muted, speaking };
}
