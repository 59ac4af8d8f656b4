import { Worker } from 'node:worker_threads';

/** A worker thread that runs a TypeScript file. */
export function startTsWorker(file: URL): Worker {
  return new Worker(new URL('./ts-thread.mjs', import.meta.url), { workerData: file.href });
}
