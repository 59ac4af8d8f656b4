import { isApiError } from '../api-error';

/** Whoever pays for the same thing this long after the connection has returned wants another one. */
const RETRY_MS = 60_000;

/**
 * Payments and claims whose reply was lost with the connection. They keep their id when they are made again, at the
 * latest soon after the connection has returned, so that the server settles them only once.
 */
export class LostReplies {
  private readonly lost = new Map<string, { requestId: string; answeredAt?: number }>();

  /** `onLoss` is called when nobody here knows whether a payment was made. */
  constructor(private readonly onLoss: () => void) {}

  /** Called with every answer of the server, because the first one shows that the connection has returned. */
  noteAnswer(): void {
    for (const lost of this.lost.values()) lost.answeredAt ??= Date.now();
  }

  /** Gives the request an id, or that of the lost one if this is made again in time. */
  async settle<Reply>(
    path: string,
    body: object | undefined,
    request: (body: object) => Promise<Reply>,
  ): Promise<Reply> {
    const key = JSON.stringify([path, body]);
    const lost = this.lost.get(key);
    const isOver = lost?.answeredAt !== undefined && Date.now() - lost.answeredAt >= RETRY_MS;
    const requestId = lost && !isOver ? lost.requestId : drawRequestId();
    this.lost.delete(key);
    try {
      return await request({ ...body, requestId });
    } catch (error) {
      if (isLost(error)) {
        this.lost.set(key, { requestId });
        this.onLoss();
      }
      throw error;
    }
  }
}

/** Sends a request again at once if its reply is lost. */
export function repeatIfLost<Reply>(send: () => Promise<Reply>): Promise<Reply> {
  return send().catch((error) => (isLost(error) ? send() : Promise.reject(error)));
}

/** A reply that ends halfway is an internal error. */
export function isLost(error: unknown): boolean {
  return isApiError(error, 'SERVICE_UNAVAILABLE') || isApiError(error, 'INTERNAL');
}

export function drawRequestId(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('');
}
