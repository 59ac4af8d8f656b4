import { onTestFinished } from 'vitest';
import type { ApiClient } from '#app/account/api-client';

/** What becomes of a request, which `send` passes on to the server. */
type Fate = (send: () => Promise<Response>) => Promise<Response>;

const lose = () => Promise.reject(new TypeError('Failed to fetch'));
const FATES = {
  'lose the request': lose,
  'lose the answer': (send) => send().then(lose),
  'send twice': (send) => send().then(send),
} satisfies Record<string, Fate>;

interface Affected {
  /** Part of the address. */
  to?: string;
  method?: string;
  /** Later ones arrive. */
  times?: number;
}

/** Disturbs the client's requests until the returned function is called, or the test ends. */
export function interfere(
  { device }: ApiClient,
  how: keyof typeof FATES | Fate,
  { to = '', method, times = Number.POSITIVE_INFINITY }: Affected = {},
): () => void {
  const { fetch: real } = device;
  const restore = () => void Object.assign(device, { fetch: real });
  const fate = typeof how === 'string' ? FATES[how] : how;
  onTestFinished(restore);
  device.fetch = (url, init) => {
    const send = () => real(url, init);
    const isAffected = url.includes(to) && (!method || method === init.method) && times-- > 0;
    return isAffected ? fate(send) : send();
  };
  return restore;
}
