import { isFiniteNumber, readTexts } from '#adventure/common/stored-values';
import { type StageBlessing, stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { fieldsOf } from '#shared/text/outside-values';

/** The next floor of the enhanced tower. */
export interface TowerClimb {
  floor: number;
  /** Collected on the floors below. */
  blessings: readonly StageBlessing[];
  /** One of these is chosen before the floor starts. Empty once that is done. */
  offer: readonly StageBlessing[];
}

/** Whether a start from this floor gives up blessings, which belong to one climb. */
export function losesBlessings(climb: TowerClimb | null, floor: number): climb is TowerClimb {
  return climb !== null && climb.floor !== floor && climb.blessings.length + climb.offer.length > 0;
}

/** Where the enhanced tower goes on. Without blessings, its higher floors can't be won. */
export function climbFloor(climb: TowerClimb | null): number {
  return losesBlessings(climb, 0) ? climb.floor : 1;
}

const idsOf = (blessings: readonly StageBlessing[]) => blessings.map(({ id }) => id);
const withIds = (ids: unknown) =>
  readTexts(ids).flatMap((wanted) => stageBlessings.find(({ id }) => id === wanted) ?? []);

export function readClimb(stored: unknown): TowerClimb | null {
  const { floor, blessings, offer } = fieldsOf(stored);
  return isFiniteNumber(floor) ? { floor, blessings: withIds(blessings), offer: withIds(offer) } : null;
}

/** The record to be stored, for `readClimb`. */
export function recordOfClimb({ floor, blessings, offer }: TowerClimb) {
  return { floor, blessings: idsOf(blessings), offer: idsOf(offer) };
}
