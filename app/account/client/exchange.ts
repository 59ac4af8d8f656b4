import { inTime } from '#client/platform/patience';
import { API_BASE_PATH } from '#shared/account-api/operation';
import type { MessageParams } from '#shared/text/message-format';
import { pageWakeSource } from '#shared/transport/wake-events';
import { i18n } from '#ui/language/i18n';
import { ApiError } from '../api-error';
import type { Device } from './device';

export interface Outgoing {
  method: string;
  /** Path and query, relative to the base path. */
  path: string;
  body?: object;
  accessToken?: string;
  timeoutMs?: number;
  /** The server may receive it twice. By default, so may what only reads, and what it settles once for each id. */
  isRepeatable?: boolean;
}

/** Fields that every reply may contain. */
export interface Envelope {
  ok?: boolean;
  code?: number;
  error?: string;
  params?: MessageParams;
  reason?: string;
}

/** An answer that takes longer is asked for again. */
const LATE_MS = 5000;
/** For a slow line that sends a long request, and for the server that checks it. */
export const MS_PER_KILOBYTE = 100;

export async function send(
  device: Device,
  {
    method,
    path,
    body,
    accessToken,
    timeoutMs,
    isRepeatable = method === 'GET' || Object.hasOwn(body ?? {}, 'requestId'),
  }: Outgoing,
): Promise<Response> {
  const headers: Record<string, string> = { 'accept-language': i18n.getLocale() };
  if (body) headers['content-type'] = 'application/json';
  if (accessToken) headers.authorization = `Bearer ${accessToken}`;
  const signal = timeoutMs ? AbortSignal.timeout(timeoutMs) : undefined;
  const content = body && JSON.stringify(body);
  const lateMs = LATE_MS + MS_PER_KILOBYTE * Math.floor((content?.length ?? 0) / 1024);
  const ask = (signal?: AbortSignal) =>
    device.fetch(device.origin + API_BASE_PATH + path, {
      // Otherwise browsers hold back a second request for the same address until the first one is answered.
      cache: 'no-store',
      method,
      headers,
      body: content,
      signal,
    });
  try {
    return await (isRepeatable ? repeatIfLate(ask, lateMs, signal) : ask(signal));
  } catch {
    throw ApiError.named('SERVICE_UNAVAILABLE', 0);
  }
}

type Ask = (signal?: AbortSignal) => Promise<Response>;

/**
 * Asks again if the answer is lost or late, at most twice. Browsers keep six connections to a server, so a few that
 * hang would hold back everything else: the first one is closed with the second repetition, not before, because a slow
 * line may still answer it. Once one has answered, the others are closed.
 */
async function repeatIfLate(ask: Ask, lateMs: number, end?: AbortSignal): Promise<Response> {
  const connections: AbortController[] = [];
  const open = async () => {
    const connection = new AbortController();
    connections.push(connection);
    end?.addEventListener('abort', () => connection.abort());
    const response = await ask(connection.signal);
    // Another one has answered in the same moment.
    connection.signal.throwIfAborted();
    for (const other of connections) if (other !== connection) other.abort();
    return response;
  };
  const first = open();
  // The answer may be lost with the former network.
  let stopWakeEvents = () => {};
  const networkBack = new Promise<never>((_, reject) => {
    stopWakeEvents = pageWakeSource.subscribe(reject);
  });
  const mustRepeat = await isLate(Promise.race([first, networkBack]), lateMs, end);
  stopWakeEvents();
  if (!mustRepeat) return first;
  const either = Promise.any([first, open()]);
  if (!(await isLate(either, lateMs, end))) return either;
  connections[0]?.abort();
  return Promise.any([either, open()]);
}

/** Also true if the request has failed, unless the time for all of them is over. */
function isLate(answer: Promise<Response>, lateMs: number, end?: AbortSignal): Promise<boolean> {
  return inTime(answer, lateMs).then(
    () => false,
    () => !end?.aborted,
  );
}

/** Returns undefined if the body is not a JSON object. */
export async function readEnvelope(response: Response): Promise<Envelope | undefined> {
  const body: unknown = await response.json().catch(() => undefined);
  return typeof body === 'object' && body !== null ? body : undefined;
}

/** The result of a call or its error. A refusal with a reason but no code counts as a result. */
export function resultOf(response: Response, body: Envelope | undefined): Envelope {
  const { status } = response;
  if (body?.ok === false && body.code !== undefined)
    throw new ApiError(body.code, body.error ?? '', body.params, status);
  if (body?.ok === false && body.reason !== undefined) return body;
  if (status >= 502 && status <= 504) throw ApiError.named('SERVICE_UNAVAILABLE', status);
  if (response.ok && body && body.ok !== false) return body;
  throw ApiError.named('INTERNAL', status, { requestId: response.headers.get('x-request-id') ?? '' });
}
