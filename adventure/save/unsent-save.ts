import { readNumber, readText } from '#adventure/common/stored-values';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { StoredSave, WorldSave } from '#adventure/world/state/world-save';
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

function keyOf(accountId: string): string {
  return `vantor_rift_open_world_unsent_v1:${accountId}`;
}

/**
 * Identifies a save. No two saves are made in the same millisecond. The server tells that of the stored one, whose heroes
 * may have won trials since.
 */
export function markOf(save: StoredSave & { mark?: unknown }): string {
  return readText(save.mark, '') || `${readText(save.heroId, '')}@${savedAt(save)}`;
}

/** When the save was made, by the clock of its device. */
export function savedAt({ heroId, roster }: StoredSave): number {
  return readNumber(fieldsOf(fieldsOf(roster)[readText(heroId, '')]).updatedAt, 0);
}
