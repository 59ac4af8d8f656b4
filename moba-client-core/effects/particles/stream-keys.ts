/**
 * Keys for counting the particles of each stream. Numbers, because creating strings in every frame would be
 * slow.
 */

const STREAMS_PER_UNIT = 64;

/** The streams of a unit are numbered: its ambience takes those below this, its dragon soul those from it on. */
export const FIRST_SOUL_STREAM = 48;

export function unitStreamKey(unitId: number, stream: number): number {
  return unitId * STREAMS_PER_UNIT + stream;
}

export function zoneStreamKey(zoneId: number): number {
  return -1 - zoneId;
}
