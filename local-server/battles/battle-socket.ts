/*
 * Leads a battle socket from its first message to a place in a match. The first message has to be
 * a hello, which is checked and turned into a player or a spectator; later messages go to that
 * attendant, and closing the socket makes it leave. A refused client is told the reason before its
 * line ends, whereas unreadable or excessive messages cut the socket off at once.
 */
import type { WebSocket } from 'ws';
import type { HelloMessage } from '#shared/transport/battle-messages';
import { HELLO_VERSION } from '#shared/wire/wire-enums';
import { Allowance } from '../frame/allowance';
import { noteFault } from '../frame/fault-log';
import { Refusal } from '../frame/refusal';
import type { Server } from '../frame/server';
import { findMatch, roleInMatch } from '../matches/history';
import { admitSocket, dropWhenSilent, mustGiveWay, SOON } from '../routes/sockets';
import { arenaOf, overInfoOf } from './arena';
import { Line } from './line';
import { Player } from './player';
import { Spectator } from './spectator';
import { decodeClientMessage, type Received } from './wire';

const MAX_MESSAGE_BYTES = 8192;
const MAX_SPECTATORS = 50;

/** The player or spectator connected to a socket. */
export interface Attendant {
  arrive(hello: HelloMessage): void;
  hear(message: Received): void;
  leave(): void;
}

/** Invalid messages, too many of them, or a client that stops reading only end this socket. */
export function acceptBattleSocket(server: Server, socket: WebSocket): void {
  const line = new Line(socket);
  // Allows for several seconds of orders that arrive at once after a connection was interrupted.
  const messages = new Allowance(600, 120);
  // Stays undefined until a hello has been admitted, which is also how the order of messages is
  // checked.
  let attendant: Attendant | undefined;
  dropWhenSilent(socket, SOON);
  socket.once('close', () => attendant?.leave());
  socket.on('message', async (data: Buffer) => {
    // Messages that were already on their way can still arrive while the socket is closing.
    if (socket.readyState !== socket.OPEN) return;
    const message = messages.spend(server.clock.steady()) ? read(data) : undefined;
    // Refuses both a ping before the hello (false !== true) and a second hello (true !== false).
    if (!message || (message.t === 'hello') !== (attendant === undefined)) return socket.terminate();
    try {
      if (message.t === 'hello') {
        const sayWhy = (code: string) => line.send({ t: 'error', code, message: code });
        const { hello } = message;
        const { accountId } = admitSocket(server, socket, { token: hello.token, sayWhy });
        // Looks the seat up at each call, because its connection can change during the wait. If
        // the epoch is still the one to which the client returns, the open line is its own former
        // one and no rival.
        const findRival = () => {
          const seat = arenaOf(server).battles.get(hello.matchId)?.seatOf(accountId);
          return seat?.epoch === hello.returnsTo ? undefined : seat?.line?.socket;
        };
        if (hello.returnsTo !== undefined && (await mustGiveWay(socket, findRival)))
          return line.turnAway('replaced');
        attendant = admit(server, line, { ...hello, accountId });
        attendant?.arrive(hello);
      } else {
        if (message.t === 'ping')
          line.send({ t: 'pong', clientTimeMs: message.clientTimeMs, serverTimeMs: server.clock.steady() });
        attendant?.hear(message);
      }
    } catch (error) {
      if (error instanceof Refusal) line.send({ t: 'error', code: 'auth_failed', message: '登录状态已失效' });
      else noteFault('battle', error);
      socket.close();
    }
  });
}

/** Returns nothing if the client has been refused and informed of the reason. */
function admit(
  server: Server,
  line: Line,
  hello: HelloMessage & { accountId: string },
): Attendant | undefined {
  const { version, matchId, accountId, spectate } = hello;
  const battle = arenaOf(server).battles.get(matchId);
  const seat = battle?.over ? undefined : battle?.seatOf(accountId);
  // Looked up in the history, so that a player who missed the end gets the result even when the
  // match has left the arena.
  const missedEnd = !spectate && roleInMatch({ server, accountId }, matchId) && findMatch(server, matchId);
  if (version !== HELLO_VERSION) line.turnAway('version_mismatch');
  else if (missedEnd) line.end({ t: 'over', over: overInfoOf(missedEnd) });
  else if (!battle || (!spectate && !seat)) line.turnAway('not_in_match');
  else if (seat && spectate) line.turnAway('spectate_forbidden');
  else if (seat) return new Player(server, battle, seat, line);
  else {
    // Nobody needs two places.
    for (const former of battle.spectators) if (former.accountId === accountId) former.replace();
    if (battle.spectators.size < MAX_SPECTATORS) return new Spectator(server, battle, line, accountId);
    line.turnAway('spectators_full');
  }
  return undefined;
}

/**
 * The size is checked before decoding. Undefined makes the caller cut the socket off.
 */
function read(bytes: Buffer): Received | undefined {
  try {
    return bytes.length > MAX_MESSAGE_BYTES ? undefined : decodeClientMessage(bytes);
  } catch {
    return undefined;
  }
}
