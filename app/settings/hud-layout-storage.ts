/*
 * Loads and stores the HUD layouts as one record; loading passes even an absent record, read as
 * undefined, through the normalizer.
 */
import { readStored, writeStored } from '#app/settings/stored-record';
import { type HudLayoutStore, normalizeHudLayoutStore } from '#shared/hud/hud-layout-store';

export const HUD_LAYOUT_KEY = 'vantor_rift_hud_layout_v1';

export function loadHudLayoutStore(): HudLayoutStore {
  return normalizeHudLayoutStore(readStored(HUD_LAYOUT_KEY));
}

export function saveHudLayoutStore(store: HudLayoutStore): void {
  writeStored(HUD_LAYOUT_KEY, store);
}
