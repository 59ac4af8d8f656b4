import type { IncomingMessage } from 'node:http';
import type { HttpBindings } from '@hono/node-server';
import type { Context, Hono } from 'hono';
import { type Access, type AnyOperation, API_BASE_PATH } from '#shared/account-api/operation';
import { WORLD_OPERATIONS } from '#shared/account-api/world';
import { noteChange } from '../accounts/changes';
import { authenticate } from '../accounts/sessions';
import { askForWork } from '../frame/allowance';
import { noteFault } from '../frame/fault-log';
import { type Language, Refusal, refuse } from '../frame/refusal';
import { awaitTurn } from '../frame/request-turns';
import type { Server } from '../frame/server';
import { fromAddress, readShape } from '../frame/shapes';
import type { Caller, Handler } from '../frame/subject';
import { settleOnce } from '../wallet/settled-requests';

/** Longer requests take so much time that each player may only send some of them. */
const SHORT_KILOBYTES = 32;
/** The lists and records of real saves and recordings are longer than this on average, brackets included. */
const SHORTEST_LISTS = 8;
/** The open world saves all the time what no other page shows. */
const FREQUENT = WORLD_OPERATIONS.worldSave.path;

/**
 * Creates the route of an operation: identifies the caller, reads and checks the request and answers it in
 * one transaction.
 */
export function routeOperation(
  app: Hono,
  server: Server,
  { operation, handler }: { operation: AnyOperation; handler: Handler<object, object, Access> },
): void {
  app.on(operation.verb, API_BASE_PATH + operation.path, async (context) => {
    const { incoming } = context.env as HttpBindings;
    const address = addressOf(context);
    const identify = () => callerOf(server, context, operation.access);
    // Nothing that strangers send is read before this.
    identify();
    const bytes = operation.verb === 'POST' ? await readBody(incoming, operation.maxKilobytes) : undefined;
    if (bytes) await awaitTurn(server, address);
    // The session may have ended while the body arrived.
    const caller = identify();
    const kilobytes = Math.ceil((bytes?.length ?? 0) / 1024);
    if (caller && kilobytes > SHORT_KILOBYTES)
      askForWork({ server, address, ...caller }, 'kilobytes', kilobytes);
    const body = bytes && parseBody(incoming, bytes);
    const addressed = fromAddress(handler.shape, {
      ...(!body && context.req.query()),
      ...context.req.param(),
    });
    const request = readShape(handler.shape, Object.assign(body ?? {}, addressed));
    const call = { server, language: languageOf(context), address, ...caller };
    const answer = () => handler.answer(call, request);
    // Whoever signs in with a code has no account yet, and nobody without that code may get the same answer.
    const owner = caller ?? { accountId: JSON.stringify(request) };
    const reply = await server.db.transaction(() =>
      operation.isSettledOnce
        ? settleOnce({ server, ...owner, isDaily: operation.isDaily }, body?.requestId, () => answer() ?? {})
        : answer(),
    );
    if (caller && operation.verb === 'POST' && operation.path !== FREQUENT) noteChange(server, caller);
    return context.json({ ok: true, ...reply }, 200, { 'cache-control': 'no-store' });
  });
}

export function addressOf(context: Context): string {
  return (context.env as HttpBindings).incoming.socket.remoteAddress ?? '';
}

/** Returns the owner of the request's access token. */
export function callerOf(server: Server, context: Context, access: Access): Caller | undefined {
  if (access === 'open' || access === 'sign-in') return undefined;
  const token = context.req.header('authorization')?.match(/^Bearer (.+)$/i)?.[1];
  if (token) return authenticate(server, token);
  return access === 'optional' ? undefined : refuse('AUTH_REQUIRED');
}

/**
 * Returns the error record for the caller. Unexpected errors are logged, and the caller only receives a
 * request id.
 */
export function answerFailure(error: unknown, context: Context): Response {
  if (error instanceof Refusal) {
    return Response.json(error.toRecord(languageOf(context)), { status: error.status });
  }
  const requestId = noteFault(`${context.req.method} ${context.req.path}`, error);
  const record = new Refusal('INTERNAL', { requestId }).toRecord();
  return Response.json(record, { status: 500, headers: { 'x-request-id': requestId } });
}

function languageOf(context: Context): Language {
  return context.req.header('accept-language')?.startsWith('en') ? 'en' : 'zh';
}

function parseBody(incoming: IncomingMessage, bytes: Buffer): { requestId?: unknown } {
  if (bytes.length === 0) return {};
  // Browsers let other websites send plain text without permission, but not JSON.
  if (!incoming.headers['content-type']?.startsWith('application/json')) refuse('BAD_REQUEST');
  if (bytes.length > SHORT_KILOBYTES * 1024 && isMostlyBrackets(bytes)) refuse('BAD_REQUEST');
  let body: unknown;
  try {
    body = JSON.parse(bytes.toString());
  } catch {
    refuse('BAD_REQUEST');
  }
  return typeof body === 'object' && body !== null && !Array.isArray(body) ? body : refuse('BAD_REQUEST');
}

/** Many empty or nested lists take ten times as long to read as anything that the game sends. */
function isMostlyBrackets(bytes: Buffer): boolean {
  let opened = 0;
  for (const byte of bytes) if (byte === 0x5b || byte === 0x7b) opened++;
  return opened > bytes.length / SHORTEST_LISTS;
}

function readBody(incoming: IncomingMessage, maxKilobytes: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = [];
    let size = 0;
    incoming.on('data', (chunk: Buffer) => {
      size += chunk.length;
      if (size <= maxKilobytes * 1024) chunks.push(chunk);
      else reject(new Refusal('PAYLOAD_TOO_LARGE'));
    });
    incoming.on('end', () => resolve(Buffer.concat(chunks)));
    incoming.on('error', () => reject(new Refusal('BAD_REQUEST')));
  });
}
