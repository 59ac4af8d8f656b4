import { isFiniteNumber } from '#adventure/common/stored-values';
import type { StoredSave } from '#adventure/world/state/world-save';
import { isRecord } from '#shared/text/outside-values';

/** Records stored on the device. None of the functions throws. */
export interface DeviceRecords {
  read(key: string): unknown;
  write(key: string, value: unknown): void;
}

const SAVE_KEY = 'vantor_rift_open_world_save_v5';
/** The previously read save, in case the current one is damaged. */
const FORMER_KEY = 'vantor_rift_open_world_save_former';

/** The open world of a player without an account. Stages also use the heroes stored in it. */
export function readLocalSave(device: DeviceRecords): StoredSave | null {
  const stored = device.read(SAVE_KEY);
  if (!isSave(stored)) {
    const former = device.read(FORMER_KEY);
    return isSave(former) ? former : null;
  }
  device.write(FORMER_KEY, stored);
  return stored;
}

/** The current save as it is, for comparison. Undefined if there is none, or only a damaged one. */
export function peekLocalSave(device: DeviceRecords): StoredSave | undefined {
  const stored = device.read(SAVE_KEY);
  return isSave(stored) ? stored : undefined;
}

export function writeLocalSave(device: DeviceRecords, save: StoredSave): void {
  device.write(SAVE_KEY, save);
}

function isSave(stored: unknown): stored is StoredSave {
  return isRecord(stored) && isFiniteNumber(stored.cultivationLevel);
}
