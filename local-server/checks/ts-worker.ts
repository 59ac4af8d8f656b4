import { Worker } from 'node:worker_threads';

/** A worker thread that runs a TypeScript file: it can read one only after the loader is registered there. */
export function startTsWorker(file: URL, workerData?: unknown): Worker {
  const start = `
    import('tsx/esm/api').then(({ register }) => {
      register();
      return import(${JSON.stringify(file.href)});
    });
  `;
  return new Worker(start, { eval: true, workerData });
}
