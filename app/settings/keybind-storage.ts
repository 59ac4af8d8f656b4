/*
 * Loads and stores the key bindings as one record.
 */
import { readStored, writeStored } from '#app/settings/stored-record';
import { DEFAULT_KEYBINDS, type KeybindMap, readStoredKeybinds } from '#shared/input/keybinds';

export const KEYBINDS_KEY = 'vantor_rift_keybinds_v1';

export function loadKeybinds(): KeybindMap {
  const stored = readStored(KEYBINDS_KEY);
  // The defaults are copied, so that a change to the returned map leaves them alone.
  return stored === undefined ? { ...DEFAULT_KEYBINDS } : readStoredKeybinds(stored);
}

export function saveKeybinds(binds: KeybindMap): void {
  writeStored(KEYBINDS_KEY, binds);
}
