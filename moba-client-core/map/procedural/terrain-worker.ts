import { doTerrainJob, type JobOrder, type TerrainJob } from '#client/map/procedural/terrain-jobs';

/** Entry point of a worker that does one job of the terrain. */

self.onmessage = ({ data }: MessageEvent<{ job: TerrainJob; order: JobOrder<TerrainJob> }>) => {
  const result = doTerrainJob(data.job, data.order);
  self.postMessage(result, { transfer: [...new Set(buffersOf(result))] });
};

/** Handed over instead of copied. */
function buffersOf(value: unknown): ArrayBufferLike[] {
  if (ArrayBuffer.isView(value)) return [value.buffer];
  return value && typeof value === 'object' ? Object.values(value).flatMap(buffersOf) : [];
}
