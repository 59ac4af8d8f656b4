import { performance } from 'node:perf_hooks';

/** Replaces a method of one object by one that tells how many milliseconds each call takes. */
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
