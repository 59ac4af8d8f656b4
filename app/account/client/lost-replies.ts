import { isApiError } from '../api-error';

/**
 * Payments whose reply was lost with the connection. They keep their id when they are made again, so that the
 * server settles them only once.
 */
export class LostReplies {
  private readonly requestIds = new Map<string, string>();

  /** Repeats a request at once if its reply is lost, and continues it if it is made again later. */
  async settle<Reply>(
    path: string,
    body: object | undefined,
    request: (body: object) => Promise<Reply>,
  ): Promise<Reply> {
    const key = JSON.stringify([path, body]);
    const requestId = this.requestIds.get(key) ?? drawRequestId();
    this.requestIds.delete(key);
    const send = () => request({ ...body, requestId });
    try {
      return await send().catch((error) => (isLost(error) ? send() : Promise.reject(error)));
    } catch (error) {
      if (isLost(error)) this.requestIds.set(key, requestId);
      throw error;
    }
  }
}

/** A reply that ends halfway is an internal error. */
const isLost = (error: unknown) => isApiError(error, 'SERVICE_UNAVAILABLE') || isApiError(error, 'INTERNAL');

export function drawRequestId(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('');
}
