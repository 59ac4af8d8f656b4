import { create } from 'zustand';
import type { ClientSettings } from '#app/settings/client-settings';
import { HUD_LAYOUT_KEY, loadHudLayoutStore, saveHudLayoutStore } from '#app/settings/hud-layout-storage';
import { KEYBINDS_KEY, loadKeybinds, saveKeybinds } from '#app/settings/keybind-storage';
import { normalizeClientSettings } from '#app/settings/normalize-settings';
import { CLIENT_SETTINGS_KEY, loadClientSettings, saveClientSettings } from '#app/settings/settings-storage';
import type { HudLayoutStore } from '#shared/hud/hud-layout-store';
import type { KeybindMap } from '#shared/input/keybinds';
import type { Locale } from '#shared/text/locale';

export interface SettingsState {
  settings: ClientSettings;
  keybinds: KeybindMap;
  hudLayoutStore: HudLayoutStore;
}

/**
 * The player's settings. Every change is stored on the device. The running battle and the copy in the cloud
 * are updated through subscriptions.
 */
export const useSettings = create<SettingsState>(() => ({
  settings: loadClientSettings(),
  keybinds: loadKeybinds(),
  hudLayoutStore: loadHudLayoutStore(),
}));

export type SettingsPatch = Partial<Omit<ClientSettings, 'castModes' | 'audio'>> & {
  castModes?: Partial<ClientSettings['castModes']>;
  audio?: Partial<ClientSettings['audio']>;
};

/**
 * Changes some settings. Cast modes and volumes are merged with the existing ones. Invalid values are
 * ignored, so data from the cloud can be passed directly.
 */
export function changeSettings(patch: SettingsPatch): void {
  const settings = normalizeClientSettings(patch, useSettings.getState().settings);
  saveClientSettings(settings);
  useSettings.setState({ settings });
}

/** The voices speak the language of the screens until the player himself has chosen one for them. */
export function followLanguage(voiceLang: Locale): void {
  if (!useSettings.getState().settings.voiceLangChosen) changeSettings({ audio: { voiceLang } });
}

export function setKeybinds(keybinds: KeybindMap): void {
  saveKeybinds(keybinds);
  useSettings.setState({ keybinds });
}

export function setHudLayoutStore(hudLayoutStore: HudLayoutStore): void {
  saveHudLayoutStore(hudLayoutStore);
  useSettings.setState({ hudLayoutStore });
}

const READERS = new Map<string | null, () => Partial<SettingsState>>([
  [CLIENT_SETTINGS_KEY, () => ({ settings: loadClientSettings() })],
  [KEYBINDS_KEY, () => ({ keybinds: loadKeybinds() })],
  [HUD_LAYOUT_KEY, () => ({ hudLayoutStore: loadHudLayoutStore() })],
]);

/**
 * Takes over what another tab has stored. Each tab stores its settings as a whole, so the next change here
 * would undo the other one's.
 */
export function adoptFromOtherTab({ key }: StorageEvent): void {
  const stored = READERS.get(key)?.();
  if (stored) useSettings.setState(stored);
}
