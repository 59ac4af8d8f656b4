/**
 * Keys for counting the particles of each stream. Numbers, because creating strings in every frame would be
 * slow.
 */

const STREAMS_PER_UNIT = 64;

/** Numbers below this are for the effects around a unit, the others for its dragon soul. */
export const FIRST_SOUL_STREAM = 48;

export function unitStreamKey(unitId: number, stream: number): number {
  return unitId * STREAMS_PER_UNIT + stream;
}

export function zoneStreamKey(zoneId: number): number {
  return -1 - zoneId;
}
