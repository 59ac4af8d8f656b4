import { type HeapProfiler, Session } from 'node:inspector';

const WARM_UP_ROUNDS = 3000;
const MEASURED_ROUNDS = 600;
const SAMPLE_EVERY_BYTES = 128;

/** Anything below this comes from the measurement itself. */
export const NOTHING_BYTES = 32;

/** Bytes allocated by a round after warming up, as measured by the engine's heap sampler. */
export function allocatedPerRound(round: () => unknown): number {
  for (let i = 0; i < WARM_UP_ROUNDS; i++) round();
  const session = new Session();
  session.connect();
  session.post('HeapProfiler.startSampling', {
    samplingInterval: SAMPLE_EVERY_BYTES,
    includeObjectsCollectedByMajorGC: true,
    includeObjectsCollectedByMinorGC: true,
  });
  for (let i = 0; i < MEASURED_ROUNDS; i++) round();
  let bytes = Number.NaN;
  // The callback runs before `post` returns.
  session.post('HeapProfiler.stopSampling', (error, answer) => {
    if (error) throw error;
    bytes = bytesUnder(answer.profile.head);
  });
  session.disconnect();
  return Math.round(bytes / MEASURED_ROUNDS);
}

function bytesUnder({ selfSize, children }: HeapProfiler.SamplingHeapProfileNode): number {
  return children.reduce((sum, child) => sum + bytesUnder(child), selfSize);
}
