import { doTerrainJob, type JobOrder, type TerrainJob } from '#client/terrain-jobs';

/** Entry point of the worker that runs one terrain job. */

self.onmessage = ({ data }: MessageEvent<{ job: TerrainJob; order: JobOrder<TerrainJob> }>) => {
  const result = doTerrainJob(data.job, data.order);
  self.postMessage(result, { transfer: [...new Set(buffersOf(result))] });
};

/** These buffers are transferred instead of copied. */
function buffersOf(value: unknown): ArrayBufferLike[] {
  if (ArrayBuffer.isView(value)) return [value.buffer];
  return value && typeof value === 'object' ? Object.values(value).flatMap(buffersOf) : [];
}
