/** Keys of the rate accumulators. They are numbers, since texts would have to be put together anew every frame. */

const STREAMS_PER_UNIT = 64;

/** The streams of a unit are numbered: its ambience takes those below this, its dragon soul those from it on. */
export const FIRST_SOUL_STREAM = 48;

export function unitStreamKey(unitId: number, stream: number): number {
  return unitId * STREAMS_PER_UNIT + stream;
}

export function zoneStreamKey(zoneId: number): number {
  return -1 - zoneId;
}
