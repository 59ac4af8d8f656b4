import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc') as () => void;

/** Bytes that a round leaves on the heap once it has run for a while. The measuring itself costs a few. */
export function allocatedPerRound(round: () => void, rounds = 1000): number {
  for (let i = 0; i < rounds; i++) round();
  collectGarbage();
  const before = process.memoryUsage().heapUsed;
  for (let i = 0; i < rounds; i++) round();
  return Math.max(0, Math.round((process.memoryUsage().heapUsed - before) / rounds));
}
