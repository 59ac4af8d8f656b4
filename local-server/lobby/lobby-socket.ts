import * as v from 'valibot';
import type { WebSocket } from 'ws';
import type { LobbyPush } from '#shared/lobby/lobby-messages';
import { noteChange } from '../accounts/changes';
import { Allowance } from '../frame/allowance';
import { noteFault } from '../frame/fault-log';
import { Refusal } from '../frame/refusal';
import type { Server } from '../frame/server';
import { ID, readShape, text, wholeNumber } from '../frame/shapes';
import { linkRole } from '../roles/presence';
import { ownRole } from '../roles/roles';
import { admitSocket, dropWhenSilent, mustGiveWay, readMessage, SOON } from '../routes/sockets';
import { arrive, stepAway } from './attendance';
import { talkWith } from './chat';
import { lobbyOf, type Player } from './lobby';
import { askAgain } from './parties';
import { answerRequest } from './requests';

const MAX_MESSAGE_CHARS = 32_000;
/** How long it takes at most to notice that a player is away. */
const UNHEARD_MS = 8000;
const MAX_UNREAD_BYTES = 1_000_000;

/** The player's other pages don't hear these, and must load the account again. */
const ACCOUNT_NEWS: ReadonlySet<LobbyPush['t']> = new Set([
  'mail.new',
  'friend.request',
  'friend.changed',
  'relation.request',
  'relation.changed',
]);

const ENVELOPE = v.looseObject({ t: ID, rid: wholeNumber(1) });
const HELLO = v.object({
  t: v.literal('hello'),
  token: text(4096),
  regionId: ID,
  returnsTo: v.optional(v.number()),
});

/**
 * The connection of a player. Invalid messages, too many of them, or a client that stops reading only end
 * this socket.
 */
export function acceptLobbySocket(server: Server, socket: WebSocket): void {
  // Many messages are sent at once when a team starts its voice chat.
  const messages = new Allowance(300, 30);
  let player: Player | undefined;
  dropWhenSilent(socket, { ...SOON, onPing: () => player && send(socket, { t: 'pulse' }) });
  socket.on('message', async (data) => {
    if (socket.readyState !== socket.OPEN) return;
    const message = messages.spend(server.clock.steady())
      ? readMessage(ENVELOPE, String(data), MAX_MESSAGE_CHARS)
      : undefined;
    if (!message) return socket.terminate();
    const { rid } = message;
    try {
      if (player) answerRequest(player, message);
      else player = await welcome(server, socket, readShape(HELLO, message));
      send(socket, { t: 'reply', rid, ok: true });
    } catch (error) {
      const refusal =
        error instanceof Refusal ? error : new Refusal('INTERNAL', { requestId: noteFault('lobby', error) });
      const { code, params } = refusal.toRecord();
      send(socket, { t: 'reply', rid, ok: false, code, params });
      if (!player) socket.close();
    }
  });
}

/** Returns nothing if the player goes on at another device. */
async function welcome(
  server: Server,
  socket: WebSocket,
  { token, regionId, returnsTo }: v.InferOutput<typeof HELLO>,
): Promise<Player | undefined> {
  const line = {
    socket,
    since: 0,
    send(push: LobbyPush) {
      if (ACCOUNT_NEWS.has(push.t)) noteChange(server, caller);
      send(socket, push);
    },
    kick(reason: string) {
      send(socket, { t: 'kicked', reason });
      socket.close();
    },
  };
  const caller = admitSocket(server, socket, { token, sayWhy: line.kick });
  const { accountId, address } = caller;
  const { roleId, name, lastActiveAt } = ownRole({ server, accountId }, regionId);
  const findRival = () => {
    const inUse = lobbyOf(server).players.get(roleId)?.line;
    return inUse?.since === returnsTo ? undefined : inUse?.socket;
  };
  if (returnsTo !== undefined && (await mustGiveWay(socket, findRival))) {
    line.kick('replaced');
    return undefined;
  }
  socket.once('close', linkRole(server, { roleId, regionId, send: line.send }));
  const { clock } = server;
  line.since = clock.steady();
  line.send({ t: 'welcome', roleId, accountId, name, serverTime: line.since, now: clock.now() });
  const player = arrive(lobbyOf(server), { roleId, accountId, address, regionId, line });
  socket.once('close', () => player.line === line && stepAway(player));
  // Messages of the last seconds may have been sent over a connection that was already lost.
  const lastHeardAt = lastActiveAt ? Date.parse(lastActiveAt) - UNHEARD_MS : server.clock.now();
  // A page that only lost its line still shows what is older, or its player has declined it.
  const missedSince = returnsTo === undefined ? 0 : lastHeardAt;
  const whispers = player.lobby.neighbours.whispersTo(roleId);
  for (const missed of [...whispers, ...talkWith(player, missedSince)])
    line.send({ t: 'chat', line: missed });
  askAgain(player, missedSince);
  return player;
}

function send(socket: WebSocket, push: LobbyPush): void {
  if (socket.bufferedAmount > MAX_UNREAD_BYTES) socket.terminate();
  else if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(push));
}
