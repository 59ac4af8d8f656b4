import { readStored, writeStored } from '#app/settings/stored-record';
import { type HudLayoutStore, normalizeHudLayoutStore } from '#shared/hud/hud-layout-store';

const STORAGE_KEY = 'vantor_rift_hud_layout_v1';

export function loadHudLayoutStore(): HudLayoutStore {
  return normalizeHudLayoutStore(readStored(STORAGE_KEY));
}

export function saveHudLayoutStore(store: HudLayoutStore): void {
  writeStored(STORAGE_KEY, store);
}
