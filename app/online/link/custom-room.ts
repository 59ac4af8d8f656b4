/*
 * Converts a room as the lobby sends it into the view that the custom room page shows. The slots
 * of both teams become one list of members, blue before red, in which each member carries the
 * team. Empty strings for mode or ruleset count as missing and get a default.
 */
import { isV1Hero } from '#catalog/heroes/hero-art';
import type { PlayTeam } from '#core/model/basics';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { CustomRoomMember, CustomRoomView, LobbyRoom, LobbyRoomSlot } from '#shared/lobby/lobby-records';
import { say } from '#ui/language/i18n';

const TEAMS: readonly PlayTeam[] = ['blue', 'red'];

export function mapCustomRoom(room: LobbyRoom): CustomRoomView {
  return {
    roomId: room.roomId,
    roomCode: room.code,
    hostId: room.ownerRoleId,
    mapMode: room.mapMode || '5v5',
    ruleset: room.ruleset || 'party',
    status: 'lobby',
    members: TEAMS.flatMap((team) => room[team].flatMap((slot) => memberIn(slot, team) ?? [])),
    heroPool: room.heroPool,
    lanes: room.lanes,
  };
}

function memberIn(slot: LobbyRoomSlot, team: PlayTeam): CustomRoomMember | undefined {
  // Bots and empty slots yield undefined, which the caller turns into an empty list, so flatMap
  // leaves them out.
  if (slot.kind !== 'player' || !slot.roleId) return undefined;
  // The chosen hero comes first, then the one of the avatar. An unknown id falls back to the
  // default hero, and a skin of another hero then gives way to the classic one.
  const named = slot.heroId || slot.avatarHeroId || '';
  const heroId = isV1Hero(named) ? named : DEFAULT_HERO_ID;
  // Skin ids begin with the hero's id. Checking that avoids loading the tables of all heroes.
  const skinId = slot.skinId?.startsWith(`${heroId}_`) ? slot.skinId : `${heroId}_classic`;
  return {
    playerId: slot.roleId,
    name: slot.name || say('天命者', 'Destined One'),
    heroId,
    skinId,
    team,
    ready: slot.ready ?? true,
    away: slot.away,
    status: slot.status,
    wantsSwap: slot.wantsSwap,
  };
}
