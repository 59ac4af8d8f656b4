import { availableParallelism } from 'node:os';
import { parentPort, type Worker } from 'node:worker_threads';
import { startTsWorker } from './ts-worker';

/** Every core, unless MATCH_THREADS asks to leave some to others. */
export const MATCH_THREADS = Number(process.env.MATCH_THREADS) || availableParallelism();

/**
 * Plays matches side by side; the results come in the order of the requests. `workerFile` calls `serveMatches`.
 * A thread plays one match after the other, for its first ten seconds go into compiling the simulation.
 */
export async function playMatches<Request, Result>(
  workerFile: URL,
  requests: readonly Request[],
  onResult?: (result: Result, request: Request) => void,
): Promise<Result[]> {
  const results: Result[] = [];
  const waiting = [...requests.entries()];
  const playOn = async (): Promise<void> => {
    const worker = startTsWorker(workerFile);
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [index, request] = next;
      const result = await playOne<Result>(worker, request);
      results[index] = result;
      onResult?.(result, request);
    }
    await worker.terminate();
  };
  await Promise.all(Array.from({ length: Math.min(MATCH_THREADS, requests.length) }, playOn));
  return results;
}

/** The thread's half of `playMatches`. */
export function serveMatches<Request, Result>(play: (request: Request) => Result): void {
  parentPort?.on('message', (request: Request) => parentPort?.postMessage(play(request)));
}

function playOne<Result>(worker: Worker, request: unknown): Promise<Result> {
  return new Promise((resolve, reject) => {
    worker.once('error', reject);
    worker.once('message', (result: Result) => {
      worker.off('error', reject);
      resolve(result);
    });
    worker.postMessage(request);
  });
}
