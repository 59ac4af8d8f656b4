import type { JobOrder, JobResult, TerrainJob } from '#client/terrain-jobs';

/** Runs a job in a worker, so that the page can go on loading, or on this thread if that is not possible. */
export async function runTerrainJob<Job extends TerrainJob>(
  job: Job,
  order: JobOrder<Job>,
): Promise<JobResult<Job>> {
  const begun = startedJobs.get(job);
  startedJobs.delete(job);
  if (begun?.order === JSON.stringify(order)) {
    try {
      return (await begun.answer) as JobResult<Job>;
    } catch {
      // The reason may have passed, for example an interruption of the network.
    }
  }
  if (typeof Worker !== 'undefined') {
    try {
      return await askWorker(job, order);
    } catch (error) {
      console.warn('[MapScene] the terrain is made on the page, since its worker failed:', error);
    }
  }
  const { doTerrainJob } = await import('#client/terrain-jobs');
  return doTerrainJob(job, order);
}

/** The newest job of each kind that was started early, until a battle asks for its result. */
const startedJobs = new Map<TerrainJob, { order: string; answer: Promise<unknown> }>();

/** Starts a job before the battle is opened. The battle must later request exactly the same job. */
export function startTerrainJob<Job extends TerrainJob>(job: Job, order: JobOrder<Job>): void {
  const words = JSON.stringify(order);
  if (startedJobs.get(job)?.order === words) return;
  const answer = runTerrainJob(job, order);
  // After an error, the job is done again when its result is needed.
  answer.catch(() => {});
  startedJobs.set(job, { order: words, answer });
}

/**
 * Starts the workers for the first terrain before there are jobs for them. A worker only starts when the
 * page's thread is free, which is rare while a battle loads.
 */
export function startTerrainWorkers(): void {
  try {
    while (idleWorkers.length < JOBS_OF_A_TERRAIN) idleWorkers.push(startWorker());
  } catch {
    // If this fails, the jobs try again and report the error.
  }
}

interface TerrainWorker {
  worker: Worker;
  answer: Promise<unknown>;
}

/** Every battle needs this many. The pictures of effects are only painted once, so they have no worker here. */
const JOBS_OF_A_TERRAIN = 3;
const idleWorkers: TerrainWorker[] = [];

function askWorker<Job extends TerrainJob>(job: Job, order: JobOrder<Job>): Promise<JobResult<Job>> {
  const { worker, answer } = idleWorkers.pop() ?? startWorker();
  worker.postMessage({ job, order });
  return answer as Promise<JobResult<Job>>;
}

/** Each worker does one job and is then terminated. */
function startWorker(): TerrainWorker {
  const worker = new Worker(new URL('../terrain-worker.ts', import.meta.url), { type: 'module' });
  const answer = new Promise((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onmessageerror = reject;
    worker.onerror = (event) => {
      event.preventDefault();
      reject(new Error(event.message));
    };
  });
  const end = () => worker.terminate();
  answer.then(end, end);
  return { worker, answer };
}
