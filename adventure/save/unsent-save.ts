import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { StoredSave, WorldSave } from '#adventure/world/state/world-save';
import { readNumber, readRecord, readText } from '#adventure/world/stored-values';

/** What the page still had to tell the server when it went. */
export interface UnsentSave {
  /** The stored record that it follows. */
  revision: number;
  /** The mark of an earlier save whose answer had not come yet: it may follow that one instead. */
  afterMark?: string;
  save: WorldSave;
}

export function keepUnsent(device: DeviceRecords, accountId: string, unsent: UnsentSave | null): void {
  device.write(keyOf(accountId), unsent);
}

/** The save that waits on the device, unless something else has been written since. */
export function readUnsent(
  device: DeviceRecords,
  accountId: string,
  stored: { character: StoredSave | null; revision: number },
): WorldSave | null {
  const unsent = readRecord(device.read(keyOf(accountId)));
  const save = readRecord(unsent.save);
  const follows =
    unsent.revision === stored.revision ||
    (stored.character !== null &&
      unsent.afterMark !== undefined &&
      unsent.afterMark === markOf(stored.character));
  return follows && save.version === 3 ? (save as unknown as WorldSave) : null;
}

/** Returns whether a save waits that is not the stored one. */
export function holdsOtherSave(device: DeviceRecords, accountId: string, stored: StoredSave | null): boolean {
  const save: StoredSave = readRecord(readRecord(device.read(keyOf(accountId))).save);
  return save.version === 3 && (stored === null || markOf(save) !== markOf(stored));
}

function keyOf(accountId: string): string {
  return `vantor_rift_open_world_unsent_v1:${accountId}`;
}

/** Tells one save from another: no two are made in the same millisecond. */
export function markOf({ heroId, roster }: StoredSave): string {
  const id = readText(heroId, '');
  return `${id}@${readNumber(readRecord(readRecord(roster)[id]).updatedAt, 0)}`;
}
