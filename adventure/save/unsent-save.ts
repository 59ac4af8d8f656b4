import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { StoredSave, WorldSave } from '#adventure/world/state/world-save';
import { readNumber, readRecord, readText } from '#adventure/world/stored-values';

/** What the page still had to tell the server when it went. */
export interface UnsentSave {
  accountId: string;
  /** The stored record that it follows. */
  revision: number;
  /** The mark of an earlier save whose answer had not come yet: it may follow that one instead. */
  afterMark?: string;
  save: WorldSave;
}

const KEY = 'vantor_rift_open_world_unsent_v1';

export function keepUnsent(device: DeviceRecords, unsent: UnsentSave | null): void {
  device.write(KEY, unsent);
}

/** The device's save in place of the stored one, if there is any, unless something else has been written since. */
export function newerOfStored(
  device: DeviceRecords,
  accountId: string,
  stored: StoredSave | null,
  revision: number,
): StoredSave | null {
  const unsent = readRecord(device.read(KEY));
  const save = readRecord(unsent.save) as StoredSave;
  const follows =
    unsent.revision === revision ||
    (stored !== null && unsent.afterMark !== undefined && unsent.afterMark === markOf(stored));
  return unsent.accountId === accountId && follows && save.version === 3 ? { ...save, revision } : stored;
}

/** Tells one save from another: no two are made in the same millisecond. */
export function markOf({ heroId, roster }: StoredSave): string {
  const id = readText(heroId, '');
  return `${id}@${readNumber(readRecord(readRecord(roster)[id]).updatedAt, 0)}`;
}
