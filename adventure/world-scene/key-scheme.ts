/*
 * Keeps the walking scheme of each adventure in one shared device record; a missing or unknown
 * value falls back to the usual scheme of that place.
 */
import type { DeviceRecords } from '#adventure/save/local-world-save';
import type { KeyScheme } from '#shared/input/key-actions';
import { isRecord } from '#shared/text/outside-values';

/** How the player walks in each adventure, kept on the device. */
const USUAL = { world: 'wasd_explore', stage: 'moba' } as const satisfies Record<string, KeyScheme>;
const KEY = 'vantor_rift_key_schemes_v1';

type Place = keyof typeof USUAL;

export function readKeyScheme(device: DeviceRecords, place: Place): KeyScheme {
  const stored = device.read(KEY);
  const choice = isRecord(stored) ? stored[place] : undefined;
  return choice === 'moba' || choice === 'wasd_explore' ? choice : USUAL[place];
}

export function keepKeyScheme(device: DeviceRecords, place: Place, scheme: KeyScheme): void {
  const stored = device.read(KEY);
  // Spreading the old record preserves the other place's choice. Anything stored that is not a
  // record is replaced.
  device.write(KEY, { ...(isRecord(stored) ? stored : {}), [place]: scheme });
}
