import type { JobOrder, JobResult, TerrainJob } from '#client/map/procedural/terrain-jobs';

/** On a thread of its own, so that the page goes on loading; on this one where no worker can do it. */
export async function runTerrainJob<Job extends TerrainJob>(
  job: Job,
  order: JobOrder<Job>,
): Promise<JobResult<Job>> {
  if (typeof Worker !== 'undefined') {
    try {
      return await askWorker(job, order);
    } catch (error) {
      console.warn('[MapScene] the terrain is made on the page, since its worker failed:', error);
    }
  }
  const { doTerrainJob } = await import('#client/map/procedural/terrain-jobs');
  return doTerrainJob(job, order);
}

function askWorker<Job extends TerrainJob>(job: Job, order: JobOrder<Job>): Promise<JobResult<Job>> {
  const worker = new Worker(new URL('./terrain-worker.ts', import.meta.url), { type: 'module' });
  return new Promise<JobResult<Job>>((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onmessageerror = reject;
    worker.onerror = (event) => {
      event.preventDefault();
      reject(new Error(event.message));
    };
    worker.postMessage({ job, order });
  }).finally(() => worker.terminate());
}
