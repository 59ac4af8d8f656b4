import { readNumber, readText } from '#adventure/common/stored-values';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { joinRosters, type StoredSave, type WorldSave } from '#adventure/world/state/world-save';
import type { WorldRewardClaim } from '#shared/account-api/world';
import { fieldsOf } from '#shared/text/outside-values';

/** A save that could not reach the server before the page was closed. */
export interface UnsentSave {
  /** Revision of the stored record on which it is based. */
  revision: number;
  /** The mark of an earlier save without a reply, on which it may be based instead. */
  afterMark?: string;
  /** A claim without a reply. If it was granted, the save does not include its reward yet. */
  claim?: WorldRewardClaim;
  save: WorldSave;
}

export function keepUnsent(device: DeviceRecords, accountId: string, unsent: UnsentSave | null): void {
  device.write(keyOf(accountId), unsent);
}

/** The record as it is. Its save may be outdated. */
export function peekUnsent(device: DeviceRecords, accountId: string): Partial<UnsentSave> {
  return fieldsOf(device.read(keyOf(accountId)));
}

/** Returns the unsent save with all stored heroes, or null if the server has stored another one since. */
export function readUnsent(
  device: DeviceRecords,
  accountId: string,
  stored: { character: StoredSave | null; roster: Record<string, unknown>; revision: number },
): WorldSave | null {
  const { character, roster, revision } = stored;
  const unsent = peekUnsent(device, accountId);
  const save = fieldsOf(unsent.save);
  const isNext = unsent.revision === revision;
  const isAfterMark =
    character !== null && unsent.afterMark !== undefined && unsent.afterMark === markOf(character);
  if (save.version !== 3 || !(isNext || isAfterMark)) return null;
  // Clocks differ, so times only count if another device has changed heroes since.
  const isAlone = isNext || unsent.revision === revision - 1;
  const heroes = isAlone ? { ...roster, ...fieldsOf(save.roster) } : joinRosters(roster, save.roster);
  return { ...(save as unknown as WorldSave), roster: heroes as WorldSave['roster'] };
}

/** Returns whether there is an unsent save that differs from the stored one. */
export function holdsOtherSave(device: DeviceRecords, accountId: string, stored: StoredSave | null): boolean {
  const save: StoredSave = fieldsOf(peekUnsent(device, accountId).save);
  return save.version === 3 && (stored === null || markOf(save) !== markOf(stored));
}

function keyOf(accountId: string): string {
  return `vantor_rift_open_world_unsent_v1:${accountId}`;
}

/** Identifies a save. No two saves are made in the same millisecond. */
export function markOf({ heroId, roster }: StoredSave): string {
  const id = readText(heroId, '');
  return `${id}@${readNumber(fieldsOf(fieldsOf(roster)[id]).updatedAt, 0)}`;
}
