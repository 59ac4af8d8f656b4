import { availableParallelism } from 'node:os';
import { parentPort, type Worker } from 'node:worker_threads';
import { startTsWorker } from '#server/checks/ts-worker';

/** All processor cores, unless MATCH_THREADS sets a lower number. */
const MATCH_THREADS = Number(process.env.MATCH_THREADS) || availableParallelism();

/**
 * Plays matches in parallel and returns the results in the order of the requests. `workerFile` must call
 * `serveMatches`. Each thread plays several matches, because compiling the simulation takes its first ten
 * seconds.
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

/**
 * The worker's side of `playMatches`. A match that has called `showLife` must keep calling it. If it stops, a
 * tick is stuck in an endless loop, and the whole run fails.
 */
export function serveMatches<Request, Result>(
  play: (request: Request, showLife: () => void) => Result,
): void {
  const tell = (message: ThreadMessage<Result>) => parentPort?.postMessage(message);
  parentPort?.on('message', (request: Request) => tell({ result: play(request, () => tell('alive')) }));
}

type ThreadMessage<Result> = 'alive' | { result: Result };

const PATIENCE_MS = 180_000;

function playOne<Result>(worker: Worker, request: unknown): Promise<Result> {
  return new Promise((resolve, reject) => {
    let alarm: NodeJS.Timeout | undefined;
    const giveUp = (cause: unknown) =>
      reject(new Error(`no result for ${JSON.stringify(request)}`, { cause }));
    const hear = (message: ThreadMessage<Result>) => {
      clearTimeout(alarm);
      if (message === 'alive') {
        alarm = setTimeout(giveUp, PATIENCE_MS, 'a tick does not end');
        return;
      }
      worker.off('message', hear).off('error', giveUp);
      resolve(message.result);
    };
    worker.on('message', hear).on('error', giveUp);
    worker.postMessage(request);
  });
}
