import type { DeviceRecords } from '#adventure/save/local-world-save';
import { type StageBlessing, stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { isFiniteNumber, readTexts } from '#adventure/world/stored-values';
import { fieldsOf } from '#shared/text/outside-values';

/** The next floor of the enhanced tower. */
export interface TowerClimb {
  floor: number;
  /** Collected on the floors below. */
  blessings: readonly StageBlessing[];
  /** One of these is chosen before the floor starts. Empty once that is done. */
  offer: readonly StageBlessing[];
}

const idsOf = (blessings: readonly StageBlessing[]) => blessings.map(({ id }) => id);
const withIds = (ids: unknown) =>
  readTexts(ids).flatMap((wanted) => stageBlessings.find(({ id }) => id === wanted) ?? []);

export function readClimb(device: DeviceRecords, key: string): TowerClimb | null {
  const { floor, blessings, offer } = fieldsOf(device.read(key));
  return isFiniteNumber(floor) ? { floor, blessings: withIds(blessings), offer: withIds(offer) } : null;
}

export function writeClimb(
  device: DeviceRecords,
  key: string,
  { floor, blessings, offer }: TowerClimb,
): void {
  device.write(key, { floor, blessings: idsOf(blessings), offer: idsOf(offer) });
}
