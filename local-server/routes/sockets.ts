import type { Server as HttpServer } from 'node:http';
import * as v from 'valibot';
import { type WebSocket, WebSocketServer } from 'ws';
import { authenticate, onSessionEnd, type SessionEndReason } from '../accounts/sessions';
import type { Asker } from '../frame/allowance';
import type { Server } from '../frame/server';
import type { Caller, Subject } from '../frame/subject';

const MAX_MESSAGE_BYTES = 256 * 1024;
const ADMISSION_MS = 10_000;
const LIFE_SIGN_MS = 20_000;
/** How long a device may take to show that it is still there. Clients wait longer than this for a welcome. */
const ANSWER_MS = 3000;
/** For sockets of players on whom others depend, who should soon learn of a lost connection. */
export const SOON = { everyMs: 2000, missable: 2 };

const arrivals = new WeakMap<WebSocket, { address: string; deadline: NodeJS.Timeout }>();

/** Reads a message of a socket. Returns undefined if it is too long or invalid. */
export function readMessage<Shape extends v.GenericSchema>(
  shape: Shape,
  text: string,
  maxChars: number,
): v.InferOutput<Shape> | undefined {
  try {
    return text.length > maxChars ? undefined : v.parse(shape, JSON.parse(text));
  } catch {
    return undefined;
  }
}

/** Passes each socket to the subject responsible for its path. Returns a function that closes all sockets. */
export function attachSockets(http: HttpServer, server: Server, subjects: readonly Subject[]) {
  const owners = new Map(subjects.flatMap((subject) => Object.entries(subject.sockets ?? {})));
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_MESSAGE_BYTES });
  http.on('upgrade', (request, stream, head) => {
    const accept = owners.get(request.url?.split('?')[0] ?? '');
    if (!accept) return void stream.destroy();
    sockets.handleUpgrade(request, stream, head, (socket) => {
      const deadline = setTimeout(() => socket.terminate(), ADMISSION_MS);
      arrivals.set(socket, { address: request.socket.remoteAddress ?? '', deadline });
      socket.on('close', () => clearTimeout(deadline));
      socket.on('error', () => socket.terminate());
      accept(server, socket);
    });
  });
  return () =>
    new Promise<void>((resolve) => {
      for (const socket of sockets.clients) socket.terminate();
      sockets.close(() => resolve());
    });
}

/**
 * Checks the token in a socket's first message, or throws a `Refusal`. If the session ends later, `sayWhy`
 * informs the client, and the socket is closed.
 */
export function admitSocket(
  server: Server,
  socket: WebSocket,
  { token, sayWhy }: { token: string; sayWhy: (reason: SessionEndReason) => void },
): Asker & Caller {
  const caller = authenticate(server, token);
  const { address, deadline } = arrivals.get(socket)!;
  clearTimeout(deadline);
  const stopListening = onSessionEnd(server, caller.sessionId, (reason) => {
    sayWhy(reason);
    socket.close();
  });
  socket.once('close', stopListening);
  return { server, address, ...caller };
}

/**
 * Whether a page that has reconnected by itself must give way, because its player now uses another one, whose socket
 * `findRival` returns. That one has to answer first, since its device may just have been put to sleep.
 */
export async function mustGiveWay(
  socket: WebSocket,
  findRival: () => WebSocket | undefined,
): Promise<boolean> {
  const rival = findRival();
  if (rival) await dropUnlessAnswered(rival);
  return findRival() !== undefined || socket.readyState !== socket.OPEN;
}

async function dropUnlessAnswered(socket: WebSocket): Promise<void> {
  const deadline = setTimeout(() => socket.terminate(), ANSWER_MS);
  await new Promise((resolve) => {
    socket.once('pong', resolve).once('close', resolve);
    socket.ping();
  });
  clearTimeout(deadline);
}

/**
 * Uses the socket's own pings, which browsers answer even if the page's timers are suspended. `missable` of
 * them may stay unanswered in a row.
 */
export function dropWhenSilent(
  socket: WebSocket,
  { everyMs = LIFE_SIGN_MS, missable = 0, onPing = () => {} } = {},
): void {
  let unanswered = 0;
  const timer = setInterval(() => {
    if (unanswered > missable) return socket.terminate();
    unanswered++;
    socket.ping();
    onPing();
  }, everyMs);
  socket.on('pong', () => {
    unanswered = 0;
  });
  socket.once('close', () => clearInterval(timer));
}
