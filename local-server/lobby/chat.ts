import { randomUUID } from 'node:crypto';
import type { ChatMessage } from '#shared/lobby/lobby-messages';
import type { LobbyChatLine, RecruitCard } from '#shared/lobby/lobby-records';
import { Allowance } from '../frame/allowance';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { onlineRoleIds, pushToRole } from '../roles/presence';
import { findRole } from '../roles/roles';
import { type Lobby, lobbyOf, type Party, type Player, type Stage, seatOf, seatsOfRoom } from './lobby';

/** As many as pages show. */
const KEPT_TALK = 41;
/** The last lines of parties and drafts, for the pages of hearers that have missed them. */
const talks = new WeakMap<Party | Stage, { line: LobbyChatLine; hearers: readonly string[] }[]>();

/** By role. */
const createLastLines = () => new Map<string, { line: LobbyChatLine; key?: string }>();
const createAllowances = () => new Map<string, Allowance>();

/** Sends a chat message for a role, which needs no open socket. Returns the message as others receive it. */
export function postChat(
  server: Server,
  roleId: string,
  message: ChatMessage & { recruit?: RecruitCard },
): LobbyChatLine {
  const lobby = lobbyOf(server);
  const { name, avatarHeroId, regionId } = findRole(server, roleId)!.role;
  const { channel, text, kind, recruit } = message;
  const hearers = hearersOf(lobby, { roleId, regionId }, message);
  const lastLines = server.state(createLastLines);
  const last = lastLines.get(roleId);
  const key = message.key && `${channel} ${message.toRoleId} ${message.key}`;
  if (key && last?.key === key) {
    pushToRole(server, roleId, { t: 'chat', line: last.line });
    return last.line;
  }
  requirePatience(server, roleId);
  const line: LobbyChatLine = {
    id: randomUUID(),
    channel,
    kind: recruit ? 'recruit' : kindOf(channel, kind),
    fromRoleId: roleId,
    fromName: name,
    fromAvatarHeroId: avatarHeroId,
    sectName: lobby.neighbours.sectOf(roleId)?.name,
    toRoleId: channel === 'private' ? message.toRoleId : undefined,
    text,
    at: server.clock.now(),
    recruit,
  };
  lobby.neighbours.onChatLine(line, regionId);
  lastLines.set(roleId, { line, key });
  for (const hearer of hearers)
    if (!lobby.neighbours.isBlocked(roleId, hearer)) pushToRole(server, hearer, { t: 'chat', line });
  const sender = lobby.players.get(roleId);
  const group = channel === 'party' ? sender?.party : channel === 'draft' ? sender?.stage : undefined;
  if (group) talks.set(group, [...(talks.get(group) ?? []).slice(1 - KEPT_TALK), { line, hearers }]);
  return line;
}

/** What the player was told since then in the party and the draft in which he still is. */
export function talkWith({ lobby, roleId, party, stage }: Player, since: number): LobbyChatLine[] {
  return [party, stage]
    .flatMap((group) => (group && talks.get(group)) ?? [])
    .filter(({ line, hearers }) => line.at >= since && hearers.includes(roleId))
    .map(({ line }) => line)
    .filter(({ fromRoleId }) => !lobby.neighbours.isBlocked(roleId, fromRoleId));
}

/** Only the server can create system messages and recruiting cards. Horn messages are sent to everyone. */
function kindOf(channel: ChatMessage['channel'], wish: string | undefined): string | undefined {
  if (wish === 'system' || wish === 'recruit') return undefined;
  return wish === 'horn' && channel !== 'world' && channel !== 'recruit' ? undefined : wish;
}

/**
 * Limits actions that could disturb others or guess codes. Stored by role, so that a new connection does
 * not reset it.
 */
export function requirePatience(server: Server, roleId: string): void {
  const allowances = server.state(createAllowances);
  if (!allowances.has(roleId)) allowances.set(roleId, new Allowance(10, 1));
  if (!allowances.get(roleId)!.spend(server.clock.steady())) refuse('RATE_LIMITED', { seconds: 1 });
}

function hearersOf(
  { server, players, neighbours }: Lobby,
  { roleId, regionId }: Pick<Player, 'roleId' | 'regionId'>,
  { channel, toRoleId = '' }: ChatMessage,
): readonly string[] {
  const player = players.get(roleId);
  switch (channel) {
    case 'world':
    case 'recruit':
      return onlineRoleIds(server, regionId);
    case 'sect':
      return neighbours.sectOf(roleId)?.roleIds ?? refuse('SECT_NOT_IN');
    case 'party':
      return player?.party?.members.map((member) => member.roleId) ?? refuse('PARTY_NOT_FOUND');
    case 'custom':
      return seatsOfRoom(player?.room ?? refuse('ROOM_NOT_FOUND')).map((seat) => seat.player.roleId);
    case 'draft': {
      if (player?.stage?.kind !== 'draft') return refuse('DRAFT_ACTION_INVALID');
      const { found } = player.stage;
      const { side } = seatOf(found, player);
      return found.seats.flatMap((seat) => (seat.player && seat.side === side ? [seat.player.roleId] : []));
    }
    case 'private':
      if (toRoleId === roleId || findRole(server, toRoleId)?.role.regionId !== regionId) refuse('NOT_FOUND');
      return neighbours.isBlocked(roleId, toRoleId) ? refuse('BLOCKED') : [roleId, toRoleId];
  }
}
