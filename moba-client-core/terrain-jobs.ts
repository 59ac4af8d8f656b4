/*
 * Pairs the name of each job with the function that does it, so that a job can be sent to a worker
 * as a name and one plain argument. The order and result types are read from the functions
 * themselves, and `doTerrainJob` looks up the function and calls it.
 */
import { paintDebris } from '#client/assets/procedural-textures';
import { paintSharedPictures } from '#client/effects/toolkit/shared-pictures';
import { paintSignPictures } from '#client/effects/toolkit/sign-pictures';
import { paintGroundLayers } from '#client/map/procedural/ground-layers';
import { bakeCliffs, bakeTerrain } from '#client/map/procedural/terrain-bake';
import { sculptSkyRealm } from '#client/scenery/sky-realm/sculpt-realm';

/** The slow steps of preparing a battle's picture, which can run in parallel. Their input and output are plain data. */
const TERRAIN_JOBS = {
  bakeTerrain,
  bakeCliffs,
  paintGroundLayers,
  paintDebris,
  sculptSkyRealm,
  // Takes null because `doTerrainJob` passes one order to each job. On equal keys, the sign
  // picture would win.
  paintEffectPictures: (_: null) => ({ ...paintSharedPictures(), ...paintSignPictures() }),
};

export type TerrainJob = keyof typeof TERRAIN_JOBS;
export type JobOrder<Job extends TerrainJob> = Parameters<(typeof TERRAIN_JOBS)[Job]>[0];
export type JobResult<Job extends TerrainJob> = ReturnType<(typeof TERRAIN_JOBS)[Job]>;

export function doTerrainJob<Job extends TerrainJob>(job: Job, order: JobOrder<Job>): JobResult<Job> {
  // The compiler can't pair a job picked at run time with its own order, hence the casts. The
  // signature still ties them together for callers.
  return TERRAIN_JOBS[job](order as never) as JobResult<Job>;
}
