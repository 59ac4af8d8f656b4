import type { JobOrder, JobResult, TerrainJob } from '#client/map/procedural/terrain-jobs';

/** On a thread of its own, so that the page goes on loading; on this one where no worker can do it. */
export async function runTerrainJob<Job extends TerrainJob>(
  job: Job,
  order: JobOrder<Job>,
): Promise<JobResult<Job>> {
  const begun = begunJobs.get(job);
  begunJobs.delete(job);
  if (begun?.order === JSON.stringify(order)) return begun.answer as Promise<JobResult<Job>>;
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

/** The newest of each kind, until a battle asks for it. */
const begunJobs = new Map<TerrainJob, { order: string; answer: Promise<unknown> }>();

/** Does a job before the battle that will give this very order has been opened. */
export function beginTerrainJob<Job extends TerrainJob>(job: Job, order: JobOrder<Job>): void {
  const words = JSON.stringify(order);
  if (begunJobs.get(job)?.order === words) return;
  const answer = runTerrainJob(job, order);
  // Whoever asks for it will hear of it.
  answer.catch(() => {});
  begunJobs.set(job, { order: words, answer });
}

/**
 * Starts the workers of the first terrain ahead of their jobs. A worker begins only when the page's thread has a turn
 * to spare, and while a battle loads it has few.
 */
export function readyTerrainWorkers(): void {
  try {
    while (standingBy.length < JOBS_OF_A_TERRAIN) standingBy.push(startWorker());
  } catch {
    // The jobs will try again, and tell.
  }
}

interface Hand {
  worker: Worker;
  answer: Promise<unknown>;
}

const JOBS_OF_A_TERRAIN = 3;
const standingBy: Hand[] = [];

function askWorker<Job extends TerrainJob>(job: Job, order: JobOrder<Job>): Promise<JobResult<Job>> {
  const { worker, answer } = standingBy.pop() ?? startWorker();
  worker.postMessage({ job, order });
  return answer as Promise<JobResult<Job>>;
}

/** Each does one job, and is gone. */
function startWorker(): Hand {
  const worker = new Worker(new URL('./terrain-worker.ts', import.meta.url), { type: 'module' });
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
