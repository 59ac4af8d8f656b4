/*
 * Spreads match requests over a few worker threads that draw from one queue, so a thread with
 * short matches takes on more of them. Each thread plays one match at a time.
 */
import type { Worker } from 'node:worker_threads';
import { startTsWorker } from '../ts-worker';
import type { MatchReport, MatchRequest } from './watched-match';

/** Others need the machine, too. */
const MOST_WORKERS = 4;

/** Plays the matches side by side; the reports come in the order of the requests. */
export async function playMatches(requests: readonly MatchRequest[]): Promise<MatchReport[]> {
  const reports: MatchReport[] = [];
  const waiting = requests.map((request, index) => ({ request, index }));
  const workers = Array.from({ length: Math.min(MOST_WORKERS, requests.length) }, async () => {
    const worker = startTsWorker(new URL('./worker.ts', import.meta.url));
    // No two loops can get the same request, because shift runs without an await in between.
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      reports[next.index] = await playOne(worker, next.request);
    }
    await worker.terminate();
  });
  await Promise.all(workers);
  return reports;
}

function playOne(worker: Worker, request: MatchRequest): Promise<MatchReport> {
  return new Promise((resolve, reject) => {
    worker.once('error', reject);
    worker.once('message', (report: MatchReport) => {
      // Otherwise every match played would leave one more error listener on the reused worker.
      worker.off('error', reject);
      resolve(report);
    });
    worker.postMessage(request);
  });
}
