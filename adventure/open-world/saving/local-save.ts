import type { DeviceRecords } from '#adventure/stage/hub/hub-services';
import type { StoredSave, WorldSave } from '#adventure/world/state/world-save';
import { isFiniteNumber } from '#adventure/world/stored-values';
import { isRecord } from '#shared/text/outside-values';

/** Read and written by the stage mode too, for its heroes. */
export const LOCAL_SAVE_KEY = 'vantor_rift_open_world_save_v5';

/** Nothing but a save of this game is one. */
export function readLocalSave(device: DeviceRecords): StoredSave | null {
  const stored = device.read(LOCAL_SAVE_KEY);
  return isRecord(stored) && isFiniteNumber(stored.cultivationLevel) ? stored : null;
}

export function writeLocalSave(device: DeviceRecords, save: WorldSave): void {
  device.write(LOCAL_SAVE_KEY, save);
}
