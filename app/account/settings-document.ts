import {
  changeSettings,
  type SettingsState,
  setHudLayoutStore,
  setKeybinds,
  useSettings,
} from '#app/settings/settings-model';
import { readStoredUiPrefs, saveUiPrefs } from '#app/settings/ui-prefs';
import { isMobileDevice } from '#client/viewport/device-kind';
import type { SettingsData } from '#shared/account-api/settings';
import { normalizeHudLayoutStore } from '#shared/hud/hud-layout-store';
import { readStoredKeybinds, resolveKeybinds } from '#shared/input/keybinds';
import { fieldsOf } from '#shared/text/outside-values';
import { isSame } from './own-changes';

/** The format in which settings are saved. Loaded data may be older or invalid. */
type SettingsDocument = Omit<SettingsState, 'settings'> & {
  clientSettings: SettingsState['settings'];
  extraUiPrefs?: unknown;
};

/** All settings of this device. */
export function readDocument(): SettingsDocument {
  const { settings, hudLayoutStore, keybinds: changed } = useSettings.getState();
  // Complete, because a reset that left out actions would not reset them on the other devices.
  const keybinds = resolveKeybinds(changed);
  const extraUiPrefs = readStoredUiPrefs();
  return { clientSettings: settings, hudLayoutStore, keybinds, ...(extraUiPrefs ? { extraUiPrefs } : {}) };
}

/** Replaces the settings of this device, except those that each device has for itself. */
export function applyDocument(data: SettingsData): void {
  // For new objects, a running game would build its controls anew, under the player's thumb.
  if (isSame(data, readDocument())) return;
  const local = useSettings.getState();
  const isOldForm = 'quality' in data || 'controlMode' in data;
  const { pc, mobile, customSlots } = fieldsOf(data.hudLayoutStore);
  const settings = fieldsOf(data.clientSettings ?? (isOldForm && data));
  // Each device has its own language, which its voices speak, and its own controls: a phone has no mouse.
  const { controlMode, mobilePerfMigratedV1, voiceLangChosen, audio } = local.settings;
  const { voiceLang } = audio;
  changeSettings({
    ...settings,
    controlMode,
    mobilePerfMigratedV1,
    voiceLangChosen,
    audio: { ...fieldsOf(settings.audio), voiceLang },
  });
  if (fieldsOf(pc).widgets && fieldsOf(mobile).widgets) {
    const slots = Array.isArray(customSlots) ? customSlots : local.hudLayoutStore.customSlots;
    setHudLayoutStore(normalizeHudLayoutStore({ pc, mobile, customSlots: slots }));
  }
  if (data.keybinds) setKeybinds(readStoredKeybinds({ ...local.keybinds, ...fieldsOf(data.keybinds) }));
  if (data.extraUiPrefs) saveUiPrefs({ ...fieldsOf(readStoredUiPrefs()), ...fieldsOf(data.extraUiPrefs) });
}

/** The account's settings. If a phone saved them, a desktop keeps its own graphics and view, and the other way round. */
export function withOwnGraphics(data: SettingsData): SettingsData {
  const theirs = fieldsOf(data.clientSettings);
  // Only phones set this mark.
  const isFromPhone = theirs.mobilePerfMigratedV1 === true;
  if (!data.clientSettings || isFromPhone === isMobileDevice()) return data;
  const { quality, fpsCap, flipRedSide, mobilePerfMigratedV1 } = useSettings.getState().settings;
  return { ...data, clientSettings: { ...theirs, quality, fpsCap, flipRedSide, mobilePerfMigratedV1 } };
}
