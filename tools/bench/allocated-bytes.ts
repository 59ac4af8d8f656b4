import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc') as () => void;

/** So few that no collection comes between, which would hide what they leave. */
const MEASURED_ROUNDS = 100;

/** Bytes that a round leaves on the heap once it has run for a while. The measuring itself costs some 50. */
export function allocatedPerRound(round: () => void): number {
  for (let i = 0; i < 1000; i++) round();
  collectGarbage();
  const before = process.memoryUsage().heapUsed;
  for (let i = 0; i < MEASURED_ROUNDS; i++) round();
  return Math.max(0, Math.round((process.memoryUsage().heapUsed - before) / MEASURED_ROUNDS));
}
