import type { AnyOperation } from './operation';

export interface AddressedRequest {
  method: 'GET' | 'POST';
  /** Relative to the base path, including the query. */
  path: string;
  /** Only for requests that change something. */
  body?: object;
}

/** Puts each field of a request where its operation carries it: in the path, the query or the body. */
export function address({ verb, path }: AnyOperation, request: object): AddressedRequest {
  const fields = new Map(Object.entries(request).filter(([, value]) => value !== undefined));
  const filled = path.replace(/:(\w+)/g, (_, name) => {
    const value = fields.get(name);
    fields.delete(name);
    return encodeURIComponent(value);
  });
  if (verb === 'POST') return { method: verb, path: filled, body: Object.fromEntries(fields) };
  const query = [...fields]
    .filter(([, value]) => value !== null)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
  return { method: verb, path: query ? `${filled}?${query}` : filled };
}
