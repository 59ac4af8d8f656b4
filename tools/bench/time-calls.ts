import { performance } from 'node:perf_hooks';

/** Wraps a method of an object so that it reports the milliseconds of each call. */
export function timeCalls<Name extends string>(
  owner: Record<Name, (...args: never[]) => unknown>,
  name: Name,
  onCall: (ms: number) => void,
): void {
  const method = owner[name];
  owner[name] = (...args) => {
    const startedAt = performance.now();
    const result = method.apply(owner, args);
    onCall(performance.now() - startedAt);
    return result;
  };
}
