import { address } from '#shared/account-api/address';
import type { AnyOperation, MethodsOf } from '#shared/account-api/operation';
import { isRecord } from '#shared/text/outside-values';

/** A request to the account server, to be sent by the native app. */
export interface AdventureHttpRequest {
  /** Starts at 1 and increases with every request, also from one session to the next. */
  id: number;
  /** Relative to the server's base path, without a leading slash. */
  path: string;
  /** Absent for requests that only read. */
  body?: unknown;
}

type ReplyEnvelope = Readonly<Record<string, unknown>>;

interface QueuedRequest extends AdventureHttpRequest {
  resolve(envelope: ReplyEnvelope): void;
  reject(error: RelayError): void;
}

/** Why a request failed. The name is empty if the reply has none. */
class RelayError extends Error {
  constructor(
    message: string,
    readonly errorName: string,
  ) {
    super(message);
  }
}

const PATIENCE_SEC = 30;
/** It is unknown whether the server has executed the request. The page's account client uses the same name. */
const noAnswer = () => new RelayError('未收到响应', 'SERVICE_UNAVAILABLE');
/** For these requests, a refusal is a valid reply. */
const COOP_PATH = 'world/coop/';

/** Not reset for a new session, so that a late reply to the previous one never answers its requests. */
let lastId = 0;

/**
 * Handles requests to the server one at a time: a frame contains the request, and a later call its reply.
 */
export class RequestRelay {
  private readonly requests: QueuedRequest[] = [];
  private active: QueuedRequest | undefined;
  private waitedSec = 0;

  http(path: string, body?: unknown): Promise<ReplyEnvelope> {
    return new Promise((resolve, reject) => {
      this.requests.push({ id: ++lastId, path, body, resolve, reject });
    });
  }

  /** Provides the same methods as the page's account client. */
  methodsOf<Table extends Record<string, AnyOperation>>(operations: Table): MethodsOf<Table> {
    const methods = Object.entries(operations).map(([name, operation]) => [
      name,
      (...args: never) => {
        const { path, body } = address(operation, operation.pack(...args));
        return this.http(path.slice(1), body);
      },
    ]);
    return Object.fromEntries(methods);
  }

  /** Returns the next request once the previous one has been answered. */
  request(): AdventureHttpRequest | undefined {
    if (this.active) return undefined;
    this.active = this.requests.shift();
    this.waitedSec = 0;
    return this.active && { id: this.active.id, path: this.active.path, body: this.active.body };
  }

  /** Replies to other requests than the current one are too late and ignored. */
  response(id: number, text: string): void {
    const { active } = this;
    if (active?.id !== id) return;
    this.active = undefined;
    const envelope = parse(text);
    if (!envelope) active.reject(noAnswer());
    else if (envelope.ok === true || isCoopRefusal(active.path, envelope)) active.resolve(envelope);
    else active.reject(errorOf(envelope));
  }

  /** If an app never replies, the request fails after a while. */
  step(dtSec: number): void {
    this.waitedSec += dtSec;
    if (!this.active || this.waitedSec < PATIENCE_SEC) return;
    this.active.reject(noAnswer());
    this.active = undefined;
  }
}

function parse(text: string): ReplyEnvelope | undefined {
  try {
    const reply: unknown = JSON.parse(text);
    return isRecord(reply) ? reply : {};
  } catch {
    return undefined;
  }
}

function isCoopRefusal(path: string, { ok, reason }: ReplyEnvelope): boolean {
  return ok === false && Boolean(reason) && path.startsWith(COOP_PATH);
}

function errorOf({ errorName, name, error }: ReplyEnvelope): RelayError {
  const known = [errorName, name, error].find((one) => typeof one === 'string' && one !== '');
  return typeof known === 'string' ? new RelayError(known, known) : new RelayError('请求未确认', '');
}
