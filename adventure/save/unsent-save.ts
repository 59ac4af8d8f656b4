import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { WorldSave } from '#adventure/world/state/world-save';
import type { WorldRewardClaim } from '#shared/account-api/world';
import { fieldsOf } from '#shared/text/outside-values';

/** What a visit has not surely saved on the server yet. */
export interface UnsentSave {
  /** Missing in records of older versions. */
  mark?: string;
  /** Revision of the stored record on which it is based. */
  revision: number;
  /** Only in records of older versions: the mark of an earlier save without a reply, on which it may be based. */
  afterMark?: string;
  /** A claim without a reply. If it was granted, the save does not include its reward yet. */
  claim?: WorldRewardClaim;
  save: WorldSave;
}

export function keepUnsent(device: DeviceRecords, accountId: string, unsent: UnsentSave): void {
  device.write(keyOf(accountId), unsent);
}

/** The record as it is. Its save may be outdated. */
export function peekUnsent(device: DeviceRecords, accountId: string): Partial<UnsentSave> {
  return fieldsOf(device.read(keyOf(accountId)));
}

/** Done once the server has the save with this mark. What has been kept since stays. */
export function dropUnsent(device: DeviceRecords, accountId: string, mark: string | undefined): void {
  if (peekUnsent(device, accountId).mark === mark) device.write(keyOf(accountId), null);
}

/**
 * Called when a visit begins, after everything kept here was sent or refused. The returned function tells whether it is
 * still the latest one on this device. All others give way, so that a tab that was asleep doesn't replace what a newer one
 * has kept.
 */
export function beginVisit(device: DeviceRecords, accountId: string, visitId: string): () => boolean {
  const key = `vantor_rift_open_world_visit_v1:${accountId}`;
  device.write(keyOf(accountId), null);
  device.write(key, visitId);
  // Read again, because a full device has kept the former one.
  const latest = device.read(key);
  return () => (device.read(key) ?? latest) === latest;
}

function keyOf(accountId: string): string {
  return `vantor_rift_open_world_unsent_v1:${accountId}`;
}
